// Transforms of 1 to 16 reals and of 32 doubles, and back. A spectrum is X0, X[N/2] if N is even, then Re X1,
// Im X1, Re X2, Im X2, ... Callers see the last bits and the signs of zeros: the formulas stay as they are
// grouped. A scaled codelet applies `first` to its first sums and differences, and to inputs that skip these.
#pragma once

#include "codelets/complex.h"

namespace zel {

template <class T>
ZEL_INLINE T twice(T v)
{
    return v + v;
}

// The k-th value starts behind the lone reals: for even N these are X0 and X[N/2], for odd N just
// X0. So reAt<8>(3) is 6 and reAt<9>(3) is 5. k starts at 1; with odd N, k = 0 would give -1.
template <int N>
constexpr int reAt(int k)
{
    return 2 * k - N % 2;
}
template <int N>
constexpr int imAt(int k)
{
    return reAt<N>(k) + 1;
}

// P = 3, 5, 7, 11 or 13 reals. LeadLast: u[0] enters the sums last, not first.
template <int P, class T, bool LeadLast = false, class In, class Out, class S>
ZEL_INLINE void forwardOdd(In u, Out y, S first)
{
    // With real input, u[k] and u[P - k] share a cosine and have opposite sines, so real parts
    // need only the sums a[k] and imaginary parts only the differences b[k]. For P = 5 the pairs
    // are u[1], u[4] and u[2], u[3]. Index 0 of a and b stays unused.
    constexpr int m = P / 2;
    // The lead and the pairs are read completely before y[0] is written. Callers such as forward6
    // pass one array as both u and y, so a store moved up would spoil inputs still to be read.
    const T lead = first(u[0]);
    T a[m + 1], b[m + 1];
    unroll<m>([&](auto i) {
        constexpr int k = i + 1;
        a[k] = first(u[k] + u[P - k]);
        b[k] = first(u[k] - u[P - k]);
    });
    // Adds the terms from k = 1 upwards. Where the lead joins changes only the rounding, but that
    // is visible in the last bits, so both orders are kept.
    const auto sum = [&](auto term) {
        T s = LeadLast ? term(std::integral_constant<int, 1>()) : lead + term(std::integral_constant<int, 1>());
        unroll<m - 1>([&](auto i) { s = s + term(std::integral_constant<int, i + 2>()); });
        return LeadLast ? s + lead : s;
    };
    y[0] = sum([&](auto k) { return a[k]; });
    unroll<m>([&](auto i) {
        constexpr int j = i + 1;
        // j * k runs past P, up to 36 for P = 13, so nth has to accept indices of more than one
        // turn.
        y[reAt<P>(j)] = sum([&](auto k) { return a[k] * T(nth<P>(j * k).c); });
        // The forward exponent is negative, hence the negated sines. The lead has no part in this
        // sum, because a single real adds nothing to an imaginary part.
        T im = b[1] * T(-nth<P>(j).s);
        unroll<m - 1>([&](auto l) { im = im + b[l + 2] * T(-nth<P>(j * (l + 2)).s); });
        y[imAt<P>(j)] = im;
    });
}

// Without a scale the inputs 1, 2, 3, 4 give a = 4, b = 6, c = -2, d = 2, so y becomes 10, -2, -2,
// 2: X0, X2, then X1 = -2 + 2i. Taking d as x[3] - x[1] puts the sign of Im X1 into the
// subtraction.
template <class T, class In, class Out, class S>
ZEL_INLINE void forward4(In x, Out y, S first)
{
    const T a = first(x[0] + x[2]), b = first(x[1] + x[3]), c = first(x[0] - x[2]), d = first(x[3] - x[1]);
    y[0] = a + b;
    y[1] = a - b;
    y[2] = c;
    y[3] = d;
}

// The sums p of inputs four apart give the even bins X0, X2 and X4; the differences q give X1 and
// X3. Only q[1] and q[3] meet a factor other than 1 or -1.
template <class T, class In, class Out, class S>
ZEL_INLINE void forward8(In x, Out y, S first)
{
    T p[4], q[4];
    unroll<4>([&](auto r) {
        p[r] = first(x[r] + x[r + 4]);
        q[r] = first(x[r] - x[r + 4]);
    });
    // v already contains the minus sign of the imaginary part, so Im X1 is v - q[2] and Im X3 is
    // q[2] + v.
    const T t = (q[1] - q[3]) * T(halfRoot), v = (q[1] + q[3]) * T(-halfRoot);
    y[0] = (p[0] + p[2]) + (p[1] + p[3]);
    y[1] = (p[0] + p[2]) - (p[1] + p[3]);
    y[2] = q[0] + t;
    y[3] = v - q[2];
    y[4] = p[0] - p[2];
    // Subtracting from 0 is not the same as negating: if the difference is +0, this gives +0 where
    // a unary minus would give -0.
    y[5] = 0 - (p[1] - p[3]);
    y[6] = q[0] - t;
    y[7] = q[2] + v;
}

// A step of four over the inputs r, r + 4, r + 8, r + 12, then one over r. a[r] leads to X0, X4
// and X8, b[r] to X2 and X6, and the complex value f[r] + i h[r] to the odd bins.
template <class T, class In, class Out, class S>
ZEL_INLINE void forward16(In x, Out y, S first)
{
    constexpr T k = T(halfRoot), c = T(thirtySecond(2).c), s = T(thirtySecond(2).s);
    T a[4], b[4], f[4], h[4];
    unroll<4>([&](auto r) {
        const T e = first(x[r] + x[r + 8]), g = first(x[r + 12] + x[r + 4]);
        f[r] = first(x[r] - x[r + 8]);
        // x[r + 12] comes first so that h is the imaginary part itself, with its sign already
        // right.
        h[r] = first(x[r + 12] - x[r + 4]);
        a[r] = e + g;
        b[r] = e - g;
    });
    y[0] = (a[0] + a[2]) + (a[1] + a[3]);
    y[1] = (a[0] + a[2]) - (a[1] + a[3]);
    y[8] = a[0] - a[2];
    y[9] = a[3] - a[1];

    const T u = b[1] * k, w = b[3] * -k;
    y[4] = (u + w) + b[0];
    y[5] = (w - u) - b[2];
    y[12] = b[0] - (u + w);
    y[13] = (w - u) + b[2];

    // Turns f[r] + i h[r] by r sixteenths of a circle. For r = 3 the angle is 67.5 degrees, whose
    // cosine is the sine of 22.5 degrees, so c and s trade places.
    const T re1 = f[1] * c + h[1] * s, im1 = f[1] * -s + h[1] * c;
    const T re2 = (f[2] + h[2]) * k, im2 = (h[2] - f[2]) * k;
    const T re3 = f[3] * s + h[3] * c, im3 = f[3] * -c + h[3] * s;
    const T p1 = f[0] + re2, p2 = f[0] - re2, q1 = h[0] + im2, q2 = h[0] - im2;
    const T r1 = re1 + re3, r2 = re3 - re1, j1 = im1 - im3, j2 = im1 + im3;
    // The last step of four yields bins 1, 5, 9 and 13. Bins 9 and 13 lie in the upper half and
    // are stored as their mirror images X7 and X3, with the imaginary part negated; that is why
    // y[7] and y[15] have their operands the other way round.
    y[2] = p1 + r1;
    y[3] = q1 + j2;
    y[6] = p2 - j1;
    y[7] = r2 - q2;
    y[10] = p2 + j1;
    y[11] = r2 + q2;
    y[14] = p1 - r1;
    y[15] = j2 - q1;
}

// Three columns of three inputs each. p[i] is the real bin 0 of column i and q[i] + i r[i] its bin
// 1; bin 2 would be the conjugate of bin 1 and is not computed.
template <class T, class In, class Out, class S>
ZEL_INLINE void forward9(In x, Out y, S first)
{
    constexpr T half = T(-0.5), s3 = T(-nths<3>[1].s);
    constexpr T c1 = T(nths<9>[1].c), s1 = T(nths<9>[1].s), c2 = T(nths<9>[2].c), s2 = T(nths<9>[2].s);
    T p[3], q[3], r[3];
    unroll<3>([&](auto i) {
        const T lead = first(x[i]), a = first(x[i + 3] + x[i + 6]), b = first(x[i + 3] - x[i + 6]);
        p[i] = lead + a;
        q[i] = lead + a * half;
        r[i] = b * s3;
    });
    // Columns 1 and 2 are turned by one and two ninths of a circle before they are combined across
    // the columns.
    const T q1 = q[1] * c1 + r[1] * s1, r1 = q[1] * -s1 + r[1] * c1;
    const T q2 = q[2] * c2 + r[2] * s2, r2 = q[2] * -s2 + r[2] * c2;
    y[0] = (p[1] + p[2]) + p[0];
    y[5] = (p[1] + p[2]) * half + p[0];
    y[6] = (p[1] - p[2]) * s3;

    // The combination gives X1, X4 and X7. X7 is stored as X2, its mirror image, so y[4] is dr -
    // mi, the negative of the imaginary part mi - dr.
    const T tr = q1 + q2, ti = r1 + r2, dr = (q1 - q2) * s3, di = (r1 - r2) * s3;
    const T mr = tr * half + q[0], mi = ti * half + r[0];
    y[1] = tr + q[0];
    y[2] = r[0] + ti;
    y[3] = mr + di;
    y[4] = dr - mi;
    y[7] = mr - di;
    y[8] = mi + dr;
}

template <class T, class In, class Out, class S>
ZEL_INLINE void forward6(In x, Out y, S first)
{
    // Splitting 6 into the coprime factors 2 and 3 avoids twiddle factors. The odd inputs are
    // taken as 3, 1, 5 instead of 3, 5, 1, which conjugates their transform: o[2] therefore has
    // the opposite sign in y[3] and y[5]. The inputs are copied unscaled, since forwardOdd applies
    // `first`.
    T e[3] = {x[0], x[2], x[4]}, o[3] = {x[3], x[1], x[5]};
    forwardOdd<3, T>(e, e, first);
    forwardOdd<3, T>(o, o, first);
    y[0] = e[0] + o[0];
    y[1] = e[0] - o[0];
    y[2] = e[1] - o[1];
    y[3] = e[2] + o[2];
    y[4] = e[1] + o[1];
    y[5] = o[2] - e[2];
}

// N = 10 or 14: the even inputs, and the odd ones from x[N/2] on.
template <int N, class T, class In, class Out, class S>
ZEL_INLINE void forwardTwiceOdd(In x, Out y, S first)
{
    // The factors 2 and P are coprime, so no twiddles are needed: Xk is bin k % P of the even
    // inputs plus that of the odd ones, or minus it if k is odd. For N = 10 the odd inputs are
    // taken in the order 5, 7, 9, 1, 3.
    constexpr int P = N / 2;
    T e[P], o[P];
    unroll<P>([&](auto m) {
        e[m] = x[2 * m];
        o[m] = x[(P + 2 * m) % N];
    });
    forwardOdd<P, T>(e, e, first);
    // Only a scaled codelet adds the lead last here; the even half adds it first in both cases.
    // The difference shows in the last bits.
    forwardOdd<P, T, S::scaled>(o, o, first);
    y[0] = e[0] + o[0];
    y[1] = e[0] - o[0];
    unroll<P - 1>([&](auto i) {
        constexpr int k = i + 1;
        // A transform of P reals stores bins up to P / 2. Higher ones are read as the conjugate of
        // bin P - k: for N = 10, X3 takes bin 2 of both halves and negates the imaginary part.
        constexpr bool mirrored = k > P / 2;
        constexpr int re = reAt<P>(mirrored ? P - k : k), im = re + 1;
        if constexpr (k % 2 == 1) {
            y[2 * k] = e[re] - o[re];
            y[2 * k + 1] = mirrored ? o[im] - e[im] : e[im] - o[im];
        } else {
            y[2 * k] = e[re] + o[re];
            y[2 * k + 1] = mirrored ? 0 - (e[im] + o[im]) : e[im] + o[im];
        }
    });
}

// Another coprime split, 4 x 3, without twiddles. Row i takes the inputs 3i, 3i + 4 and 3i + 8
// modulo 12, so row 2 is 6, 10, 2. Xk then combines bin k % 3 of the rows in a step of four at bin
// k % 4.
template <class T, class In, class Out, class S>
ZEL_INLINE void forward12(In x, Out y, S first)
{
    T g[4][3];
    unroll<4>([&](auto i) {
        unroll<3>([&](auto m) { g[i][m] = x[(3 * i + 4 * m) % 12]; });
        forwardOdd<3, T>(g[i], g[i], first);
    });
    y[0] = (g[0][0] + g[2][0]) + (g[1][0] + g[3][0]);
    y[1] = (g[0][0] + g[2][0]) - (g[1][0] + g[3][0]);
    y[6] = g[0][0] - g[2][0];
    y[7] = g[1][0] - g[3][0];

    const T rs = g[0][1] + g[2][1], rd = g[0][1] - g[2][1], ts = g[1][1] + g[3][1], td = g[1][1] - g[3][1];
    const T is = g[0][2] + g[2][2], id = g[0][2] - g[2][2], js = g[1][2] + g[3][2], jd = g[1][2] - g[3][2];
    // X1 and X4 use bin 1 of the rows as it stands. X2 and X5 need bin 2, the conjugate of bin 1,
    // so the row imaginary parts enter y[4], y[5], y[10] and y[11] with their signs changed.
    y[2] = rd + jd;
    y[3] = id - td;
    y[4] = rs - ts;
    y[5] = js - is;
    y[8] = rs + ts;
    y[9] = is + js;
    y[10] = rd - jd;
    y[11] = 0 - (id + td);
}

// The coprime split 3 x 5: each row is a transform of five reals, followed by a step of three
// across the rows. In g, t, d and m the second index is a position in the row spectrum: 0 is bin
// 0, 1 and 2 are bin 1, 3 and 4 are bin 2.
template <class T, class In, class Out, class S>
ZEL_INLINE void forward15(In x, Out y, S first)
{
    constexpr T half = T(-0.5), s3 = T(-nths<3>[1].s);
    T g[3][5];
    unroll<3>([&](auto i) {
        unroll<5>([&](auto m) { g[i][m] = x[(5 * i + 3 * m) % 15]; });
        // Rows 1 and 2 of a scaled codelet add their lead last, row 0 first, which fixes the
        // rounding.
        forwardOdd<5, T, S::scaled && (i > 0)>(g[i], g[i], first);
    });
    T t[5], d[5], m[5];
    unroll<5>([&](auto j) {
        t[j] = g[1][j] + g[2][j];
        d[j] = (g[1][j] - g[2][j]) * s3;
        m[j] = t[j] * half + g[0][j];
    });
    y[0] = g[0][0] + t[0];
    y[9] = m[0];
    y[10] = (g[2][0] - g[1][0]) * s3;

    // d already has the negative factor s3. X1, X6 and X11 come from row bin 1; X11 is stored as
    // X4, its mirror image, hence d[1] - m[2].
    y[1] = m[1] - d[2];
    y[2] = m[2] + d[1];
    y[7] = m[1] + d[2];
    y[8] = d[1] - m[2];
    y[11] = t[1] + g[0][1];
    y[12] = g[0][2] + t[2];

    y[3] = m[3] + d[4];
    y[4] = 0 - (d[3] - m[4]);
    y[13] = m[3] - d[4];
    y[14] = m[4] + d[3];
    y[5] = t[3] + g[0][3];
    y[6] = 0 - (t[4] + g[0][4]);
}

// 32 = 4 x 8: rows 0 and 2 of the first stage are real, row 3 mirrors row 1.
template <class In, class Out, class S>
ZEL_INLINE void forward32(In x, Out y, S first)
{
    using V = Packed<double, 1, false>;
    constexpr double r = halfRoot, c2 = thirtySecond(2).c, s2 = thirtySecond(2).s;
    double a[8], b[8];
    V t[8];
    // Row 1 is the complex value (x[j] - x[j + 16]) - i (x[j + 8] - x[j + 24]), turned by j
    // thirty-seconds of a circle. a[j] later gives the bins that are multiples of 4, b[j] the bins
    // 2, 6, 10 and 14.
    unroll<8>([&](auto j) {
        const double sum = first(x[j] + x[j + 16]), sum2 = first(x[j + 8] + x[j + 24]);
        a[j] = sum + sum2;
        b[j] = sum - sum2;
        const V v{Vec<double>{first(x[j] - x[j + 16]), -first(x[j + 8] - x[j + 24])}};
        t[j] = twiddleRow<32, Eighth::productsFirst, 1, j>(v);
    });
    // Only for k = 1 to 15: slots 0 and 1 belong to X0 and X16.
    const auto put = [&](int k, double re, double im) {
        y[2 * k] = re;
        y[2 * k + 1] = im;
    };

    const double even = (a[0] + a[4]) + (a[2] + a[6]), odd = (a[1] + a[5]) + (a[3] + a[7]);
    y[0] = even + odd;
    y[1] = even - odd;
    put(8, (a[0] + a[4]) - (a[2] + a[6]), (a[3] + a[7]) - (a[1] + a[5]));
    const double m1 = r * (a[1] - a[5]), m2 = r * (a[7] - a[3]);
    put(4, (a[0] - a[4]) + (m1 + m2), (a[6] - a[2]) + (m2 - m1));
    put(12, (a[0] - a[4]) - (m1 + m2), (m2 - m1) - (a[6] - a[2]));

    const double e = -r * b[6] - r * b[2], f = r * b[2] - r * b[6];
    const double p = -s2 * b[1] - c2 * b[5], q = -c2 * b[3] - s2 * b[7];
    const double u = c2 * b[1] - s2 * b[5], v = s2 * b[3] - c2 * b[7];
    put(2, (b[0] + f) + (u + v), (e - b[4]) + (p + q));
    put(6, (b[0] - f) - (p - q), (v - u) - (-b[4] - e));
    put(10, (b[0] - f) + (p - q), (v - u) + (-b[4] - e));
    put(14, (b[0] + f) - (u + v), (p + q) - (e - b[4]));

    // The scale has gone into the first sums and differences already, so this stage must run with
    // Keep or it would be applied twice.
    dft8<Eighth::productsFirst, V>(t, t, Keep());
    // t[k] is bin 4k + 1. The upper four, 17, 21, 25 and 29, are stored as the conjugates 15, 11,
    // 7 and 3.
    unroll<4>([&](auto k) {
        put(4 * k + 1, t[k].v[0], t[k].v[1]);
        put(15 - 4 * k, t[k + 4].v[0], -t[k + 4].v[1]);
    });
}

// The sizes left for the last branch are the odd primes. The size 32 takes no T because its
// formulas are written in double.
template <int N, class T, class In, class Out, class S>
ZEL_INLINE void forward(In x, Out y, S first)
{
    if constexpr (N == 1)
        y[0] = first(x[0]);
    else if constexpr (N == 2)
        dft2<T>(x, y, first);
    else if constexpr (N == 4)
        forward4<T>(x, y, first);
    else if constexpr (N == 6)
        forward6<T>(x, y, first);
    else if constexpr (N == 8)
        forward8<T>(x, y, first);
    else if constexpr (N == 9)
        forward9<T>(x, y, first);
    else if constexpr (N == 10 || N == 14)
        forwardTwiceOdd<N, T>(x, y, first);
    else if constexpr (N == 12)
        forward12<T>(x, y, first);
    else if constexpr (N == 15)
        forward15<T>(x, y, first);
    else if constexpr (N == 16)
        forward16<T>(x, y, first);
    else if constexpr (N == 32)
        forward32(x, y, first);
    else
        forwardOdd<N, T>(x, y, first);
}

// M = 3, 5, 7, 11 or 13: y[n] = lead + sum of a[k] cos(2 pi k n / M) - b[k] sin(2 pi k n / M), k = 1 to M/2.
// LeadLast: the lead enters the sums last, otherwise second.
template <int M, bool LeadLast = false, class T, class Out>
ZEL_INLINE void inverseOdd(T lead, const T* a, const T* b, Out y)
{
    // The caller has to double the entries of a and b, which then stand for a bin and its mirror
    // image together. Entries at index 0 are not read.
    constexpr int m = M / 2;
    const auto sum = [&](auto term) {
        T s = term(std::integral_constant<int, 1>());
        if (!LeadLast) s = s + lead;
        unroll<m - 1>([&](auto i) { s = s + term(std::integral_constant<int, i + 2>()); });
        return LeadLast ? s + lead : s;
    };
    // Unlike in forwardOdd, a and b are read again after this store, so y must not overlap them.
    y[0] = sum([&](auto k) { return a[k]; });
    unroll<m>([&](auto i) {
        constexpr int j = i + 1;
        const T c = sum([&](auto k) { return a[k] * T(nth<M>(j * k).c); });
        T s = b[1] * T(-nth<M>(j).s);
        unroll<m - 1>([&](auto l) { s = s + b[l + 2] * T(-nth<M>(j * (l + 2)).s); });
        // Outputs j and M - j share their cosines and have opposite sines, so one pair of sums
        // serves both.
        y[j] = c + s;
        y[M - j] = c - s;
    });
}

// The spectrum that an inverse codelet reads.
template <int N, class T, class In>
struct PermValues {
    // p[0] is X0 and, for even N, p[1] is X[N/2]. These are read directly; re and im are meant for
    // k from 1.
    In p;
    ZEL_INLINE T re(int k) const { return p[reAt<N>(k)]; }
    ZEL_INLINE T im(int k) const { return p[imAt<N>(k)]; }
};

// The cosine of a third of a circle is -0.5, which cancels the doubling of Re X1: lead - re needs
// no multiplication.
template <class T, class In, class Out, class S>
ZEL_INLINE void inverse3(PermValues<3, T, In> x, Out y, S first)
{
    const T lead = first(x.p[0]), re = first(x.re(1)), s = first(twice(x.im(1))) * T(-nths<3>[1].s);
    y[0] = lead + twice(re);
    y[1] = (lead - re) + s;
    y[2] = (lead - re) - s;
}

// Each bin is doubled to count for its mirror image as well; X0 has none and stays single.
template <int N, class T, class In, class Out, class S>
ZEL_INLINE void inversePrime(PermValues<N, T, In> x, Out y, S first)
{
    T a[N / 2 + 1], b[N / 2 + 1];
    unroll<N / 2>([&](auto i) {
        a[i + 1] = first(twice(x.re(i + 1)));
        b[i + 1] = first(twice(x.im(i + 1)));
    });
    inverseOdd<N>(first(x.p[0]), a, b, y);
}

// From X0, X[N/2] and one more value.
template <class T, class Out, class S>
ZEL_INLINE void inverse4(T x0, T xh, T re, T im, Out y, S first)
{
    // X0 = 10, X2 = -2 and X1 = -2 + 2i give p = 8, q = 12, a = -4, b = 4 and so 4, 8, 12, 16.
    // That is four times the input 1, 2, 3, 4 of forward4: without a scale, a round trip
    // multiplies by N.
    const T p = first(x0 + xh), q = first(x0 - xh), a = first(twice(re)), b = first(twice(im));
    y[0] = p + a;
    y[1] = q - b;
    y[2] = p - a;
    y[3] = q + b;
}

// Step is 1, or 2 for the even values of a spectrum of 16.
template <int Step, int N, class T, class In, class Out, class S>
ZEL_INLINE void inverse8(PermValues<N, T, In> x, Out y, S first)
{
    // The even bins go through inverse4 and the odd ones form o0 to o3; outputs four apart differ
    // only in the sign of the odd part. With Step = 2 the bins 0, 2, 4, 6, 8 of a spectrum of 16
    // take the places of 0 to 4, and x.p[1] is then X8.
    constexpr T root2 = T(1.4142135623730951);
    T e[4];
    inverse4(x.p[0], x.p[1], x.re(2 * Step), x.im(2 * Step), e, first);
    const T sr = first(x.re(Step) + x.re(3 * Step)), dr = first(x.re(Step) - x.re(3 * Step));
    const T si = first(x.im(Step) + x.im(3 * Step)), di = first(x.im(Step) - x.im(3 * Step));
    // root2 is the doubling for the mirror image times the cosine of 45 degrees. o2 has the
    // opposite sign of its contribution, so it is subtracted in y[2].
    const T o0 = twice(sr), o1 = (dr - si) * root2, o2 = twice(di), o3 = (dr + si) * -root2;
    y[0] = e[0] + o0;
    y[4] = e[0] - o0;
    y[1] = e[1] + o1;
    y[5] = e[1] - o1;
    y[2] = e[2] - o2;
    y[6] = e[2] + o2;
    y[3] = e[3] + o3;
    y[7] = e[3] - o3;
}

template <class T, class In, class Out, class S>
ZEL_INLINE void inverse16(PermValues<16, T, In> x, Out y, S first)
{
    constexpr T h = T(halfRoot), c = T(thirtySecond(2).c), s = T(thirtySecond(2).s);
    T e[8];
    // The even bins yield e, which repeats after eight outputs. The odd bins change sign after
    // eight, which is why y[n] and y[n + 8] differ only in the sign of w.
    inverse8<2>(x, e, first);
    const T f1 = first(x.re(1) + x.re(7)), g1 = first(x.re(1) - x.re(7));
    const T f2 = first(x.re(5) + x.re(3)), g2 = first(x.re(5) - x.re(3));
    const T u1 = first(x.im(1) + x.im(7)), d1 = first(x.im(1) - x.im(7));
    const T u2 = first(x.im(5) + x.im(3)), d2 = first(x.im(5) - x.im(3));
    const T m1 = f1 - f2, m3 = d1 - d2, m4 = g1 + u2, m5 = g1 - u2, m6 = u1 + g2, m7 = u1 - g2;
    // The odd part for outputs 0 to 7, not yet doubled. Entries 4 to 7 hold the negated value and
    // are therefore subtracted in y[n + 4].
    const T w[8] = {f1 + f2, c * m5 - s * m6, (m1 - m3) * h, s * m4 - c * m7,
                    d1 + d2, c * m6 + s * m5, (m1 + m3) * h, s * m7 + c * m4};
    unroll<4>([&](auto n) {
        y[n] = e[n] + twice(w[n]);
        y[n + 8] = e[n] - twice(w[n]);
        y[n + 4] = e[n + 4] - twice(w[n + 4]);
        y[n + 12] = e[n + 4] + twice(w[n + 4]);
    });
}

// N = 6, 10 or 14: one odd transform of the even values of the spectrum, one of the odd ones.
template <int N, class T, class In, class Out, class S>
ZEL_INLINE void inverseTwiceOdd(PermValues<N, T, In> x, Out y, S first)
{
    // e takes X0 and the even bins, o takes X[M] and the odd bins. For M = 5, ea holds bins 2 and
    // 4 and oa holds bins 3 and 1.
    constexpr int M = N / 2;
    T a[M], b[M], e[M], o[M];
    unroll<M - 1>([&](auto i) {
        a[i + 1] = first(twice(x.re(i + 1)));
        b[i + 1] = first(twice(x.im(i + 1)));
    });
    T ea[M / 2 + 1], eb[M / 2 + 1], oa[M / 2 + 1], ob[M / 2 + 1];
    unroll<M / 2>([&](auto i) {
        constexpr int k = i + 1;
        ea[k] = a[2 * k];
        eb[k] = b[2 * k];
        // Bin M - 2k at output n equals bin k of a transform of size M run backwards, times -1 for
        // odd n. This is what lets the odd bins use the same inverseOdd.
        oa[k] = a[M - 2 * k];
        ob[k] = b[M - 2 * k];
    });
    inverseOdd<M>(first(x.p[0]), ea, eb, e);
    inverseOdd<M, S::scaled>(first(x.p[1]), oa, ob, o);
    unroll<N>([&](auto n) {
        const T odd = o[(N - n) % M]; // its values come in reverse order
        // For N = 10 and n = 3 this is e[3] - o[2], as (10 - 3) % 5 is 2.
        y[n] = n % 2 == 0 ? e[n % M] + odd : e[n % M] - odd;
    });
}

// One complex value, for the formulas that combine bins before a last real step of three or four.
template <class T>
struct Parts {
    T re, im;
};

// Three reals from a lead and a value whose mirror image is left out.
template <class T>
ZEL_INLINE void inverseThree(T lead, Parts<T> v, T* y)
{
    // v has to arrive doubled. The zeros only fill index 0, which inverseOdd does not read.
    const T a[2] = {0, v.re}, b[2] = {0, v.im};
    inverseOdd<3>(lead, a, b, y);
}

// u comes from X0 and X3. The bins 1, 4 and 7 give the complex values v, and bins 2, 5 and 8 are
// their mirror images, covered by doubling z.
template <class T, class In, class Out, class S>
ZEL_INLINE void inverse9(PermValues<9, T, In> x, Out y, S first)
{
    constexpr T q3 = T(-nths<3>[1].s);
    T u[3];
    inverseThree(first(x.p[0]), Parts<T>{first(twice(x.re(3))), first(twice(x.im(3)))}, u);
    const T r1 = first(x.re(1)), i1 = first(x.im(1));
    // X7 is not in the spectrum and is read as the conjugate of X2; hence si is a difference and
    // di a sum of the imaginary parts.
    const T sr = first(x.re(4) + x.re(2)), dr = first(x.re(4) - x.re(2));
    const T si = first(x.im(4) - x.im(2)), di = first(x.im(4) + x.im(2));
    const T mr = T(-0.5) * sr + r1, mi = T(-0.5) * si + i1, rr = dr * q3, ri = di * q3;
    const Parts<T> v[3] = {{sr + r1, si + i1}, {mr + ri, mi - rr}, {mr - ri, mi + rr}};
    unroll<3>([&](auto i) {
        constexpr T c = T(nths<9>[i].c), q = T(-nths<9>[i].s);
        // For i = 0 the factor is 1 and the product is skipped. Multiplying by a zero sine could
        // alter the sign of a zero or make a NaN from an infinity.
        const Parts<T> z = i == 0 ? v[0] : Parts<T>{c * v[i].re + q * v[i].im, c * v[i].im - q * v[i].re};
        T three[3];
        inverseThree(u[i], Parts<T>{twice(z.re), twice(z.im)}, three);
        unroll<3>([&](auto n) { y[i + 3 * n] = three[n]; });
    });
}

// The inverse of the 4 x 3 split. u covers the bins 0, 4 and 8, w the bins 6, 10 and 2, and v the
// conjugates of 3, 7 and 11; the bins 9, 5 and 1 are covered by doubling v.
template <class T, class In, class Out, class S>
ZEL_INLINE void inverse12(PermValues<12, T, In> x, Out y, S first)
{
    constexpr T q3 = T(-nths<3>[1].s);
    T u[3], w[3];
    inverseThree(first(x.p[0]), Parts<T>{first(twice(x.re(4))), first(twice(x.im(4)))}, u);
    inverseThree(first(x.p[1]), Parts<T>{first(twice(x.re(2))), first(twice(x.im(2)))}, w);
    const T r3 = first(x.re(3)), i3 = first(x.im(3));
    const T sr = first(x.re(1) + x.re(5)), dr = first(x.re(1) - x.re(5));
    const T si = first(x.im(5) + x.im(1)), di = first(x.im(5) - x.im(1));
    const T mr = T(-0.5) * sr + r3, mi = T(-0.5) * si - i3, rr = dr * q3, ri = di * q3;
    const Parts<T> v[3] = {{sr + r3, si - i3}, {mr - ri, mi - rr}, {mr + ri, mi + rr}};
    unroll<3>([&](auto i) {
        // w is built from X2 where the split asks for X10, its conjugate, so its values are read
        // in reverse order.
        const T other = w[(3 - i) % 3];
        const T g = u[i] + other, h = u[i] - other, re = twice(v[i].re), im = twice(v[i].im);
        // Each output goes to the position below 12 that leaves i modulo 3 and the last argument
        // modulo 4: i = 1 with remainder 2 is y[10].
        y[withRemainders(3, i, 4, 0)] = g + re;
        y[withRemainders(3, i, 4, 1)] = h + im;
        y[withRemainders(3, i, 4, 2)] = g - re;
        y[withRemainders(3, i, 4, 3)] = h - im;
    });
}

// u is the step of five over X0, X3 and X6 with their mirror images. v combines X5 with bins 1, 2,
// 4 and 7 and holds conjugated values, hence -i5 in its imaginary parts.
template <class T, class In, class Out, class S>
ZEL_INLINE void inverse15(PermValues<15, T, In> x, Out y, S first)
{
    constexpr T c1 = T(nths<5>[1].c), c2 = T(nths<5>[2].c), q1 = T(-nths<5>[1].s), q2 = T(-nths<5>[2].s);
    const T a[3] = {0, first(twice(x.re(3))), first(twice(x.re(6)))};
    const T b[3] = {0, first(twice(x.im(3))), first(twice(x.im(6)))};
    T u[5];
    inverseOdd<5>(first(x.p[0]), a, b, u);

    const T r5 = first(x.re(5)), i5 = first(x.im(5));
    const T e1 = first(x.re(7) - x.re(2)), f1 = first(x.re(7) + x.re(2));
    const T g1 = first(x.im(7) + x.im(2)), h1 = first(x.im(7) - x.im(2));
    const T e2 = first(x.re(4) - x.re(1)), f2 = first(x.re(4) + x.re(1));
    const T g2 = first(x.im(4) + x.im(1)), h2 = first(x.im(4) - x.im(1));
    // Scaled and unscaled codelets group this sum differently, so merging the two forms would
    // change last bits.
    const auto re = [&](T p, T q) { return S::scaled ? (p + q) + r5 : (p + r5) + q; };
    const T m1r = re(c1 * f1, c2 * f2), m1i = (c1 * h1 - i5) + c2 * g2;
    const T m2r = re(c2 * f1, c1 * f2), m2i = (c2 * h1 - i5) + c1 * g2;
    const T r1r = q1 * e1 + q2 * e2, r2r = q2 * e1 - q1 * e2;
    const T r1i = q1 * g1 + q2 * h2, r2i = q2 * g1 - q1 * h2;
    const Parts<T> v[5] = {{re(f1, f2), (h1 - i5) + g2},
                           {m1r - r1i, m1i + r1r},
                           {m2r - r2i, m2i + r2r},
                           {m2r + r2i, m2i - r2r},
                           {m1r + r1i, m1i - r1r}};
    unroll<5>([&](auto i) {
        T three[3];
        inverseThree(u[i], Parts<T>{twice(v[i].re), twice(v[i].im)}, three);
        // As v is conjugated, the three results come in reverse order: n = 0, 1, 2 go to the
        // remainders 0, 2, 1 modulo 3.
        unroll<3>([&](auto n) { y[withRemainders(5, i, 3, 2 * n % 3)] = three[n]; });
    });
}

template <class In, class Out, class S>
ZEL_INLINE void inverse32(PermValues<32, double, In> x, Out y, S first)
{
    using V = Packed<double, 1, true>;
    constexpr double root2 = 1.4142135623730951;
    // Column 0 stays unset; v0 and v4 below take the place of columns 0 and 4, whose values are
    // real.
    V v[4][4]; // [q][k], k = 1 to 3
    unroll<3>([&](auto i) {
        constexpr int k = i + 1;
        // Bins k, k + 8, k + 16 and k + 24. The last two lie beyond X16 and are read as conjugates
        // of 16 - k and 8 - k: for k = 1 the bins are 1, 9, 17 and 25, from X1, X9, X15 and X7.
        V r[4] = {{Vec<double>{x.re(k), x.im(k)}},
                  {Vec<double>{x.re(k + 8), x.im(k + 8)}},
                  {Vec<double>{x.re(16 - k), -x.im(16 - k)}},
                  {Vec<double>{x.re(8 - k), -x.im(8 - k)}}};
        dft4<V>(r, r, first);
        unroll<4>([&](auto q) { v[q][k] = twiddleRow<32, Eighth::productsFirst, q, k>(r[q]); });
    });

    const double sum = first(x.p[0] + x.p[1]), dif = first(x.p[0] - x.p[1]);
    const double re8 = first(twice(x.re(8))), im8 = first(twice(x.im(8)));
    const double sr = first(x.re(4) + x.re(12)), dr = first(x.re(4) - x.re(12));
    const double si = first(x.im(4) + x.im(12)), di = first(x.im(12) - x.im(4));
    // The bins 0, 8, 16, 24 and the bins 4, 12, 20, 28 each contain their own mirror images, so
    // their steps of four reduce to real sums.
    const double v0[4] = {sum + re8, dif - im8, sum - re8, dif + im8};
    const double v4[4] = {twice(sr), root2 * (dr - si), twice(di), -root2 * (dr + si)};
    // For each q, a real inverse of eight points writes the outputs q, q + 4, ... q + 28. Columns
    // 5 to 7 would mirror 3 to 1, which is why the values from columns 1 to 3 are doubled.
    unroll<4>([&](auto q) {
        const double re1 = v[q][1].v[0], im1 = v[q][1].v[1], re3 = v[q][3].v[0], im3 = v[q][3].v[1];
        const double p = v0[q] + v4[q], m = v0[q] - v4[q];
        const double g = twice(v[q][2].v[0]), h = twice(v[q][2].v[1]);
        const double n = twice(re1 + re3), d = twice(im1 - im3);
        const double s = root2 * ((re1 - re3) + (im1 + im3)), t = root2 * ((re1 - re3) - (im1 + im3));
        y[q] = (p + g) + n;
        y[q + 16] = (p + g) - n;
        y[q + 8] = (p - g) - d;
        y[q + 24] = (p - g) + d;
        y[q + 4] = (m - h) + t;
        y[q + 20] = (m - h) - t;
        y[q + 28] = (m + h) + s;
        y[q + 12] = (m + h) - s;
    });
}

template <int N, class T, class In, class Out, class S>
ZEL_INLINE void inverse(In spectrum, Out y, S first)
{
    // The wrapper carries N and T in its type, so the calls below can deduce them.
    const PermValues<N, T, In> x{spectrum};
    if constexpr (N == 3)
        inverse3(x, y, first);
    else if constexpr (N == 4)
        inverse4(x.p[0], x.p[1], x.re(1), x.im(1), y, first);
    else if constexpr (N == 8)
        inverse8<1>(x, y, first);
    else if constexpr (N == 9)
        inverse9(x, y, first);
    else if constexpr (N == 6 || N == 10 || N == 14)
        inverseTwiceOdd(x, y, first);
    else if constexpr (N == 12)
        inverse12(x, y, first);
    else if constexpr (N == 15)
        inverse15(x, y, first);
    else if constexpr (N == 16)
        inverse16(x, y, first);
    else if constexpr (N == 32)
        inverse32(x, y, first);
    else
        inversePrime(x, y, first);
}

template <int N, bool Inverse, class T, class... Scale>
ZEL_INLINE void runReal(const T* src, T* dst, Scale... scale)
{
    // x loads on each use and y stores at once, without a buffer in between. If src and dst are
    // the same array, a formula must therefore have read its inputs before its first store.
    const auto x = indexed([=](int i) { return load(src + i); });
    const auto y = indexed([=](int i) { return assigned([=](T v) { store(dst + i, v); }); });
    if constexpr (Inverse)
        inverse<N, T>(x, y, scaleBy(scale...));
    else
        forward<N, T>(x, y, scaleBy(scale...));
}

} // namespace zel
