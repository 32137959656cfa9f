// The resampler between two fixed rates. Time lies on a grid with `phases` points for an input sample, and an output
// falls on every `stride`-th point. For each phase the filter's values at the input samples stand ready as a row, so an
// output is one dot product.
#include "zelsp.h"

#include <numeric>

#include "fir/resample.h"
#include "frame/forms.h"
#include "frame/record.h"

namespace zel {
namespace {

using namespace resample;

// The hint given at init picks double sums or the fast kind of the sample type. The two integer
// kinds must stay last, as shortTaps() compares by order. storeHeader() chooses between those two
// from the taps.
enum class Sum : Zel32s {
    floats,    // float taps, summed in single precision
    doubles,   // float taps, summed in double precision
    integers,  // 16-bit taps, so small that no sum leaves 32 bits
    integers64 // any 16-bit taps
};

// A tap of 1.0 is stored as 16384, and resampleBlock() divides the gain by the same number.
constexpr float tapUnit = 16384; // of 16-bit taps

// The start of a state, which may stand at any address.
struct Header {
    // Divided by their greatest common divisor: 48000 to 44100 gives a stride of 160 and 147
    // phases.
    int stride, phases; // the two rates, reduced
    int rowLen;         // taps in a row, a multiple of 4; row 0 has one more
    Sum sum;
    Offset rows;

