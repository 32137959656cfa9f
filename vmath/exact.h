// Functions in quadruple precision for the compiler: the tables of this folder are made of them, none at run time.
#pragma once

namespace zel {

using Quad = __float128;

// Constants as sums of doubles, good for all 113 bits.
constexpr Quad quadPi = Quad(3.141592653589793) + 1.2246467991473532e-16 - 2.9947698097183397e-33;
constexpr Quad quadLn2 = Quad(0.6931471805599453) + 2.3190468138462996e-17 + 5.707708438416212e-34;

constexpr Quad quadExp(Quad x) // |x| <= 1
{
    Quad term = 1, sum = 1;
    for (int k = 1; k < 32; ++k) sum += term *= x / k;
    return sum;
}

constexpr Quad quadSin(Quad x) // |x| <= pi / 2
{
    Quad term = x, sum = x;
    for (int k = 2; k < 34; k += 2) sum += term *= -x * x / (k * (k + 1));
    return sum;
}

constexpr Quad quadLn(Quad x) // 1/2 <= x <= 2
{
    const Quad z = (x - 1) / (x + 1);
    Quad power = z, sum = z;
    for (int k = 3; k < 75; k += 2) sum += (power *= z * z) / k;
    return 2 * sum;
}

} // namespace zel
