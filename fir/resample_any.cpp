// The resampler for any factor. The state holds one half of the filter as a table. An output is the sum of two wings,
// the samples up to its time and those behind it, each sample weighted with the table's value at its distance, read
// on the straight line between two points.
#include "zelsp.h"

#include "fir/resample.h"
#include "frame/forms.h"
#include "frame/record.h"

namespace zel {
namespace {

using namespace resample;

// The start of a state, which may stand at any address.
struct Header {
    int spacing; // points of the table for a sample
    int points;
    float tapScale; // undoes the scaling of integer taps
    Offset taps;    // as doubles, whatever they were rounded to; the last one is repeated
};

// Where a point stands in the table. The points of a wing are a sample apart, and at a large power of two they would
// share few sets of the cache. There each sample's row of points is followed by a gap, which repeats the next points.
struct Rows {
    static constexpr int gap = 2;
    int shift; // turns a point into the number of gaps before it

    explicit Rows(int spacing) : shift(spacing >= 64 && (spacing & (spacing - 1)) == 0 ? __builtin_ctz(spacing) : 31) {}
    size_t placeOf(size_t point) const { return point + (point >> shift) * gap; }
};

// ---- sizes and design ----

ZelStatus sizeOf(float window, int spacing, bool shortTaps, int& points, int& size)
{
    if (spacing < 1) return zelErrSize;
    const float halfWidth = window * 0.5f * float(spacing);
    if (!(window >= 2.0 / spacing && halfWidth < 0x1p28f)) return zelErrBadArg;
    points = int(halfWidth) + 1;
    // Callers are promised this size, though the table of doubles with its gaps is all that is needed.
    Layout layout(sizeof(Header));
    layout.add<double>(points + 1);
    shortTaps ? layout.add<Zel16s>(points + 1) : layout.add<Zel32f>(points + 1);
    size = int(layout.size);
    return fitsInt(layout.size) ? zelOk : zelErrBadArg;
}

ZelStatus reportSize(float window, int spacing, int* pSize, bool shortTaps)
{
    if (!pSize) return zelErrNullPtr;
    int points, size;
    if (ZelStatus status = sizeOf(window, spacing, shortTaps, points, size)) return status;
    store(pSize, size);
    return zelOk;
}

ZelStatus makeState(float window, int spacing, float cutoff, float alpha, void* state, bool shortTaps)
{
    if (!state) return zelErrNullPtr;
    int points, size;
    if (ZelStatus status = sizeOf(window, spacing, shortTaps, points, size)) return status;
    if (!isShape(cutoff, alpha)) return zelErrBadArg;

    double* taps = reinterpret_cast<double*>(alignUp(static_cast<char*>(state) + sizeof(Header), 16));
    const SincKaiser filter(cutoff, alpha, spacing, points - 1);
    const double gain = filter.unitGain(spacing, points);
    double largest = 0;
    for (int i = 0; i < points; ++i) {
        taps[i] = filter(i) * gain;
        largest = std::max(largest, fabs(taps[i]));
    }
    constexpr double largestShortTap = 16383;
    for (int i = 0; i < points; ++i)
        taps[i] = shortTaps ? roundedAway<int>(taps[i] * (largestShortTap / largest)) : double(float(taps[i]));
    taps[points] = taps[points - 1];
    const Rows rows(spacing);
    for (int first = points >> rows.shift << rows.shift; first > 0; first -= spacing) {
        const int count = std::min(spacing + Rows::gap, points + 1 - first);
        memmove(taps + rows.placeOf(first), taps + first, count * sizeof(double));
    }
    const float tapScale = shortTaps ? float(largest / largestShortTap) : 1;
    store(static_cast<Header*>(state), {spacing, points, tapScale, offsetOf(state, taps)});
    return zelOk;
}

// ---- the sum for the time `fraction` behind the sample x[0] ----

// So far below a point of the table, a position counts as that point.
constexpr double snap = 1e-5;

// One lane in both, by the shuffle that needs no copy of its source.
template <int lane>
Double2 both(Double2 x)
{
    return Double2(_mm_shuffle_epi32(__m128i(x), lane ? 0xEE : 0x44));
}

// At the same rate or a higher one, all samples of a wing lie equally far between two points. So the points before
// and the points behind are summed apart, in the two lanes, and weighted once.
struct Interpolation {
    const double* taps;
    int spacing;
    size_t stride, end; // a sample, and the whole table, in places

