#include "fft/fixed.h"

namespace zel {
namespace {

// 64 bits: the inverse of a real spectrum of full-scale values reaches 2^32.
struct Point {
    Zel64s re, im;
};
Point operator+(Point a, Point b) { return {a.re + b.re, a.im + b.im}; }
Point operator-(Point a, Point b) { return {a.re - b.re, a.im - b.im}; }
Point timesI(Point a) { return {-a.im, a.re}; }
Point conj(Point a) { return {a.re, -a.im}; }

// Products with 1/sqrt(2) take the value without its lowest bit.
Zel64s even(Zel64s a) { return a & ~Zel64s(1); }
Zel64s timesSqrtHalf(Zel64s a, int half = 0) { return (a * 11585 + half) >> 14; }

struct Butterfly {
    Point s02, d02, s13, d13;
    Butterfly(Point a, Point b, Point c, Point d) : s02(a + c), d02(a - c), s13(b + d), d13(b - d) {}
};

// The forward transform of n = 1, 2, 4 or 8 points, in place.
void transform(Point* x, int n)
{
    if (n == 2) {
        const Point a = x[0], b = x[1];
        x[0] = a + b;
        x[1] = a - b;
    } else if (n == 4) {
        const Butterfly b(x[0], x[1], x[2], x[3]);
        x[0] = b.s02 + b.s13;
        x[1] = b.d02 - timesI(b.d13);
        x[2] = b.s02 - b.s13;
        x[3] = b.d02 + timesI(b.d13);
    } else if (n == 8) {
        Point e[] = {x[0], x[2], x[4], x[6]};
        transform(e, 4);
        const Butterfly b(x[1], x[3], x[5], x[7]);
        const Point p = b.d02 + b.d13, q = b.d02 - b.d13;
        const Point o[] = {
            b.s02 + b.s13,
            {timesSqrtHalf(even(p.im) + even(q.re)), timesSqrtHalf(even(q.im) - even(p.re))},
            timesI(b.s13 - b.s02),
            {timesSqrtHalf(even(p.im) - even(q.re)), timesSqrtHalf(-even(p.re) - even(q.im))},
        };
        for (int k = 0; k < 4; ++k) {
            x[k] = e[k] + o[k];
            x[k + 4] = e[k] - o[k];
        }
    }
}

Zel64s& part(Point* x, int i) { return i % 2 ? x[i / 2].im : x[i / 2].re; }

// The values get all the bits above that the sums leave free.
void widen(const Zel16s* src, Point* x, int len, int bits)
{
    for (int i = 0; i < len; ++i) part(x, i) = load(src + i) * (Zel64s(1) << bits);
}

void narrow(const FftIntRecord& rec, FftDirection dir, Point* x, Zel16s* dst, int len, int bits,
            int scaleFactor)
{
    const Zel64s shift = Zel64s(scaleFactor) + bits + (dir == fftForward ? rec.fwdShift : rec.invShift);
    for (int i = 0; i < len; ++i) {
        Zel64s value = part(x, i);
        if (rec.sqrt2Step) value = (value * 23170) >> 15;
        store(dst + i, fftNarrow(value, shift));
    }
}

} // namespace

void fftFixedComplex(const FftIntRecord& rec, FftDirection dir, const Zel16s* src, Zel16s* dst,
                     int scaleFactor)
{
    const int n = 1 << rec.order, bits = 15 - rec.order;
    Point x[8];
    widen(src, x, 2 * n, bits);
    if (dir == fftInverse) std::reverse(x + 1, x + n);
    transform(x, n);
    narrow(rec, dir, x, dst, 2 * n, bits, scaleFactor);
}

void fftFixedReal(const FftIntRecord& rec, FftDirection dir, const Zel16s* src, Zel16s* dst, int scaleFactor)
{
    // Half as many complex values: the even elements are their real parts.
    const int n = 1 << rec.order, m = n / 2, bits = 16 - rec.order;
    Point x[4];
    widen(src, x, n, bits);
    if (dir == fftForward) transform(x, m);
    if (m >= 1) x[0] = {x[0].re + x[0].im, x[0].re - x[0].im};
    if (dir == fftForward) {
        if (m >= 2) x[m / 2] = conj(x[m / 2]);
        if (m == 4) {
            const Point s = x[1] + x[3], d = x[1] - x[3];
            const Point u = {s.re >> 1, d.im >> 1}, t = {-(s.im >> 1), d.re >> 1};
            const Point v = {timesSqrtHalf(even(t.re) + even(t.im)), timesSqrtHalf(even(t.im) - even(t.re))};
            x[1] = u - v;
            x[3] = conj(u + v);
        }
    } else {
        if (m >= 2) x[m / 2] = conj(x[m / 2] + x[m / 2]);
        if (m == 4) {
            const Point s = x[1] + x[3], d = x[1] - x[3];
            const Point u = {s.re, d.im}, t = {-s.im, d.re};
            const Point v = {timesSqrtHalf(even(t.re) - even(t.im), 8192),
                             timesSqrtHalf(even(t.re) + even(t.im), 8192)};
            x[3] = u + v;
            x[1] = conj(u - v);
        }
        transform(x, m);
    }
    narrow(rec, dir, x, dst, n, bits, scaleFactor);
}

} // namespace zel
