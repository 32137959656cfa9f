// Floating-point settings of the thread, changed for a scope.
#pragma once

#include <stdint.h>
#include <xmmintrin.h>

namespace zel {

enum : uint32_t {
    mxcsrInvalid = 0x0001,       // flags, sticky
    mxcsrFlags = 0x003F,         //
    mxcsrDenormalsZero = 0x0040, //
    mxcsrMasks = 0x1F80,         // exceptions that don't trap
    mxcsrRounding = 0x6000,      //
    mxcsrFlushToZero = 0x8000,
};
enum Rounding : uint32_t { roundNear = 0x0000, roundDown = 0x2000, roundUp = 0x4000, roundZero = 0x6000 };

// Holds the fields in `mask` at `value`, and puts them back at the end. Flags raised meanwhile stay, but for
// those in `mask`, which are again what they were.
class MxcsrScope {
public:
    explicit MxcsrScope(uint32_t value, uint32_t mask = mxcsrRounding)
        : before(_mm_getcsr()), mask(mask), idle(!(mask & mxcsrFlags) && !((before ^ value) & mask))
    {
        if (!idle) _mm_setcsr((before & ~mask) | (value & mask));
    }
    // Reading the register takes longer than loading it on some processors, so it isn't read without need.
    ~MxcsrScope()
    {
        if (!idle) _mm_setcsr(mask == UINT32_MAX ? before : (_mm_getcsr() & ~mask) | (before & mask));
    }
    MxcsrScope(const MxcsrScope&) = delete;
    MxcsrScope& operator=(const MxcsrScope&) = delete;

private:
    uint32_t before, mask;
    bool idle; // the settings are the wanted ones already
};

// The usual settings but for the direction of rounding. What the caller has set has no influence, and exceptions on the
// way neither trap nor show.
struct UsualScope : MxcsrScope {
    explicit UsualScope(Rounding direction = roundNear) : MxcsrScope(direction | mxcsrMasks, UINT32_MAX) {}
};

// Has long double computed with all its bits, whatever the caller has set.
class FullPrecisionScope {
public:
    FullPrecisionScope()
    {
        asm volatile("fnstcw %0" : "=m"(before));
        set(uint16_t(before | 0x0300));
    }
    ~FullPrecisionScope() { set(before); }
    FullPrecisionScope(const FullPrecisionScope&) = delete;
    FullPrecisionScope& operator=(const FullPrecisionScope&) = delete;

private:
    static void set(uint16_t word) { asm volatile("fldcw %0" ::"m"(word) : "memory"); }
    uint16_t before;
};

} // namespace zel
