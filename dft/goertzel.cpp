// The spectrum at F frequencies, one or two, in one pass over the signal.
#include "zelsp/goertzel.h"

#include <math.h>

#include "frame/forms.h"
#include "simd/lanes.h"

namespace zel {
namespace {

struct Phasor {
    double c, s;

    Phasor twice() const { return {c * (c + c) - 1, (c + c) * s}; }
};

// Double precision: the classical recurrence on each part, which leaves the phase of the last sample in the result.
template <int F, class T>
void recurrence(const T* x, size_t n, const Phasor* w, Zel64fc* results)
{
    double last[F][2] = {}, before[F][2] = {};
    for (size_t i = 0; i < n; ++i)
        for (int f = 0; f < F; ++f)
            for (int part = 0; part < parts<T>; ++part) {
                const double next = (load(realParts(x + i) + part) - before[f][part]) + last[f][part] * (2 * w[f].c);
                before[f][part] = last[f][part];
                last[f][part] = next;
            }
    for (int f = 0; f < F; ++f) {
        const auto [c, s] = w[f];
        Zel64fc y = {c * last[f][0] - before[f][0], s * last[f][0]};
        if (parts<T> == 2) y = {y.re - s * last[f][1], (c * last[f][1] - before[f][1]) + y.im};
        store(results + f, y);
    }
}

// Keeps the chains of a silent real signal away from denormal numbers.
constexpr float bias = 1e-7f;

struct Chains {
    Float4 re, im;
};

// The first `count` of these numbers, 2 or 4, repeated to fill the lanes.
template <int count, class P>
Float4 floats(const P* p)
{
    if constexpr (std::is_integral_v<P>)
        return toFloats(loadQuad(p));
    else
        return count == 4 ? loadVec(p) : loadTwice(p);
}

// The next sample of each chain, for each frequency.
template <int F, class T>
Chains samples(const T* x)
{
    if constexpr (parts<T> == 1) return {floats<4 / F>(realParts(x)), splat(bias)};
    const Float4 a = floats<4>(realParts(x)), b = F == 1 ? floats<4>(realParts(x + 2)) : a;
    return {everySecond<0>(a, b), everySecond<1>(a, b)};
}

// Single precision: Horner's scheme from the end of the signal. A frequency has 4 / F lanes, each for a chain that
// takes every so-many-th sample; the samples that are left over at the start join at the end.
template <int F, class T>
void hornerChains(const T* x, size_t n, const Phasor* w, Zel32fc* results)
{
    constexpr int chains = 4 / F;
    Float4 c = {}, s = {};
    for (int k = 0; k < 4; ++k) {
        const Phasor step = F == 1 ? w[0].twice().twice() : w[k / chains].twice();
        c[k] = float(step.c), s[k] = float(step.s);
    }
    const size_t left = n % chains;
    Chains sum = n < chains ? Chains{} : samples<F>(x + n - chains);
    for (size_t end = n; end >= left + 2 * chains; end -= chains) {
        const Chains next = samples<F>(x + end - 2 * chains);
        sum = {(sum.re * c + sum.im * s) + next.re, (sum.im * c - sum.re * s) + next.im};
    }
    for (int f = 0; f < F; ++f) {
        Zel64fc y = {sum.re[f * chains + chains - 1], sum.im[f * chains + chains - 1]};
        const auto prepend = [&](double re, double im) {
            y = {y.re * w[f].c + y.im * w[f].s + re, y.im * w[f].c - y.re * w[f].s + im};
        };
        for (int k = chains - 1; k-- > 0;) prepend(sum.re[f * chains + k], sum.im[f * chains + k]);
        for (size_t i = left; i-- > 0;) {
            const bool biased = std::is_same_v<T, Zel32f> && i >= n % 2;
            prepend(load(realParts(x + i)), parts<T> == 2 ? load(realParts(x + i) + 1) : biased ? bias : 0);
        }
        store(results + f, Zel32fc{float(y.re), float(y.im)});
    }
}

template <int F, class T, class C, class R>
ZelStatus goertzel(const T* pSrc, int len, C* pVal, const R* rFreq, int scaleFactor = 0)
{
    if (const ZelStatus status = check(len, pSrc, pVal, rFreq)) return status;
    for (int f = 0; f < F; ++f)
        if (load(rFreq + f) < 0 || load(rFreq + f) >= 1) return zelErrRelFreq;

    // Integer results don't depend on the caller's direction of rounding.
    const MxcsrScope nearest(roundNear, std::is_same_v<C, Zel16sc> ? uint32_t(mxcsrRounding) : 0);
    Phasor w[F];
    for (int f = 0; f < F; ++f) {
        const double angle = load(rFreq + f) * (2 * M_PI);
        w[f] = {cos(angle), sin(angle)};
    }
    if constexpr (std::is_same_v<C, Zel64fc>) {
        recurrence<F>(pSrc, size_t(len), w, pVal);
    } else if constexpr (std::is_same_v<C, Zel32fc>) {
        hornerChains<F>(pSrc, size_t(len), w, pVal);
    } else {
        Zel32fc y[2] = {};
        hornerChains<F>(pSrc, size_t(len), w, y);
        const Float4 scaled = loadAs<Float4>(y) * float(powerOfTwo(-std::clamp(scaleFactor, -127, 126)));
        const Int4 ints = toInts(limited<Zel16s>(_mm_min_ps(scaled, splat(32767.f)))); // no number: the upper limit
        storeBytes<4 * F>(pVal, pack<Zel16s>(ints, ints));
    }
    return zelOk;
}

} // namespace

#define FREQUENCIES(one, two, T, C)                                                                                    \
    ZelStatus one(const T* pSrc, int len, C* pVal, Part<C> rFreq) { return goertzel<1>(pSrc, len, pVal, &rFreq); }     \
    ZelStatus two(const T* pSrc, int len, C pVal[2], const Part<C> rFreq[2])                                           \
    {                                                                                                                  \
        return goertzel<2>(pSrc, len, pVal, rFreq);                                                                    \
    }
FREQUENCIES(zelsGoertz_32f, zelsGoertzTwo_32f, Zel32f, Zel32fc)
FREQUENCIES(zelsGoertz_32fc, zelsGoertzTwo_32fc, Zel32fc, Zel32fc)
FREQUENCIES(zelsGoertz_64f, zelsGoertzTwo_64f, Zel64f, Zel64fc)
FREQUENCIES(zelsGoertz_64fc, zelsGoertzTwo_64fc, Zel64fc, Zel64fc)

ZelStatus zelsGoertz_16s_Sfs(const Zel16s* pSrc, int len, Zel16sc* pVal, Zel32f rFreq, int scaleFactor)
{
    return goertzel<1>(pSrc, len, pVal, &rFreq, scaleFactor);
}
ZelStatus zelsGoertz_16sc_Sfs(const Zel16sc* pSrc, int len, Zel16sc* pVal, Zel32f rFreq, int scaleFactor)
{
    return goertzel<1>(pSrc, len, pVal, &rFreq, scaleFactor);
}
ZelStatus zelsGoertzTwo_16sc_Sfs(const Zel16sc* pSrc, int len, Zel16sc pVal[2], const Zel32f rFreq[2], int scaleFactor)
{
    return goertzel<2>(pSrc, len, pVal, rFreq, scaleFactor);
}

// These test the frequencies first.
ZelStatus zelsGoertzQ15_16sc_Sfs(const Zel16sc* pSrc, int len, Zel16sc* pVal, Zel16s rFreqQ15, int scaleFactor)
{
    if (rFreqQ15 < 0) return zelErrRelFreq;
    return zelsGoertz_16sc_Sfs(pSrc, len, pVal, rFreqQ15 * 0x1p-15f, scaleFactor);
}
ZelStatus zelsGoertzTwoQ15_16sc_Sfs(const Zel16sc* pSrc, int len, Zel16sc pVal[2], const Zel16s rFreqQ15[2],
                                    int scaleFactor)
{
    if (!rFreqQ15) return zelErrNullPtr;
    const Zel32f rFreq[] = {load(rFreqQ15) * 0x1p-15f, load(rFreqQ15 + 1) * 0x1p-15f};
    if (rFreq[0] < 0 || rFreq[1] < 0) return zelErrRelFreq;
    return zelsGoertzTwo_16sc_Sfs(pSrc, len, pVal, rFreq, scaleFactor);
}

} // namespace zel
