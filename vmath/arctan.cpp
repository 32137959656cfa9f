// Arc tangents and cube roots.
#include <float.h>
#include <math.h>

#include "frame/forms.h"
#include "simd/fpenv.h"
#include "simd/quads.h"
#include "vmath/arctangent.h"
#include "vmath/lift.h"
#include "zelsp.h"

namespace zel {
namespace {

template <class Type>
struct ArctanKernel {
    using T = Type;
    static constexpr T halfPi = T(1.5707963267948966);
    static constexpr T nothing = T(sizeof(T) == 4 ? 0 : 0x1p-1042 - 0x1p-1074); // up to here, 0 without a sign

    static Bits<T> odd(Vec<T> x) { return x != x; }

    static Vec<T> main(Vec<T> x)
    {
        const Bits<T> sign = Bits<T>(x) & Bits<T>(-Vec<T>{});
        const Vec<T> size = flipSign(x, sign);
        const Bits<T> inverted = size > 1;
        const Vec<T> y = arcTangent(inverted ? 1 / size : size);
        return Vec<T>((Bits<T>(inverted ? halfPi - y : y) | sign) & (size > nothing));
    }

    static T one(T x, size_t) { return copysign(T(NAN), x); }
};

template <class T>
ZelStatus arctan(const T* src, T* dst, int len)
{
    const MxcsrScope silent(mxcsrMasks, mxcsrMasks); // 1 / 0 and what isn't a number
    ArctanKernel<T> kernel;
    run(kernel, src, dst, len);
    return zelOk;
}

// x = m * 8^q with m between 1/8 and 1: the root is 2^q times that of m. Numbers that aren't normal give 0, infinities
// and NaN stay.
struct CubeRoot {
    Float4 operator()(Float4 x) const
    {
        const Int4 sign = Int4(x) & INT32_MIN, bits = Int4(x) ^ sign;
        // (exponent + 2) / 3 rounded down, in numbers above 0
        const Int4 above = (bits >> 23) + (194 - 126);
        const auto q = Words<float>((Int4(_mm_madd_epi16(__m128i(above), _mm_set1_epi32(21846))) >> 16) - 64);
        const Float4 m = Float4(Words<float>(bits) - (3 * q << 23));
        const Float4 root =
            horner(m, 45.25483322143555f, 192.2798309326172f, 119.16548156738281f, 13.432501792907715f,
                   0.1636161208152771f) /
            horner(m, 14.80884075164795f, 151.97140502929688f, 168.5254364013672f, 33.99059295654297f, 1);
        const Int4 y = Int4(Words<float>(root) + (q << 23)) | sign;
        return bits >= 0x7F800000 ? x : Float4(bits < 0x00800000 ? Int4{} : y);
    }

    // The last elements of a vector get their roots also where they are denormal.
    float operator()(float x) const
    {
        const bool tiny = isless(fabsf(x), FLT_MIN); // unlike <, it never traps
        return (*this)(splat(tiny ? x * 0x1p24f : x))[0] * (tiny ? 0x1p-8f : 1);
    }
};

ZelStatus cubeRoot(const Zel32f* src, Zel32f* dst, int len)
{
    map(dst, size_t(len), CubeRoot(), src);
    return zelOk;
}

ZelStatus cubeRoot(const Zel32s* src, Zel16s* dst, int len, int scaleFactor)
{
    const float factor = float(powerOfTwo(-std::clamp(scaleFactor, -31, 31)));
    const auto op = [=](Int4 x) {
        const Float4 y = CubeRoot()(Float4(_mm_cvtepi32_ps(__m128i(x)))) * factor;
        return Int4(_mm_cvtps_epi32(_mm_max_ps(_mm_min_ps(y, splat(40000.0f)), splat(-40000.0f))));
    };
    mapQuads(dst, size_t(len), op, src);
    return zelOk;
}

} // namespace

// clang-format off
UNARY(zelsArctan_32f, zelsArctan_32f_I, Zel32f, arctan)
UNARY(zelsArctan_64f, zelsArctan_64f_I, Zel64f, arctan)
INTO(zelsCubrt_32f, Zel32f, Zel32f, cubeRoot)
INTO_SCALED(zelsCubrt_32s16s_Sfs, Zel32s, Zel16s, cubeRoot)
// clang-format on

} // namespace zel
