// The convolutions whose bits are promised: the biased one and the cyclic ones.
#include <algorithm>
#include <climits>
#include <cmath>
#include <cstdlib>

#include "tests/support/numbers.h"

namespace {

using Floats = std::vector<Zel32f>;

// The value of a formula such as "((0+1)+4)", whose numbers stand for products.
float evaluate(const char*& formula, const Floats& p)
{
    // A number is an index into p, and at() throws if there is no such product. The pointer is
    // passed by reference, so each level of the recursion leaves it just behind what it has read.
    if (*formula != '(') {
        char* end;
        const float product = p.at(std::strtoul(formula, &end, 10));
        formula = end;
        return product;
    }
    // Additions go from left to right, so "(0+1+4+(2+3))" is ((p0 + p1) + p4) + (p2 + p3), and the
    // formula alone decides how the sum rounds. ++formula steps over the parenthesis here and over
    // the plus signs in the loop.
    float sum = evaluate(++formula, p);
    while (*formula == '+') sum += evaluate(++formula, p);
    ++formula;
    return sum;
}
float tree(const char* formula, const Floats& p) { return evaluate(formula, p); }

struct Shape {
    int taps, len, n, bias;
    bool is(int a, int b, int c, int d) const { return taps == a && len == b && n == c && bias == d; }
};

// Output n from its products, of which those that don't exist are 0.
float grouped(Shape s, int n, const Floats& p)
{
    const int last = s.taps - 1;
    float a[8] = {};
    if (s.is(4, 45, 41, 4)) return tree("((0+1)+(2+3))", p);
    if (s.is(11, 50, 40, 10)) return tree("(((3+4)+(5+6))+((7+8)+(9+10))+0+(1+2))", p);
    if (s.is(16, 56, 40, 16)) return tree("(((0+1)+(2+3))+((12+13)+(14+15))+((8+9)+(10+11))+((4+5)+(6+7)))", p);
    if (s.is(31, 70, 40, 30) || s.is(31, 110, 80, 30) || s.is(40, 40, 40, 0) || s.is(60, 60, 60, 0)) {
        for (int k = 0; k <= last; ++k) a[k % 4] += p[k];
        return (a[0] + a[1]) + (a[2] + a[3]);
    }
    const auto ofThree = [](int i) { return i % 8 == 0 ? 0 : i % 2 ? 1 : 2; };
    float sum = 0;
    if (s.is(s.n, s.n, s.n, 0) && s.n % 4 == 0 && s.n <= 160) {
        // Output 5 has q = 4 and starts with (p7 + p6) + (p5 + p4), where p7 and p6 are 0 because
        // they would lie before the source. The pairs p3 + p2 and p1 + p0 follow. As the size is a
        // multiple of 4, q + 3 stays inside p.
        const int q = n / 4 * 4;
        sum = (p[q + 3] + p[q + 2]) + (p[q + 1] + p[q]);
        for (int k = q - 1; k > 0; k -= 2) sum += p[k] + p[k - 1];
    } else if (s.is(s.n, s.n, s.n, 0)) {
        // Output n has n + 1 products. For n = 12 the first 8 go into three partial sums, and p12
        // down to p8 are added one by one.
        const int whole = (n + 1) / 8 * 8;
        for (int k = 0; k < whole; ++k) a[ofThree(k)] += p[k];
        sum = (a[0] + a[1]) + a[2];
        for (int k = n; k >= whole; --k) sum += p[k];
    } else if (s.len < int64_t(s.n) + s.bias || s.bias < last) {
        // If any output lacks products, all of them add in the order of the taps, even the
        // complete ones. The 64-bit sum in the condition keeps a bias of INT_MAX from overflowing.
        for (float product : p) sum += product;
    } else if (s.n % 4 == 0 && (s.taps == 5 || s.taps == 7 || s.taps == 11 || s.taps == 17)) {
        sum = tree(s.taps == 5    ? "(0+1+4+(2+3))"
                   : s.taps == 7  ? "(0+1+6+((2+3)+(4+5)))"
                   : s.taps == 11 ? "(0+1+10+((2+3)+(4+5))+((6+7)+(8+9)))"
                                  : "(0+1+16+(14+15)+((10+11)+(12+13))+(((2+3)+(4+5))+((6+7)+(8+9))))",
                   p);
    } else if (s.n % 4 == 0 && s.taps % 4 == 0 && n >= s.n - 4) {
        for (int k = last; k >= 0; --k) sum += p[k];
    } else if (n < s.n / 4 * 4) {
        // With 19 taps, p18 down to p3 take turns in the four sums, and the three left over, p2 to
        // p0, all join a[0].
        for (int k = last; k >= 0; --k) a[k < s.taps % 4 ? 0 : (last - k) % 4] += p[k];
        sum = (a[3] + a[2]) + (a[1] + a[0]);
    } else {
        // What remains are the outputs behind the last whole group of four. Blocks of eight are
        // counted from the last tap, so with 19 taps p18 to p3 are in blocks, and p0 to p2 are
        // added singly at the end.
        for (int i = 0; i < s.taps / 8 * 8; ++i) a[s.n % 4 == 1 ? ofThree(i) : i % 8] += p[last - i];
        const bool inPairs = zt::variant() == 1 && s.n % 4 > 1;
        sum = tree(inPairs ? "(((0+1)+(2+3))+((4+5)+(6+7)))" : "(0+1+2+3+4+5+6+7)", Floats(a, a + 8));
        for (int k = 0; k < s.taps % 8; ++k) sum += p[k];
    }
    return sum;
}

TEST(ConvBiased, GroupsEveryOutputAsItsShapeSays)
{
    std::vector<Shape> shapes = {{4, 45, 41, 4},   {4, 46, 41, 4},    {11, 50, 40, 10},   {16, 56, 40, 16},
                                 {31, 70, 40, 30}, {31, 110, 80, 30}, {3, 20, 10, -2},    {5, 8, 14, 0},
                                 {90, 7, 100, 3},  {40, 100, 70, 38}, {40, 108, 70, 39},  {9, 200, 50, 180},
                                 {5, 8, 6, 12},    {5, 8, 6, -6},     {3, 9, 5, INT_MAX}, {3, 9, 5, INT_MIN}};
    for (int len : {1, 4, 7, 8, 9, 15, 40, 44, 60, 160, 162, 164}) shapes.push_back({len, len, len, 0});
    // A bias of taps - 1 and a long enough source give every output all its products. The sizes
    // then choose the branch by n % 4: 9 leaves 1, 10 leaves 2, 11 leaves 3 and 12 nothing.
    for (int taps : {1, 5, 7, 8, 11, 17, 19, 36})
        for (int n : {1, 2, 4, 9, 10, 11, 12}) shapes.push_back({taps, taps + n, n, taps - 1});
    for (const Shape s : shapes) {
        SCOPED_TRACE(testing::Message() << s.taps << ", " << s.len << ", " << s.n << ", " << s.bias);
        // Only what enters an output is there.
        int64_t from = std::max<int64_t>(-int64_t(s.bias), 1 - s.taps),
                to = std::min<int64_t>(int64_t(s.len) - s.bias, s.n);
        // With 5 taps, 6 outputs and a bias of -6, from and to are both 6: no element enters an
        // output, so the source is empty.
        if (from >= to) from = to = 0;
        const zt::Vector<Zel32f> taps(zt::random<Zel32f>(s.taps), 1), x(zt::random<Zel32f>(size_t(to - from), 2));
        zt::Vector<Zel32f> y(s.n, 3);
        // Index n - k counts from the pointer passed here, so moving it back by from puts the
        // first element of x at index from.
        ASSERT_EQ(zelsConvBiased_32f(taps, s.taps, x - ptrdiff_t(from), s.len, y, s.n, s.bias), zelOk);
        for (int n = 0; n < s.n; ++n) {
            Floats p(s.taps);
            for (int k = 0; k < s.taps; ++k)
                if (n - k >= from && n - k < to) p[k] = taps.at(k) * x.at(size_t(n - k - from));
            ASSERT_TRUE(zt::same(y.at(n), grouped(s, n, p))) << n;
        }
    }
}

TEST(ConvBiased, ChecksPointersAndThenLengths)
{
    Zel32f x = 1, y;
    EXPECT_EQ(zelsConvBiased_32f(&x, 0, nullptr, 1, &y, 1, 0), zelErrNullPtr);
    EXPECT_EQ(zelsConvBiased_32f(&x, 0, &x, 1, &y, 1, 0), zelErrSize);
    EXPECT_EQ(zelsConvBiased_32f(&x, 1, &x, 0, &y, 1, 0), zelErrSize);
    EXPECT_EQ(zelsConvBiased_32f(&x, 1, &x, 1, &y, -1, 0), zelErrSize);
}

TEST(ConvCyclic, AddsFloatsInAFixedOrderAlsoInPlace)
{
    for (unsigned seed = 1; seed < 20; ++seed) {
        const Floats x = zt::random<Zel32f>(8, seed), h = zt::random<Zel32f>(8, seed + 100);
        zt::Vector<Zel32f> real(x, 1), pairs(h, 1);
        auto* complex = reinterpret_cast<Zel32fc*>(static_cast<Zel32f*>(pairs));
        EXPECT_EQ(zelsConvCyclic8x8_32f(real, h.data(), real), zelOk);
        EXPECT_EQ(zelsConvCyclic4x4_32f32fc(x.data(), complex, complex), zelOk);
        for (int n = 0; n < 8; ++n) {
            Floats p(8);
            for (int k = 0; k < 8; ++k) p[k] = x[k] * h[(n - k) & 7];
            EXPECT_EQ(real.at(n), tree(n < 4 ? "((0+1)+(4+5)+(2+3)+(6+7))" : "((0+1)+(4+5)+(6+7)+(2+3))", p));
            // Steps of two floats keep the parity of the index: for n = 1 and k = 1 it is -1 & 7 =
            // 7, the last imaginary part. The formulas below use p0 to p3 only.
            for (int k = 0; k < 4; ++k) p[k] = x[k] * h[(n - 2 * k) & 7];
            EXPECT_EQ(pairs.at(n), tree(n < 4 ? "(0+2+1+3)" : "(0+2+3+1)", p));
        }
    }
}

TEST(ConvCyclic, WrapsRoundsDownAndSaturatesIntegers)
{
    using Shorts = std::vector<Zel16s>;
    const Shorts impulse = {-32768, 0, 0, 0, 0, 0, 0, 0}, small = {3, -1, 0, 7, 2, -5, 1, 0};
    // In the last pair every output has 8 products of 2^30. Their sum of 2^33 wraps to 0 in 32
    // bits, while the two impulses give 2^30 at output 0 alone.
    const Shorts sources[][2] = {{zt::random<Zel16s>(8), zt::random<Zel16s>(8, 2)},
                                 {small, small},
                                 {impulse, impulse},
                                 {Shorts(8, -32768), Shorts(8, -32768)}};
    for (const auto& [x, h] : sources)
        for (int scaleFactor : {INT_MIN, -32, -16, -2, -1, 0, 1, 16, 31, 40, INT_MAX}) {
            zt::Vector<Zel16s> y(h, 1);
            EXPECT_EQ(zelsConvCyclic8x8_16s_Sfs(x.data(), y, y, scaleFactor), zelOk);
            for (int n = 0; n < 8; ++n) {
                // Unsigned, because the sum may wrap and signed overflow would be undefined. A
                // single product is at most 2^30 and fits an int.
                uint32_t sum = 0;
                for (int k = 0; k < 8; ++k) sum += uint32_t(x[k] * h[(n - k) & 7]);
                EXPECT_EQ(y.at(n), zt::scaledTo<Zel16s>(int32_t(sum), scaleFactor, zt::rounding::down)) << scaleFactor;
            }
        }
}

TEST(ConvCyclic, RefusesNullPointers)
{
    Zel32f real[8] = {};
    Zel32fc complex[4] = {};
    Zel16s shorts[8] = {};
    EXPECT_EQ(zelsConvCyclic4x4_32f32fc(nullptr, complex, complex), zelErrNullPtr);
    EXPECT_EQ(zelsConvCyclic8x8_32f(real, nullptr, real), zelErrNullPtr);
    EXPECT_EQ(zelsConvCyclic8x8_16s_Sfs(shorts, shorts, nullptr, 0), zelErrNullPtr);
}

} // namespace
