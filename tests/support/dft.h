// What the tests of the transforms of any length share: their functions by type, and specs in memory of exactly the
// reported sizes.
#pragma once

#include "tests/support/fourier.h"

namespace zt::dft {

// The functions that make and release a spec S. Only those that can be `placed` have getSize and init.
template <class S>
struct Kind {
    bool placed;
    ZelStatus (*getSize)(int, int, ZelHint, int*, int*, int*);
    ZelStatus (*init)(int, int, ZelHint, S*, Zel8u*);
    ZelStatus (*initAlloc)(S**, int, int, ZelHint);
    ZelStatus (*free)(S*);
    ZelStatus (*getBufSize)(const S*, int*);
};
template <class S>
inline constexpr Kind<S> kind = {};
#define PLACED(K)                                                                                                      \
    template <>                                                                                                        \
    inline constexpr Kind<ZelsDFTSpec_##K> kind<ZelsDFTSpec_##K> = {                                                   \
        true, zelsDFTGetSize_##K, zelsDFTInit_##K, zelsDFTInitAlloc_##K, zelsDFTFree_##K, zelsDFTGetBufSize_##K}
#define ALLOCATED(DFT, K)                                                                                              \
    template <>                                                                                                        \
    inline constexpr Kind<Zels##DFT##Spec_##K> kind<Zels##DFT##Spec_##K> = {                                           \
        false, nullptr, nullptr, zels##DFT##InitAlloc_##K, zels##DFT##Free_##K, zels##DFT##GetBufSize_##K}
PLACED(C_32fc);
PLACED(C_32f);
PLACED(R_32f);
PLACED(C_64fc);
PLACED(C_64f);
PLACED(R_64f);
ALLOCATED(DFT, C_16sc);
ALLOCATED(DFT, C_16s);
ALLOCATED(DFT, R_16s);
ALLOCATED(DFTOutOrd, C_32fc);
ALLOCATED(DFTOutOrd, C_64fc);
#undef PLACED
#undef ALLOCATED

// The transforms of data whose real elements are T: forward and inverse, or the formats CCS, Pack and Perm.
template <class T>
struct Dft;
#define TRANSFORMS(T, C, S)                                                                                            \
    using Complex = Zel##C;                                                                                            \
    using SpecC = ZelsDFTSpec_C_##C;                                                                                   \
    using SpecS = ZelsDFTSpec_C_##T;                                                                                   \
    using SpecR = ZelsDFTSpec_R_##T;                                                                                   \
    static constexpr std::array complex = {zelsDFTFwd_CToC_##C##S, zelsDFTInv_CToC_##C##S};                            \
    static constexpr std::array split = {zelsDFTFwd_CToC_##T##S, zelsDFTInv_CToC_##T##S};                              \
    static constexpr std::array toSpectrum = {zelsDFTFwd_RToCCS_##T##S, zelsDFTFwd_RToPack_##T##S,                     \
                                              zelsDFTFwd_RToPerm_##T##S};                                              \
    static constexpr std::array toSignal = {zelsDFTInv_CCSToR_##T##S, zelsDFTInv_PackToR_##T##S,                       \
                                            zelsDFTInv_PermToR_##T##S}
template <>
struct Dft<Zel32f> {
    TRANSFORMS(32f, 32fc, );
    using SpecO = ZelsDFTOutOrdSpec_C_32fc;
    static constexpr std::array outOfOrder = {zelsDFTOutOrdFwd_CToC_32fc, zelsDFTOutOrdInv_CToC_32fc};
};
template <>
struct Dft<Zel64f> {
    TRANSFORMS(64f, 64fc, );
    using SpecO = ZelsDFTOutOrdSpec_C_64fc;
    static constexpr std::array outOfOrder = {zelsDFTOutOrdFwd_CToC_64fc, zelsDFTOutOrdInv_CToC_64fc};
};
template <>
struct Dft<Zel16s> {
    TRANSFORMS(16s, 16sc, _Sfs);
};
#undef TRANSFORMS

template <class S>
Sizes sizes(int len, ZelStatus expected = zelOk, int flag = zelFftFlagNoDiv)
{
    Sizes s;
    EXPECT_EQ(kind<S>.getSize(len, flag, zelHintNone, &s.spec, &s.init, &s.work), expected) << len;
    return s;
}

// A spec and a work buffer in memory of exactly the sizes that are asked for, `gap` bytes before a page that nobody may
// touch. Kinds without Init are in the library's memory.
template <class S>
class Spec {
public:
    explicit Spec(size_t len, int flag = zelFftFlagNoDiv, size_t gap = 0)
        : size(kind<S>.placed ? sizes<S>(int(len)) : Sizes{0, 0, 0}), memory(size_t(size.spec), gap),
          spec(make(int(len), flag, gap)), work(size_t(bufSize()), gap)
    {
    }
    ~Spec()
    {
        if (!kind<S>.placed) kind<S>.free(spec);
    }
    operator S*() const { return spec; }
    Zel8u* buffer() const { return work; }
    int bufSize() const
    {
        int bytes = 0;
        EXPECT_EQ(kind<S>.getBufSize(spec, &bytes), zelOk);
        return bytes;
    }

private:
    S* make(int len, int flag, size_t gap)
    {
        S* made = reinterpret_cast<S*>(static_cast<Zel8u*>(memory));
        if (kind<S>.placed) {
            const Vector<Zel8u> init(size_t(size.init), gap);
            EXPECT_EQ(kind<S>.init(len, flag, zelHintNone, made, size.init ? static_cast<Zel8u*>(init) : nullptr),
                      zelOk);
        } else {
            EXPECT_EQ(kind<S>.initAlloc(&made, len, flag, zelHintNone), zelOk);
        }
        return made;
    }

    Sizes size;
    Vector<Zel8u> memory;
    S* spec;
    Vector<Zel8u> work;
};

// The result of `transform` on a copy of src at an odd address.
template <class E, class F, class S>
std::vector<E> resultOf(F transform, const Spec<S>& spec, const std::vector<E>& src, size_t dstLen)
{
    const Vector<E> from(src, src.size() % 7), to(dstLen, src.size() % 3);
    const int allocations = heap::calls();
    EXPECT_EQ(transform(from, to, spec, spec.buffer()), zelOk);
    EXPECT_EQ(heap::calls(), allocations);
    EXPECT_EQ(std::memcmp(from, src.data(), src.size() * sizeof(E)), 0);
    return to.values();
}

} // namespace zt::dft
