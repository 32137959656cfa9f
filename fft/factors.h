// What the transforms multiply by: the tables behind a record's header.
#pragma once

#include "fft/record.h"
#include "simd/lanes.h"

namespace zel::fft {

template <class T>
struct Points { // lanes<T> complex values
    Vec<T> re, im;
};
template <class T>
inline Points<T> operator+(Points<T> a, Points<T> b)
{
    return {a.re + b.re, a.im + b.im};
}
template <class T>
inline Points<T> operator-(Points<T> a, Points<T> b)
{
    return {a.re - b.re, a.im - b.im};
}
template <class T>
inline Points<T> operator*(Points<T> a, Points<T> w)
{
    return {a.re * w.re - a.im * w.im, a.im * w.re + a.re * w.im};
}

// Pairs as points, and the way back.
template <class T>
inline Points<T> unzip(Vec<T> a, Vec<T> b)
{
    return {everySecond<0>(a, b), everySecond<1>(a, b)};
}
template <class T>
inline Points<T> zip(Vec<T> a, Vec<T> b)
{
    return {firstPairs(a, b), lastPairs(a, b)};
}

// A single complex value.
template <class T>
struct Root {
    T re, im;
    Points<T> inAllLanes() const { return {splat(re), splat(im)}; }
};

// A stage multiplies point m of each four by w^m, where w depends on the frequencies that are there already. These are
// w, w^2 and w^3 for four neighbouring frequencies.
template <class T, int Count = 3>
struct Factors {
    Points<T> w[Count][4 / lanes<T>];
    Points<T> get(int i, size_t lane) const
    {
        const Points<T>& x = w[i][lane / lanes<T>];
        return {x.re, x.im}; // as a whole, it would be copied through the stack
    }
    void set(int i, size_t lane, Root<T> x)
    {
        Points<T>& to = w[i][lane / lanes<T>];
        to.re[lane % lanes<T>] = x.re, to.im[lane % lanes<T>] = x.im;
    }
};

// record.stageTable has the factors of the stages between the first and the last one, stage by stage, in the order of
// the blocks that share them; record.lastTable those of the last stage, in the order of the frequencies.
//
// In single precision the results of the orders up to 10 are fixed to the last bit. So there the odd orders end with a
// 4-point and a 2-point stage; the others begin with an 8-point one, which is faster. The 2-point stage has a factor
// for each of the four results of the stage before, behind the other three.
template <class T>
constexpr bool endsWith2(int order)
{
    return sizeof(T) == 4 && (order == 7 || order == 9);
}

// Where callers' memory can't hold all of lastTable, it has the factors of the first `factored` units only, and
// nextTable the w, w^2 and w^3 that lead from there to the next ones.
constexpr size_t factored = 16;

// record.joinTable and splitTable have, for the spectrum of a real signal, a factor for each frequency from 1 to N/4,
// in vectors. For long signals joinTable has those of one part only, and partTable leads from there to the other parts.
constexpr int firstFactoredRealOrder = 14, realPart = 1024;

} // namespace zel::fft
