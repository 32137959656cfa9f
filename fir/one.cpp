// One sample through a filter, with a state or with the caller's ring.
#include "fir/line.h"
#include "fir/orders.h"
#include "simd/fold.h"
#include "zelsp/fir.h"

namespace zel {
namespace {

using namespace fir;

// ---- with a state ----
//
// Neighbouring taps stand in the lanes. The order of the additions is fixed for each pair, as in fir/orders.h.

// A vector that takes in a sample which has just been stored by itself can't be loaded before that store is through,
// and so not before the previous call has ended. The last few samples of a window are therefore loaded one by one.
constexpr size_t recent = 2;

// `length` samples; the other lanes are 0.
template <size_t length, class T>
inline Vec<Part<T>> oneByOne(const T* x)
{
    // Only the first `length * parts<T>` lanes touch memory, so a short tail never reads past the
    // end of the window. With `length` 1 and single precision, lane 0 is loaded and the other
    // three are 0.
    const auto lane = [=](size_t i) {
        Part<T> value = i < length * parts<T> ? load(realParts(x) + i) : 0;
        if (i < length * parts<T>) asm("" : "+x"(value)); // or the compiler joins the loads
        return value;
    };
    if constexpr (sizeof(Part<T>) == 4)
        return Float4{lane(0), lane(1), lane(2), lane(3)};
    else
        return Double2{lane(0), lane(1)};
}

// The products of a vector of real samples with their taps, from k on.
template <class T>
struct Terms {
    // taps[k] meets x[k] here, so the taps must already stand in the order of the window. The
    // functions for the caller's ring count them from the end instead.
    const T *x, *taps;

