// The vector sine, cosine, exponential and logarithm inside the library.
#include "tests/support/numbers.h"

#include <xmmintrin.h>

#include <cmath>
#include <limits>

#include "vmath/vmath.h"

using namespace zel;
using zt::worst;

namespace {

struct Report {
    int32_t error, index;
    bool operator==(const Report& r) const { return error == r.error && index == r.index; }
};
// Filled by the hook below and shared by the tests, so it has to be cleared before each call whose
// reports are checked.
std::vector<Report> reports;

constexpr float inf = std::numeric_limits<float>::infinity();

uint32_t bitsOf(float x)
{
    uint32_t bits;
    std::memcpy(&bits, &x, sizeof bits);
    return bits;
}

template <class T>
T one(VmFunction<T>* f, T x)
{
    T y;
    f(&x, &y, 1);
    return y;
}

} // namespace

// Takes the place of the library's own hook, which does nothing.
void zel::vmErrorHook(int32_t error, int32_t index, const void*, const void*, void*, void*, const void*)
{
    reports.push_back({error, index});
}

TEST(VectorMath, Accuracy)
{
    const struct {
        const VmFuncRecord<Zel32f>* record;
        long double (*exact)(long double);
        // One limit for each of the three implementations. Their order isn't that of accuracy: the
        // middle one has the tightest limits, or shares them, and the last mostly has very loose
        // ones.
        double lo, hi, limit[3];
    } singles[] = {
        {&vmRecExp_32f, expl, -87, 88, {2, 0.61, 3200}},     {&vmRecLn_32f, logl, 2, 1e30, {4, 0.8, 1700}},
        {&vmRecSin_32f, sinl, 0, 0.7854, {0.8, 0.8, 3200}},  {&vmRecCos_32f, cosl, 0, 0.7854, {2, 0.8, 3200}},
        {&vmRecSin_32f, sinl, 10001, 1e30, {0.6, 0.6, 0.6}},
    };
    for (const auto& s : singles)
        for (int i = 0; i < 3; ++i) EXPECT_LT(worst(s.record->implementation[i], s.exact, s.lo, s.hi), s.limit[i]) << i;
    EXPECT_LT(worst(vmSin_32f, sinl, 1, 3), 0.61);
    EXPECT_LT(worst(vmCos_32f, cosl, -1.5, 1.5), 0.8);

    // The ranges run from within an eighth of a turn to 1e300, where subtracting multiples of pi
    // takes far more digits of pi than a double holds.
    for (double top : {0.7854, 3.1, 1e6, 1e300}) {
        EXPECT_LT(worst(vmSin_64f, sinl, top / 2, top), 0.51) << top;
        EXPECT_LT(worst(vmCos_64f, cosl, -top, -top / 2), 0.51) << top;
        EXPECT_LT(worst(vmRecSin_64f.implementation[0], sinl, top / 2, top), 4) << top;
        EXPECT_LT(worst(vmRecCos_64f.implementation[0], cosl, top / 2, top), 4) << top;
    }
    // This implementation is held to an absolute error, so near a zero of the function its
    // relative error may be much larger.
    for (double x = -100; x < 100; x += 0.37) {
        EXPECT_NEAR(one(vmRecSin_64f.implementation[2], x), std::sin(x), 6.2e-9);
        EXPECT_NEAR(one(vmRecCos_64f.implementation[2], x), std::cos(x), 6.2e-9);
    }
}