    Interpolation(const Header& header, const double* taps)
        : taps(taps), spacing(header.spacing), stride(Rows(spacing).placeOf(spacing)),
          end(Rows(spacing).placeOf(header.points - 1) + 1)
    {
    }

    template <int direction, class T>
    Double2 wing(const T* x, double distance) const
    {
        const double position = distance * spacing;
        const int point = int(position + snap);
        size_t k = size_t(point); // the point a whole sample away is read in the gap
        Double2 sums = {};
        for (const size_t endOfFours = stride < end / 3 ? end - 3 * stride : 0; k < endOfFours; k += 4 * stride) {
            const Double4 four = doublesAt(direction > 0 ? x : x - 3);
            const auto pair = [&](size_t j) { return loadVec(taps + k + (direction > 0 ? j : 3 - j) * stride); };
            sums += (pair(0) * both<0>(four.low) + pair(1) * both<1>(four.low)) +
                    (pair(2) * both<0>(four.high) + pair(3) * both<1>(four.high));
            x += 4 * direction;
        }
        for (; k < end; k += stride, x += direction) sums += loadVec(taps + k) * double(load(x));
        const double part = position - point;
        return sums * Double2{1 - part, part};
    }

    template <class T>
    double operator()(const T* x, double fraction) const
    {
        return sumOfLanes(wing<-1>(x, fraction) + wing<1>(x + 1, 1 - fraction));
    }
};

// At a lower rate the filter is stretched, and each sample has its own place between two points. The two wings run in
// the two lanes.
struct Decimation {
    const double* taps;
    Rows rows;
    double factor, spacing, step, limit;
    ptrdiff_t common, most; // so many samples are in every wing, and none has more, however the steps' sum is rounded

    Decimation(const Header& header, const double* taps, double factor)
        : taps(taps), rows(header.spacing), factor(factor), spacing(header.spacing), step(factor * spacing),
          limit(header.points - snap),
          common(ptrdiff_t(limit / step * (1 - 1e-6))), // the margin is for the roundings of up to 2^31 steps
          most(ptrdiff_t(ceil(header.points / step)))
    {
    }

    Double2 weights(Double2 positions) const
    {
        const Int4 k = cutToInts(positions);
        const Double2 part = positions - toDoubles(k).low;
        const uint64_t two = Bits<double>(k)[0]; // one move out of the vector is much cheaper than two
        const Double2 left = loadVec(taps + rows.placeOf(Zel32u(two))), right = loadVec(taps + rows.placeOf(two >> 32));
        const Double2 before = firstPairs(left, right), behind = lastPairs(left, right);
        return before + (behind - before) * part;
    }