    bool shortTaps() const { return sum >= Sum::integers; }
    // Leaves at least four elements behind rowLen, for the extra tap of row 0 and the columns that
    // exchangeRows() copies. Each row is also a multiple of 16 bytes: a rowLen of 16 gives 24
    // short taps or 20 floats.
    size_t rowStep() const { return shortTaps() ? (size_t(rowLen) + 8) & ~size_t(7) : size_t(rowLen) + 4; }
};

// ---- sizes and design ----

struct Plan {
    Header header;
    int size;
    int halfWidth; // of the filter, in points of the grid
};

ZelStatus makePlan(int inRate, int outRate, int len, Sum sum, Plan& plan)
{
    if (inRate < 1 || outRate < 1 || len < 1) return zelErrSize;
    if (len > INT32_MAX - 3) return zelErrBadArg;
    const int common = std::gcd(inRate, outRate), stride = inRate / common, phases = outRate / common;
    const int rowLen = alignedSize(len, 4);
    const Header header = plan.header = {stride, phases, rowLen, sum, 0};

    // About rowLen / 2 * phases. The reported size depends on each rounding here.
    const float samples = phases < stride ? float(rowLen * (double(phases) / stride)) : float(rowLen);
    // The small term keeps rounding from cutting the product to one point less. For a rowLen of 16
    // with 147 phases and a stride of 160, samples is 14.7 and the half width 1176, which is 8 *
    // 147.
    const float halfWidth = (samples + 1e-5f) * 0.5f * float(std::max(stride, phases));
    if (halfWidth >= 0x1p30f) return zelErrBadArg;

    // Callers are promised this size. Only the rows are needed; the rest holds the header and lets them be aligned.
    const int64_t points = int64_t(halfWidth) + 1, taps = phases * int64_t(header.rowStep());
    // With 147 phases, a stride of 160, a rowLen of 16 and short taps, this is 304 + 592 + 7056 +
    // 11770 + 42 = 19764 bytes. The sum is 64-bit, so that the test below sees a size beyond int.
    const int64_t size = 2 * alignedSize(int64_t(phases), 8) + 4 * alignedSize(int64_t(phases) + 1, 4) +
                         (header.shortTaps() ? 2 * taps + 10 * points + 42 : 4 * taps + 8 * points + 36);
    if (size >= INT32_MAX) return zelErrBadArg;
    plan.size = int(size);
    plan.halfWidth = std::max(int(halfWidth), rowLen / 2 * phases);
    return zelOk;
}

// Evaluates one half of the symmetric filter and stores each value twice. Row 0 is its own mirror
// image, and row `phase` shares its values with row `phases - phase`, so a row is complete only
// when the loop has passed both phases.
template <class Tap>
void design(const Plan& plan, float cutoff, float alpha, Tap* rows)
{
    const int phases = plan.header.phases, half = plan.header.rowLen / 2;
    const int spacing = std::max(plan.header.stride, phases);
    const size_t rowStep = plan.header.rowStep();
    const SincKaiser filter(cutoff, alpha, spacing, plan.halfWidth);
    const bool edgeCounts = spacing == phases || plan.halfWidth % spacing == 0;
    const double gain = filter.unitGain(spacing, half * phases, edgeCounts ? filter(plan.halfWidth) : 0);
    const auto tapAt = [&](int distance) {
        const double value = filter(distance) * gain;
        return std::is_integral_v<Tap> ? Tap(roundedAway<int>(value * tapUnit)) : Tap(value);
    };

    // The room behind the taps of each row must hold zeros, since exchangeRows() can hand some of
    // it to the caller.
    zeroBytes(rows, size_t(phases) * rowStep * sizeof(Tap));
    // Row 0 has its centre at index `half` and rowLen + 1 taps. Its two outermost taps are taken
    // at plan.halfWidth instead of half * phases.
    for (int m = 0; m <= half; ++m) {
        const Tap tap = tapAt(m < half ? m * phases : plan.halfWidth);
        store(rows + half - m, tap);
        store(rows + half + m, tap);
    }
    // What lies before the output in one row lies behind it in the mirrored one.
    for (int phase = 1; phase < phases; ++phase) {
        // With 4 phases and a rowLen of 4, the value at distance 5 (phase 1, m 1) goes to index 0
        // of row 1 and to index 3 of row 3.
        for (int m = 0; m < half; ++m) {
            const Tap tap = tapAt(phase + m * phases);
            store(rows + size_t(phase) * rowStep + (half - 1 - m), tap);
            store(rows + size_t(phases - phase) * rowStep + (half + m), tap);
        }
    }
}

// Stores the header, with the kind of sum that the 16-bit taps of the state need.
void storeHeader(Header header, void* state)
{
    if (header.shortTaps()) {
        int64_t largest = 0;
        for (int phase = 0; phase < header.phases; ++phase) {
            const Zel16s* row = areaAt<Zel16s>(state, header.rows) + size_t(phase) * header.rowStep();
            int64_t magnitudes = 0;
            for (int j = 0; j < header.rowLen + (phase == 0); ++j) magnitudes += abs(load(row + j));
            largest = std::max(largest, magnitudes);
        }
        // A sample's magnitude is at most 32768, so with tap magnitudes of 65535 in a row a sum
        // stays within 65535 * 32768 = 2147450880, just below 2^31. From 65536 on it could
        // overflow.
        header.sum = largest < 65536 ? Sum::integers : Sum::integers64;
    }
    store(static_cast<Header*>(state), header);
}

ZelStatus sizesOf(int inRate, int outRate, int len, int* pSize, int* pFilterLen, int* pNumPhases, Sum sum)
{
    if (!pSize || !pFilterLen || !pNumPhases) return zelErrNullPtr;
    Plan plan;
    if (ZelStatus status = makePlan(inRate, outRate, len, sum, plan)) return status;
    store(pSize, plan.size);
    store(pFilterLen, plan.header.rowLen);
    store(pNumPhases, plan.header.phases);
    return zelOk;
}

ZelStatus makeState(int inRate, int outRate, int len, float cutoff, float alpha, void* state, Sum sum)
{
    if (!state) return zelErrNullPtr;
    Plan plan;
    if (ZelStatus status = makePlan(inRate, outRate, len, sum, plan)) return status;
    // Tested before the first write, so a failed init leaves the state as it was.
    if (!isShape(cutoff, alpha)) return zelErrBadArg;
    void* rows = alignUp(static_cast<char*>(state) + sizeof(Header), 16);
    // storeHeader() finds the rows through this offset and reads the short taps there, so both the
    // offset and the taps must be in place before that call.
    plan.header.rows = offsetOf(state, rows);
    if (plan.header.shortTaps())
        design(plan, cutoff, alpha, static_cast<Zel16s*>(rows));
    else
        design(plan, cutoff, alpha, static_cast<Zel32f*>(rows));
    storeHeader(plan.header, state);
    return zelOk;
}

// ---- dot products of n samples and taps, n being a multiple of 4, and with `oneMore` of another pair ----

double dotFloats(const Zel32f* x, const Zel32f* taps, size_t n, bool oneMore)
{
    const auto four = [=](size_t j) { return loadVec(x + j) * loadVec(taps + j); };
    // The groups left over at the end come first. With n = 28, four(24) starts the sums, the
    // elements 16 to 23 follow and the loop takes 0 to 15. Another order of additions would round
    // differently.
    Float4 sums = n & 4 ? four(n - 4) : Float4{};
    if (n & 8) sums += four(n & ~15) + four((n & ~15) + 4);
    for (size_t j = 0; j + 16 <= n; j += 16) sums += (four(j) + four(j + 4)) + (four(j + 8) + four(j + 12));
    const float sum = sumOfLanes(sums);
    return oneMore ? sum + load(x + n) * load(taps + n) : sum;
}

// For 16-bit samples, each product and the result have single precision.
template <class T>
double dotDoubles(const T* x, const Zel32f* taps, size_t n, bool oneMore)
{
    using Product = std::conditional_t<std::is_integral_v<T>, float, double>;
    // Float samples and taps are widened before they are multiplied. Two 24-bit significands give
    // at most 48 bits, which a double holds, so only the additions round.
    Double4 sums = {};
    for (size_t j = 0; j < n; j += 4) {
        if constexpr (std::is_integral_v<T>)
            sums = sums + toDoubles(toFloats(loadQuad(x + j)) * loadVec(taps + j));
        else
            sums = sums + doublesAt(x + j) * doublesAt(taps + j);
    }
    return Product(sumOfLanes(sums) + (oneMore ? Product(load(x + n)) * load(taps + n) : 0));
}

// Calls add() with the sums of two neighbouring products, four such at a time.
template <class Add>
inline void forPairSums(const Zel16s* x, const Zel16s* taps, size_t n, Add add)
{
    const auto eight = [=](size_t j) { return _mm_madd_epi16(loadBytes<16>(x + j), loadBytes<16>(taps + j)); };
    // Each call of add() passes four lanes, even this one with only four products. dotIntegers64()
    // relies on that when it takes its bias out.
    if (n & 4) add(UInt4(_mm_madd_epi16(loadBytes<8>(x + n - 4), loadBytes<8>(taps + n - 4))));
    if (n & 8) add(UInt4(eight(n & ~15)));
    for (size_t j = 0; j + 16 <= n; j += 16) add(UInt4(eight(j))), add(UInt4(eight(j + 8)));
}

double dotIntegers(const Zel16s* x, const Zel16s* taps, size_t n, bool oneMore)
{
    // storeHeader() chooses this kind only when the tap magnitudes keep each partial sum within 32
    // bits, so nothing needs widening here.
    UInt4 sums = {};
    forPairSums(x, taps, n, [&](UInt4 pairs) { sums += pairs; });
    sums += UInt4(_mm_shuffle_epi32(__m128i(sums), 0x4E));
    sums += UInt4(_mm_shuffle_epi32(__m128i(sums), 0xB1));
    const double sum = _mm_cvtepi32_pd(__m128i(sums))[0];
    return oneMore ? sum + load(x + n) * load(taps + n) : sum;
}

double dotIntegers64(const Zel16s* x, const Zel16s* taps, size_t n, bool oneMore)
{
    // The sum of a pair lies above -2^31 and reaches 2^31. Raised by the bias, it is an unsigned 32-bit number.
    constexpr Zel32u bias = INT32_MAX;
    Vec<Zel64s> sums = {};
    forPairSums(x, taps, n, [&](UInt4 pairs) {
        // The smallest pair, 2 * -32768 * 32767, becomes 65535 and the largest, 2^31, becomes 2^32
        // - 1. So the lanes can be widened to 64 bits by a mask and a shift, without regard to
        // signs.
        const auto raised = Vec<Zel64u>(pairs + bias);
        sums += Vec<Zel64s>((raised & UINT32_MAX) + (raised >> 32));
    });
    // Takes the bias out again, once for each lane that was added: with n = 12 there were two
    // calls of add(), so 16 / 2 = 8 lanes.
    const int64_t sum = sums[0] + sums[1] - int64_t(alignedSize(n, 8) / 2) * bias;
    return double(oneMore ? sum + load(x + n) * load(taps + n) : sum);
}

// ---- resampling ----

// `count` outputs, the first `phase` points behind the sample src[0].
template <auto dot, class T, class Tap>
void outputs(const Header header, const Tap* rows, const T* src, int phase, int count, double gain, T* dst)
{
    const size_t rowLen = size_t(header.rowLen), rowStep = header.rowStep();
    const int wholeSamples = header.stride / header.phases, rest = header.stride % header.phases;
    // With a rowLen of 16 the taps cover the samples -7 to 8, so the samples before src[0] must be
    // readable too.
    ptrdiff_t first = 1 - header.rowLen / 2; // the sample under the first tap
    for (int done = 0, batch; done < count; done += batch) {
        batch = std::min(count - done, batchLen);
        double sums[batchLen];
        for (int i = 0; i < batch; ++i) {
            // Exactly on a sample, the window is symmetric and one sample longer, so it starts one
            // earlier, at -8 for a rowLen of 16.
            sums[i] = phase == 0 ? dot(src + first - 1, rows, rowLen, true)
                                 : dot(src + first, rows + size_t(phase) * rowStep, rowLen, false);
            phase += rest;
            // phase and rest are both below phases, so one subtraction is enough. With a stride of
            // 160 and 147 phases, rest is 13: phase 140 goes to 153, hence to phase 6 and one
            // extra sample.
            const bool carry = phase >= header.phases;
            phase -= carry ? header.phases : 0;
            first = ptrdiff_t(int64_t(first) + wholeSamples + carry);
        }
        storeOutputs(sums, batch, gain, dst + done);
    }
}

template <class T>
ZelStatus resampleBlock(const T* src, int len, T* dst, float norm, double* pTime, int* pOutlen, const void* state)
{
    if (ZelStatus status = check(len, state, src, dst, pOutlen, pTime)) return status;
    const double time = load(pTime);
    if (!isTime(time)) return zelErrBadArg;
    const Header header = loadAs<Header>(state);
    const int64_t stride = header.stride, phases = header.phases, whole = int(time);
    const double fraction = time - double(whole);
    const int64_t start = int64_t(floor(double(phases) * fraction + 0.5)); // from -phases to phases
    // Counts the outputs whose grid points lie before phases * len, rounded up. For 1000 samples
    // from start 0 with a stride of 160 and 147 phases, 147000 / 160 = 918.75 gives 919.
    const int64_t count = (phases * len - start + stride - 1) / stride;
    if (!fitsInt(count)) return zelErrSize;

    // Brings the phase into 0 to phases - 1 and moves src to match. With 4 phases, a start of -1
    // becomes phase 3 of the sample before, and a start of 4 becomes phase 0 of the next.
    const int carry = start < 0 ? -1 : start == phases, phase = int(start - carry * phases);
    const double gain = std::min(double(phases) / double(stride), 1.0) / (header.shortTaps() ? tapUnit : 1) * norm;
    const Zel32f* floatRows = areaAt<Zel32f>(state, header.rows);
    const T* rows = areaAt<T>(state, header.rows);
    src += whole + carry;
    if (header.sum == Sum::doubles)
        outputs<dotDoubles<T>>(header, floatRows, src, phase, int(count), gain, dst);
    else if constexpr (!std::is_integral_v<T>)
        outputs<dotFloats>(header, rows, src, phase, int(count), gain, dst);
    else if (header.sum == Sum::integers)
        outputs<dotIntegers>(header, rows, src, phase, int(count), gain, dst);
    else
        outputs<dotIntegers64>(header, rows, src, phase, int(count), gain, dst);

    store(pOutlen, int(count));
    // The unrounded fraction is carried on, so that rounding to the grid doesn't build up from
    // call to call. The time still counts from the same src: 919 outputs add 919 * 160 / 147,
    // about 1000.27.
    store(pTime, fraction + double(phases * whole + count * stride) / double(phases));
    return zelOk;
}

// ---- access to the rows ----

template <class D, class S>
D convertTap(S tap)
{
    if constexpr (std::is_same_v<D, S>)
        return tap;
    else if constexpr (std::is_integral_v<S>)
        return tap / tapUnit;
    else
        return tap != tap ? 0 : roundedAway<D>(double(tap * tapUnit));
}

template <class S, class D>
void copyRows(const S* src, size_t srcStep, D* dst, size_t dstStep, size_t rowLen, int numRows)
{
    for (size_t row = 0; row < size_t(numRows); ++row)
        map(dst + row * dstStep, rowLen, convertTap<D, S>, src + row * srcStep);
}

// Get, where the state is constant, and Set, where the filter is.
template <class T, class State>
ZelStatus exchangeRows(T* filter, int rowStep, int numRows, State* state)
{
    if (ZelStatus status = check(std::min(rowStep, numRows), state, filter)) return status;
    const Header header = loadAs<Header>(state);
    if (numRows > header.phases) return zelErrSize;
    // A narrower row of the caller leaves the remaining taps of the state as they are. The upper
    // limit of rowLen + 4 is within every rowStep().
    const size_t n = size_t(std::min(rowStep, header.rowLen + 4));
    const auto exchange = [&](auto* rows) {
        if constexpr (std::is_const_v<State>) {
            copyRows(rows, header.rowStep(), filter, size_t(rowStep), n, numRows);
        } else {
            copyRows(filter, size_t(rowStep), rows, header.rowStep(), n, numRows);
            // New taps can have larger magnitudes, so the kind of integer sum is chosen again from
            // the rows.
            storeHeader(header, state);
        }
    };
    if (header.shortTaps())
        exchange(areaAt<std::remove_const_t<T>>(state, header.rows));
    else
        exchange(areaAt<Zel32f>(state, header.rows));
    return zelOk;
}

} // namespace

// GetSize and Init must get the same hint. For 16-bit samples it decides between short and float
// rows, and so how many bytes the state takes.
#define FIXED(getSize, init, resample, getFilter, setFilter, State, T, fastSum)                                        \
    ZelStatus getSize(int inRate, int outRate, int len, int* pSize, int* pFilterLen, int* pNumPhases, ZelHint hint)    \
    {                                                                                                                  \
        return sizesOf(inRate, outRate, len, pSize, pFilterLen, pNumPhases,                                            \
                       hint == zelHintAccurate ? Sum::doubles : fastSum);                                              \
    }                                                                                                                  \
    ZelStatus init(int inRate, int outRate, int len, Zel32f cutoff, Zel32f alpha, State* pState, ZelHint hint)         \
    {                                                                                                                  \
        return makeState(inRate, outRate, len, cutoff, alpha, pState,                                                  \
                         hint == zelHintAccurate ? Sum::doubles : fastSum);                                            \
    }                                                                                                                  \
    ZelStatus resample(const T* pSrc, int len, T* pDst, Zel32f norm, Zel64f* pTime, int* pOutlen, const State* pState) \
    {                                                                                                                  \
        return resampleBlock(pSrc, len, pDst, norm, pTime, pOutlen, pState);                                           \
    }                                                                                                                  \
    ZelStatus getFilter(T* pFilter, int rowStep, int numRows, const State* pState)                                     \
    {                                                                                                                  \
        return exchangeRows(pFilter, rowStep, numRows, pState);                                                        \
    }                                                                                                                  \
    ZelStatus setFilter(const T* pFilter, int rowStep, int numRows, State* pState)                                     \
    {                                                                                                                  \
        return exchangeRows(pFilter, rowStep, numRows, pState);                                                        \
    }

FIXED(zelsResamplePolyphaseFixedGetSize_16s, zelsResamplePolyphaseFixedInit_16s, zelsResamplePolyphaseFixed_16s,
      zelsResamplePolyphaseGetFixedFilter_16s, zelsResamplePolyphaseSetFixedFilter_16s,
      ZelsResamplePolyphaseFixedState_16s, Zel16s, Sum::integers)
FIXED(zelsResamplePolyphaseFixedGetSize_32f, zelsResamplePolyphaseFixedInit_32f, zelsResamplePolyphaseFixed_32f,
      zelsResamplePolyphaseGetFixedFilter_32f, zelsResamplePolyphaseSetFixedFilter_32f,
      ZelsResamplePolyphaseFixedState_32f, Zel32f, Sum::floats)

} // namespace zel
