// The Bartlett window and the windows made of cosines: Hamming, Hann and Blackman.
#include <algorithm>

#include "gen/weigh.h"
#include "zelsp/window.h"

namespace zel {
namespace {

using namespace gen;

// Where a window's ends are 0 whatever the samples are, infinite ones too.
template <class T>
ZelStatus clearEnds(T* dst, int len)
{
    store(dst, T{});
    store(dst + len - 1, T{});
    return zelOk;
}

// The window 0, 1, 0.
template <class T>
ZelStatus centreOfThree(const T* src, T* dst)
{
    keep(src + 1, dst + 1, 1);
    return clearEnds(dst, 3);
}

// ---- Bartlett ----

// Weights that grow by `step` from pair to pair. They are running sums, `sums` of them taking turns, and their rounding
// errors show in the results.
template <class R, int sums>
class RunningSums {
public:
    explicit RunningSums(R step) : step(step)
    {
        R first[4];
        for (int j = 0; j < 4; ++j) first[j] = j < sums ? R(j) * step : first[j - sums] + sums * step;
        weights = four(first);
    }

    Four<R> next()
    {
        const Four<R> now = weights;
        for (int j = 0; j < 4; j += sums) weights = weights + sums * step;
        return now;
    }

    Rest rest(int) const
    {
        const Rest now = restOf(weights);
        if (std::is_same_v<R, double>) return now;
        return {{now.weight[0], now.weight[0] + step, now.weight[0] + step + step}, 0};
    }

private:
    R step;
    Four<R> weights;
};

template <class T>
ZelStatus bartlett(const T* src, T* dst, int len)
{
    if (len < 3) return zelErrSize;
    if (len == 3) return centreOfThree(src, dst);
    using R = Precision<T>;
    const R step = R(2.0 / (len - 1));
    if constexpr (std::is_same_v<Part<T>, Zel32f>) {
        // Sums of a float in double precision are exact, however many take turns.
        if (len / 2 > 640) return weigh(src, dst, len, RunningSums<double, 4>(step));
    }
    return weigh(src, dst, len, RunningSums<R, lanes<R> / parts<T>>(step));
}

// ---- windows of cosines ----
//
// A shape makes the weight of pair k from y[k] = amplitude * cos(k * angle), which comes from the recurrence
// y[k + s] = 2 cos(s * angle) y[k] - y[k - s], for a stride s. A shape's weight<R>(y) takes one number or a vector of
// precision R. The other members are for the 16-bit windows.

template <class T>
struct RaisedCosine {
    double amplitude, level;

    template <class R, class V>
    V weight(V y) const
    {
        return R(level) - y;
    }

    static constexpr int restartEvery = 176 / parts<T>;
    static constexpr bool leftoversInSingle = false;
    double leftoverWeight(float y) const { return double(float(level)) - y; }
};

template <class T>
struct Blackman {
    static constexpr double amplitude = 0.5;
    Precision<T> alpha;

    template <class R, class V>
    V weight(V y) const
    {
        return (R(alpha) + R(0.5)) - y - 4 * R(alpha) * y * y;
    }

    static constexpr int restartEvery = parts<T> == 1 ? 120 : 56;
    static constexpr bool leftoversInSingle = true;
    double leftoverWeight(float y) const { return weight<double>(double(y)); }
};

struct ScaledBlackman : Blackman<Zel16s> {
    float factor;

    template <class R, class V>
    V weight(V y) const
    {
        return Blackman::weight<R>(y) * factor;
    }

    static constexpr int restartEvery = 16; // the factor may magnify the drift
    double leftoverWeight(float y) const { return weight<float>(y); }
};

// Fills y with the cosines from `now` on, `before` being the one in front of it.
template <class R, size_t count>
void seed(R (&y)[count], double before, double now, double twoCos)
{
    for (R& cosine : y) {
        cosine = R(now);
        const double after = twoCos * now - before;
        before = now, now = after;
    }
}

// For floating-point elements: cosines in double precision, weights in precision R. With a stride of 8, no step waits
// for the one before it, and there are few steps to gather errors.
template <class R, class Shape>
class PreciseCosines {
public:
    PreciseCosines(Shape shape, int len) : shape(shape)
    {
        const double angle = twoPi / (len - 1), cosine = cos(angle);
        double y[16];
        seed(y, shape.amplitude * cosine, shape.amplitude, 2 * cosine);
        first = four(y), second = four(y + 4), third = four(y + 8), fourth = four(y + 12);
        twoCosStride = len / 2 > 16 ? 2 * cos(8 * angle) : 0; // the seeds are enough for a short window
    }

    Four<R> next()
    {
        const Double4 y = first;
        first = second, second = third, third = fourth, fourth = second * twoCosStride - y;
        const Double4 w = {shape.template weight<double>(y.low), shape.template weight<double>(y.high)};
        if constexpr (std::is_same_v<R, float>)
            return toFloats(w);
        else
            return w;
    }

