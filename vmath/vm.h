// What all implementations of the vector functions of vmath/vmath.h share.
//
// Who calls them: the exports of vmath/exp.cpp call vmExp_32f and vmExp_64f, those of vmath/ln.cpp vmLn_32f. No export
// calls the sines and cosines, since the FFT's tables are made by angle addition in double precision. They, and the
// implementations that the entries pass over, run only in tests and benchmarks.
#pragma once

#include "simd/fpenv.h"
#include "vmath/lift.h"
#include "vmath/vmath.h"

namespace zel {

// Nothing traps inside a vector function. A caller who lets exceptions trap gets all settings and flags back as they
// were; for the others the flags are cleared, except for the inexact one.
class VmEnvironment {
public:
    VmEnvironment() : before(_mm_getcsr())
    {
        if (trapping()) _mm_setcsr(before | mxcsrMasks);
    }
    ~VmEnvironment()
    {
        const uint32_t now = _mm_getcsr(), cleared = mxcsrFlags & ~mxcsrInexact;
        if (trapping())
            _mm_setcsr(before);
        else if (now & cleared)
            _mm_setcsr(now & ~cleared);
    }
    VmEnvironment(const VmEnvironment&) = delete;
    VmEnvironment& operator=(const VmEnvironment&) = delete;

private:
    static constexpr uint32_t mxcsrInexact = 0x0020;
    bool trapping() const { return (before & mxcsrMasks) != mxcsrMasks; }
    const uint32_t before;
};

// F is a kernel (see Lift) without state, whose one(T x, int32_t& error) may report an error.
template <class F>
int32_t vmRun(const typename F::T* src, typename F::T* dst, int32_t len)
{
    struct Kernel : F {
        using T = typename F::T;
        const T* src;
        T* dst;
        int32_t reported;

        T one(T x, size_t i)
        {
            static const char implementation = 0;
            int32_t error = 0;
            const T y = F::one(x, error);
            if (error == 0) return y;
            reported = error;
            store(dst + i, y);
            vmErrorHook(error, int32_t(i), src, src, dst, dst, &implementation);
            return load(dst + i);
        }
    };
    if (len < 1) return zelErrSize;
    if (!src || !dst) return zelErrNullPtr;
    VmEnvironment environment;
    Kernel kernel;
    kernel.src = src, kernel.dst = dst, kernel.reported = 0;
    run(kernel, src, dst, len);
    return kernel.reported;
}

} // namespace zel
