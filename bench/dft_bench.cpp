// Transforms of any length beside FFTW, which bench/fftw.sh builds for the same vectors of 16 bytes.
#ifdef ZB_FFTW

#include <fftw3.h>

#include "bench/bench.h"

namespace {

using Lengths = std::vector<int>;
// Lengths whose prime factors are all 17 or less: 1001 is 7 * 11 * 13, 1088 is 64 * 17, and 2187
// and 3125 are pure powers of 3 and 5. They serve the complex, inverse and real races.
const Lengths products = {48,   60,   100,  120,  240,  360,  480,   1000,  1001, 1088,
                          1200, 1536, 1920, 2187, 3000, 3125, 10000, 44100, 48000};
// These can't be split into shorter transforms, so they get a row name of their own and only the
// forward complex race.
const Lengths primes = {17, 47, 127, 1009, 4093};
// ZB_PRECISION pastes its suffix onto outOfOrder_ to find the list, so the ending must match the
// real type's, and another precision would need a list of its own.
const Lengths outOfOrder_32f = {2000, 2002, 2187, 3000, 10000, 12288, 44100, 48000};
// The lengths are chosen per precision: this list starts at 5000 and has 6561 = 3^8, where the one
// for 32f starts at 2000 and has 2187 = 3^7.
const Lengths outOfOrder_64f = {5000, 6561, 10000, 12288, 44100, 48000};

// Both transform the same input of elements E, out of place. FFTW's plan comes first: to make it, it overwrites the
// arrays.
#define ZB_RACE(NAME, LENGTHS, DFT, TYPE, TRANSFORM, E, FFTW, PLAN)                                                    \
    for (const int n : LENGTHS) {                                                                                      \
        if (!zb::isWanted(NAME)) break;                                                                                \
        std::vector<T> src(2 * size_t(n)), ours(src.size()), theirs(src.size());                                       \
        [[maybe_unused]] const auto in = reinterpret_cast<FFTW##_complex*>(src.data()),                                \
                                    out = reinterpret_cast<FFTW##_complex*>(theirs.data());                            \
        const auto plan = FFTW##_plan_##PLAN;                                                                          \
        const auto values = zb::ramp<T>(src.size(), -1, 1);                                                            \
        std::copy(values.begin(), values.end(), src.begin());                                                          \
        Zels##DFT##Spec_##TYPE* spec;                                                                                  \
        zels##DFT##InitAlloc_##TYPE(&spec, n, zelFftFlagNoDiv, zelHintNone);                                           \
        int size;                                                                                                      \
        zels##DFT##GetBufSize_##TYPE(spec, &size);                                                                     \
        std::vector<Zel8u> work(size + 1);                                                                             \
        zb::compare(                                                                                                   \
            NAME, n,                                                                                                   \
            [&] {                                                                                                      \
                TRANSFORM(reinterpret_cast<E*>(src.data()), reinterpret_cast<E*>(ours.data()), spec, work.data());     \
            },                                                                                                         \
            [&] { FFTW##_execute(plan); });                                                                            \
        zels##DFT##Free_##TYPE(spec);                                                                                  \
        FFTW##_destroy_plan(plan);                                                                                     \
    }

// S: the suffix of the real type's names.
#define ZB_PRECISION(S, FFTW)                                                                                          \
    {                                                                                                                  \
        using T = Zel##S;                                                                                              \
        ZB_RACE("DFT complex " #S " / FFTW", products, DFT, C_##S##c, zelsDFTFwd_CToC_##S##c, Zel##S##c, FFTW,         \
                dft_1d(n, in, out, FFTW_FORWARD, FFTW_MEASURE))                                                        \
        ZB_RACE("DFT inverse " #S " / FFTW", products, DFT, C_##S##c, zelsDFTInv_CToC_##S##c, Zel##S##c, FFTW,         \
                dft_1d(n, in, out, FFTW_BACKWARD, FFTW_MEASURE))                                                       \
        ZB_RACE("DFT prime " #S " / FFTW", primes, DFT, C_##S##c, zelsDFTFwd_CToC_##S##c, Zel##S##c, FFTW,             \
                dft_1d(n, in, out, FFTW_FORWARD, FFTW_MEASURE))                                                        \
        ZB_RACE("DFT real " #S " / FFTW", products, DFT, R_##S, zelsDFTFwd_RToCCS_##S, T, FFTW,                        \
                dft_r2c_1d(n, src.data(), out, FFTW_MEASURE))                                                          \
        ZB_RACE("DFT to real " #S " / FFTW", products, DFT, R_##S, zelsDFTInv_CCSToR_##S, T, FFTW,                     \
                dft_c2r_1d(n, in, theirs.data(), FFTW_MEASURE | FFTW_PRESERVE_INPUT))                                  \
        ZB_RACE("DFT out of order " #S " / FFTW", outOfOrder_##S, DFTOutOrd, C_##S##c, zelsDFTOutOrdFwd_CToC_##S##c,   \
                Zel##S##c, FFTW, dft_1d(n, in, out, FFTW_FORWARD, FFTW_MEASURE))                                       \
    }

// Each race asks isWanted before anything else, since planning with FFTW_MEASURE runs trial
// transforms and compare would refuse the name too late. For each length it then plans, fills the
// input, makes the library's spec and work buffer, times both and frees both. Arrays of 2 * n
// reals hold n complex elements and also the n / 2 + 1 of a real transform. The extra byte of work
// keeps the buffer from being empty when the size is 0.
zb::Suite suite("dft", [] {
    // The second argument is pasted in front of FFTW's names: fftwf_ for float, fftw_ for double,
    // which come from separate FFTW libraries. The plan expressions use n, in, out, src and
    // theirs, which exist only inside the loop of ZB_RACE, so renaming them there breaks the
    // calls. The transform to real needs FFTW_PRESERVE_INPUT: FFTW may otherwise destroy its
    // input, and both sides read the same src in every round. The braces in the macro let each
    // precision define its own T.
    ZB_PRECISION(32f, fftwf)
    ZB_PRECISION(64f, fftw)
});

} // namespace

#endif
