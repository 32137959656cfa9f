// Cosine transforms of 1, 2, 4 and 8 values in straight lines. All read their source before they write.
#pragma once

#include <array>

#include "fft/engine.h"

namespace zel::dct {

// Computes orthonormal cosine transforms and their inverses from butterflies and reflections, with
// no table in memory and no work buffer. Control enters at run, which picks length and direction,
// loads the input by value and passes it through the arithmetic to put. Eight values leave their
// even coefficients to the four-value code and get the odd ones from differences. Each inverse
// undoes the forward steps in reverse, so the two must change together.
template <class T>
struct Short {
    static constexpr T half = T(0.5), root2 = T(1.4142135623730951), halfRoot2 = T(0.7071067811865476);
    // cos(k pi / 8) / sqrt(2), cos(k pi / 16) / 2 and cos(k pi / 16) / sqrt(8)
    static constexpr T a1 = T(0.6532814824381883), a3 = T(0.2705980500730985);
    static constexpr T e2 = T(0.46193976625564337), e4 = T(0.3535533905932738), e6 = T(0.1913417161825449);
    // The squares of g1 and g7, and of g3 and g5, add up to 1/8: the scale that two passes through
    // mirror leave.
    static constexpr T g1 = T(0.3467599613305369), g3 = T(0.2939689006048397), g5 = T(0.1964237395967756),
                       g7 = T(0.06897484482073576);

    using Two = std::array<T, 2>;
    using Four = std::array<T, 4>;
    using Eight = std::array<T, 8>;

    static Two butterfly(T a, T b) { return {a + b, a - b}; }
    // A reflection: it is its own inverse, but for the scale in its constants.
    static Two mirror(T a, T b, T cos, T sin) { return {a * cos + b * sin, a * sin - b * cos}; }

    // Serves both directions, being its own inverse: {3, 1} gives about {2.83, 1.41}, and that
    // gives {3, 1} again.
    static Two either(Two x) { return butterfly(x[0] * halfRoot2, x[1] * halfRoot2); }

    // Four values, or with other constants the even coefficients of eight.
    static Four forward(Four x, T scale, T cos, T sin)
    {
        // Even coefficients need only the sums of mirrored inputs, odd ones only the differences.
        // {1, 2, 3, 4} has sums 5 and 5, so with scale 0.5 y0 is 5 and y2 is 0.
        const auto [y0, y2] = butterfly(x[0] + x[3], x[1] + x[2]);
        const auto [y1, y3] = mirror(x[0] - x[3], x[1] - x[2], cos, sin);
        return {y0 * scale, y1, y2 * scale, y3};
    }
    static Four inverse(Four y, T scale, T cos, T sin)
    {
        const auto [outer, inner] = mirror(y[1], y[3], cos, sin);
        const auto [x0, x3] = butterfly((y[0] + y[2]) * scale, outer);
        const auto [x1, x2] = butterfly((y[0] - y[2]) * scale, inner);
        return {x0, x1, x2, x3};
    }

    static Eight forward(Eight x)
    {
        const Four even = forward({x[0] + x[7], x[1] + x[6], x[2] + x[5], x[3] + x[4]}, e4, e2, e6);
        const auto [e, f] = butterfly(x[1] - x[6], x[2] - x[5]);
        const auto [p, q] = butterfly((x[0] - x[7]) * root2, e);
        const auto [r, s] = butterfly((x[3] - x[4]) * root2, f);
        const auto [y1, y7] = mirror(p, r, g1, g7);
        // The pair comes out as 5, then 3; inverse has to pass it in that order.
        const auto [y5, y3] = mirror(q, s, g5, g3);
        return {even[0], y1, even[1], y3, even[2], y5, even[3], y7};
    }
    static Eight inverse(Eight y)
    {
        const Four even = inverse({y[0], y[2], y[4], y[6]}, e4, e2, e6);
        const auto [a, b] = mirror(y[1], y[7], g1, g7);
        const auto [c, d] = mirror(y[5], y[3], g5, g3);
        // a - c is e / 4 and b - d is f / 4, so this butterfly yields half of x1 - x6 and of x2 -
        // x5.
        const auto [odd1, odd2] = butterfly(a - c, b - d);
        // In a + c the e cancels. The second root2 makes the rest half of x0 - x7, to match the
        // half sum in even[0].
        const auto [x0, x7] = butterfly(even[0], (a + c) * root2);
        const auto [x1, x6] = butterfly(even[1], odd1);
        const auto [x2, x5] = butterfly(even[2], odd2);
        const auto [x3, x4] = butterfly(even[3], (b + d) * root2);
        return {x0, x1, x2, x3, x4, x5, x6, x7};
    }

    template <size_t n>
    static void put(T* dst, std::array<T, n> values)
    {
#pragma GCC unroll 8 // or the values take a detour over the stack
        for (size_t i = 0; i < n; ++i) store(dst + i, values[i]);
    }

    template <FftDirection dir>
    static void run(const T* src, T* dst, int len)
    {
        // Any length but 8, 4 and 2 ends in the copy of one value, which is right only for 1.
        if (len == 8)
            put(dst, dir == fftForward ? forward(loadAs<Eight>(src)) : inverse(loadAs<Eight>(src)));
        else if (len == 4)
            put(dst, dir == fftForward ? forward(loadAs<Four>(src), half, a1, a3)
                                       : inverse(loadAs<Four>(src), half, a1, a3));
        else if (len == 2)
            put(dst, either(loadAs<Two>(src)));
        else
            memmove(dst, src, sizeof(T));
    }
};

} // namespace zel::dct
