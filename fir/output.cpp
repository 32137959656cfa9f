// Whole runs of sums into the type of the data.
#include "fir/output.h"

#include "frame/variants.h"

namespace zel::fir {

template <class Sum, class D>
void narrow(const Sum* sums, D* dst, size_t n, Output out)
{
    // Zel32s sums match no branch in here and fall through to withFinish, which itself rounds
    // their halves to even.
    if (out.finish == Finish::converted) {
        // Zel32f sums are instantiated with Zel16s alone, so the sum type settles the call; n must
        // fit an int.
        if constexpr (std::is_same_v<Sum, Zel32f>)
            return void(zelsConvert_32f16s_Sfs(sums, dst, int(n), zelRoundModeNear, out.scaleFactor));
        if constexpr (std::is_same_v<D, Zel32s>)
            return void(zelsConvert_64f32s_Sfs_v1(sums, dst, int(n), zelRoundModeNear, out.scaleFactor));
        if constexpr (std::is_same_v<D, Zel32f>) return void(zelsConvert_64f32f(sums, dst, int(n)));
    }
    withFinish<Sum, D>(out, [=](auto op) { mapQuads(dst, n, op, sums); });
}
// The header only declares the template, so a new pair of types needs its own line here.
template void narrow(const Zel32s*, Zel16s*, size_t, Output);
template void narrow(const Zel32f*, Zel16s*, size_t, Output);
template void narrow(const Zel64f*, Zel16s*, size_t, Output);
template void narrow(const Zel64f*, Zel32s*, size_t, Output);
template void narrow(const Zel64f*, Zel32f*, size_t, Output);

} // namespace zel::fir