    template <class T>
    double operator()(const T* x, double fraction) const
    {
        Double2 positions = Double2{fraction, 1 - fraction} * factor * spacing, sums = {};
        const auto next = [&](Double2 samples) {
            sums += weights(positions) * samples;
            positions += step;
        };
        ptrdiff_t j = 0;
        for (; j + 4 <= common; j += 4) {
            const Double4 left = doublesAt(x - j - 3), right = doublesAt(x + j + 1);
            next(Double2{left.high[1], right.low[0]});
            next(Double2{left.high[0], right.low[1]});
            next(Double2{left.low[1], right.high[0]});
            next(Double2{left.low[0], right.high[1]});
        }
        for (; j < common; ++j) next(Double2{double(load(x - j)), double(load(x + j + 1))});
        // At the end a wing may be done before the other: it then adds point 0 times nothing.
        for (; j < most; ++j, positions += step) {
            const auto inside = Bits<double>(positions < limit);
            const int wings = laneMask(inside);
            if (!wings) break;
            const Double2 samples = {wings & 1 ? double(load(x - j)) : 0, wings & 2 ? double(load(x + j + 1)) : 0};
            sums += weights(Double2(Bits<double>(positions) & inside)) * samples;
        }
        return sumOfLanes(sums);
    }
};

// ---- resampling ----

// Gives the number of outputs, and advances the time.
template <class T, class Sum>
int outputs(const Sum sumAt, const T* src, double& time, double end, double step, double gain, T* dst)
{
    int done = 0;
    while (time < end) {
        // The places of all outputs first: no sum then waits for the conversions that tell where its loads go.
        const T* samples[batchLen];
        double fractions[batchLen], sums[batchLen];
        int batch = 0;
        for (; batch < batchLen && time < end; ++batch, time += step) {
            int64_t sample = int64_t(time);
            sample -= double(sample) > time;
            samples[batch] = src + sample;
            fractions[batch] = time - double(sample);
        }
        for (int i = 0; i < batch; ++i) sums[i] = sumAt(samples[i], fractions[i]);
        storeOutputs(sums, batch, gain, dst + done);
        done += batch;
    }
    return done;
}

template <class T>
ZelStatus resampleBlock(const T* src, int len, T* dst, double factor, float norm, double* pTime, int* pOutlen,
                        const void* state)
{
    if (ZelStatus status = check(len, state, pTime, src, dst, pOutlen)) return status;
    if (!(factor > 0)) return zelErrSize;
    double time = load(pTime);
    if (!isTime(time)) return zelErrBadArg;
    const Header header = loadAs<Header>(state);
    const double end = double(int(time)) + len, step = 1 / factor;

    // Rounding may take the last bit of the time from each step. What is left must reach the end within an int's count.
    const double leastStep = step - std::max(fabs(time), fabs(end)) * 0x1p-52;
    const double reach = header.points / (factor * header.spacing);
    if (end - time > leastStep * INT32_MAX || reach > INT32_MAX) return zelErrSize;

    const double* taps = areaAt<double>(state, header.taps);
    if (factor >= 1) {
        const Interpolation sumAt(header, taps);
        store(pOutlen, outputs(sumAt, src, time, end, step, norm * header.tapScale, dst));
    } else { // a stretched filter has a larger sum
        const Decimation sumAt(header, taps, factor);
        store(pOutlen, outputs(sumAt, src, time, end, step, norm * factor * header.tapScale, dst));
    }
    store(pTime, time);
    return zelOk;
}

} // namespace

#define ANY_FACTOR(getSize, init, resample, State, T)                                                                  \
    ZelStatus getSize(Zel32f window, int pointsPerSample, int* pSize, ZelHint hint)                                    \
    {                                                                                                                  \
        return reportSize(window, pointsPerSample, pSize, std::is_integral_v<T> && hint != zelHintAccurate);           \
    }                                                                                                                  \
    ZelStatus init(Zel32f window, int pointsPerSample, Zel32f cutoff, Zel32f alpha, State* pState, ZelHint hint)       \
    {                                                                                                                  \
        return makeState(window, pointsPerSample, cutoff, alpha, pState,                                               \
                         std::is_integral_v<T> && hint != zelHintAccurate);                                            \
    }                                                                                                                  \
    ZelStatus resample(const T* pSrc, int len, T* pDst, Zel64f factor, Zel32f norm, Zel64f* pTime, int* pOutlen,       \
                       const State* pState)                                                                            \
    {                                                                                                                  \
        return resampleBlock(pSrc, len, pDst, factor, norm, pTime, pOutlen, pState);                                   \
    }

ANY_FACTOR(zelsResamplePolyphaseGetSize_16s, zelsResamplePolyphaseInit_16s, zelsResamplePolyphase_16s,
           ZelsResamplePolyphaseState_16s, Zel16s)
ANY_FACTOR(zelsResamplePolyphaseGetSize_32f, zelsResamplePolyphaseInit_32f, zelsResamplePolyphase_32f,
           ZelsResamplePolyphaseState_32f, Zel32f)

} // namespace zel
