// Angles in turns: the fraction of a turn in a large argument, and sines and cosines around the circle.
#pragma once

#include <stdint.h>

#include "vmath/exact.h"

namespace zel {

// F / 2^(32 N) is the fraction of m * 2^end / (2 pi), which drops the whole turns. F has N words, lowest first.
template <int N>
inline void turnFraction(uint64_t m, int end, uint32_t* F)
{
    // 1/pi = 0.(binary digits)
    static constexpr uint32_t invPi[] = {
        0x517CC1B7, 0x27220A94, 0xFE13ABE8, 0xFA9A6EE0, 0x6DB14ACC, 0x9E21C820, 0xFF28B1D5, 0xEF5DE2B0,
        0xDB92371D, 0x2126E970, 0x03249775, 0x04E8C90E, 0x7F0EF58E, 0x5894D39F, 0x74411AFA, 0x975DA242,
        0x74CE3813, 0x5A2FBF20, 0x9CC8EB1C, 0xC1A99CFA, 0x4E422FC5, 0xDEFC941D, 0x8FFC4BFF, 0xEF02CC07,
        0xF79788C5, 0xAD05368F, 0xB69B3F67, 0x93E584DB, 0xA7A31FB3, 0x4F2FF516, 0xBA93DD63, 0xF5F2F8BD,
        0x9E839CFB, 0xC5294975, 0x35FDAFD8, 0x8FC6AE84, 0x2B019823, 0x7E3DB5D5};
    const auto word = [](int i) { return i < 0 ? 0 : uint64_t(invPi[i]); };
    // The product with the 32 N digits that end 32 N - 1 places below the one that weighs 2^-end turns.
    const int last = end - 1 + 32 * N;
    uint32_t digits[N];
    for (int k = 0; k < N; ++k) {
        const int q = (last >> 5) - k;
        digits[k] = uint32_t((word(q - 1) << 32 | word(q)) >> (32 - (last & 31)));
        F[k] = 0;
    }
    for (int part = 0; part < 2; ++part, m >>= 32) {
        uint64_t carry = 0;
        for (int k = part; k < N; ++k, carry >>= 32) {
            carry += (m & 0xFFFFFFFF) * digits[k - part] + F[k];
            F[k] = uint32_t(carry);
        }
    }
}

// Sine and cosine of an angle, each in two parts. The cosine's first part is a power of two (or 0), so that products
// with it are exact: the one next to it, where `border` times that power is the least that it serves.
template <class T>
struct TurnEntry {
    T cosRest, cosPower, sin, sinRest;
};
template <class T, int N>
struct AngleTable {
    TurnEntry<T> angle[N]; // k / N turns
};

constexpr Quad sinTurn(int k, int n) // sin(2 pi k / n), 0 <= k < n, n a multiple of 4
{
    if (2 * k >= n) return 0 - sinTurn(k - n / 2, n);
    if (4 * k > n) return sinTurn(n / 2 - k, n);
    return 4 * k == n ? Quad(1) : quadSin(2 * quadPi * k / n);
}

template <class T, int N>
constexpr AngleTable<T, N> makeAngleTable(double border)
{
    AngleTable<T, N> t{};
    for (int k = 0; k < N; ++k) {
        const Quad sin = sinTurn(k, N), cos = sinTurn((k + N / 4) % N, N);
        T power = cos == 0 ? 0 : cos < 0 ? -1 : 1;
        while (power != 0 && cos / power < border) power /= 2;
        t.angle[k] = {T(cos - power), power, T(sin), T(sin - T(sin))};
    }
    return t;
}

} // namespace zel