// Results that are fixed to the bit, mostly at the borders between formulas.
TEST(VectorMath, FixedResults)
{
    const struct {
        const VmFuncRecord<Zel32f>* record;
        // Input and results as bit patterns, with one result for each implementation. Neighbouring
        // inputs straddle a border: exp of 0x42B17217 is still finite, while the next float,
        // 0x42B17218, gives infinity and vmErrOverflow. For sine and cosine, 0x461C4000 is 10000,
        // and just above it all three implementations agree.
        uint32_t x, y[3];
        int32_t error;
    } cases[] = {
        {&vmRecExp_32f, 0x80000000, {0x3F800000, 0x3F800000, 0x3F800000}, 0},
        {&vmRecExp_32f, 0x3F800000, {0x402DF854, 0x402DF854, 0x402DF778}, 0},
        {&vmRecExp_32f, 0x42B17217, {0x7F7FFF84, 0x7F7FFF84, 0x7F7FFF86}, 0},
        {&vmRecExp_32f, 0x42B17218, {0x7F800000, 0x7F800000, 0x7F800000}, vmErrOverflow},
        {&vmRecExp_32f, 0xC2AEAC4F, {0x00800026, 0x00800026, 0x0080002C}, 0},
        {&vmRecExp_32f, 0xC2AEAC50, {0x007FFFE6, 0x007FFFE6, 0x007FFFE7}, vmErrUnderflow},
        {&vmRecExp_32f, 0xC2CE8ED0, {0x00000001, 0x00000001, 0x00000001}, vmErrUnderflow},
        {&vmRecExp_32f, 0xC2CE8ED1, {0x00000000, 0x00000000, 0x00000001}, vmErrUnderflow},
        {&vmRecExp_32f, 0xFF800000, {0x00000000, 0x00000000, 0x00000000}, 0},
        {&vmRecExp_32f, 0x7F800000, {0x7F800000, 0x7F800000, 0x7F800000}, 0},
        {&vmRecLn_32f, 0x3F800000, {0x00000000, 0x00000000, 0x00000000}, 0},
        {&vmRecLn_32f, 0x402DF854, {0x3F7FFFFF, 0x3F800000, 0x3F80031C}, 0},
        {&vmRecLn_32f, 0x007FFFFF, {0xC2AEAC50, 0xC2AEAC50, 0xC2AEAC50}, 0},
        {&vmRecLn_32f, 0x00000001, {0xC2CE8ED0, 0xC2CE8ED0, 0xC2CE8ED0}, 0},
        {&vmRecLn_32f, 0x80000000, {0xFF800000, 0xFF800000, 0xFF800000}, vmErrSingularity},
        {&vmRecLn_32f, 0xFF800000, {0xFFC00000, 0xFFC00000, 0xFFC00000}, vmErrDomain},
        {&vmRecLn_32f, 0x7F800000, {0x7F800000, 0x7F800000, 0x7F800000}, 0},
        {&vmRecSin_32f, 0x80000000, {0x80000000, 0x80000000, 0x80000000}, 0},
        {&vmRecSin_32f, 0x80400000, {0x80400000, 0x80400000, 0x803FFE1F}, 0},
        {&vmRecSin_32f, 0x461C4000, {0xBE9C797D, 0xBE9C797D, 0xBE9C7779}, 0},
        {&vmRecSin_32f, 0x461C4001, {0xBE9CF359, 0xBE9CF359, 0xBE9CF359}, 0},
        {&vmRecSin_32f, 0xFF7FFFFF, {0x3F0599B3, 0x3F0599B3, 0x3F0599B3}, 0},
        {&vmRecCos_32f, 0x461C4000, {0xBF73C074, 0xBF73C074, 0xBF73BB70}, 0},
        {&vmRecCos_32f, 0x461C4001, {0xBF73ACDD, 0xBF73ACDD, 0xBF73ACDD}, 0},
        {&vmRecCos_32f, 0x7F7FFFFF, {0x3F5A5F96, 0x3F5A5F96, 0x3F5A5F96}, 0},
        {&vmRecCos_32f, 0xFF800000, {0xFFC00000, 0xFFC00000, 0xFFC00000}, vmErrDomain},
        {&vmRecSin_32f, 0x7F800001, {0x7FC00001, 0x7FC00001, 0x7FC00001}, 0},
    };
    for (const auto& c : cases) {
        for (int i = 0; i < 3; ++i) {
            // At each place among others, which keep their results.
            const float x = zt::fromBits<float>(c.x);
            // Moving the special value through all 11 places brings it into full vectors as well
            // as the rest at the end. The other elements are 1 and must come out as when computed
            // alone.
            for (int at = 0; at < 11; ++at) {
                std::vector<float> v(11, 1), alone(1, 1);
                v[at] = x;
                reports.clear();
                EXPECT_EQ(c.record->implementation[i](v.data(), v.data(), 11), c.error);
                // An error is reported once, with the index of its element. Inputs with an exact
                // limit, such as exp of minus infinity, report nothing.
                EXPECT_EQ(reports, c.error ? std::vector<Report>({{c.error, at}}) : std::vector<Report>());
                c.record->implementation[i](alone.data(), alone.data(), 1);
                // Bits are compared because a NaN is unequal to itself and -0 equals 0. The NaN
                // 0x7F800001, for one, must come back quiet with its payload kept, as 0x7FC00001.
                for (int k = 0; k < 11; ++k)
                    EXPECT_EQ(bitsOf(v[k]), k == at ? c.y[i] : bitsOf(alone[0])) << std::hex << c.x << " " << i;
            }
        }
    }

    EXPECT_EQ(one(vmSin_64f, 1e22), -0.8522008497671888);
    EXPECT_EQ(one(vmCos_64f, 1e22), 0.523214785395139);
    // The double nearest to pi misses it by about 1.22e-16, and the sine there is that difference,
    // not zero.
    EXPECT_EQ(one(vmSin_64f, 3.141592653589793), 1.2246467991473532e-16);
    EXPECT_EQ(one(vmCos_64f, std::numeric_limits<double>::max()), -0.9999876894265599);
    // Comparing with -0.0 would accept +0.0 too, so the sign is tested by itself.
    EXPECT_TRUE(std::signbit(one(vmSin_64f, -0.0)));
    EXPECT_EQ(one(vmRecSin_64f.implementation[0], 0.5), 0.47942553860420295);
    EXPECT_EQ(one(vmRecCos_64f.implementation[0], 0.5), 0.8775825618903725);
    // The true sine of 1 is 0.84147098480..., so this result is off by about 4.3e-9, within the
    // bound of 6.2e-9 used above.
    EXPECT_EQ(one(vmRecSin_64f.implementation[2], 1.0), 0.8414709804934235);
    EXPECT_EQ(one(vmRecCos_64f.implementation[2], 1.0), 0.5403023082585214);
}

