// Sums and differences beside plain loops.
#include "bench/bench.h"

// ours(src1, src2, dst, len) beside a loop over dst[i] = plain(src1[i], src2[i], dst[i]).
template <class T, class D = T, class Ours, class Plain>
static void compare(const char* name, Ours ours, Plain plain)
{
    // The vectors are built anew for each length, so sums gathered in the destination don't carry
    // over to the next one.
    for (int n : zb::lengths) {
        const std::vector<T> a = zb::ramp<T>(size_t(n), 0, 127), b = zb::ramp<T>(size_t(n), 100, 0);
        std::vector<D> d(size_t(n), 0);
        // The lambdas below copy what they capture. Pointers keep them from copying whole vectors
        // and let both write to the same destination.
        const T *x = a.data(), *y = b.data();
        D* z = d.data();
        zb::compare(
            name, size_t(n), [=] { ours(x, y, z, n); },
            [=] {
                // The old value of the destination is passed too, for the operations that add to
                // it; the others ignore it.
                for (int i = 0; i < n; ++i) z[i] = plain(x[i], y[i], z[i]);
            });
    }
}

template <class T>
static void sums(const char* name, ZelStatus (*add)(const T*, const T*, T*, int, int), int sf)
{
    // This fixes the scale factor and drops the status, which gives the four parameters compare
    // expects.
    const auto ours = [=](const T* a, const T* b, T* d, int n) { add(a, b, d, n, sf); };
    // The operands are widened first, because a sum of two 32-bit integers can need 33 bits.
    // Without scaling, the plain loop only has to limit.
    if (sf == 0)
        compare<T>(name, ours, [](T a, T b, T) { return zb::limited<T>(int64_t(a) + b); });
    else
        compare<T>(name, ours, [=](T a, T b, T) { return zb::scaled<T>(int64_t(a) + b, sf); });
}

// Being volatile, it keeps the compiler from treating the scale factor as a known constant and
// simplifying the plain loops by it.
static volatile int three = 3;

static zb::Suite suite("arith", [] {
    const int sf = three;
    sums<Zel8u>("Add_8u_Sfs", zelsAdd_8u_Sfs, sf);
    sums<Zel16s>("Add_16s_Sfs", zelsAdd_16s_Sfs, sf);
    sums<Zel16u>("Add_16u_Sfs", zelsAdd_16u_Sfs, sf);
    sums<Zel32s>("Add_32s_Sfs", zelsAdd_32s_Sfs, sf);
    sums<Zel8u>("Add_8u_Sfs, unscaled", zelsAdd_8u_Sfs, 0);
    sums<Zel32s>("Add_32s_Sfs, unscaled", zelsAdd_32s_Sfs, 0);
    compare<Zel16s>(
        "AddProduct_16s_Sfs",
        [=](const Zel16s* a, const Zel16s* b, Zel16s* d, int n) { zelsAddProduct_16s_Sfs(a, b, d, n, sf); },
        [=](int a, int b, int sum) { return zb::scaled<Zel16s>(int64_t(a) * b + sum, sf); });
    compare<Zel16s, Zel32f>("Add_16s32f", zelsAdd_16s32f, [](int a, int b, float) { return float(a + b); });
    compare<Zel32f>("Add_32f", zelsAdd_32f, [](float a, float b, float) { return a + b; });
    // The operands are exchanged because zelsSub_64f takes its first source from the second.
    compare<Zel64f>("Sub_64f", zelsSub_64f, [](double a, double b, double) { return b - a; });
    compare<Zel32f>("AddProduct_32f", zelsAddProduct_32f, [](float a, float b, float sum) { return a * b + sum; });
    compare<Zel32f>(
        "AddC_32f", [](const float* a, const float*, float* d, int n) { zelsAddC_32f(a, 3, d, n); },
        [](float a, float, float) { return a + 3; });
    // The negation is done in 64 bits, as that of the smallest 32-bit integer would overflow.
    compare<Zel32s>(
        "Abs_32s", [](const Zel32s* a, const Zel32s*, Zel32s* d, int n) { zelsAbs_32s(a, d, n); },
        [](Zel32s a, Zel32s, Zel32s) { return a < 0 ? zb::limited<Zel32s>(-int64_t(a)) : a; });
#ifdef __SIZEOF_INT128__
    compare<Zel64s>(
        "Add_64s_Sfs", [=](const Zel64s* a, const Zel64s* b, Zel64s* d, int n) { zelsAdd_64s_Sfs(a, b, d, n, sf); },
        [=](Zel64s a, Zel64s b, Zel64s) {
            const __int128 x = __int128(a) + b;
            // Halves go to the even neighbour. With sf = 3, 12 stands for 1.5 and gives (12 + 4 -
            // 1 + 1) >> 3 = 2, while 4 stands for 0.5 and gives (4 + 4 - 1 + 0) >> 3 = 0. sf must
            // be at least 1 for the shift by sf - 1.
            return Zel64s((x + (__int128(1) << (sf - 1)) - 1 + ((x >> sf) & 1)) >> sf);
        });
#endif
});
