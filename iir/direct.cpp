// The filters without a state, whose 16-bit taps and 32-bit delay line come with every call.
#include <algorithm>

#include "frame/forms.h"
#include "iir/balanced.h"
#include "simd/round.h"

namespace zel {
using namespace iir;
namespace {

// The taps of one filter of arbitrary order, or of one section: b0 .. bN, the scale word, a1 .. aN.
struct IntegerTaps {
    const Zel16s* p;
    int order;

    // For order 2 the words are b0 b1 b2, scale, a1 a2: b(k) reads words 0 to 2, a(k) word 3 + k,
    // so that a(0) is the scale word and a filter takes 2 * order + 2 words.
    int b(int k) const { return load(p + k); }
    int a(int k) const { return load(p + order + 1 + k); }
    int scaleWord() const { return a(0); }
};

// ---- one sample, in integers ----

// Products and sums wrap around, also the sum that rounds.
Zel32s integerStep(IntegerTaps taps, Zel32s* delay, Zel32s input)
{
    // Unsigned, because overflow of signed integers would be undefined where this has to wrap.
    const uint32_t x = uint32_t(input), sum = uint32_t(taps.b(0)) * x + uint32_t(load(delay));
    const int shift = taps.scaleWord();
    // Any shift of 32 or more leaves 0, and such a shift never reaches the operators below, for
    // which it would be undefined.
    Zel32s y = shift == 0 ? Zel32s(sum) : 0;
    // Rounds to nearest, ties to even, by adding half less one plus the lowest bit that stays.
    // With shift 1, a sum of 3 becomes 3 + 0 + 1 = 4 and gives 2, while 5 becomes 5 + 0 + 0 and
    // gives 2 as well. The shift follows the cast to signed, to keep the sign.
    if (shift > 0 && shift < 32) y = Zel32s(sum + (1u << (shift - 1)) - 1 + (sum >> shift & 1)) >> shift;
    // Upwards, as each entry takes in the old value of the one after it; the last has none to
    // take. The entries stay in the unit before the shift, 2^shift times that of the output.
    for (int k = 0; k < taps.order; ++k) {
        const uint32_t next = k + 1 < taps.order ? uint32_t(load(delay + k + 1)) : 0;
        store(delay + k, Zel32s(uint32_t(taps.b(k + 1)) * x - uint32_t(taps.a(k + 1)) * uint32_t(y) + next));
    }
    return y;
}

// A cascade of `count` filters of that order.
ZelStatus filterOne(Zel32s x, Zel16s* dst, const Zel16s* pTaps, int order, int count, Zel32s* delay)
{
    if (order < 1 || count < 1) return zelErrIirOrder;
    if (!dst || !pTaps || !delay) return zelErrNullPtr;
    // The sum is made in size_t, since 2 * order could overflow an int.
    for (int k = 0; k < count; ++k, pTaps += 2 * size_t(order) + 2, delay += order) {
        const IntegerTaps taps = {pTaps, order};
        if (taps.scaleWord() < 0) return zelErrTapsFactor;
        // Sections hand on all 32 bits; only the last output is narrowed to 16.
        x = integerStep(taps, delay, x);
    }
    store(dst, scaled<Zel16s>(x, 0));
    return zelOk;
}

// ---- blocks, in floats ----

// What 1 is in the taps and in the delay line. Its reciprocal is a normal number too.
float unitOf(IntegerTaps taps) { return float(powerOfTwo(std::min(taps.scaleWord(), 126))); }

// Only a NaN differs from itself, and it has no integer to become.
Zel32s nearestOrZero(double x) { return x != x ? 0 : roundedAway<Zel32s>(x); }

// Filters through a state that lives for the call. It holds one filter of that order, or `count` sections.
ZelStatus filterBlock(const Zel16s* src, Zel16s* dst, int len, const Zel16s* pTaps, Form form, int order, int count,
                      Zel32s* pDelay)
{
    const bool arbitrary = form == Form::arbitrary;
    const Shape shape = shapeOf<ZelsIIRState32f_16s>(form, arbitrary ? order : count);
    const WorkBuffer memory(stateSize<float>(shape));
    if (memory.failed) return zelErrMemAlloc;
    Record& record = layOut<float>(shape, memory.data);
    float* delay = record.at<float>(record.delay);

    for (int k = 0; k < count; ++k) {
        // Six words are a section of order 2. A filter of arbitrary order comes with a count of 1,
        // so there the offset is 0.
        const IntegerTaps taps = {pTaps + 6 * k, order};
        // Returning here leaves dst and the caller's delay line as they were, since both are
        // written after this loop.
        if (taps.scaleWord() < 0) return zelErrTapsFactor;
        // With a scale word of 14, a tap of 8192 becomes 0.5.
        const auto real = [factor = 1 / unitOf(taps)](int x) { return float(x) * factor; };
        if (arbitrary) {
            // The scale word has no place here, so a1 directly follows bN: a[1] is b[order + 1].
            float *b = record.at<float>(record.taps), *a = b + order;
            for (int i = 0; i <= order; ++i) b[i] = real(taps.b(i));
            for (int i = 1; i <= order; ++i) a[i] = real(taps.a(i));
        } else {
            record.at<Section<float>>(record.taps)[k] =
                makeSection(real(taps.b(0)), real(taps.b(1)), real(taps.b(2)), real(taps.a(1)), real(taps.a(2)));
        }
        // The delay line is in the unit of its own section's taps, hence the same factor.
        for (int i = k * order; i < (k + 1) * order; ++i) delay[i] = real(load(pDelay + i));
    }
    // Needs the finished taps, and must come before the filtering, which looks at the flag set
    // here.
    prepareWeights(record);

    // The scale factor is 0 because the division by the unit has already scaled the taps.
    zelsIIR32f_16s_Sfs(src, dst, len, reinterpret_cast<ZelsIIRState32f_16s*>(&record), 0);

    // Back to the caller's integers, with the unit of each section again. Arbitrary order rounds,
    // sections truncate.
    for (int k = 0; k < count; ++k) {
        const float unit = unitOf({pTaps + 6 * k, order});
        for (int i = k * order; i < (k + 1) * order; ++i)
            store(pDelay + i, (arbitrary ? nearestOrZero : truncated<Zel32s, double>)(delay[i] * unit));
    }
    return zelOk;
}

} // namespace

ZelStatus zelsIIR_Direct_16s(const Zel16s* pSrc, Zel16s* pDst, int len, const Zel16s* pTaps, int order,
                             Zel32s* pDlyLine)
{
    // The order comes first, because the scale word is found through it, and the pointers before
    // that word is read.
    if (order < 1) return zelErrIirOrder;
    if (!pSrc || !pTaps || !pDlyLine || !pDst) return zelErrNullPtr;
    if (IntegerTaps{pTaps, order}.scaleWord() < 0) return zelErrTapsFactor;
    if (len < 1) return zelErrSize;
    return filterBlock(pSrc, pDst, len, pTaps, Form::arbitrary, order, 1, pDlyLine);
}
ZelStatus zelsIIR_Direct_16s_I(Zel16s* pSrcDst, int len, const Zel16s* pTaps, int order, Zel32s* pDlyLine)
{
    return zelsIIR_Direct_16s(pSrcDst, pSrcDst, len, pTaps, order, pDlyLine);
}

ZelStatus zelsIIR_BiQuadDirect_16s(const Zel16s* pSrc, Zel16s* pDst, int len, const Zel16s* pTaps, int numBq,
                                   Zel32s* pDlyLine)
{
    if (numBq < 1) return zelErrIirOrder;
    if (ZelStatus status = check(len, pSrc, pTaps, pDlyLine, pDst)) return status;
    return filterBlock(pSrc, pDst, len, pTaps, Form::sections, 2, numBq, pDlyLine);
}
ZelStatus zelsIIR_BiQuadDirect_16s_I(Zel16s* pSrcDst, int len, const Zel16s* pTaps, int numBq, Zel32s* pDlyLine)
{
    return zelsIIR_BiQuadDirect_16s(pSrcDst, pSrcDst, len, pTaps, numBq, pDlyLine);
}

// Steps in wrapping integers, while the calls for blocks go through floats, so the two need not
// agree in every bit.
ZelStatus zelsIIROne_Direct_16s(Zel16s src, Zel16s* pDstVal, const Zel16s* pTaps, int order, Zel32s* pDlyLine)
{
    return filterOne(src, pDstVal, pTaps, order, 1, pDlyLine);
}
ZelStatus zelsIIROne_Direct_16s_I(Zel16s* pSrcDstVal, const Zel16s* pTaps, int order, Zel32s* pDlyLine)
{
    // The sample is read before filterOne can test the pointer, so null is caught here, even ahead
    // of a bad order.
    return pSrcDstVal ? filterOne(load(pSrcDstVal), pSrcDstVal, pTaps, order, 1, pDlyLine) : zelErrNullPtr;
}

ZelStatus zelsIIROne_BiQuadDirect_16s(Zel16s src, Zel16s* pDstVal, const Zel16s* pTaps, int numBq, Zel32s* pDlyLine)
{
    return filterOne(src, pDstVal, pTaps, 2, numBq, pDlyLine);
}
ZelStatus zelsIIROne_BiQuadDirect_16s_I(Zel16s* pSrcDstVal, const Zel16s* pTaps, int numBq, Zel32s* pDlyLine)
{
    return pSrcDstVal ? filterOne(load(pSrcDstVal), pSrcDstVal, pTaps, 2, numBq, pDlyLine) : zelErrNullPtr;
}

} // namespace zel
