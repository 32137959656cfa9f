// Functions of complex vectors beside plain loops.
#include "bench/bench.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <type_traits>

// function(src, dst, len) beside dst[i] = plain(src[i]).
template <class S, class D, class Function, class Plain>
static void each(const char* name, double limit, Function function, Plain plain)
{
    // The source is made outside the timed part and outlives it, since compareElements returns
    // only after its last round.
    for (int n : zb::lengths) {
        const std::vector<S> src = zb::ramp<S>(size_t(n), -limit, limit);
        zb::compareElements<D>(name, n, function, plain, src.data());
    }
}

// The same for two sources.
template <class S, class D, class Function, class Plain>
static void pairs(const char* name, double limit, Function function, Plain plain)
{
    for (int n : zb::lengths) {
        // The second source falls while the first one rises. It ends at -limit / 2 because with
        // -limit each y would be just -x, and all points would lie on one line through zero. With
        // a limit of 10, the middle of the range gives x = 0 and y = 2.5.
        const std::vector<S> src1 = zb::ramp<S>(size_t(n), -limit, limit),
                             src2 = zb::ramp<S>(size_t(n), limit, -limit / 2);
        zb::compareElements<D>(name, n, function, plain, src1.data(), src2.data());
    }
}

// Where the plain form isn't element by element.
template <class T, class Function, class Plain>
static void whole(const char* name, Function function, Plain plain)
{
    for (int n : zb::lengths) {
        // From 0 to 100 the values fit every element type used here, bytes included.
        const std::vector<T> src = zb::ramp<T>(size_t(n), 0, 100);
        std::vector<T> dst(static_cast<size_t>(n));
        // The lambdas capture these pointers by value. Capturing the vectors the same way would
        // copy them and make them const.
        const T* s = src.data();
        T* d = dst.data();
        zb::compare(
            name, size_t(n), [=] { function(s, d, n); }, [=] { plain(s, d, n); });
    }
}

template <class T>
static void flips(const char* name, const char* inPlaceName, ZelStatus (*flip)(const T*, T*, int),
                  ZelStatus (*inPlace)(T*, int))
{
    // The order is reversed, so element i needs more than src[i], and the loop can't go through
    // compareElements.
    whole<T>(name, flip, [](const T* s, T* d, int n) {
        for (int i = 0; i < n; ++i) d[i] = s[n - 1 - i];
    });
    // The source is ignored. Each call turns round what the call before it left in dst, which
    // costs the same whichever way the data lie.
    whole<T>(
        inPlaceName, [=](const T*, T* d, int n) { inPlace(d, n); },
        [](const T*, T* d, int n) { std::reverse(d, d + n); });
}

template <class T, class P>
static void moves(const char* const (&names)[6], ZelStatus (*conj)(const T*, T*, int),
                  ZelStatus (*conjFlip)(const T*, T*, int), ZelStatus (*pack)(const P*, T*, int),
                  ZelStatus (*real)(const T*, P*, int), ZelStatus (*split)(const T*, P*, P*, int),
                  ZelStatus (*join)(const P*, const P*, T*, int))
{
    // names and functions go together by position, so a new pair must keep the order of both
    // lists. The cast to P is needed because the negative of a 16-bit part is an int, which braces
    // refuse to narrow.
    each<T, T>(names[0], 100, conj, [](T z) { return T{z.re, P(-z.im)}; });
    whole<T>(names[1], conjFlip, [](const T* s, T* d, int n) {
        for (int i = 0; i < n; ++i) d[i] = T{s[n - 1 - i].re, P(-s[n - 1 - i].im)};
    });
    // The first n parts of the complex source serve as the packed real input, so half of the
    // source stays unread.
    whole<T>(
        names[2], [=](const T* s, T* d, int n) { pack(&s->re, d, n); },
        [](const T* c, T* d, int n) {
            // The packed form is the first real part, then pairs of re and im, then the last real
            // part. For n = 64, s[0] goes to d[0], s[63] to d[32], and the pair s[1], s[2] to d[1]
            // and, conjugated, to d[63]. The pairs end with s[61], s[62] in d[31] and d[33]. This
            // holds for even n only, which zb::lengths keeps to.
            const P* s = &c->re;
            d[0] = {s[0], 0};
            d[n / 2] = {s[n - 1], 0};
            for (int i = 1; i < (n + 1) / 2; ++i) {
                d[i] = {s[2 * i - 1], s[2 * i]};
                d[n - i] = {s[2 * i - 1], P(-s[2 * i])};
            }
        });
    each<T, P>(names[3], 100, real, [](T z) { return z.re; });
    // One buffer of n complex elements serves as two arrays of n parts: the real parts fill its
    // first half and the imaginary parts its second half.
    whole<T>(
        names[4], [=](const T* s, T* d, int n) { split(s, &d->re, &d->re + n, n); },
        [](const T* s, T* d, int n) {
            P *re = &d->re, *im = re + n;
            for (int i = 0; i < n; ++i) re[i] = s[i].re, im[i] = s[i].im;
        });
    pairs<P, T>(names[5], 100, join, [](P x, P y) { return T{x, y}; });
}