    // Loads a whole vector of samples at once, so it's meant for vectors that end at least
    // `recent` samples before the window does.
    Vec<T> old(size_t k) const { return loadVec(x + k) * loadVec(taps + k); }
    // Gives the same products as old(), but with separate loads of the samples. A smaller `length`
    // serves the tail: exactly that many taps are read, and the sample lanes behind them are 0.
    template <size_t length = lanes<T>>
    Vec<T> last(size_t k) const
    {
        return oneByOne<length>(x + k) * Vec<T>(loadBytes<length * sizeof(T)>(taps + k));
    }
};

// Plain sequential sum, for windows too short for lanes and for types that gain nothing from them.
template <class T>
inline T inTurn(const T* x, const T* taps, size_t count)
{
    return oneSum<InTurn<>>(
        count, [=](size_t k) { return taps[k]; }, [=](size_t k) { return x[k]; });
}

// Sums in four lanes that are joined at the end. `Data` is the caller's sample type, not the type
// of x, and it matters only for the length at which the lanes take over.
template <class Data>
inline Zel32f dot(const Zel32f* x, const Zel32f* taps, size_t count)
{
    // The two ways add in different orders and so may round differently. Moving either limit
    // changes results for the lengths in between.
    if (count < (isFloat<Data> ? 12 : 4)) return inTurn(x, taps, count);
    const Terms<Zel32f> terms{x, taps};
    Float4 sum{};
    size_t k = 0;
    // Two vectors are added to each other before they join the sum. With 23 taps, blocks start at
    // 0 and 8, then the tail takes four terms at 16, two at 20 and one at 22.
    for (; k + 8 + recent <= count; k += 8) sum += terms.old(k) + terms.old(k + 4);
    // A last full block that reaches into the newest samples, as with 16 or 17 taps. It's grouped
    // exactly as in the loop, so only the loads differ and not the rounding.
    if (k + 8 <= count) sum += terms.old(k) + terms.last(k + 4), k += 8;
    // Fewer than eight terms are left here, so the low three bits of count tell which pieces
    // remain.
    if (count & 4) sum += terms.last(k), k += 4;
    if (count & 2) sum += terms.last<2>(k), k += 2;
    if (count & 1) sum += terms.last<1>(k);
    return sumOfLanes(sum);
}

// The same scheme with two lanes, for all lengths. Four vectors make a block of eight, added in
// pairs and then pairs of pairs.
template <class Data>
inline Zel64f dot(const Zel64f* x, const Zel64f* taps, size_t count)
{
    const Terms<Zel64f> terms{x, taps};
    const auto oldFour = [=](size_t k) { return terms.old(k) + terms.old(k + 2); };
    // Only the upper two of the four samples can be among the newest `recent`, so the lower two
    // still load as a vector.
    const auto lastFour = [=](size_t k) { return terms.old(k) + terms.last(k + 2); };
    Double2 sum{};
    size_t k = 0;
    // With 13 taps one block is taken at 0, then four terms at 8 and one at 12. With 8 taps the
    // loop does nothing and the next line takes the whole block.
    for (; k + 8 + recent <= count; k += 8) sum += oldFour(k) + oldFour(k + 4);
    if (k + 8 <= count) sum += oldFour(k) + lastFour(k + 4), k += 8;
    if (count & 4) sum += lastFour(k), k += 4;
    if (count & 2) sum += terms.last(k), k += 2;
    if (count & 1) sum += terms.last<1>(k);
    return sumOfLanes(sum);
}

// Keeps one vector of partial sums for the real part of the result and one for the imaginary part,
// and adds up their lanes only at the end.
template <class Data>
inline Zel32fc dot(const Zel32fc* x, const Zel32fc* taps, size_t count)
{
    using Lanes = Many<Float4, 2>; // of the real and of the imaginary part
    // The samples stay as they are and the taps are rearranged, once for each part, so no sample
    // has to be shuffled.
    const auto times = [](Float4 v, Float4 h) { return Lanes{{v * forRealPart(h), v * forImagPart(h)}}; };
    const auto two = [=](size_t k) { return times(loadAs<Float4>(x + k), loadAs<Float4>(taps + k)); };
    Lanes sum{};
    size_t k = 0;
    // Samples that came as integers are added four at a time while whole eights last. With 13 taps
    // that covers 0 to 7, then come pairs at 8 and 10 and a single term at 12. Floating-point
    // samples go in pairs from the start, which is another order of additions.
    if constexpr (!isFloat<Data>)
        for (; k < count / 8 * 8; k += 4) sum = sum + (two(k) + two(k + 2));
    for (; k + 2 <= count; k += 2) sum = sum + two(k);
    // An odd count leaves one complex sample. Loading just its 8 bytes keeps the read inside the
    // window and the taps.
    if (k < count) sum = sum + times(Float4(loadBytes<8>(x + k)), Float4(loadBytes<8>(taps + k)));
    const Float4 total = totals(sum.v[0], sum.v[1]);
    return {total[0], total[1]};
}

template <class Data>
inline Zel64fc dot(const Zel64fc* x, const Zel64fc* taps, size_t count)
{
    // One such sample fills a vector by itself, so there are no neighbours to put beside it.
    return inTurn(x, taps, count);
}

// Integer sums wrap around, so splitting off the newest samples can't change the result. It only
// keeps the vector loads of windowSum away from the sample just stored.
template <class T>
inline SumOf<T> wrappingDot(const T* x, const T* taps, size_t count)
{
    // A single tap, since count must be at least 1: x[0] is read without a further check.
    if (count < recent) return plusProduct(SumOf<T>{}, x[0], taps[0]);
    SumOf<T> sum = windowSum(x, taps, count - recent);
    for (size_t k = 0; k < recent; ++k) sum = plusProduct(sum, x[count - recent + k], taps[count - recent + k]);
    return sum;
}

// The common body of all functions with a state: check, push the converted sample into the delay
// line, sum over the window, then scale and narrow to the caller's type. Every check comes before
// the push, so a call that fails leaves the state as it was.
template <class P, class Data = typename P::Data>
inline ZelStatus one(Data src, Data* pDst, void* pState, int scaleFactor = 0)
{
    using Work = typename P::Work;
    if (!pState || !pDst) return zelErrNullPtr;
    // The record is read as that of P from here on, so its kind has to match first.
    if (!P::isSingle(kindOf(pState))) return zelErrKindMismatch;
    auto* rec = recordOf<P>(pState);
    const int tapsLen = rec->tapsLen;
    const Work* taps = areaAt<Work>(rec, rec->taps);
    // The delay line holds samples in the type `Work`, so each is converted once, on entry.
    // pushed() gets the index by address because the position must carry over to the next call.
    const Work* x = pushed(castTo<Work>(src), areaAt<Work>(rec, rec->dlyLine), tapsLen, &rec->dlyIndex);
    // `Work` picks the overload of dot, and `Data` is passed along for the limits and orders that
    // depend on the original samples. Integer taps carry their own factor, which is netted with
    // the caller's.
    if constexpr (isFloat<Work>)
        store(pDst, narrowed<Data>(dot<Data>(x, taps, tapsLen), {Finish::callersMode, scaleFactor}));
    else
        store(pDst, narrowed<Data>(wrappingDot(x, taps, tapsLen),
                                   {Finish::callersMode, netScaleFactor(scaleFactor, rec->tapsFactor)}));
    return zelOk;
}

// ---- with the caller's ring, and the taps in the caller's order ----

// The order InTurn. The compiler multiplies the old samples a vector at a time, but mustn't do so with the last ones.
template <class T>
inline T inOneLane(const T* x, const T* taps, size_t count)
{
    T sum = 0;
    size_t k = 0;
    // x runs from the oldest sample and the taps from their end, so the newest sample meets
    // taps[0]. With 10 taps this loop takes terms 0 to 5 and the next one the last four.
    for (; k + 2 * recent < count; ++k) sum += load(x + k) * load(taps + (count - 1 - k));
    for (; k < count; ++k) {
        sum += load(x + k) * load(taps + (count - 1 - k));
        // An empty statement that the compiler must keep in each round, which stops it from
        // joining these loads into vectors.
        asm("");
    }
    return sum;
}

// Needs at least four taps, because the last vector is taken without a test; dotBackward calls it
// only above 16.
inline Zel32f inFourLanes(const Zel32f* x, const Zel32f* taps, size_t count)
{
    // Lane 0 gets taps[count - 1 - k], the partner of x[k], and lane 3 the tap three places before
    // it.
    const auto fourTaps = [=](size_t k) { return reversed(loadVec(taps + (count - 4 - k))); };
    Float4 sum{};
    size_t k = 0;
    // The odd terms go first, all into lane 0, so that whole vectors end exactly at the newest
    // sample. With 18 taps, terms 0 and 1 go here, vectors follow at 2, 6 and 10, and the one at
    // 14 is loaded lane by lane.
    for (; k < count % 4; ++k) sum += Float4{load(x + k) * load(taps + (count - 1 - k))};
    for (; k + 4 < count; k += 4) sum += loadVec(x + k) * fourTaps(k);
    sum += oneByOne<4>(x + k) * fourTaps(k);
    return sumOfLanes(sum);
}

// The order TwoSums, with its two sums in one vector.
template <class Data>
inline Zel64f inTwoLanes(const Data* x, const Zel64f* taps, size_t count)
{
    // Swaps the two taps, so lane 0 collects the even terms and lane 1 the odd ones.
    const auto twoTaps = [=](size_t k) { return turned(loadVec(taps + (count - 2 - k))); };
    Double2 sum{};
    size_t k = 0;
    // With 9 taps this takes pairs at 0, 2 and 4. The pair at 6 is loaded singly below, and term 8
    // has no partner.
    for (; k + 2 + recent <= count; k += 2) sum += samplesAt<Zel64f, true>(x + k, 1) * twoTaps(k);
    if (k + 2 <= count) {
        Zel64f first = load(x + k);
        asm("" : "+x"(first)); // as in oneByOne
        sum += Double2{first, Zel64f(load(x + k + 1))} * twoTaps(k);
    }
    // The term without a partner joins after the two sums have been added, as TwoSums has it;
    // adding it to the even lane would round differently.
    return count % 2 ? sum[0] + sum[1] + load(x + count - 1) * load(taps) : sum[0] + sum[1];
}

// The same in single precision, with two terms of each sum at a time.
inline Zel32f inTwoLanes(const Zel16s* x, const Zel32f* taps, size_t count)
{
    const auto term = [=](size_t k) { return load(x + k) * load(taps + (count - 1 - k)); };
    Float4 sum{};
    size_t k = 0;
    for (; k + 4 + recent <= count; k += 4) {
        const Float4 four = toFloats(loadQuad(x + k)) * reversed(loadVec(taps + (count - 4 - k)));
        // Lane 0 becomes sum + term k + term k + 2, in that order, just as if the pairs had come
        // one by one. Adding the two pairs to each other first would round differently. Only lanes
        // 0 and 1 are read in the end.
        sum = sum + four + upperPair(four);
    }
    for (; k + 2 <= count; k += 2) sum += Float4{term(k), term(k + 1)};
    // If count is odd, k has stopped at count - 1, the newest sample.
    return count % 2 ? sum[0] + sum[1] + term(k) : sum[0] + sum[1];
}

// Eight 16-bit numbers times 32-bit ones, by the low and the high halves of those.
inline UInt4 times32(Vec<Zel16s> x, __m128i first, __m128i second)
{
    // Gathers the four low halves in the lower 8 bytes and the four high halves in the upper ones,
    // so that samples 0 to 3 meet `first` and 4 to 7 meet `second`.
    const __m128i halvesApart = _mm_setr_epi8(0, 1, 4, 5, 8, 9, 12, 13, 2, 3, 6, 7, 10, 11, 14, 15);
    const __m128i a = _mm_shuffle_epi8(first, halvesApart), b = _mm_shuffle_epi8(second, halvesApart);
    const auto low = Vec<Zel16s>(_mm_unpacklo_epi64(a, b));
    // For 0x00018000 the low half reads as -32768, so the high half goes from 1 to 2, and 2 *
    // 65536 - 32768 is 98304 again. Should the high half overflow, the error is a multiple of 2^32
    // and drops out of the wrapping sum.
    const auto high = Vec<Zel16u>(_mm_unpackhi_epi64(a, b)) + (Vec<Zel16u>(low) >> 15); // a low half counts with a sign
    return times(x, low) + (times(x, Vec<Zel16s>(high)) << 16);
}

template <class Tap, class Data>
inline SumOf<Tap> wrappingDotBackward(const Data* x, const Tap* taps, size_t count)
{
    // For complex taps these are the real and the imaginary part; real taps use only the first.
    UInt4 sums[2] = {};
    size_t k = 0;
    // Stops early enough to leave the newest samples to the loop at the end. With 17 real taps
    // only one block of eight is taken, and nine terms remain.
    for (; k + lanes<Data> + recent <= count; k += lanes<Data>) {
        const auto samples = loadAs<Vec<Zel16s>>(x + k);
        // The taps for the first samples of the block lie highest in memory. 32-bit taps need a
        // second vector, from just below this one.
        const __m128i first = loadBytes<16>(taps + (count - k - lanes<Tap>));
        if constexpr (std::is_same_v<Tap, Zel16s>) {
            const __m128i backward = _mm_setr_epi8(14, 15, 12, 13, 10, 11, 8, 9, 6, 7, 4, 5, 2, 3, 0, 1);
            sums[0] += times(samples, Vec<Zel16s>(_mm_shuffle_epi8(first, backward)));
        } else {
            // Read backward, complex taps have their parts exchanged, as the imaginary part of the sum needs them.
            const __m128i second = loadBytes<16>(taps + (count - k - lanes<Data>));
            // Reversing all four numbers gives im, re of the later tap and then of the earlier
            // one. Against samples re, im the pairwise products add up to re * im + im * re. With
            // real taps the same shuffle is a plain reversal, and the index is 0.
            sums[parts<Tap> - 1] += times32(samples, _mm_shuffle_epi32(first, 0x1B), _mm_shuffle_epi32(second, 0x1B));
            const auto conjugates = [](__m128i two) {
                // Swaps the two taps but keeps re before im, and negates im, so the products add
                // up to re * re - im * im.
                return _mm_sign_epi32(_mm_shuffle_epi32(two, 0x4E), _mm_setr_epi32(1, -1, 1, -1));
            };
            if (parts<Tap> == 2) sums[0] += times32(samples, conjugates(first), conjugates(second));
        }
    }
    const UInt4 total = totals(sums[0], sums[1]);
    // Takes as many of the leading lanes as the sum has parts.
    auto sum = loadAs<SumOf<Tap>>(&total);
    for (; k < count; ++k) {
        sum = plusProduct(sum, load(x + k), load(taps + (count - 1 - k)));
        asm(""); // keeps the compiler from vectorising these
    }
    return sum;
}

// Picks the fastest loop for an order and a type of tap. Integers ignore `Order`, since wrapping
// sums come out the same in any.
template <class Order, class Tap, class Data>
inline SumOf<Tap> dotBackward(const Data* x, const Tap* taps, size_t count)
{
    if constexpr (!isFloat<Tap>) {
        return wrappingDotBackward(x, taps, count);
    } else if constexpr (std::is_same_v<Order, TwoSums<>>) {
        return inTwoLanes(x, taps, count);
    } else if constexpr (parts<Tap> == 1) {
        // From 17 taps on, single precision is summed in the order of inFourLanes and not in that
        // of InTurn, so this limit is part of the result.
        if constexpr (std::is_same_v<Tap, Zel32f>)
            if (count > 16) return inFourLanes(x, taps, count);
        return inOneLane(x, taps, count);
    } else {
        // Complex taps go through the general form of the order, with the taps read from the last
        // one back.
        const auto tap = [last = taps + count - 1](size_t k) { return load(last - k); };
        return oneSum<Order>(count, tap, [=](size_t k) { return load(x + k); });
    }
}

// The common body of all functions with the caller's ring. Nothing is stored until every check has
// passed, then the sample enters the ring and the output is computed from the window that pushed()
// returns.
template <class Order, class Tap, class Data>
inline ZelStatus oneDirect(Data src, Data* pDst, const Tap* pTaps, int tapsLen, Data* pDlyLine, int* pDlyLineIndex,
                           int scaleFactor = 0)
{
    if (!pDst) return zelErrNullPtr;
    // With 16-bit taps a missing ring is reported even if the length is bad too. For other taps
    // checkRing alone decides which error comes first.
    if (std::is_same_v<Tap, Zel16s> && (!pDlyLine || !pDlyLineIndex)) return zelErrNullPtr; // before the length
    if (ZelStatus status = checkRing(pTaps, tapsLen, pDlyLine, pDlyLineIndex)) return status;
    // `src` is a copy, so the in-place forms can pass the same address as output: their sample was
    // loaded before the call.
    const Data* x = pushed(src, pDlyLine, tapsLen, pDlyLineIndex);
    store(pDst, narrowed<Data>(dotBackward<Order>(x, pTaps, tapsLen), {statelessFinish<Tap, Data>, scaleFactor}));
    return zelOk;
}

} // namespace

// clang-format off
#define ONE(name, P, State)                                                                                            \
    ZelStatus name(P::Data src, P::Data* pDst, State* pState) { return one<P>(src, pDst, pState); }
#define ONE_SCALED(name, P, State)                                                                                     \
    ZelStatus name(P::Data src, P::Data* pDst, State* pState, int scaleFactor)                                         \
    { return one<P>(src, pDst, pState, scaleFactor); }
// Each line ties a public name to its P and its state type. Names without a scale factor leave it
// at the default 0.
ONE(zelsFIROne_32f, Fir_32f, ZelsFIRState_32f)
ONE(zelsFIROne_32fc, Fir_32fc, ZelsFIRState_32fc)
ONE(zelsFIROne_64f, Fir_64f, ZelsFIRState_64f)
ONE(zelsFIROne_64fc, Fir_64fc, ZelsFIRState_64fc)
ONE_SCALED(zelsFIROne32f_16s_Sfs, Fir32f_16s, ZelsFIRState32f_16s)
ONE_SCALED(zelsFIROne32fc_16sc_Sfs, Fir32fc_16sc, ZelsFIRState32fc_16sc)
ONE_SCALED(zelsFIROne64f_16s_Sfs, Fir64f_16s, ZelsFIRState64f_16s)
ONE_SCALED(zelsFIROne64fc_16sc_Sfs, Fir64fc_16sc, ZelsFIRState64fc_16sc)
ONE_SCALED(zelsFIROne64f_32s_Sfs, Fir64f_32s, ZelsFIRState64f_32s)
ONE_SCALED(zelsFIROne64fc_32sc_Sfs, Fir64fc_32sc, ZelsFIRState64fc_32sc)
ONE(zelsFIROne64f_32f, Fir64f_32f, ZelsFIRState64f_32f)
ONE(zelsFIROne64fc_32fc, Fir64fc_32fc, ZelsFIRState64fc_32fc)
ONE_SCALED(zelsFIROne_32s_Sfs, Fir_32s, ZelsFIRState_32s)
ONE_SCALED(zelsFIROne_16s_Sfs, Fir_16s, ZelsFIRState_16s)
ONE_SCALED(zelsFIROne32s_16s_Sfs, Fir32s_16s, ZelsFIRState32s_16s)
ONE_SCALED(zelsFIROne32sc_16sc_Sfs, Fir32sc_16sc, ZelsFIRState32sc_16sc)

#define ONE_DIRECT(name, inPlace, Tap, Data, Order)                                                                    \
    ZelStatus name(Data src, Data* pDst, const Tap* pTaps, int tapsLen, Data* pDlyLine, int* pIndex)                   \
    { return oneDirect<Order>(src, pDst, pTaps, tapsLen, pDlyLine, pIndex); }                                          \
    ZelStatus inPlace(Data* pSrcDst, const Tap* pTaps, int tapsLen, Data* pDlyLine, int* pIndex)                       \
    { return pSrcDst ? name(load(pSrcDst), pSrcDst, pTaps, tapsLen, pDlyLine, pIndex) : zelErrNullPtr; }
#define ONE_DIRECT_SCALED(name, inPlace, Tap, Data, Order)                                                             \
    ZelStatus name(Data src, Data* pDst, const Tap* pTaps, int tapsLen, Data* pDlyLine, int* pIndex, int scaleFactor)  \
    { return oneDirect<Order>(src, pDst, pTaps, tapsLen, pDlyLine, pIndex, statelessScale<Tap>(scaleFactor)); }        \
    ZelStatus inPlace(Data* pSrcDst, const Tap* pTaps, int tapsLen, Data* pDlyLine, int* pIndex, int scaleFactor)      \
    { return pSrcDst ? name(load(pSrcDst), pSrcDst, pTaps, tapsLen, pDlyLine, pIndex, scaleFactor) : zelErrNullPtr; }
#define ONE_DIRECT_FACTOR(name, inPlace, Tap, Data)                                                                    \
    ZelStatus name(Data src, Data* pDst, const Tap* pTaps, int tapsLen, int tapsFactor, Data* pDlyLine, int* pIndex,   \
                   int scaleFactor)                                                                                    \
    {                                                                                                                  \
        const int net = netScaleFactor(scaleFactor, tapsFactor);                                                       \
        return oneDirect<Wrapping>(src, pDst, pTaps, tapsLen, pDlyLine, pIndex, net);                                  \
    }                                                                                                                  \
    ZelStatus inPlace(Data* pSrcDst, const Tap* pTaps, int tapsLen, int tapsFactor, Data* pDlyLine, int* pIndex,       \
                      int scaleFactor)                                                                                 \
    {                                                                                                                  \
        if (!pSrcDst) return zelErrNullPtr;                                                                            \
        return name(load(pSrcDst), pSrcDst, pTaps, tapsLen, tapsFactor, pDlyLine, pIndex, scaleFactor);                \
    }
ONE_DIRECT(zelsFIROne_Direct_32f, zelsFIROne_Direct_32f_I, Zel32f, Zel32f, InTurn<>)
ONE_DIRECT(zelsFIROne_Direct_32fc, zelsFIROne_Direct_32fc_I, Zel32fc, Zel32fc, JoinedLast<true>)
ONE_DIRECT(zelsFIROne_Direct_64f, zelsFIROne_Direct_64f_I, Zel64f, Zel64f, InTurn<>)
ONE_DIRECT(zelsFIROne_Direct_64fc, zelsFIROne_Direct_64fc_I, Zel64fc, Zel64fc, JoinedLast<false>)
ONE_DIRECT_SCALED(zelsFIROne32f_Direct_16s_Sfs, zelsFIROne32f_Direct_16s_ISfs, Zel32f, Zel16s, TwoSums<>)
ONE_DIRECT_SCALED(zelsFIROne32fc_Direct_16sc_Sfs, zelsFIROne32fc_Direct_16sc_ISfs, Zel32fc, Zel16sc, InTurn<>)
ONE_DIRECT_SCALED(zelsFIROne64f_Direct_16s_Sfs, zelsFIROne64f_Direct_16s_ISfs, Zel64f, Zel16s, TwoSums<>)
ONE_DIRECT_SCALED(zelsFIROne64fc_Direct_16sc_Sfs, zelsFIROne64fc_Direct_16sc_ISfs, Zel64fc, Zel16sc, InTurn<>)
ONE_DIRECT_SCALED(zelsFIROne64f_Direct_32s_Sfs, zelsFIROne64f_Direct_32s_ISfs, Zel64f, Zel32s, TwoSums<>)
ONE_DIRECT_SCALED(zelsFIROne64fc_Direct_32sc_Sfs, zelsFIROne64fc_Direct_32sc_ISfs, Zel64fc, Zel32sc, InTurn<>)
ONE_DIRECT(zelsFIROne64f_Direct_32f, zelsFIROne64f_Direct_32f_I, Zel64f, Zel32f, TwoSums<>)
ONE_DIRECT(zelsFIROne64fc_Direct_32fc, zelsFIROne64fc_Direct_32fc_I, Zel64fc, Zel32fc, InTurn<>)
ONE_DIRECT_SCALED(zelsFIROne_Direct_16s_Sfs, zelsFIROne_Direct_16s_ISfs, Zel16s, Zel16s, Wrapping)
ONE_DIRECT_FACTOR(zelsFIROne32s_Direct_16s_Sfs, zelsFIROne32s_Direct_16s_ISfs, Zel32s, Zel16s)
ONE_DIRECT_FACTOR(zelsFIROne32sc_Direct_16sc_Sfs, zelsFIROne32sc_Direct_16sc_ISfs, Zel32sc, Zel16sc)
// clang-format on

} // namespace zel
