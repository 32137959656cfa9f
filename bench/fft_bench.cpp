// Transforms of complex and real signals beside FFTW, which bench/fftw.sh builds for the same vectors of 16 bytes.
#ifdef ZB_FFTW

#include <algorithm>

#include <fftw3.h>

#include "bench/bench.h"

namespace {

// Input and outputs for one transform length. Each library writes to its own output, so neither
// run touches the input or the other's result. The vectors are sized once in the constructor and
// must not be resized afterwards, as that could move the storage a plan points to.
template <class T>
struct Arrays {
    // Declared ahead of the vectors because members are initialised in order of declaration and
    // their sizes are computed from n.
    size_t n;
    std::vector<T> src, ours, theirs;
    // The arrays are counted in real numbers and serve both kinds of transform. For order 4, n is
    // 16 and each array has 34 elements: a complex signal or spectrum takes 32 of them, and the
    // half spectrum of a real signal takes 9 complex values, or 18.
    explicit Arrays(int order) : n(size_t(1) << order), src(2 * n + 2), ours(2 * n + 2), theirs(2 * n + 2) {}

    // The array stays where it is: the plan holds its address.
    void fill() { std::copy_n(zb::ramp<T>(src.size(), -1, 1).begin(), src.size(), src.begin()); }
};

// Both transform the same input, out of place. `plan` comes first: to make it, FFTW overwrites the arrays.
#define ZB_RACE(NAME, TYPE, FORWARD, SRC, DST, FFTW, PLAN)                                                             \
    {                                                                                                                  \
        const auto plan = PLAN;                                                                                        \
        a.fill();                                                                                                      \
        ZelsFFTSpec_##TYPE* spec;                                                                                      \
        zelsFFTInitAlloc_##TYPE(&spec, order, zelFftFlagNoDiv, zelHintNone);                                           \
        int size;                                                                                                      \
        zelsFFTGetBufSize_##TYPE(spec, &size);                                                                         \
        std::vector<Zel8u> work(size + 1);                                                                             \
        zb::compare(                                                                                                   \
            NAME, a.n, [&] { FORWARD(SRC, DST, spec, work.data()); }, [&] { FFTW##_execute(plan); });                  \
        zelsFFTFree_##TYPE(spec);                                                                                      \
        FFTW##_destroy_plan(plan);                                                                                     \
    }

// SUFFIX: of the real type's names.
#define ZB_PRECISION(SUFFIX, FFTW)                                                                                     \
    for (int order = 4; order <= 20; ++order) {                                                                        \
        using T = Zel##SUFFIX;                                                                                         \
        Arrays<T> a(order);                                                                                            \
        const auto out = reinterpret_cast<FFTW##_complex*>(a.theirs.data());                                           \
        ZB_RACE("FFT complex " #SUFFIX " / FFTW", C_##SUFFIX##c, zelsFFTFwd_CToC_##SUFFIX##c,                          \
                reinterpret_cast<Zel##SUFFIX##c*>(a.src.data()), reinterpret_cast<Zel##SUFFIX##c*>(a.ours.data()),     \
                FFTW,                                                                                                  \
                FFTW##_plan_dft_1d(int(a.n), reinterpret_cast<FFTW##_complex*>(a.src.data()), out, FFTW_FORWARD,       \
                                   FFTW_MEASURE))                                                                      \
        ZB_RACE("FFT real " #SUFFIX " / FFTW", R_##SUFFIX, zelsFFTFwd_RToCCS_##SUFFIX, a.src.data(), a.ours.data(),    \
                FFTW, FFTW##_plan_dft_r2c_1d(int(a.n), a.src.data(), out, FFTW_MEASURE))                               \
    }

// For each order the complex race runs first and the real one second, on the same arrays. Every
// race makes its own plan and spec and releases them after the timing. The spec is made without
// division by the length, since FFTW leaves its results unscaled too. One spare byte in the work
// buffer keeps the vector from being empty if the size comes back as 0.
zb::Suite suite("fft", [] {
    // Both arguments must stand for the same precision, as fftwf_ functions take float and fftw_
    // functions take double. The lengths run from 16 to 1048576.
    ZB_PRECISION(32f, fftwf)
    ZB_PRECISION(64f, fftw)
});

} // namespace

#endif