static zb::Suite suite("complex", [] {
    moves<Zel16sc, Zel16s>(
        {"Conj_16sc", "ConjFlip_16sc", "ConjPack_16sc", "Real_16sc", "CplxToReal_16sc", "RealToCplx_16s"},
        zelsConj_16sc, zelsConjFlip_16sc, zelsConjPack_16sc, zelsReal_16sc, zelsCplxToReal_16sc, zelsRealToCplx_16s);
    moves<Zel32fc, Zel32f>(
        {"Conj_32fc", "ConjFlip_32fc", "ConjPack_32fc", "Real_32fc", "CplxToReal_32fc", "RealToCplx_32f"},
        zelsConj_32fc, zelsConjFlip_32fc, zelsConjPack_32fc, zelsReal_32fc, zelsCplxToReal_32fc, zelsRealToCplx_32f);
    flips("Flip_8u", "Flip_8u_I", zelsFlip_8u, zelsFlip_8u_I);
    flips("Flip_32f", "Flip_32f_I", zelsFlip_32f, zelsFlip_32f_I);
    flips("Flip_32fc", "Flip_32fc_I", zelsFlip_32fc, zelsFlip_32fc_I);

    // The arguments set the type of the sum. 16-bit parts are added up as int, which holds the 2 *
    // 10000^2 = 2 * 10^8 that the limits below allow; callers with wider parts convert them first.
    const auto power = [](auto x, auto y) { return x * x + y * y; };
    each<Zel32fc, Zel32f>("Magnitude_32fc / hypotf", 10, zelsMagnitude_32fc,
                          [](Zel32fc z) { return hypotf(z.re, z.im); });
    pairs<Zel32f, Zel32f>("Magnitude_32f / hypotf", 10, zelsMagnitude_32f,
                          [](float x, float y) { return hypotf(x, y); });
    each<Zel64fc, Zel64f>("Magnitude_64fc", 10, zelsMagnitude_64fc, [=](Zel64fc z) { return sqrt(power(z.re, z.im)); });
    each<Zel32fc, Zel32f>("PowerSpectr_32fc", 10, zelsPowerSpectr_32fc, [=](Zel32fc z) { return power(z.re, z.im); });
    pairs<Zel16s, Zel32f>("PowerSpectr_16s32f", 10000, zelsPowerSpectr_16s32f,
                          [=](Zel16s x, Zel16s y) { return float(power(x, y)); });
    each<Zel32fc, Zel64f>("MagSquared_32fc64f", 10, zelsMagSquared_32fc64f,
                          [=](Zel32fc z) { return power(double(z.re), double(z.im)); });

    // Volatile, so that the compiler can't build the shift into the plain loops. It is read once,
    // and the lambdas capture the constant copy.
    static volatile int factor = 3;
    const int sf = factor;
    // Works in double, divides by 2^sf, rounds and then limits: a magnitude of 10000 becomes 1250
    // with sf = 3. Limiting comes before the caller's cast, because a double outside the integer's
    // range has no defined conversion.
    const auto scaledRoot = [=](double x, double y, double most) {
        return std::min(std::nearbyint(sqrt(power(x, y)) / (1 << sf)), most);
    };
    each<Zel16sc, Zel16s>(
        "Magnitude_16sc_Sfs", 10000, [=](auto s, auto d, int n) { zelsMagnitude_16sc_Sfs(s, d, n, sf); },
        [=](Zel16sc z) { return Zel16s(scaledRoot(z.re, z.im, 32767)); });
    each<Zel32sc, Zel32s>(
        "Magnitude_32sc_Sfs", 10000, [=](auto s, auto d, int n) { zelsMagnitude_32sc_Sfs(s, d, n, sf); },
        [=](Zel32sc z) { return Zel32s(scaledRoot(z.re, z.im, 2147483647)); });
    // The parts are widened before they are squared, as the squares of 32-bit parts can need 64
    // bits. The shift drops the fraction instead of rounding it.
    each<Zel32sc, Zel32s>(
        "MagSquared_32sc32s_Sfs", 10000, [=](auto s, auto d, int n) { zelsMagSquared_32sc32s_Sfs(s, d, n, sf); },
        [=](Zel32sc z) { return Zel32s(std::min<int64_t>(power(int64_t(z.re), int64_t(z.im)) >> sf, 2147483647)); });
    // The largest sum, 2 * 10^8, is still 25000000 after the shift by 3, so many of the results
    // end at the limit of 32767.
    each<Zel16sc, Zel16s>(
        "PowerSpectr_16sc_Sfs", 10000, [=](auto s, auto d, int n) { zelsPowerSpectr_16sc_Sfs(s, d, n, sf); },
        [=](Zel16sc z) { return Zel16s(std::min(unsigned(power(z.re, z.im)) >> sf, 32767u)); });

    each<Zel32fc, Zel32f>("Phase_32fc / atan2f", 10, zelsPhase_32fc, [](Zel32fc z) { return atan2f(z.im, z.re); });
    pairs<Zel32f, Zel32f>("Phase_32f / atan2f", 10, zelsPhase_32f, [](float x, float y) { return atan2f(y, x); });
    each<Zel64fc, Zel64f>("Phase_64fc / atan2", 10, zelsPhase_64fc, [](Zel64fc z) { return atan2(z.im, z.re); });
    // A scale of -10 multiplies by 2^10 = 1024, which keeps about three decimals of the angle: pi
    // becomes 3217, well inside 16 bits.
    each<Zel16sc, Zel16s>(
        "Phase_16sc_Sfs / atan2f", 10000, [=](auto s, auto d, int n) { zelsPhase_16sc_Sfs(s, d, n, -10); },
        [](Zel16sc z) { return Zel16s(nearbyintf(atan2f(z.im, z.re) * 1024)); });
    each<Zel32sc, Zel32s>(
        "Phase_32sc_Sfs / atan2", 10000, [=](auto s, auto d, int n) { zelsPhase_32sc_Sfs(s, d, n, -10); },
        [](Zel32sc z) { return Zel32s(nearbyint(atan2(z.im, z.re) * 1024)); });

    pairs<Zel32f, Zel32fc>("PolarToCart_32fc / sincosf", 10, zelsPolarToCart_32fc, [](float m, float p) {
        return Zel32fc{m * cosf(p), m * sinf(p)};
    });
    pairs<Zel64f, Zel64fc>("PolarToCart_64fc / sincos", 10, zelsPolarToCart_64fc, [](double m, double p) {
        return Zel64fc{m * cos(p), m * sin(p)};
    });
    // The phase has 12 bits after the binary point, so 4096 stands for one radian and the largest
    // phase here, 10000, for about 2.44. The plain lambda takes floats, so p / 4096 keeps its
    // fraction.
    pairs<Zel16s, Zel16sc>(
        "PolarToCart_16sc / sincosf", 10000,
        [](auto m, auto p, auto d, int n) { zelsPolarToCart_16sc(m, p, 12, d, n); },
        [](float m, float p) {
            return Zel16sc{Zel16s(m * cosf(p / 4096)), Zel16s(m * sinf(p / 4096))};
        });
    for (int n : zb::lengths) {
        std::vector<float> y = zb::ramp<float>(size_t(n), -1, 1);
        float* a = y.data();
        // Both sides change the same array in place, so each call starts from the result of the
        // one before.
        zb::compare(
            "Preemphasize_32f", size_t(n), [=] { zelsPreemphasize_32f(a, n, 0.01f); },
            [=] {
                // Runs downwards because a[i - 1] must still hold its old value when a[i] is
                // computed.
                for (int i = n - 1; i > 0; --i) a[i] -= 0.01f * a[i - 1];
            });
        // The copies provide arrays of the right length. s and o are the real and imaginary parts,
        // so they start out equal; d only receives results.
        std::vector<Zel16s> samples = zb::ramp<Zel16s>(size_t(n), -30000, 30000), others = samples, steps = samples;
        Zel16s *s = samples.data(), *o = others.data(), *d = steps.data();
        Zel16sc before = {0, 0};
        // before is captured by reference because the function takes a pointer through which it
        // can write, and a captured copy would be const. The plain loop keeps nothing between
        // calls and so starts at 1.
        zb::compare(
            "DemodulateFM_CToR_16s / atan2f", size_t(n),
            [=, &before] { zelsDemodulateFM_CToR_16s(s, o, d, n, &before); },
            [=] {
                // The angle of each sample times the conjugate of the one before is the step in
                // phase. Parts up to 30000 keep the int sums within 1.8 * 10^9, below 2^31. The
                // factor 10430 is about 32767 / pi, so half a turn nearly fills 16 bits.
                for (int i = 1; i < n; ++i)
                    d[i] = Zel16s(
                        atan2f(float(o[i] * s[i - 1] - s[i] * o[i - 1]), float(s[i] * s[i - 1] + o[i] * o[i - 1])) *
                        10430.f);
            });
        // The table must ascend for the binary search. Its last entry is 99 * 99 * 6 = 58806, so
        // some of the values lie above it.
        std::vector<Zel16u> table(100), vals = zb::ramp<Zel16u>(size_t(n), 0, 65535), found = vals;
        for (size_t i = 0; i < 100; ++i) table[i] = Zel16u(i * i * 6);
        std::vector<Zel32s> indices(static_cast<size_t>(n));
        const Zel16u *t = table.data(), *v = vals.data();
        Zel16u* f = found.data();
        Zel32s* k = indices.data();
        zb::compare(
            "FindNearest_16u / lower_bound", size_t(n), [=] { zelsFindNearest_16u(v, f, k, n, t, 100); },
            [=] {
                for (int i = 0; i < n; ++i) {
                    // Searching only the first 99 entries leaves up at the last one at most, so
                    // *up can be read even for values above the whole table.
                    const Zel16u* up = std::lower_bound(t, t + 99, v[i]);
                    // A tie goes to the lower entry: 15 lies 9 from both 6 and 24 and gives 6. The
                    // test for t guards up[-1], and the differences are ints, so they may be
                    // negative.
                    if (up != t && v[i] - up[-1] <= *up - v[i]) --up;
                    f[i] = *up;
                    k[i] = Zel32s(up - t);
                }
            });
        std::vector<Zel32u> fields = zb::ramp<Zel32u>(size_t(n), 0, 4e9);
        // ramp stays below its upper bound and the cast drops the fraction, so the widths come out
        // as 9.
        std::vector<int> widths = zb::ramp<int>(size_t(n), 9, 10);
        // Four bytes an element would hold even fields of 32 bits; 64 fields of 9 bits need only
        // 72 bytes.
        std::vector<Zel8u> packed(size_t(n) * 4 + 8);
        const Zel32u* w = fields.data();
        const int* l = widths.data();
        Zel8u* p = packed.data();
        zb::compare(
            "PackBits_32u8u", size_t(n),
            [=] {
                int bits;
                zelsPackBits_32u8u(w, l, n, p, 0, &bits);
            },
            [=] {
                Zel8u* q = p;
                uint64_t bits = 0;
                int held = 0;
                for (int i = 0; i < n; ++i) {
                    // The mask keeps the low l[i] bits of the field. Bits already written drift up
                    // and finally out of the 64, which does no harm as only the lowest held bits
                    // are still due.
                    bits = bits << l[i] | (w[i] & ((uint64_t(1) << l[i]) - 1));
                    // Writes whole bytes, the highest first, and leaves fewer than 8 bits for the
                    // next field. With widths of 9, one bit remains after the first field, and the
                    // eighth makes 16 and empties the store. The lengths are multiples of 8, so
                    // nothing is left over at the end.
                    for (held += l[i]; held >= 8; *q++ = Zel8u(bits >> held)) held -= 8;
                }
            });
    }
});