TEST(VectorMath, Reports)
{
    float x = 0, y = 0;
    // The length is checked before the pointers: a null source with length 0 is a size error.
    EXPECT_EQ(vmExp_32f(nullptr, &y, 0), zelErrSize);
    EXPECT_EQ(vmExp_32f(nullptr, &y, 1), zelErrNullPtr);
    EXPECT_EQ(vmExp_32f(&x, nullptr, 1), zelErrNullPtr);

    std::vector<float> v(12, 0);
    // exp(100) is too large for a float and exp(-100) is subnormal. The NaN between them passes
    // through without a report.
    v[3] = 100, v[7] = std::nanf(""), v[9] = -100;
    reports.clear();
    // Both errors reach the hook in the order of their elements, but the status can hold only one,
    // here that of element 9.
    EXPECT_EQ(vmExp_32f(v.data(), v.data(), 12), vmErrUnderflow);
    EXPECT_EQ(reports, (std::vector<Report>{{vmErrOverflow, 3}, {vmErrUnderflow, 9}}));

    std::vector<double> d(7, 1);
    d[5] = inf;
    reports.clear();
    EXPECT_EQ(vmSin_64f(d.data(), d.data(), 7), vmErrDomain);
    EXPECT_EQ(reports, (std::vector<Report>{{vmErrDomain, 5}}));
    EXPECT_TRUE(std::isnan(d[5]));
}

TEST(VectorMath, FloatingPointSettings)
{
    const unsigned before = _mm_getcsr();
    // Between them the three functions meet overflow, underflow, the logarithm of zero and of
    // negative numbers, and the sine of infinity, so each kind of floating-point exception these
    // cause gets its chance to leak.
    const std::vector<float> x = {1, 100, -100, -inf, 0, inf};
    std::vector<float> y(x.size());
    const auto runAll = [&] {
        for (auto f : {vmExp_32f, vmLn_32f, vmSin_32f}) f(x.data(), y.data(), int(x.size()));
    };
    // Without traps: the flags go, but for the inexact one.
    _mm_setcsr((before & ~0x3Fu) | 0x3F);
    // All six exception flags were raised beforehand; afterwards only 0x20, the inexact flag, may
    // remain.
    runAll();
    const unsigned masked = _mm_getcsr();
    // With them: nothing traps, and everything is as it was.
    const unsigned trapping = (before & ~0x1FBFu) | 0x6020;
    // All six exception masks are off, rounding is toward zero and the inexact flag is already up.
    // An exception that escaped from the functions would end the test here.
    _mm_setcsr(trapping);
    runAll();
    const unsigned unmasked = _mm_getcsr();
    // Restored before the expectations, which must not run with traps on.
    _mm_setcsr(before);
    EXPECT_EQ(masked, (before & ~0x3Fu) | 0x20);
    EXPECT_EQ(unmasked, trapping);
}
