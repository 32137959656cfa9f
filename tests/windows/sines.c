/* Sines to compare with. MinGW's are those of the x87 unit, which reduces badly; emulated, they are mere doubles. */
#include <quadmath.h>

long double sinl(long double x) { return sinq(x); }
long double cosl(long double x) { return cosq(x); }
void __wrap_sincosl(long double x, long double* sine, long double* cosine) { *sine = sinq(x), *cosine = cosq(x); }
