// The double-precision transforms of variant 1 differ from the others in their last bits only.
#include "tests/support/zt.h"

#include <array>

#include "codelets/codelets.h"
#include "frame/variants.h"

using namespace zel;

TEST(Variants, TransformsRunTheirOwnCodelets)
{
    // Order 5 has its own entry in the codelet tables, so the public transform can be compared
    // with a direct call.
    constexpr int order = 5, n = 1 << order;
    const std::vector<Zel64fc> x = zt::random<Zel64fc>(n);
    const std::vector<Zel64f> re = zt::random<Zel64f>(n, 2), im = zt::random<Zel64f>(n, 3);
    using Results = std::array<Zel64f, 2 * n>;
    // One array serves both layouts: as n complex pairs, or as n real parts followed by n
    // imaginary ones.
    Results found, wanted[2];
    const auto pairs = [](Results& y) { return reinterpret_cast<Zel64fc*>(y.data()); };

    ZelsFFTSpec_C_64fc* interleaved;
    // One record serves both transforms below, so the function called decides the variant, not the
    // initialisation. Without division the results match the unscaled codelets.
    ASSERT_EQ(zelsFFTInitAlloc_C_64fc_v1(&interleaved, order, zelFftFlagNoDiv, zelHintNone), zelOk);
    Codelets<Data_C_64fc, 0>::fftFwd[order](x.data(), pairs(wanted[0]));
    Codelets<Data_C_64fc, 1>::fftFwd[order](x.data(), pairs(wanted[1]));
    // If both variants gave the same bits for this input, the comparisons below couldn't tell
    // which codelet had run.
    ASSERT_NE(wanted[0], wanted[1]);
    for (int v : {0, 1}) {
        (v ? zelsFFTFwd_CToC_64fc_v1 : zelsFFTFwd_CToC_64fc)(x.data(), pairs(found), interleaved, nullptr);
        EXPECT_EQ(found, wanted[v]);
    }
    zelsFFTFree_C_64fc(interleaved);

    ZelsFFTSpec_C_64f* split;
    ASSERT_EQ(zelsFFTInitAlloc_C_64f_v1(&split, order, zelFftFlagNoDiv, zelHintNone), zelOk);
    Codelets<Data_C_64f, 0>::fftInv[order](re.data(), im.data(), &wanted[0][0], &wanted[0][n]);
    // The split layout is checked through the inverse, so both directions are covered between the
    // two halves.
    Codelets<Data_C_64f, 1>::fftInv[order](re.data(), im.data(), &wanted[1][0], &wanted[1][n]);
    ASSERT_NE(wanted[0], wanted[1]);
    for (int v : {0, 1}) {
        (v ? zelsFFTInv_CToC_64f_v1 : zelsFFTInv_CToC_64f)(re.data(), im.data(), &found[0], &found[n], split, nullptr);
        EXPECT_EQ(found, wanted[v]);
    }
    zelsFFTFree_C_64f(split);
}
