// What a transform of any length reads: a header, and behind it in the same memory the tables that Init computed once.
#pragma once

#include "fft/factors.h"
#include "frame/record.h"
#include "zelsp/dft.h"

namespace zel::dft {

using fft::Root;

constexpr int maxCodeletLen = 16;

// Radices up to this one have a butterfly of their own; the larger ones are primes, and share one that reads a table.
constexpr int maxFixedRadix = 16, maxRadix = 149;

// One radix of a length n that is split into several. The last one listed belongs to the first pass, which has no
// twiddles; the others are the stages, and stage 0 runs last.
struct DftFactor {
    Zel32s radix;
    Zel32s subLen; // the product of the radices behind this one
    Zel32s stride; // and of those before it
    Zel32s unused;
    Offset coefTable; // the roots of unity of a radix without a butterfly of its own
    Offset twiddles;
};
constexpr int maxFactors = 20;

// The numbers from 1 to p/2 for a prime p, by the powers of a generator g: see dft/direct.cpp.
struct GeneratorOrder {
    Zel8u power[50];    // g^t mod p, for t below p/2
    Zel8u exponent[50]; // the t for which that is k or p - k
};

// T is the precision of the data and of all tables. A table that the length doesn't need has the offset 0. A real
// signal of even length is transformed as half as many complex values, and the fields from chirpLen on are theirs.
template <class T>
struct alignas(8) DftRecord {
    Zel32s kindId; // 0 in a record that was never finished or is released
    Zel32s len;
    Zel32s normFwd; // 1: the forward transform multiplies its result by normFactor
    Zel32s normInv; // 1: the inverse one does
    T normFactor;
    Zel32s hint;
    Zel32s workBytes; // for one transform, with the slack for alignment
    Zel32s isPow2;
    Zel32s outOrd; // 1: the spectrum stays in the order in which the passes leave it
    Zel32s realOdd;
    Zel32s owned; // see frame/record.h
    Zel32s chirpLen;
    Offset directTable;
    Offset realTwiddles;
    Offset realTwiddlesInv;
    Offset chirp;
    Offset chirpSpectrum;
    Offset fftSpec;   // an FftRecord
    Offset innerSpec; // a DftRecord of chirpLen complex values
    Zel32s isMixedRadix;
    Zel32s lastFactor; // the last stage; the first pass stands behind it
    Zel32s unused;
    union {
        DftFactor factors[maxFactors];
        GeneratorOrder order; // with a directTable
    };

    int bufSize() const { return workBytes; }
    const DftFactor& firstPass() const { return factors[lastFactor + 1]; }
};
static_assert(sizeof(DftRecord<Zel32f>) == 568 && sizeof(DftRecord<Zel64f>) == 576,
              "callers provide memory for exactly these headers");

// The kindId of a record inside another one, which no caller gets to see.
constexpr Zel32s innerKind = 0;

enum class Data { complex, real, outOfOrder };

// What a type of spec stands for.
template <class Spec>
struct KindOf;
template <Zel32s Id, class T, Data D>
struct Kind {
    static constexpr Zel32s id = Id;
    static constexpr Data data = D;
    using Part = T;
    using Record = DftRecord<T>;
};
// clang-format off
template <> struct KindOf<ZelsDFTSpec_C_32fc> : Kind<13, Zel32f, Data::complex> {};
template <> struct KindOf<ZelsDFTSpec_C_32f> : Kind<14, Zel32f, Data::complex> {};
template <> struct KindOf<ZelsDFTSpec_R_32f> : Kind<15, Zel32f, Data::real> {};
template <> struct KindOf<ZelsDFTSpec_C_64fc> : Kind<16, Zel64f, Data::complex> {};
template <> struct KindOf<ZelsDFTSpec_C_64f> : Kind<17, Zel64f, Data::complex> {};
template <> struct KindOf<ZelsDFTSpec_R_64f> : Kind<18, Zel64f, Data::real> {};
template <> struct KindOf<ZelsDFTOutOrdSpec_C_32fc> : Kind<0x434D414A, Zel32f, Data::outOfOrder> {};
template <> struct KindOf<ZelsDFTOutOrdSpec_C_64fc> : Kind<0x434D414B, Zel64f, Data::outOfOrder> {};
// clang-format on

// Callers pass the memory that they gave to Init, and the record stands at the next boundary. The out-of-order kinds
// have no Init.
template <class Spec, class K = KindOf<Spec>>
const typename K::Record* recordOf(const Spec* pSpec)
{
    return reinterpret_cast<const typename K::Record*>(K::data == Data::outOfOrder ? pSpec : alignUp(pSpec));
}

// Counts with the digits reversed: the lowest digit has the radix of the first factor, and weighs its subLen.
class DigitReversal {
public:
    explicit DigitReversal(const DftFactor* factors)
        : factors(factors), step(size_t(factors->subLen)), end(step * size_t(factors->radix)),
          carry(size_t(factors[1].subLen) - end)
    {
    }
    // Gives 0 first.
    size_t next()
    {
        const size_t now = value;
        value += step;
        if (value >= end) {
            value += carry;
            for (const DftFactor* f = factors; __builtin_expect(value >= size_t(f->subLen), 0); ++f)
                value += size_t(f[2].subLen) - size_t(f->subLen);
        }
        return now;
    }

private:
    const DftFactor* factors;
    size_t step, end, carry, value = 0;
};

} // namespace zel::dft
