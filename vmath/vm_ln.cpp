// The natural logarithm of whole arrays, single precision.
#include <float.h>
#include <math.h>

#include "vmath/ln.h"
#include "vmath/vm.h"

namespace zel {
namespace {

using F4 = Vec<float>;
using I4 = Vec<int32_t>;

// x = 2^k * (1 + f) with 1 + f between 2/3 and 4/3: ln x = k ln 2 + f + f^2 Q(f)
template <class Polynomial>
struct Ln {
    using T = float;

    // All but positive, normal and finite numbers
    static I4 odd(F4 x) { return I4(Words<float>(x) + 0x800000) < 0x1000000; }

    static F4 main(F4 x)
    {
        // Subtracting the bits of 2/3 makes k step at 2/3 of a power of two rather than at the
        // power itself. For x = 1.5 the difference is 0x955555, so k is 0x800000, which stands for
        // 1, and 1 + f is 0.75.
        const auto k = (Words<float>(x) - 0x3F2AAAAB) & 0xFF800000; // times 2^23
        const F4 f = F4(Words<float>(x) - k) - 1;
        // The conversion is exact, since the low 23 bits of k are zero. The constants in sum take
        // out the factor 2^23.
        return Polynomial::sum(_mm_cvtepi32_ps(__m128i(k)), (Polynomial::Q(f) * f) * f + f);
    }

    static float one(float x, int32_t& error)
    {
        if (x > 0 && x <= FLT_MAX) return float(ln(splat(double(x)))[0]); // denormal
        // Not a number and +infinity yield themselves and leave error at 0, so nothing is
        // reported.
        if (x != x || x > 0) return x * x;
        // -0 equals 0 and counts as the pole; -infinity falls under the domain error.
        error = x == 0 ? vmErrSingularity : vmErrDomain;
        return x == 0 ? -INFINITY : bitCast<float>(0xFFC00000);
    }
};

struct Middle {
    static F4 Q(F4 f)
    {
        return horner(f, -0.15177205204963684f, 0.16964881122112274f, -0.16462457180023193f, 0.19822503626346588f,
                      -0.25004664063453674f, 0.33336564898490906f, -0.5f);
    }
    static F4 sum(F4 k, F4 p) { return k * (0x1p-23f * 0.6931471824645996f) + p; }
};

struct Fine {
    static F4 Q(F4 f)
    {
        return horner(f, -0.12891685962677002f, 0.1398443728685379f, -0.12184260785579681f, 0.140058696269989f,
                      -0.16680487990379333f, 0.20010405778884888f, -0.24999797344207764f, 0.3333321511745453f, -0.5f);
    }
    static F4 sum(F4 k, F4 p)
    {
        // The first constant has 15 significant bits and k at most 8, so their product is exact.
        // The small rest of ln 2 joins p before the large term is added.
        return k * (0x1p-23f * 0.693145751953125f) + (k * (0x1p-23f * 1.428606765330187e-06f) + p);
    }
};

struct Coarse {
    static F4 Q(F4 f) { return horner(f, -0.267846941947937f, 0.3528456687927246f, -0.5f); }
    static F4 sum(F4 k, F4 p) { return Middle::sum(k, p); }
};

} // namespace

extern const VmFuncRecord<Zel32f> vmRecLn_32f = {{vmRun<Ln<Middle>>, vmRun<Ln<Fine>>, vmRun<Ln<Coarse>>},
                                                 {7.53f, 9.77f, 5.25f}};

int32_t vmLn_32f(const Zel32f* src, Zel32f* dst, int32_t len) { return vmRecLn_32f.implementation[0](src, dst, len); }

} // namespace zel
