// Cosines and sines of the codelets. Some doubles are a few units away from the nearest value; results are
// compared bit by bit, so they have to stay as they are. Rounded to single precision all are the nearest.
#pragma once

namespace zel {

struct Angle {
    double c, s;
};

// Multiples of a circle's Nth part, from 0 to N/2.
template <int N>
constexpr Angle nths[N / 2 + 1] = {};

template <>
inline constexpr Angle nths<3>[] = {{1, 0}, {-0.5, 0.8660254037844386}};
template <>
inline constexpr Angle nths<5>[] = {
    {1, 0}, {0.30901699437494745, 0.9510565162951535}, {-0.8090169943749473, 0.5877852522924732}};
template <>
inline constexpr Angle nths<7>[] = {{1, 0},
                                    {0.6234898018587336, 0.7818314824680298},
                                    {-0.22252093395631434, 0.9749279121818236},
                                    {-0.900968867902419, 0.43388373911755823}};
template <>
inline constexpr Angle nths<9>[] = {{1, 0},
                                    {0.766044443118978, 0.6427876096865394},
                                    {0.17364817766693036, 0.984807753012208},
                                    {-0.5, 0.8660254037844386},
                                    {-0.9396926207859084, 0.3420201433256687}};
template <>
inline constexpr Angle nths<11>[] = {{1, 0},
                                     {0.8412535328311812, 0.5406408174555976},
                                     {0.41541501300188644, 0.9096319953545183},
                                     {-0.142314838273285, 0.9898214418809328},
                                     {-0.654860733945285, 0.7557495743542583},
                                     {-0.9594929736144974, 0.28173255684142967}};
template <>
inline constexpr Angle nths<13>[] = {{1, 0},
                                     {0.8854560256532099, 0.4647231720437685},
                                     {0.5680647467311559, 0.8229838658936564},
                                     {0.120536680255323, 0.992708874098054},
                                     {-0.35460488704253545, 0.9350162426854148},
                                     {-0.7485107481711012, 0.6631226582407952},
                                     {-0.970941817426052, 0.23931566428755768}};

// n parts of a circle that has N, for odd N.
template <int N>
constexpr Angle nth(int n)
{
    n %= N;
    return n <= N / 2 ? nths<N>[n] : Angle{nths<N>[N - n].c, -nths<N>[N - n].s};
}

constexpr double halfRoot = 0.7071067811865476; // the square root of 1/2

constexpr Angle thirtySecond(int n)
{
    constexpr double c1 = 0.9807852804032304, s1 = 0.19509032201612825;
    constexpr double c2 = 0.9238795325112867, s2 = 0.3826834323650898;
    constexpr double c3 = 0.8314696123025452, s3 = 0.5555702330196022;
    constexpr Angle quarter[] = {{1, 0},   {c1, s1}, {c2, s2}, {c3, s3}, {halfRoot, halfRoot},
                                 {s3, c3}, {s2, c2}, {s1, c1}};
    const Angle a = quarter[n % 8];
    switch (n / 8 % 4) {
    case 0:
        return a;
    case 1:
        return {0 - a.s, a.c}; // never -0
    case 2:
        return {0 - a.c, 0 - a.s};
    default:
        return {a.s, 0 - a.c};
    }
}

} // namespace zel
