// The conversions that only other families call.
#include "convert/convert.h"

#include <cmath>

#include "tests/support/zt.h"

using namespace zel;

// What tells these from the exports of the same types is a NaN whose sign is set.
TEST(Convert, EveryNanGivesZero)
{
    const Zel32f src[] = {-NAN, 2.5f, NAN, -INFINITY, -NAN};
    const auto check = [&](auto function, auto least) {
        for (int mode : {zelRoundModeZero, zelRoundModeNear}) {
            decltype(least) dst[5];
            ASSERT_EQ(function(src, dst, 5, mode, 0), zelOk);
            EXPECT_TRUE(dst[0] == 0 && dst[1] == 2 && dst[2] == 0 && dst[3] == least && dst[4] == 0);
        }
    };
    check(svcConvert_32f16s_Sfs, Zel16s(-32768));
    check(svcConvert_32f32s_Sfs, Zel32s(INT32_MIN));
    check(wtConvert_32f8s_Sfs, Zel8s(-128));
}
