// Complex transforms of 1 to 16 and of 32 points, written once for every layout, precision and direction.
//
// Callers see the last bits, so the grouping of every sum and the place of every product are fixed here.
// Where the kinds of data differ, a Form says how.
#pragma once

#include "codelets/circle.h"
#include "codelets/lanes.h"

namespace zel {

// Where a scaled codelet multiplies by the scale. middle: between two stages.
enum class ScaleAt { firstSums, middle, results };

// An eighth of a turn takes sums of two parts, times h, the root of 1/2. Rounded as
enum class Eighth {
    sumFirst,      // (a + b) h
    productsFirst, // a h + b h
    apart,         // h times whole complex inputs first; quarters of a turn wait for the results
};

constexpr bool isPow2Above4(int n) { return n == 8 || n == 16 || n == 32; }

struct Form_C_32fc {
    static constexpr bool centreLast = true; // x[0] enters the sums of an odd length last, otherwise second
    static constexpr Eighth eighth(int n) { return n == 32 ? Eighth::apart : Eighth::sumFirst; }
    static constexpr ScaleAt scaleAt(int n)
    {
        return n == 6 || n == 10 || n == 14 || n == 16 ? ScaleAt::middle : ScaleAt::results;
    }
};
struct Form_C_64fc {
    static constexpr bool centreLast = true;
    static constexpr Eighth eighth(int) { return Eighth::apart; }
    static constexpr ScaleAt scaleAt(int) { return ScaleAt::results; }
};
struct Form_C_32f {
    static constexpr bool centreLast = false;
    static constexpr Eighth eighth(int) { return Eighth::sumFirst; }
    static constexpr ScaleAt scaleAt(int n) { return isPow2Above4(n) ? ScaleAt::results : ScaleAt::firstSums; }
};
struct Form_C_64f : Form_C_32f {
    static constexpr Eighth eighth(int) { return Eighth::apart; }
};
struct Form_C_64_v1 { // both layouts of complex doubles
    static constexpr bool centreLast = false;
    static constexpr Eighth eighth(int) { return Eighth::productsFirst; }
    static constexpr ScaleAt scaleAt(int) { return ScaleAt::firstSums; }
};

// Multiplies by the scale, or by nothing.
template <class T>
struct By {
    static constexpr bool scaled = true;
    T scale;
    template <class V>
    ZEL_INLINE V operator()(V v) const
    {
        return v * scale;
    }
};
struct Keep {
    static constexpr bool scaled = false;
    template <class V>
    ZEL_INLINE V operator()(V v) const
    {
        return v;
    }
};
template <bool Here, class S>
ZEL_INLINE auto scaleIf(S s)
{
    if constexpr (Here)
        return s;
    else
        return Keep();
}

// A transform reads x[0], x[1], ... and writes y[0], y[1], ..., vectors V of one or more complex values. It
// has read everything before it writes, so y may be x. Its first sums and differences go through `first`, and
// so do inputs that skip these.

template <class V, class In, class Out, class S>
ZEL_INLINE void dft2(In x, Out y, S first)
{
    const V a = x[0], b = x[1];
    y[0] = first(a + b);
    y[1] = first(a - b);
}

template <class V, class In, class Out, class S>
ZEL_INLINE void dft4(In x, Out y, S first)
{
    const V a = first(x[0] + x[2]), b = first(x[0] - x[2]);
    const V c = first(x[1] + x[3]), d = turn(first(x[1] - x[3]));
    y[0] = a + c;
    y[1] = b + d;
    y[2] = a - c;
    y[3] = b - d;
}

// N = 3, 5, 7, 11 or 13: mirrored inputs are paired, and every pair of results takes a sum of cosines and a
// sum of sines. SinesTurn, for Packed vectors: the quarter turn of that sum is folded into its products, which saves
// instructions and gives some zeros another sign.
template <int N, bool CentreLast, class V, bool SinesTurn = false, class In, class Out, class S>
ZEL_INLINE void dftOdd(In x, Out y, S first)
{
    using T = typename V::Part;
    constexpr int m = N / 2;
    const V centre = first(x[0]);
    V a[m + 1], b[m + 1];
    unroll<m>([&](auto i) {
        constexpr int j = i + 1;
        a[j] = first(x[j] + x[N - j]);
        b[j] = first(x[j] - x[N - j]);
        if constexpr (SinesTurn) b[j].v = swapParts(b[j].v);
    });
    const auto times = [](V v, double sine) {
        if constexpr (SinesTurn)
            return V{v.v * (V::signs() * T(sine))};
        else
            return v * T(sine);
    };
    V sum = CentreLast ? a[1] : centre + a[1];
    unroll<m - 1>([&](auto i) { sum = sum + a[i + 2]; });
    y[0] = CentreLast ? sum + centre : sum;
    unroll<m>([&](auto i) {
        constexpr int k = i + 1;
        V p = a[1] * T(nth<N>(k).c), q = times(b[1], nth<N>(k).s);
        if (!CentreLast) p = p + centre;
        unroll<m - 1>([&](auto l) {
            constexpr int j = l + 2;
            p = p + a[j] * T(nth<N>(j * k).c);
            constexpr double sine = nth<N>(j * k).s;
            q = SinesTurn && sine < 0 ? q - times(b[j], -sine) : q + times(b[j], sine); // half as many constants
        });
        if (CentreLast) p = p + centre;
        if (!SinesTurn) q = turn(q);
        y[k] = p + q;
        y[N - k] = p - q;
    });
}

template <int N, bool CentreLast, class V, bool SinesTurn = false, class In, class Out, class S>
ZEL_INLINE void dftShort(In x, Out y, S first)
{
    if constexpr (N == 2)
        dft2<V>(x, y, first);
    else if constexpr (N == 4)
        dft4<V>(x, y, first);
    else
        dftOdd<N, CentreLast, V, SinesTurn>(x, y, first);
}

constexpr int withRemainders(int p, int a, int q, int b)
{
    int k = 0;
    while (k % p != a || k % q != b) k++;
    return k;
}

// N = P Q without a common factor: no twiddles between the two stages.
template <int P, int Q, bool CentreLast, class V, bool SinesTurn = false, class In, class Out, class S, class M>
ZEL_INLINE void dftCoprime(In x, Out y, S first, M middle)
{
    V u[Q][P];
    unroll<Q>([&](auto g) {
        unroll<P>([&](auto j) { u[g][j] = x[(P * g + Q * j) % (P * Q)]; });
        dftShort<P, CentreLast || (S::scaled && g > 0), V, SinesTurn>(u[g], u[g], first);
    });
    unroll<P>([&](auto k) {
        V v[Q];
        unroll<Q>([&](auto g) { v[g] = middle(u[g][k]); });
        dftShort<Q, CentreLast, V>(v, v, Keep());
        unroll<Q>([&](auto g) { y[withRemainders(P, k, Q, g)] = v[g]; });
    });
}

template <class V, class In, class Out, class S>
ZEL_INLINE void dft9(In x, Out y, S first)
{
    using T = typename V::Part;
    V u[3][3];
    unroll<3>([&](auto n) {
        unroll<3>([&](auto j) { u[n][j] = x[n + 3 * j]; });
        dftOdd<3, true, V>(u[n], u[n], first);
    });
    unroll<3>([&](auto k) {
        V v[3] = {u[0][k], u[1][k], u[2][k]};
        if constexpr (k > 0) {
            unroll<2>([&](auto i) {
                constexpr int e = (i + 1) * k;
                v[i + 1] = twiddle(v[i + 1], {T(nths<9>[e].c)}, {T(nths<9>[e].s)});
            });
        }
        dftOdd<3, true, V>(v, v, Keep());
        unroll<3>([&](auto j) { y[k + 3 * j] = v[j]; });
    });
}

// The results 1, 3, 5 and 7 of eight points, from the differences x[j] - x[j + 4].
template <Eighth E, class V>
ZEL_INLINE void oddOfEight(V* x)
{
    constexpr auto h = typename V::Part(halfRoot);
    if constexpr (E == Eighth::apart) {
        const V a = x[1] * h, b = x[3] * h;
        const V p = x[0] + (a - b), q = x[0] - (a - b);
        const V r = turn(x[2] + (a + b)), s = turn(x[2] - (a + b));
        x[0] = p + r;
        x[1] = q - s;
        x[2] = q + s;
        x[3] = p - r;
    } else {
        const V p = x[0] + turn(x[2]), q = x[0] - turn(x[2]);
        V r = x[1] + turn(x[3]), s = x[1] - turn(x[3]);
        if constexpr (E == Eighth::sumFirst) {
            r = (r + turn(r)) * h;
            s = (s - turn(s)) * -h;
        } else {
            r = r * h;
            r = r + turn(r);
            s = s * -h;
            s = s - turn(s);
        }
        x[0] = p + r;
        x[1] = q + s;
        x[2] = p - r;
        x[3] = q - s;
    }
}

template <Eighth E, class V, class In, class Out, class S>
ZEL_INLINE void dft8(In x, Out y, S first)
{
    V a[4], b[4];
    unroll<4>([&](auto j) {
        a[j] = first(x[j] + x[j + 4]);
        b[j] = first(x[j] - x[j + 4]);
    });
    dft4<V>(a, a, Keep());
    unroll<4>([&](auto k) { y[2 * k] = a[k]; });
    oddOfEight<E>(b);
    unroll<4>([&](auto k) { y[2 * k + 1] = b[k]; });
}

// Four and eight points in vectors of two.
template <class V, class In, class Out, class S>
ZEL_INLINE void dft4Pairs(In x, Out y, S first)
{
    const V a = first(x[0] + x[1]), b = first(x[0] - x[1]);
    const V even = lows(a, b), odd = highs(a, b), turned = lowHigh(odd, turn(odd));
    y[0] = even + turned;
    y[1] = even - turned;
}
template <class V, class In, class Out>
ZEL_INLINE void dft8Pairs(In x, Out y)
{
    constexpr float h = float(halfRoot);
    const V a = x[0] + x[2], b = x[1] + x[3], c = x[0] - x[2], d = turn(x[1] - x[3]);
    const V p = highs(a + b, c + d), q = highs(a - b, c - d), t = turn(q);
    const V even0 = lows(a + b, c + d), odd0 = lowHigh(p, (p + turn(p)) * h);
    const V even2 = lows(a - b, c - d), odd2 = lowHigh(t, (q - t) * -h);
    y[0] = even0 + odd0;
    y[1] = even2 + odd2;
    y[2] = even0 - odd0;
    y[3] = even2 - odd2;
}

// Sixteen points with the eighths apart. Here too, quarters of a turn wait until the results are formed.
template <class V, class In, class Out>
ZEL_INLINE void dft16Apart(In x, Out y)
{
    using T = typename V::Part;
    V a[4], b[4], f[4], g[4];
    unroll<4>([&](auto j) {
        const V sum = x[j] + x[j + 8], sum2 = x[j + 12] + x[j + 4];
        f[j] = x[j] - x[j + 8];
        g[j] = x[j + 12] - x[j + 4];
        a[j] = sum + sum2;
        b[j] = sum - sum2;
    });
    dft4<V>(a, a, Keep());
    unroll<4>([&](auto k) { y[4 * k] = a[k]; });
    oddOfEight<Eighth::apart>(b);
    unroll<4>([&](auto k) { y[4 * k + 2] = b[k]; });

    constexpr T c = T(thirtySecond(2).c), s = T(thirtySecond(2).s), h = T(halfRoot);
    const auto put = [&](int k, V re, V im) {
        im = turn(im);
        y[k] = re - im;
        y[16 - k] = re + im;
    };
    const V f2 = f[2] * h, g2 = g[2] * h;
    const V f1 = f[1] * c + g[1] * s, g1 = g[1] * c - f[1] * s;
    const V f3 = f[3] * s + g[3] * c, g3 = g[3] * s - f[3] * c;
    const V p = f[0] + (g2 + f2), q = f[0] - (g2 + f2), t = g[0] + (g2 - f2), u = g[0] - (g2 - f2);
    put(1, p + (f1 + f3), t + (g1 + g3));
    put(7, p - (f1 + f3), (g1 + g3) - t);
    put(5, q + (g1 - g3), u + (f3 - f1));
    put(3, q - (g1 - g3), (f3 - f1) - u);
}

// Row `Row` of the columns from `Column` on, times exp(-2 pi i row column / N).
template <int N, Eighth E, int Row, int Column, class V>
ZEL_INLINE V twiddleRow(V v)
{
    using T = typename V::Part;
    constexpr int step = 32 / N * Row, e = step * Column;
    if constexpr (V::width == 4) {
        constexpr Angle a = thirtySecond(e), b = thirtySecond(e + step), c = thirtySecond(e + 2 * step),
                        d = thirtySecond(e + 3 * step);
        return twiddle(v, {T(a.c), T(b.c), T(c.c), T(d.c)}, {T(a.s), T(b.s), T(c.s), T(d.s)});
    } else if constexpr (V::width == 2) {
        constexpr Angle a = thirtySecond(e), b = thirtySecond(e + step);
        return twiddle(v, {T(a.c), T(b.c)}, {T(a.s), T(b.s)});
    } else if constexpr (e == 0) {
        return v;
    } else if constexpr (e == 8) {
        return turn(v);
    } else if constexpr (E == Eighth::productsFirst && e == 4) {
        return (v + turn(v)) * T(halfRoot);
    } else if constexpr (E == Eighth::productsFirst && e == 12) {
        return (v - turn(v)) * T(-halfRoot);
    } else {
        return twiddle(v, {T(thirtySecond(e).c)}, {T(thirtySecond(e).s)});
    }
}

// N = 4 M, M = 4 or 8. A vector of several values holds neighbours, at first of the M columns, then of the
// rows.
template <int M, Eighth E, class V, class In, class Out, class S, class Mid>
ZEL_INLINE void dft4xM(In x, Out y, S first, Mid middle)
{
    constexpr int width = V::width, groups = M / width, bands = 4 / width;
    V z[bands][M];
    unroll<groups>([&](auto g) {
        V r[4] = {x[g], x[g + groups], x[g + 2 * groups], x[g + 3 * groups]};
        dft4<V>(r, r, first);
        // In pairs, column 0 is kept out of the products: an infinite x[0] would turn into NaNs.
        constexpr bool pairs = width == 2 && g == 0;
        if constexpr (!pairs) unroll<3>([&](auto i) { r[i + 1] = twiddleRow<4 * M, E, i + 1, g * width>(r[i + 1]); });
        transpose(r);
        if constexpr (pairs) {
            r[2] = twiddleRow<4 * M, E, 1, 0>(r[2]);
            r[3] = twiddleRow<4 * M, E, 1, 2>(r[3]);
        }
        unroll<4>([&](auto i) { z[i % bands][g * width + i / bands] = r[i]; });
    });
    unroll<bands>([&](auto b) {
        const auto out = indexed([&](int k) -> decltype(auto) { return y[k * bands + b]; });
        if constexpr (M == 4)
            dft4<V>(z[b], out, middle);
        else
            dft8<E, V>(z[b], out, middle);
    });
}

// The transform of N points under a Form, but for a scale that waits for the results.
template <int N, class Form, class V, class In, class Out, class S>
ZEL_INLINE void dftInForm(In x, Out y, S scale)
{
    constexpr Eighth e = Form::eighth(N);
    const auto first = scaleIf<Form::scaleAt(N) == ScaleAt::firstSums>(scale);
    const auto middle = scaleIf<Form::scaleAt(N) == ScaleAt::middle>(scale);
    if constexpr (N == 1)
        y[0] = first(x[0]);
    else if constexpr (N == 4 && V::width == 2)
        dft4Pairs<V>(x, y, first);
    else if constexpr (N == 8 && V::width == 2)
        dft8Pairs<V>(x, y);
    else if constexpr (N == 6 || N == 10 || N == 14)
        dftCoprime<N / 2, 2, Form::centreLast, V>(x, y, first, middle);
    else if constexpr (N == 12)
        dftCoprime<3, 4, Form::centreLast, V>(x, y, first, middle);
    else if constexpr (N == 15)
        dftCoprime<5, 3, Form::centreLast, V>(x, y, first, middle);
    else if constexpr (N == 9)
        dft9<V>(x, y, first);
    else if constexpr (N == 8)
        dft8<e, V>(x, y, first);
    else if constexpr (N == 16 && e == Eighth::apart)
        dft16Apart<V>(x, y);
    else if constexpr (N == 16 || N == 32)
        dft4xM<N / 4, e, V>(x, y, first, middle);
    else
        dftShort<N, Form::centreLast, V>(x, y, first);
}

inline Keep scaleBy() { return {}; }
template <class T>
inline By<T> scaleBy(T scale)
{
    return {scale};
}

// Callers' vectors are loaded and stored where the transform needs them: that leaves more registers to it.

template <int N, class Form, class V, class E, class... Scale>
ZEL_INLINE void runInterleaved(const E* src, E* dst, Scale... scale)
{
    using T = typename V::Part;
    const auto s = scaleBy(scale...);
    const auto last = scaleIf<Form::scaleAt(N) == ScaleAt::results>(s);
    const auto x = indexed([=](int i) { return V::load(reinterpret_cast<const T*>(src + i * V::width)); });
    const auto y =
        indexed([=](int i) { return assigned([=](V v) { last(v).store(reinterpret_cast<T*>(dst + i * V::width)); }); });
    dftInForm<N, Form, V>(x, y, s);
}

// Forward only: the inverse is the same with real and imaginary parts exchanged.
template <int N, class Form, class V, class T, class... Scale>
__attribute__((noinline, flatten)) void runSplit(const T* srcRe, const T* srcIm, T* dstRe, T* dstIm, Scale... scale)
{
    const auto s = scaleBy(scale...);
    const auto last = scaleIf<Form::scaleAt(N) == ScaleAt::results>(s);
    if constexpr (V::width == 2) {
        V x[N / 2];
        unroll<N / 4>([&](auto i) { zip(x + 2 * i, srcRe + 4 * i, srcIm + 4 * i); });
        dftInForm<N, Form, V>(x, x, s);
        unroll<N / 2>([&](auto i) { x[i] = last(x[i]); });
        unroll<N / 4>([&](auto i) { unzip(x + 2 * i, dstRe + 4 * i, dstIm + 4 * i); });
    } else {
        const auto x = indexed([=](int i) { return V::load(srcRe + i * V::width, srcIm + i * V::width); });
        const auto y = indexed(
            [=](int i) { return assigned([=](V v) { last(v).store(dstRe + i * V::width, dstIm + i * V::width); }); });
        dftInForm<N, Form, V>(x, y, s);
    }
}

} // namespace zel
