// The forms in which the functions of one vector come. A row of a table names a function and its type, and the kernel
// behind it: kernel(src, dst, len) or kernel(src, dst, len, scaleFactor), which gives the status.
#pragma once

#include "frame/map.h"

// From one vector into another
#define INTO(name, from, to, kernel)                                                                                   \
    ZelStatus zels##name(const Zel##from* pSrc, Zel##to* pDst, int len)                                                \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc, pDst)) return status;                                                  \
        return kernel(pSrc, pDst, len);                                                                                \
    }
// INTO_SCALED(Ln_32s16s, 32s, 16s, kernel) defines zelsLn_32s16s_Sfs, from Zel32s to Zel16s. The
// kernel runs only if check() gives 0. The scale factor isn't looked at here, so the kernel has to
// cope with every int, even where it negates it or shifts by it.
#define INTO_SCALED(name, from, to, kernel)                                                                            \
    ZelStatus zels##name##_Sfs(const Zel##from* pSrc, Zel##to* pDst, int len, int scaleFactor)                         \
    {                                                                                                                  \
        if (ZelStatus status = check(len, pSrc, pDst)) return status;                                                  \
        return kernel(pSrc, pDst, len, scaleFactor);                                                                   \
    }

// The same, and in place
#define UNARY(name, type, kernel)                                                                                      \
    INTO(name##_##type, type, type, kernel)                                                                            \
    ZelStatus zels##name##_##type##_I(Zel##type* pSrcDst, int len)                                                     \
    {                                                                                                                  \
        return zels##name##_##type(pSrcDst, pSrcDst, len);                                                             \
    }
// The suffix comes last, after that of the in-place form: UNARY_V1(Sqrt, 64fc, kernel) defines
// zelsSqrt_64fc_v1 and zelsSqrt_64fc_I_v1, which can stand beside the pair that UNARY makes of the
// same name and type. A remark inside a macro has to be of the closed kind, since the backslash
// would draw the next lines into one that runs to the end of the line.
#define UNARY_V1(name, type, kernel) /* the second code variant's bodies */                                            \
    INTO(name##_##type##_v1, type, type, kernel)                                                                       \
    ZelStatus zels##name##_##type##_I_v1(Zel##type* pSrcDst, int len)                                                  \
    {                                                                                                                  \
        return zels##name##_##type##_v1(pSrcDst, pSrcDst, len);                                                        \
    }
// The in-place name ends in _ISfs, not _I_Sfs: UNARY_SCALED(Exp, 16s, kernel) defines
// zelsExp_16s_Sfs and zelsExp_16s_ISfs. The second passes its pointer as source and destination to
// the first, which does the checking for both. So the kernel must be done with reading an element
// before it writes to that place.
#define UNARY_SCALED(name, type, kernel)                                                                               \
    INTO_SCALED(name##_##type, type, type, kernel)                                                                     \
    ZelStatus zels##name##_##type##_ISfs(Zel##type* pSrcDst, int len, int scaleFactor)                                 \
    {                                                                                                                  \
        return zels##name##_##type##_Sfs(pSrcDst, pSrcDst, len, scaleFactor);                                          \
    }
