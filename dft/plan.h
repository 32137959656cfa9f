// Which method serves a length, and how much memory callers are told that it takes. Callers may have these numbers
// built in: they stay, also where less would do.
#pragma once

#include "dft/record.h"
#include "fft/spec.h"

namespace zel::dft {

// What differs between the precisions and the code variants.
struct Rules {
    int element;          // bytes of a complex value
    int maxPrime;         // as a radix, and as a length for the direct sum
    int maxRealPrime;     // as the length of a real signal for the direct sum
    int block;            // in its multiples one radix may reach maxRadix; 0: radices stay as they are found
    int rootBytes;        // allowed for each root of unity of a prime
    int realTablePadding; // bytes
    int groupLen;         // only counts in the sizes: see addFactorBytes
    int minOutOfOrder;    // shorter spectra are in natural order
    int variant;
};
extern const Rules ruleSets[2][2];
template <class T, int V>
constexpr const Rules& rulesOf = ruleSets[sizeof(T) == 8][V];

enum class Path { codelet, powerOfTwo, mixedRadix, outOfOrder, direct, chirp };

struct Plan {
    const Rules& rules;
    const Data data;
    const int len, flag;

    ZelStatus status = zelOk;
    bool needsInitBuffer = false; // set even where the length then proves too long
    Path path = Path::codelet;
    int served;       // the length that the path transforms: half of an even real one, but for powers of two
    int chirpLen = 0; // of the convolution on the chirp path
    int factorCount = 0;
    DftFactor factors[maxFactors] = {}; // without their tables
    int64_t workBytes = 0;
    int64_t specSize = 0, initSize = 0, bufSize = 0; // as GetSize reports them; if the status is zelOk, they fit an int

    // len is 1 or more.
    Plan(const Rules& rules, Data data, int len, int flag);

    bool halved() const { return served != len; }
    int order() const { return __builtin_ctz(unsigned(len)); }
    const FftMaker& fft() const { return fftMaker(size_t(rules.element) / 2, data == Data::real, rules.variant); }
    Plan inner() const { return {rules, Data::complex, chirpLen, zelFftFlagNoDiv}; }

private:
    ZelStatus choose();
    ZelStatus choosePowerOfTwo();
    bool factorise(bool outOfOrder);
    void addFactorBytes();
    void addChirpBytes();
};

// Fills the tables behind a cleared header, and the fields that belong to the path. initBuffer is aligned.
template <class T>
void fillTables(DftRecord<T>* record, const Plan& plan, void* initBuffer);

// The whole record, at an aligned address; or the plan's error.
template <class T>
ZelStatus build(DftRecord<T>* record, Zel32s kindId, const Plan& plan, ZelHint hint, Zel8u* pBufInit);

// The same in memory of the library. releaseRecord gives it back.
template <class T>
ZelStatus buildAllocated(DftRecord<T>** ppRecord, Zel32s kindId, const Plan& plan, ZelHint hint);

} // namespace zel::dft

// The exports of a kind that the library allocates, from the functions initAlloc, getBufSize and release of their file.
#define LIFE_CYCLE(allocName, bufSizeName, freeName, Spec)                                                             \
    ZelStatus allocName(Spec** ppSpec, int len, int flag, ZelHint hint)                                                \
    {                                                                                                                  \
        return initAlloc<0>(ppSpec, len, flag, hint);                                                                  \
    }                                                                                                                  \
    ZelStatus allocName##_v1(Spec** ppSpec, int len, int flag, ZelHint hint)                                           \
    {                                                                                                                  \
        return initAlloc<1>(ppSpec, len, flag, hint);                                                                  \
    }                                                                                                                  \
    ZelStatus bufSizeName(const Spec* pSpec, int* pBufSize) { return getBufSize(pSpec, pBufSize); }                    \
    ZelStatus freeName(Spec* pSpec) { return release(pSpec); }