    Rest rest(int) { return restOf(next()); }

private:
    Shape shape;
    double twoCosStride;
    Double4 first, second, third, fourth; // the next 16 cosines
};

// For 16-bit elements: all in single precision, with a stride of 4 or 2. That drifts by enough to show in the results,
// so the recurrence starts afresh from time to time.
template <int stride, class Shape>
class QuickCosines {
public:
    QuickCosines(Shape shape, int len)
        : shape(shape), angle(twoPi / (len - 1)), twoCos(2 * cos(angle)), twoCosStride(float(2 * cos(stride * angle)))
    {
        start(shape.amplitude * (twoCos / 2), float(shape.amplitude));
    }

    Float4 next()
    {
        restartIfDue();
        done += 4;
        return shape.template weight<float>(nextCosines());
    }

    // What doesn't fill a stride is left over, and no reason for a restart.
    Rest rest(int count)
    {
        const int whole = count / stride * stride;
        if (whole > 0) restartIfDue();
        const Float4 y = nextCosines();
        Rest rest = restOf(shape.template weight<float>(y));
        for (int j = whole; j < count; ++j) rest.weight[j] = shape.leftoverWeight(y[j]);
        if (!Shape::leftoversInSingle) rest.inSingle = whole;
        return rest;
    }

private:
    void start(double before, double now)
    {
        float y[2 * stride];
        seed(y, before, now, twoCos);
        for (int j = 0; j < 4; ++j) row[j] = y[j % stride], nextRow[j] = y[stride + j % stride];
    }

    void restartIfDue()
    {
        if (__builtin_expect(done != nextRestart, 1)) return;
        nextRestart += Shape::restartEvery;
        start(shape.amplitude * cos((done - 1) * angle), shape.amplitude * cos(done * angle));
    }

    Float4 nextCosines()
    {
        const Float4 y = stride == 4 ? row : Float4(_mm_movelh_ps(row, nextRow));
        for (int j = 0; j < 4; j += stride) {
            const Float4 after = twoCosStride * nextRow - row;
            row = nextRow, nextRow = after;
        }
        return y;
    }

