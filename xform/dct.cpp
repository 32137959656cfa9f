// The cosine transforms.
//
// Folded, the even samples upward and then the odd ones downward, a signal of even length N has a spectrum whose value
// k, turned by -pi k / 2N, holds the coefficients k and N - k. For a power of two the real FFT makes that spectrum. For
// other lengths the signal is taken as half as many complex points. Their DFT goes by the factors of their number, or
// where those are large, as a convolution with a chirp, by FFT. An odd length isn't folded but filled up to 2N with
// zeros. Short lengths are summed directly.
#include "zelsp.h"

#include "dft/transform.h"
#include "fft/recombine.h"
#include "fft/transform.h"
#include "simd/lanes.h"
#include "simd/scale.h"
#include "xform/dct.h"
#include "xform/dct_short.h"

namespace zel {
namespace {

using namespace dct;
using namespace fft;

// ---- direct sums ----

using Indices = Vec<Zel16s>;
constexpr int sumsAtOnce = 8;

// Adds values[2j + i % 2] * cosines[index[i] + j * step[i]] to sums[i], for j from 0 up to below `pairs`. Each sum has
// a lane, and the indices wrap around at `period`.
template <class T>
inline void addCosines(T (&sums)[sumsAtOnce], const T* values, int pairs, const T* cosines, Indices index, Indices step,
                       Zel16s period)
{
    constexpr size_t n = lanes<T>;
    Vec<T> sum[sumsAtOnce / n];
    memcpy(sum, sums, sizeof sum);
    for (int j = 0; j < pairs; ++j) {
        const InMemory<Zel16u> at{Vec<Zel16u>(index)};
        const auto cosine = [&](size_t i) { return cosines[at[int(i)]]; };
        for (size_t v = 0; v < sumsAtOnce / n; ++v)
            if constexpr (n == 4)
                sum[v] += loadTwice(values + 2 * j) *
                          Vec<T>{cosine(4 * v), cosine(4 * v + 1), cosine(4 * v + 2), cosine(4 * v + 3)};
            else
                sum[v] += loadVec(values + 2 * j) * Vec<T>{cosine(2 * v), cosine(2 * v + 1)};
        index += step;
        index -= (index >= period) & period;
    }
    memcpy(sums, sum, sizeof sum);
}

inline Indices atMost(Indices x, int limit) { return Indices(_mm_min_epi16(__m128i(x), _mm_set1_epi16(short(limit)))); }

// The even coefficients are made of the sums of mirrored samples, the odd ones of their differences.
template <class T>
void forwardDirect(const Record<T>& rec, const T* src, T* dst, T* pairs)
{
    const int n = rec.len, half = n / 2;
    for (int i = 0; i < half; ++i) {
        const T front = load(src + i), back = load(src + n - 1 - i);
        pairs[2 * i] = front + back;
        pairs[2 * i + 1] = front - back;
    }
    const T middle = n % 2 ? load(src + half) : T(0), negative = n % 2 ? -middle : T(0);
    for (int first = 0; first < n; first += sumsAtOnce) {
        T sums[] = {middle, 0, negative, 0, middle, 0, negative, 0};
        const Indices k = atMost(Indices{0, 1, 2, 3, 4, 5, 6, 7} + Zel16s(first), n - 1);
        addCosines(sums, pairs, half, areaAt<T>(&rec, rec.cosTable), k, k + k, Zel16s(4 * n));
        for (int i = 0; i < sumsAtOnce && first + i < n; ++i)
            store(dst + first + i, sums[i] * (first + i ? rec.normAc : rec.normDc));
    }
    if (n % 2 == 0) return;
    // Coefficient 0 of an odd length is summed in two chains.
    T even = middle, odd = 0;
    for (int i = 0; i + 1 < half; i += 2) even += pairs[2 * i], odd += pairs[2 * i + 2];
    store(dst, (half % 2 ? even + odd + pairs[2 * half - 2] : even + odd) * rec.normDc);
}

// y[first] + y[first + 4] + ... below y[n], in two chains as far as there are whole blocks of eight.
template <class T>
T everyFourth(const T* y, int first, int n)
{
    T a = 0, b = 0;
    int k = 0;
    for (; k + 8 <= n; k += 8) a += y[k + first], b += y[k + first + 4];
    for (a += b, k += first; k < n; k += 4) a += y[k];
    return a;
}

// Mirrored samples are the sum and the difference of what the even and the odd coefficients give.
template <class T>
void inverseDirect(const Record<T>& rec, const T* src, T* dst, T* y)
{
    const int n = rec.len, half = n / 2;
    for (int k = 0; k < n; ++k) y[k] = load(src + k) * rec.normAc;
    y[0] = load(src) * rec.normDc;
    // An odd length starts its sums with y[0], which leaves pairs with the odd coefficient first.
    const int odd = n % 2;
    const T a = odd ? T(0) : T(-0.0), b = odd ? y[0] : T(-0.0);
    for (int first = 0; first < half; first += sumsAtOnce / 2) {
        T sums[] = {a, b, a, b, a, b, a, b};
        const Indices angle = 2 * atMost(Indices{0, 0, 1, 1, 2, 2, 3, 3} + Zel16s(first), half - 1) + 1;
        const Indices k = Indices{0, 1, 0, 1, 0, 1, 0, 1} + Zel16s(odd);
        addCosines(sums, y + odd, half, areaAt<T>(&rec, rec.cosTable), k * angle, angle + angle, Zel16s(4 * n));
        for (int i = 0; i < sumsAtOnce / 2 && first + i < half; ++i) {
            const T ofEven = sums[2 * i + odd], ofOdd = sums[2 * i + 1 - odd];
            store(dst + first + i, ofEven + ofOdd);
            store(dst + n - 1 - first - i, ofEven - ofOdd);
        }
    }
    if (odd) store(dst + half, everyFourth(y, 0, n) - everyFourth(y, 2, n));
}

// ---- the passes around an FFT; none works in place ----

// Calls step(i) for the lanes<T> elements from i on, until all from `first` up to `end` had their turn, some twice.
template <class T, class Step>
inline void inVectors(size_t first, size_t end, Step step)
{
    const size_t last = end - lanes<T>;
    for (size_t i = first; i < last; i += lanes<T>) step(i);
    step(last);
}

template <class T>
inline void fold(const T* x, T* folded, size_t n)
{
    inVectors<T>(0, n / 2, [=](size_t i) {
        const Points<T> pairs = loadPoints(x + 2 * i);
        storeVec(folded + i, pairs.re);
        storeVec(folded + n - i - lanes<T>, reversed(pairs.im));
    });
}

template <class T>
inline void unfold(const T* folded, T* x, size_t n)
{
    inVectors<T>(0, n / 2, [=](size_t i) {
        storePoints<T>(x + 2 * i, {loadVec(folded + i), reversed(loadVec(folded + n - i - lanes<T>))});
    });
}

template <class T>
inline Turns<const T> twiddlesOf(const Record<T>& rec)
{
    return {areaAt<T>(&rec, rec.twiddles), dftPoints(size_t(rec.len))};
}

// conj(x) turned by the angles from k upward or downward. It leads from a spectrum to the coefficients k and N - k, and
// back.
template <bool downward = false, class T>
inline Points<T> mirror(Points<T> x, Turns<const T> turns, size_t k)
{
    const auto from = [=](const T* p) { return downward ? reversed(loadVec(p + k - (lanes<T> - 1))) : loadVec(p + k); };
    const Vec<T> cos = from(turns.cos()), sin = from(turns.sin());
    return {x.re * cos + x.im * sin, x.re * sin - x.im * cos};
}

// Between the spectrum of a folded signal, in Perm order, and the coefficients.
template <class T>
inline void toCoefficients(const Record<T>& rec, const T* spectrum, T* y)
{
    const size_t n = size_t(rec.len);
    inVectors<T>(1, n / 2, [=, turns = twiddlesOf(rec)](size_t k) {
        const Points<T> both = mirror(loadPoints(spectrum + 2 * k), turns, k);
        storeVec(y + k, both.re);
        storeVec(y + n - k - (lanes<T> - 1), reversed(both.im));
    });
    store(y, spectrum[0] * rec.normDc);
    store(y + n / 2, spectrum[1] * rec.normDc);
}

template <class T>
inline void fromCoefficients(const Record<T>& rec, const T* y, T* spectrum)
{
    const size_t n = size_t(rec.len);
    spectrum[0] = load(y) * rec.normDc;
    spectrum[1] = load(y + n / 2) * rec.normDc;
    inVectors<T>(1, n / 2, [=, turns = twiddlesOf(rec)](size_t k) {
        const Points<T> both = {loadVec(y + k), reversed(loadVec(y + n - k - (lanes<T> - 1)))};
        storePoints(spectrum + 2 * k, mirror(both, turns, k));
    });
}

// The variants' FFTs differ only in the last bits of the shortest ones, so one serves the records of both.
constexpr int fftVariant = 0;

template <class T>
inline const FftRecord<T>& fftOf(const Record<T>& rec)
{
    return *areaAt<FftRecord<T>>(&rec, rec.inner);
}

// ---- powers of two ----
//
// A real FFT is a complex one of half the length and a pass that recombines the values k and N/2 - k. Where its record
// has a plain table for that pass, the turns are made in the same go.

template <class T>
inline bool hasPlainTable(const FftRecord<T>& inner)
{
    return inner.order > fftMaxRealCodeletOrder<T> && inner.order < firstFactoredRealOrder;
}

template <class T>
void forwardPow2(const Record<T>& rec, const T* src, T* dst, T* work)
{
    const FftRecord<T>& inner = fftOf(rec);
    const size_t n = size_t(rec.len), half = n / 2, back = lanes<T> - 1;
    fold(src, work, n);
    if (!hasPlainTable(inner)) {
        fftSignalToSpectrum<fftVariant>(inner, Spectrum::perm, work, work, work + n);
        return toCoefficients(rec, work, dst);
    }
    fftPoints<fftVariant>(inner, inner.order - 1, fftForward, work, work, work + n);
    const auto* factors = areaAt<Points<T>>(&inner, inner.splitTable);
    const auto turns = twiddlesOf(rec);
    for (size_t k = 1; k <= half / 2; k += lanes<T>) {
        const Mirrored<T> values = recombined<false>(work, half, k, *factors++);
        const Points<T> up = mirror(values.up, turns, k), down = mirror<true>(values.down, turns, half - k);
        storeVec(dst + k, up.re);
        storeVec(dst + n - k - back, reversed(up.im));
        storeVec(dst + half - k - back, reversed(down.re));
        storeVec(dst + half + k, down.im);
    }
    store(dst, (work[0] + work[1]) * rec.normDc);
    store(dst + half, (work[0] - work[1]) * rec.normDc);
}

template <class T>
void inversePow2(const Record<T>& rec, const T* src, T* dst, T* work)
{
    const FftRecord<T>& inner = fftOf(rec);
    const size_t n = size_t(rec.len), half = n / 2, back = lanes<T> - 1;
    if (!hasPlainTable(inner)) {
        fromCoefficients(rec, src, work);
        fftSpectrumToSignal<fftVariant>(inner, Spectrum::perm, work, work, work + n);
        return unfold(work, dst, n);
    }
    const T first = load(src) * rec.normDc, middle = load(src + half) * rec.normDc;
    work[0] = first + middle;
    work[1] = first - middle;
    const auto* factors = areaAt<Points<T>>(&inner, inner.joinTable);
    const auto turns = twiddlesOf(rec);
    for (size_t k = 1; k <= half / 2; k += lanes<T>) {
        const Points<T> up = {loadVec(src + k), reversed(loadVec(src + n - k - back))};
        const Points<T> down = {reversed(loadVec(src + half - k - back)), loadVec(src + half + k)};
        recombined<true>(mirror(up, turns, k), mirror<true>(down, turns, half - k), half, k, *factors++).store(work);
    }
    fftPoints<fftVariant>(inner, inner.order - 1, fftInverse, work, work, work + n);
    unfold(work, dst, n);
}

// ---- other lengths ----
//
// The work buffer starts with chirpLen points, at least twice as many as the DFT has. Their second half is free before
// and after it, and is the work buffer of a DFT that has no chirp.

// The DFT of m points in place, of which those from `count` on are taken as 0.
template <class T>
void dftOf(const Record<T>& rec, T* points, size_t count)
{
    const size_t m = dftPoints(size_t(rec.len)), fftLen = size_t(rec.chirpLen);
    if (!rec.chirp) {
        zeroBytes(points + 2 * count, 2 * (m - count) * sizeof(T));
        return dft::runPath(*areaAt<dft::DftRecord<T>>(&rec, rec.inner), m, fftForward, points + fftLen,
                            dft::asSource(points), points);
    }
    const auto multiply = [&](Offset table, size_t n) {
        map(complexPairs(points), n, ComplexTimes(), complexPairs(areaAt<T>(&rec, table)), complexPairs(points));
    };
    const FftRecord<T>& inner = fftOf(rec);
    multiply(rec.chirp, count);
    zeroBytes(points + 2 * count, 2 * (fftLen - count) * sizeof(T));
    fftPoints<fftVariant>(inner, inner.order, fftForward, points, points, points + 2 * fftLen);
    multiply(rec.chirpSpectrum, fftLen);
    fftPoints<fftVariant>(inner, inner.order, fftInverse, points, points, points + 2 * fftLen);
    multiply(rec.chirp, m);
}

// From the DFT of m points to the spectrum of the 2m reals in them, in Perm order, or back. On the way back the values
// k and m - k change places, so that a second forward DFT brings the reals back.
template <FftDirection dir, class T>
void split(const Record<T>& rec, const T* src, T* dst)
{
    const size_t m = dftPoints(size_t(rec.len));
    const Turns<const T> turns{areaAt<T>(&rec, rec.splitTwiddles), m / 2 + 1};
    dst[0] = src[0] + src[1];
    dst[1] = src[0] - src[1];
    inVectors<T>(1, turns.count, [=](size_t k) {
        constexpr bool back = dir == fftInverse;
        const Vec<T> cos = loadVec(turns.cos() + k), sin = loadVec(turns.sin() + k);
        Mirrored<T> values = recombined<back, T>(src, m, k, {cos, (back ? T(-0.0) : T(0.5)) - sin});
        if (back) std::swap(values.up, values.down);
        values.store(dst);
    });
}

template <class T>
void forwardByDft(const Record<T>& rec, const T* src, T* dst, T* points)
{
    const size_t n = size_t(rec.len);
    T* spectrum = points + rec.chirpLen;
    if (n % 2 == 0) {
        fold(src, points, n);
    } else {
        copyBytes(src, points, n * sizeof(T));
        points[n] = 0;
    }
    dftOf(rec, points, (n + 1) / 2);
    split<fftForward>(rec, points, spectrum);
    if (n % 2 == 0) return toCoefficients(rec, spectrum, dst);
    store(dst, spectrum[0] * rec.normDc);
    inVectors<T>(1, n, [=, turns = twiddlesOf(rec)](size_t k) {
        storeVec(dst + k, mirror(loadPoints(spectrum + 2 * k), turns, k).re);
    });
}

template <class T>
void inverseByDft(const Record<T>& rec, const T* src, T* dst, T* points)
{
    const size_t n = size_t(rec.len);
    T* spectrum = points + rec.chirpLen;
    if (n % 2 == 0) {
        fromCoefficients(rec, src, spectrum);
    } else {
        spectrum[0] = load(src) * rec.normDc;
        spectrum[1] = 0;
        inVectors<T>(1, n, [=, turns = twiddlesOf(rec)](size_t k) {
            const Vec<T> y = loadVec(src + k);
            storePoints<T>(spectrum + 2 * k, {y * loadVec(turns.cos() + k), y * loadVec(turns.sin() + k)});
        });
    }
    split<fftInverse>(rec, spectrum, points);
    dftOf(rec, points, dftPoints(n));
    if (n % 2 == 0)
        unfold(points, dst, n);
    else
        copyBytes(points, dst, n * sizeof(T));
}

// ---- the calls ----

template <FftDirection dir, class T>
ZelStatus transform(const T* src, T* dst, const void* pSpec, Zel8u* pBuffer)
{
    auto* rec = static_cast<const Record<T>*>(pSpec);
    if (!src || !dst) return zelErrNullPtr;
    if (const ZelStatus status = checkRecord(rec, dctKind<T>(dir))) return status;
    if (rec->shortPow2) {
        Short<T>::template run<dir>(src, dst, rec->len);
        return zelOk;
    }
    const WorkBuffer buffer(pBuffer, rec->workSize);
    if (buffer.failed) return zelErrMemAlloc;
    T* work = reinterpret_cast<T*>(buffer.data);
    constexpr bool forward = dir == fftForward;
    if (rec->viaFft)
        (forward ? forwardPow2<T> : inversePow2<T>)(*rec, src, dst, work);
    else if (rec->viaDft)
        (forward ? forwardByDft<T> : inverseByDft<T>)(*rec, src, dst, work);
    else
        (forward ? forwardDirect<T> : inverseDirect<T>)(*rec, src, dst, work);
    return zelOk;
}

template <FftDirection dir>
ZelStatus transformScaled(const Zel16s* src, Zel16s* dst, const void* pSpec, int scaleFactor, Zel8u* pBuffer)
{
    auto* rec = static_cast<const Record<Zel16s>*>(pSpec);
    if (const ZelStatus status = checkRecord(rec, dctKind<Zel16s>(dir), src, dst)) return status;
    if (rec->len == 1) {
        store(dst, scaled<Zel16s, Round::halfUp>(load(src), scaleFactor));
        return zelOk;
    }
    const WorkBuffer buffer(pBuffer, rec->workSize);
    if (buffer.failed) return zelErrMemAlloc;
    auto* floats = reinterpret_cast<Zel32f*>(buffer.data);
    zelsConvert_16s32f(src, floats, rec->len);
    transform<dir>(floats, floats, areaAt<char>(rec, rec->spec32f), reinterpret_cast<Zel8u*>(floats + rec->len));
    return zelsConvert_32f16s_Sfs(floats, dst, rec->len, zelRoundModeNear, scaleFactor);
}

} // namespace

#define DCT(name, inPlace, Spec, T, dir)                                                                               \
    ZelStatus name(const T* pSrc, T* pDst, const Spec* pSpec, Zel8u* pBuffer)                                          \
    {                                                                                                                  \
        return transform<dir>(pSrc, pDst, pSpec, pBuffer);                                                             \
    }                                                                                                                  \
    ZelStatus inPlace(T* pSrcDst, const Spec* pSpec, Zel8u* pBuffer) { return name(pSrcDst, pSrcDst, pSpec, pBuffer); }
#define DCT_SCALED(name, inPlace, Spec, dir)                                                                           \
    ZelStatus name(const Zel16s* pSrc, Zel16s* pDst, const Spec* pSpec, int scaleFactor, Zel8u* pBuffer)               \
    {                                                                                                                  \
        return transformScaled<dir>(pSrc, pDst, pSpec, scaleFactor, pBuffer);                                          \
    }                                                                                                                  \
    ZelStatus inPlace(Zel16s* pSrcDst, const Spec* pSpec, int scaleFactor, Zel8u* pBuffer)                             \
    {                                                                                                                  \
        return name(pSrcDst, pSrcDst, pSpec, scaleFactor, pBuffer);                                                    \
    }

DCT(zelsDCTFwd_32f, zelsDCTFwd_32f_I, ZelsDCTFwdSpec_32f, Zel32f, fftForward)
DCT(zelsDCTInv_32f, zelsDCTInv_32f_I, ZelsDCTInvSpec_32f, Zel32f, fftInverse)
DCT(zelsDCTFwd_64f, zelsDCTFwd_64f_I, ZelsDCTFwdSpec_64f, Zel64f, fftForward)
DCT(zelsDCTInv_64f, zelsDCTInv_64f_I, ZelsDCTInvSpec_64f, Zel64f, fftInverse)
DCT_SCALED(zelsDCTFwd_16s_Sfs, zelsDCTFwd_16s_ISfs, ZelsDCTFwdSpec_16s, fftForward)
DCT_SCALED(zelsDCTInv_16s_Sfs, zelsDCTInv_16s_ISfs, ZelsDCTInvSpec_16s, fftInverse)

} // namespace zel
