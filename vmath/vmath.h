// Exponential, logarithm, sine and cosine of whole arrays, for use inside the library.
#pragma once

#include "zelsp/types.h"

namespace zel {

// dst[i] = f(src[i]); both may be the same array. Returns 0, an error (zelErrSize is tested first, then
// zelErrNullPtr), or what the last element reported that had something to report:
enum VmError : int32_t {
    vmErrOverflow = 12,    // too large for the type: infinity
    vmErrUnderflow = 17,   // below the smallest normal number: rounded to a denormal one or 0
    vmErrSingularity = 18, // a pole: -infinity
    vmErrDomain = 19,      // outside the domain: not a number
};
template <class T>
using VmFunction = int32_t(const T* src, T* dst, int32_t len);

VmFunction<Zel32f> vmExp_32f, vmLn_32f, vmSin_32f, vmCos_32f;
VmFunction<Zel64f> vmSin_64f, vmCos_64f;

// The exponential in double precision, without checks or reports.
void vmExp_64f(const Zel64f* src, Zel64f* dst, int32_t len);

// Each function has three implementations, of which the entries above use one: a middle way, a more accurate one
// and a coarse one. The figures rate them; nothing depends on those.
template <class T>
struct VmFuncRecord {
    VmFunction<T>* implementation[3];
    Zel32f figure[3];
};
extern const VmFuncRecord<Zel32f> vmRecExp_32f, vmRecLn_32f, vmRecSin_32f, vmRecCos_32f;
extern const VmFuncRecord<Zel64f> vmRecSin_64f, vmRecCos_64f;

// Called for each element that reports something, after its result is stored; the result may be changed here. The
// arguments: what is reported, the element's index, the source and the destination, each twice, and an address
// that stands for the implementation.
void vmErrorHook(int32_t error, int32_t index, const void* src1, const void* src2, void* dst1, void* dst2,
                 const void* implementation);

} // namespace zel
