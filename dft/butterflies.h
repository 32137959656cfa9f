// What all passes are made of: the transform of as many points as the radix, a butterfly, and the products with
// twiddles. The values of a vector belong to neighbouring butterflies.
#pragma once

#include "codelets/complex.h"
#include "dft/layouts.h"
#include "dft/record.h"

namespace zel::dft {

// As a template argument: the radix is a prime above maxFixedRadix.
constexpr int anyPrime = 0;

// Calls f with the radix as a constant: one of those listed, or else anyPrime.
template <int... Fixed, class F>
ZEL_INLINE void withRadix(int radix, F f)
{
    const bool fixed = ((radix == Fixed && (f(std::integral_constant<int, Fixed>()), true)) || ...);
    if (!fixed) f(std::integral_constant<int, anyPrime>());
}

// Callers see the last bits, so each pass has its order of operations.
enum class Order {
    centreLast,   // odd radices: point 0 enters each sum last
    centreFirst,  // or beside the first term
    oddAndEven,   // anyPrime: the same, but the even terms have a sum of their own
    eighthsApart, // radix 8: see Eighth
    eighthsInside,
};

// The roots of unity of a prime take 16 bytes each: the cosine twice and the negated sine twice, or in double precision
// once each.
template <class T>
struct PrimeRoot {
    T re[width<T>], im[width<T>];
};

// Keeps a loaded vector in its register: gcc would load it again for each use.
template <class V>
ZEL_INLINE V held(V v)
{
    asm("" : "+x"(v));
    return v;
}

// The butterfly of anyPrime, in place.
template <Order O, class V, class T>
__attribute__((noinline, flatten)) void primeButterfly(V* x, size_t radix, const PrimeRoot<T>* roots)
{
    const size_t half = radix / 2;
    const V centre = x[0], start = O == Order::centreLast ? V{} : centre;
    V sums[maxRadix / 2], differences[maxRadix / 2], total = centre;
    for (size_t j = 0; j < half; ++j) {
        sums[j] = x[j + 1] + x[radix - 1 - j];
        differences[j] = x[j + 1] - x[radix - 1 - j];
        total = total + sums[j];
    }
    x[0] = total;

    // A sum of cosines and one of sines make two results. Two such chains are under way, so that none waits.
    struct Chain {
        V cosines, sines;
        ptrdiff_t root, step; // in bytes; the step is a whole turn short, so that the sign of a sum tells what to do
    };
    const ptrdiff_t turnBytes = ptrdiff_t(radix * sizeof *roots);
    const auto chain = [=](V first, size_t root, size_t step) {
        return Chain{first, {}, ptrdiff_t(root * sizeof *roots), ptrdiff_t(step * sizeof *roots) - turnBytes};
    };
    const auto add = [&](Chain& c, Vec<T> sum, Vec<T> difference) {
        const auto* root = reinterpret_cast<const PrimeRoot<T>*>(reinterpret_cast<const char*>(roots) + c.root);
        c.cosines.v += sum * loadTwice(root->re);
        c.sines.v += difference * loadTwice(root->im);
        c.root += c.step;
        c.root = c.root < 0 ? c.root + turnBytes : c.root;
    };
    const auto finish = [&](const Chain& c, size_t k) {
        const V cosines = O == Order::centreLast ? c.cosines + centre : c.cosines, sines = turn(c.sines);
        x[k] = cosines - sines;
        x[radix - k] = cosines + sines;
    };
    if constexpr (O == Order::oddAndEven) {
        for (size_t k = 1; k <= half; ++k) {
            Chain odd = chain(start, k, 2 * k), even = chain(V{}, 2 * k, 2 * k);
            for (size_t j = 0; j + 1 < half; j += 2) {
                add(odd, sums[j].v, differences[j].v);
                add(even, sums[j + 1].v, differences[j + 1].v);
            }
            odd.cosines = odd.cosines + even.cosines;
            odd.sines = odd.sines + even.sines;
            if (half % 2 != 0) add(odd, sums[half - 1].v, differences[half - 1].v);
            finish(odd, k);
        }
    } else {
        for (size_t k = 1; k <= half; k += 2) { // one beyond the middle is the mirror image of the one before
            Chain a = chain(start, k, k), b = chain(start, k + 1, k + 1);
            for (size_t j = 0; j < half; ++j) {
                const Vec<T> sum = held(sums[j].v), difference = held(differences[j].v);
                add(a, sum, difference), add(b, sum, difference);
            }
            finish(b, k + 1), finish(a, k);
        }
    }
}

// The butterflies of one pass, of the radix R.
template <class T, int R, Order O, bool Inverse = false>
class Butterfly {
public:
    Butterfly(const DftRecord<T>& record, const DftFactor& factor)
        : prime(size_t(factor.radix)), roots(areaAt<PrimeRoot<T>>(&record, factor.coefTable))
    {
    }
    size_t radix() const { return R == anyPrime ? prime : R; }