    Shape shape;
    double angle, twoCos;
    float twoCosStride;
    int done = 0, nextRestart = Shape::restartEvery; // in pairs
    Float4 row{}, nextRow{};                         // each with `stride` cosines in its first lanes
};

template <class T, class Shape>
ZelStatus cosineWindow(const T* src, T* dst, int len, Shape shape)
{
    if (len < 3) return zelErrSize;
    if constexpr (std::is_integral_v<Part<T>>)
        return weigh(src, dst, len, QuickCosines<4 / parts<T>, Shape>(shape, len));
    else
        return weigh(src, dst, len, PreciseCosines<Part<T>, Shape>(shape, len));
}

template <class T>
ZelStatus hamming(const T* src, T* dst, int len)
{
    return cosineWindow(src, dst, len, RaisedCosine<T>{0.46, 0.54});
}

template <class T>
ZelStatus hann(const T* src, T* dst, int len)
{
    if (len == 3 && !std::is_same_v<Part<T>, Zel64f>) return centreOfThree(src, dst);
    return cosineWindow(src, dst, len, RaisedCosine<T>{0.5, 0.5});
}

template <class T>
ZelStatus blackman(const T* src, T* dst, int len, Precision<T> alpha)
{
    if (len == 3) return centreOfThree(src, dst);
    if (ZelStatus status = cosineWindow(src, dst, len, Blackman<T>{alpha})) return status;
    return std::is_same_v<Part<T>, Zel32f> ? clearEnds(dst, len) : zelOk;
}

template <class T>
ZelStatus standardBlackman(const T* src, T* dst, int len)
{
    return blackman(src, dst, len, Precision<T>(-0.16));
}

template <class T>
ZelStatus optimalBlackman(const T* src, T* dst, int len)
{
    if (len < 4) return zelErrSize; // before the pointers, unlike everywhere else
    if (ZelStatus status = check(len, src, dst)) return status;
    const double root = 0.5 / cos(pi / (len - 1));
    return blackman(src, dst, len, Precision<T>(-root * root));
}

template <class T>
ZelStatus blackmanQ15(const T* src, T* dst, int len, Zel32s alphaQ15)
{
    return blackman(src, dst, len, float(fromQ15(alphaQ15)));
}

} // namespace

ZelStatus zelsWinBlackmanQ15_16s_ISfs(Zel16s* pSrcDst, int len, Zel32s alphaQ15, int scaleFactor)
{
    if (!pSrcDst) return zelErrNullPtr;
    if (len < 3) return zelErrSize;
    // Beyond these limits no result changes any more; within them no product overflows, and 0 stays 0.
    const double factor = powerOfTwo(-std::clamp(scaleFactor, -90, 200));
    Zel16s* centre = pSrcDst + len / 2;
    if (len == 3) {
        store(centre, roundedAway<Zel16s>(load(centre) * factor));
        return clearEnds(pSrcDst, len);
    }
    if (len % 2) store(centre, roundedAsSet<Zel16s>(load(centre) * float(factor)));
    return cosineWindow(pSrcDst, pSrcDst, len, ScaledBlackman{{float(fromQ15(alphaQ15))}, float(factor)});
}

#define OPTIMAL_BLACKMAN(name, inPlace, T)                                                                             \
    ZelStatus name(const T* pSrc, T* pDst, int len) { return optimalBlackman(pSrc, pDst, len); }                       \
    ZelStatus inPlace(T* pSrcDst, int len) { return name(pSrcDst, pSrcDst, len); }

UNARY(zelsWinBartlett_16s, zelsWinBartlett_16s_I, Zel16s, bartlett)
UNARY(zelsWinBartlett_16sc, zelsWinBartlett_16sc_I, Zel16sc, bartlett)
UNARY(zelsWinBartlett_32f, zelsWinBartlett_32f_I, Zel32f, bartlett)
UNARY(zelsWinBartlett_32fc, zelsWinBartlett_32fc_I, Zel32fc, bartlett)
UNARY(zelsWinBartlett_64f, zelsWinBartlett_64f_I, Zel64f, bartlett)
UNARY(zelsWinBartlett_64fc, zelsWinBartlett_64fc_I, Zel64fc, bartlett)

UNARY(zelsWinHamming_16s, zelsWinHamming_16s_I, Zel16s, hamming)
UNARY(zelsWinHamming_16sc, zelsWinHamming_16sc_I, Zel16sc, hamming)
UNARY(zelsWinHamming_32f, zelsWinHamming_32f_I, Zel32f, hamming)
UNARY(zelsWinHamming_32fc, zelsWinHamming_32fc_I, Zel32fc, hamming)
UNARY(zelsWinHamming_64f, zelsWinHamming_64f_I, Zel64f, hamming)
UNARY(zelsWinHamming_64fc, zelsWinHamming_64fc_I, Zel64fc, hamming)

UNARY(zelsWinHann_16s, zelsWinHann_16s_I, Zel16s, hann)
UNARY(zelsWinHann_16sc, zelsWinHann_16sc_I, Zel16sc, hann)
UNARY(zelsWinHann_32f, zelsWinHann_32f_I, Zel32f, hann)
UNARY(zelsWinHann_32fc, zelsWinHann_32fc_I, Zel32fc, hann)
UNARY(zelsWinHann_64f, zelsWinHann_64f_I, Zel64f, hann)
UNARY(zelsWinHann_64fc, zelsWinHann_64fc_I, Zel64fc, hann)

UNARY_WITH(zelsWinBlackman_16s, zelsWinBlackman_16s_I, Zel16s, Zel32f, blackman)
UNARY_WITH(zelsWinBlackman_16sc, zelsWinBlackman_16sc_I, Zel16sc, Zel32f, blackman)
UNARY_WITH(zelsWinBlackman_32f, zelsWinBlackman_32f_I, Zel32f, Zel32f, blackman)
UNARY_WITH(zelsWinBlackman_32fc, zelsWinBlackman_32fc_I, Zel32fc, Zel32f, blackman)
UNARY_WITH(zelsWinBlackman_64f, zelsWinBlackman_64f_I, Zel64f, Zel64f, blackman)
UNARY_WITH(zelsWinBlackman_64fc, zelsWinBlackman_64fc_I, Zel64fc, Zel64f, blackman)
UNARY_WITH(zelsWinBlackmanQ15_16s, zelsWinBlackmanQ15_16s_I, Zel16s, Zel32s, blackmanQ15)
UNARY_WITH(zelsWinBlackmanQ15_16sc, zelsWinBlackmanQ15_16sc_I, Zel16sc, Zel32s, blackmanQ15)

UNARY(zelsWinBlackmanStd_16s, zelsWinBlackmanStd_16s_I, Zel16s, standardBlackman)
UNARY(zelsWinBlackmanStd_16sc, zelsWinBlackmanStd_16sc_I, Zel16sc, standardBlackman)
UNARY(zelsWinBlackmanStd_32f, zelsWinBlackmanStd_32f_I, Zel32f, standardBlackman)
UNARY(zelsWinBlackmanStd_32fc, zelsWinBlackmanStd_32fc_I, Zel32fc, standardBlackman)
UNARY(zelsWinBlackmanStd_64f, zelsWinBlackmanStd_64f_I, Zel64f, standardBlackman)
UNARY(zelsWinBlackmanStd_64fc, zelsWinBlackmanStd_64fc_I, Zel64fc, standardBlackman)

OPTIMAL_BLACKMAN(zelsWinBlackmanOpt_16s, zelsWinBlackmanOpt_16s_I, Zel16s)
OPTIMAL_BLACKMAN(zelsWinBlackmanOpt_16sc, zelsWinBlackmanOpt_16sc_I, Zel16sc)
OPTIMAL_BLACKMAN(zelsWinBlackmanOpt_32f, zelsWinBlackmanOpt_32f_I, Zel32f)
OPTIMAL_BLACKMAN(zelsWinBlackmanOpt_32fc, zelsWinBlackmanOpt_32fc_I, Zel32fc)
OPTIMAL_BLACKMAN(zelsWinBlackmanOpt_64f, zelsWinBlackmanOpt_64f_I, Zel64f)
OPTIMAL_BLACKMAN(zelsWinBlackmanOpt_64fc, zelsWinBlackmanOpt_64fc_I, Zel64fc)

} // namespace zel
