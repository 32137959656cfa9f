// Bitwise logic, shifts and byte swaps.
#include "tests/support/convert.h"

#include <algorithm>

using namespace zt;

namespace {

// The bytes go through an array of sizeof(T), so the model needs no shifts or other arithmetic on
// T: a 16-bit 0x1234 becomes 0x3412.
template <class T>
T reversed(T x)
{
    unsigned char bytes[sizeof(T)];
    std::memcpy(bytes, &x, sizeof x);
    std::reverse(bytes, bytes + sizeof x);
    std::memcpy(&x, bytes, sizeof x);
    return x;
}

template <class T>
void unary(ZelStatus (*function)(const T*, T*, int), ZelStatus (*inPlace)(T*, int), T (*model)(T))
{
    vectors<T, T>("", function);
    // The second source is a Zel8u vector that both the call and the model ignore. Equal pointers
    // a and d select the in-place function, so one check covers both forms.
    checkElements<T, Zel8u, T>([=](T* a, Zel8u*, T* d, int n) { return a == d ? inPlace(d, n) : function(a, d, n); },
                               [=](T x, Zel8u) { return model(x); });
}

TEST(Bitwise, SwapBytes)
{
    unary<Zel16u>(zelsSwapBytes_16u, zelsSwapBytes_16u_I, reversed);
    unary<Zel24u>(zelsSwapBytes_24u, zelsSwapBytes_24u_I, reversed);
    unary<Zel32u>(zelsSwapBytes_32u, zelsSwapBytes_32u_I, reversed);
    unary<Zel64u>(zelsSwapBytes_64u, zelsSwapBytes_64u_I, reversed);
}

template <class T>
void logic(ZelStatus (*function)(const T*, const T*, T*, int), ZelStatus (*inPlace)(const T*, T*, int),
           ZelStatus (*constant)(const T*, T, T*, int), ZelStatus (*constantInPlace)(T, T*, int), T (*model)(T, T))
{
    // In place, d is the second operand as well as the result, which is why b is compared here and
    // not a.
    checkElements<T, T, T>([=](T* a, T* b, T* d, int n) { return b == d ? inPlace(a, d, n) : function(a, b, d, n); },
                           model);
    // The middle constant is cut to the width of T: 0x5B for 8 bits and 0x5A5B for 16.
    for (T val : {T(0), T(0x5A5A5A5B), T(-1)})
        checkElements<T, Zel8u, T>(
            [=](T* a, Zel8u*, T* d, int n) { return a == d ? constantInPlace(val, d, n) : constant(a, val, d, n); },
            [=](T x, Zel8u) { return model(x, val); });
    // Null pointers are reported ahead of a bad length. x must still be 5 after the refused calls.
    T x = 5;
    EXPECT_EQ(function(nullptr, &x, &x, 0), zelErrNullPtr);
    EXPECT_EQ(function(&x, nullptr, &x, 0), zelErrNullPtr);
    EXPECT_EQ(constant(nullptr, 0, &x, 1), zelErrNullPtr);
    EXPECT_EQ(constant(&x, 0, nullptr, 1), zelErrNullPtr);
    EXPECT_EQ(constantInPlace(0, &x, 0), zelErrSize);
    EXPECT_EQ(x, 5);
    // Picks the constant that leaves each element as it is: all ones for And, whose model gives 0
    // here, and 0 for Or and Xor.
    const T changesNothing = model(T(-1), 0) ? 0 : T(-1);
    EXPECT_EQ(constantInPlace(changesNothing, readOnly<T>(), 20), zelOk);
}

TEST(Bitwise, Logic)
{
// LOGIC(And, 8u, &) passes zelsAnd_8u, zelsAnd_8u_I, zelsAndC_8u and zelsAndC_8u_I. The cast
// brings the promoted int result back to the element type.
#define LOGIC(name, type, op)                                                                                          \
    logic<Zel##type>(zels##name##_##type, zels##name##_##type##_I, zels##name##C_##type, zels##name##C_##type##_I,     \
                     [](Zel##type x, Zel##type y) { return Zel##type(x op y); });
    // clang-format off
    LOGIC(And, 8u, &) LOGIC(And, 16u, &) LOGIC(And, 32u, &)
    LOGIC(Or, 8u, |) LOGIC(Or, 16u, |) LOGIC(Or, 32u, |)
    LOGIC(Xor, 8u, ^) LOGIC(Xor, 16u, ^) LOGIC(Xor, 32u, ^);
    // clang-format on
#undef LOGIC
    // The operand is promoted to int before ~, so the cast has to drop the upper bits: 0x0F gives
    // 0xF0.
    unary<Zel8u>(zelsNot_8u, zelsNot_8u_I, [](Zel8u x) { return Zel8u(~x); });
    unary<Zel16u>(zelsNot_16u, zelsNot_16u_I, [](Zel16u x) { return Zel16u(~x); });
    unary<Zel32u>(zelsNot_32u, zelsNot_32u_I, [](Zel32u x) { return ~x; });
}

template <class T>
void shifts(bool left, ZelStatus (*function)(const T*, int, T*, int), ZelStatus (*inPlace)(int, T*, int))
{
    for (int val : {0, 1, 3, 7, 8, 9, 15, 16, 17, 31, 32, 33, 64, INT_MAX}) {
        // The model shifts 64-bit values, where a count of 64 or more is undefined. 40 already
        // moves every bit of a 32-bit element out, so larger counts have the same result.
        const int count = std::min(val, 40);
        checkElements<T, Zel8u, T>(
            [=](T* a, Zel8u*, T* d, int n) { return a == d ? inPlace(val, d, n) : function(a, val, d, n); },
            [=](T x, Zel8u) { return left ? T(uint64_t(x) << count) : T(int64_t(x) >> count); });
    }
    T x = 5;
    // The checks come in a fixed order: pointer, then length, then shift count. Counts beyond the
    // element width are valid, negative ones are not.
    EXPECT_EQ(function(nullptr, -1, &x, 1), zelErrNullPtr);
    EXPECT_EQ(function(nullptr, 100, &x, 1), zelErrNullPtr);
    EXPECT_EQ(inPlace(-1, &x, 0), zelErrSize);
    EXPECT_EQ(inPlace(-1, &x, 1), zelErrShift);
    EXPECT_EQ(x, 5);
    EXPECT_EQ(inPlace(0, readOnly<T>(), 20), zelOk);
}

TEST(Bitwise, Shifts)
{
    shifts<Zel8u>(true, zelsLShiftC_8u, zelsLShiftC_8u_I);
    shifts<Zel16u>(true, zelsLShiftC_16u, zelsLShiftC_16u_I);
    shifts<Zel16s>(true, zelsLShiftC_16s, zelsLShiftC_16s_I);
    shifts<Zel32s>(true, zelsLShiftC_32s, zelsLShiftC_32s_I);
    shifts<Zel8u>(false, zelsRShiftC_8u, zelsRShiftC_8u_I);
    shifts<Zel16u>(false, zelsRShiftC_16u, zelsRShiftC_16u_I);
    shifts<Zel16s>(false, zelsRShiftC_16s, zelsRShiftC_16s_I);
    shifts<Zel32s>(false, zelsRShiftC_32s, zelsRShiftC_32s_I);
}

} // namespace