    // Takes all points in(i), and then calls out(k, result k) for each k.
    template <class In, class Out>
    ZEL_INLINE void operator()(In in, Out out) const
    {
        V x[R == anyPrime ? maxRadix : R];
        if constexpr (R == anyPrime) {
            for (size_t i = 0; i < prime; ++i) x[i].v = in(i);
            primeButterfly<O>(x, prime, roots);
            for (size_t k = 0; k < prime; ++k) out(k, x[k].v);
        } else {
            unroll<R>([&](size_t i) { x[i].v = in(i); });
            fixed(x, indexed([&](size_t k) { return assigned([&out, k](V y) { out(k, y.v); }); }));
        }
    }

private:
    using V = Packed<T, 1, Inverse>;

    template <class Out>
    static ZEL_INLINE void fixed(const V* x, Out y)
    {
        if constexpr (R == 6)
            dftCoprime<3, 2, true, V, true>(x, y, Keep(), Keep());
        else if constexpr (R == 8)
            dft8<O == Order::eighthsApart ? Eighth::apart : Eighth::productsFirst, V>(x, y, Keep());
        else if constexpr (R == 16 && sizeof(T) == 8)
            dft16Apart<V>(x, y);
        else if constexpr (R == 16)
            dft4xM<4, Eighth::sumFirst, V>(x, y, Keep(), Keep());
        else
            dftShort<R, O == Order::centreLast, V, true>(x, y, Keep());
    }

    size_t prime;
    const PrimeRoot<T>* roots;
};

// swapParts(v) where v is still needed: this shuffle saves the copy.
ZEL_INLINE Vec<float> swappedCopy(Vec<float> v) { return Vec<float>(_mm_shuffle_epi32(__m128i(v), 0xB1)); }
ZEL_INLINE Vec<double> swappedCopy(Vec<double> v) { return swapParts(v); }

// The twiddles c + i d of a vector's values, as they are.
template <class T>
struct Twiddle {
    Vec<T> w;

    void set(size_t value, Root<T> root) { w[2 * value] = root.re, w[2 * value + 1] = root.im; }
    template <bool Conjugate = false>
    ZEL_INLINE Vec<T> times(Vec<T> x) const
    {
        const T* parts = reinterpret_cast<const T*>(&w);
        const Vec<T> c = sizeof(T) == 4 ? bothRe(w) : loadTwice(parts),
                     d = sizeof(T) == 4 ? bothIm(w) : loadTwice(parts + 1);
        const Vec<T> swapped = swapParts(x);
        return subAdd(x * c, swapped * (Conjugate ? -d : d));
    }
};

// The same in twice the bytes, ready to multiply by: (c, c) and (-d, d).
template <class T>
struct WideTwiddle {
    Vec<T> c, d;

    void set(size_t value, Root<T> root)
    {
        c[2 * value] = c[2 * value + 1] = root.re;
        d[2 * value] = -root.im, d[2 * value + 1] = root.im;
    }
    template <bool Conjugate = false>
    ZEL_INLINE Vec<T> times(Vec<T> x) const
    {
        const Vec<T> crossed = swappedCopy(x) * d;
        return Conjugate ? x * c - crossed : x * c + crossed;
    }
};

// Column 0 of a stage has the twiddle 1. Where the other columns fill whole vectors it runs alone, without a table.
template <class T>
constexpr size_t firstTwiddledColumn(size_t columns)
{
    return (columns - 1) % width<T> == 0 ? 1 : 0;
}

} // namespace zel::dft
