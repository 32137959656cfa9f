// The 16-bit transforms of up to 8 points, in fixed point.
#include "fft/fixed.h"
#include "simd/scale.h"

#include <type_traits>

namespace zel {
namespace {

// I holds every sum: 32 bits do, but for the inverse of a real spectrum.
template <class I>
struct Point {
    I re, im;
    Point operator+(Point b) const { return {re + b.re, im + b.im}; }
    Point operator-(Point b) const { return {re - b.re, im - b.im}; }
    Point timesI() const { return {-im, re}; }
    Point conj() const { return {re, -im}; }
};

// Products with 1/sqrt(2) take each value without its lowest bit.
Zel64s even(Zel64s a) { return a & ~Zel64s(1); }
Zel64s timesSqrtHalf(Zel64s a, int half = 0) { return (a * 11585 + half) >> 14; }

template <class I>
struct Butterfly {
    Point<I> s02, d02, s13, d13;
    Butterfly(Point<I> a, Point<I> b, Point<I> c, Point<I> d) : s02(a + c), d02(a - c), s13(b + d), d13(b - d) {}
};

// The forward transforms, in place.
template <class I>
void transform(Point<I> (&)[1])
{
}
template <class I>
void transform(Point<I> (&x)[2])
{
    const Point<I> a = x[0], b = x[1];
    x[0] = a + b;
    x[1] = a - b;
}
template <class I>
void transform(Point<I> (&x)[4])
{
    const Butterfly<I> b(x[0], x[1], x[2], x[3]);
    x[0] = b.s02 + b.s13;
    x[1] = b.d02 - b.d13.timesI();
    x[2] = b.s02 - b.s13;
    x[3] = b.d02 + b.d13.timesI();
}
template <class I>
void transform(Point<I> (&x)[8])
{
    Point<I> e[] = {x[0], x[2], x[4], x[6]};
    transform(e);
    const Butterfly<I> b(x[1], x[3], x[5], x[7]);
    const Point<I> p = b.d02 + b.d13, q = b.d02 - b.d13;
    const Point<I> o[] = {
        b.s02 + b.s13,
        {I(timesSqrtHalf(even(p.im) + even(q.re))), I(timesSqrtHalf(even(q.im) - even(p.re)))},
        (b.s13 - b.s02).timesI(),
        {I(timesSqrtHalf(even(p.im) - even(q.re))), I(timesSqrtHalf(-even(p.re) - even(q.im)))},
    };
    for (int k = 0; k < 4; ++k) {
        x[k] = e[k] + o[k];
        x[k + 4] = e[k] - o[k];
    }
}

// Calls f with a constant length, so that the compiler unrolls all loops.
template <class F>
void withLength(int order, F f)
{
    if (order == 3) return f(std::integral_constant<int, 8>());
    if (order == 2) return f(std::integral_constant<int, 4>());
    if (order == 1) return f(std::integral_constant<int, 2>());
    f(std::integral_constant<int, 1>());
}

// The values get all the bits above that the sums leave free.
template <int Len, class I>
void widen(const Zel16s* src, Point<I>* x, int bits)
{
    I wide[Len];
    for (int i = 0; i < Len; ++i) wide[i] = load(src + i) * (I(1) << bits);
    memcpy(x, wide, sizeof wide);
}

template <int Len, class I>
void narrow(const FftIntRecord& rec, FftDirection dir, const Point<I>* x, Zel16s* dst, int bits, int scaleFactor)
{
    const Zel64s shift = Zel64s(scaleFactor) + bits + (dir == fftForward ? rec.fwdShift : rec.invShift);
    I wide[Len];
    memcpy(wide, x, sizeof wide);
    if (rec.sqrt2Step) // times 23170 / 2^15, in two parts that fit
        for (I& value : wide) value = (value >> 15) * 23170 + ((value & 0x7FFF) * 23170 >> 15);
    for (int i = 0; i < Len; ++i) store(dst + i, scaled<Zel16s, Round::halfUp>(wide[i], shift));
}

// A real signal is taken as half as many complex values, the even elements their real parts.
template <int N>
void forward(const FftIntRecord& rec, const Zel16s* src, Zel16s* dst, int scaleFactor)
{
    using P = Point<Zel32s>;
    constexpr int m = N / 2;
    const int bits = 16 - rec.order;
    P x[m];
    widen<N>(src, x, bits);
    transform(x);
    // Their spectrum becomes that of the signal.
    x[0] = {x[0].re + x[0].im, x[0].re - x[0].im};
    if constexpr (m >= 2) x[m / 2] = x[m / 2].conj();
    if constexpr (m == 4) {
        const P s = x[1] + x[3], d = x[1] - x[3];
        const P u = {s.re >> 1, d.im >> 1}, t = {-(s.im >> 1), d.re >> 1};
        const P v = {Zel32s(timesSqrtHalf(even(t.re) + even(t.im))), Zel32s(timesSqrtHalf(even(t.im) - even(t.re)))};
        x[1] = u - v;
        x[3] = (u + v).conj();
    }
    narrow<N>(rec, fftForward, x, dst, bits, scaleFactor);
}

template <int N>
void inverse(const FftIntRecord& rec, const Zel16s* src, Zel16s* dst, int scaleFactor)
{
    using P = Point<Zel64s>;
    constexpr int m = N / 2;
    const int bits = 16 - rec.order;
    P x[m];
    widen<N>(src, x, bits);
    // And back, with all but x[0] in reversed order: so the forward transform is the inverse one.
    x[0] = {x[0].re + x[0].im, x[0].re - x[0].im};
    if constexpr (m >= 2) x[m / 2] = (x[m / 2] + x[m / 2]).conj();
    if constexpr (m == 4) {
        const P s = x[1] + x[3], d = x[1] - x[3];
        const P u = {s.re, d.im}, t = {-s.im, d.re};
        const P v = {timesSqrtHalf(even(t.re) - even(t.im), 8192), timesSqrtHalf(even(t.re) + even(t.im), 8192)};
        x[3] = u + v;
        x[1] = (u - v).conj();
    }
    transform(x);
    narrow<N>(rec, fftInverse, x, dst, bits, scaleFactor);
}

} // namespace

void fftFixedComplex(const FftIntRecord& rec, FftDirection dir, const Zel16s* src, Zel16s* dst, int scaleFactor)
{
    withLength(rec.order, [&](auto length) {
        constexpr int n = length;
        const int bits = 15 - rec.order;
        Point<Zel32s> x[n];
        widen<2 * n>(src, x, bits);
        if (dir == fftInverse) std::reverse(x + 1, x + n);
        transform(x);
        narrow<2 * n>(rec, dir, x, dst, bits, scaleFactor);
    });
}

void fftFixedReal(const FftIntRecord& rec, FftDirection dir, const Zel16s* src, Zel16s* dst, int scaleFactor)
{
    withLength(rec.order, [&](auto length) {
        if constexpr (length == 1)
            store(dst, scaled<Zel16s, Round::halfUp>(Zel32s(load(src)), scaleFactor));
        else if (dir == fftForward)
            forward<length>(rec, src, dst, scaleFactor);
        else
            inverse<length>(rec, src, dst, scaleFactor);
    });
}

} // namespace zel
