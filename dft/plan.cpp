// The choice of a method for a length, its radices, and the sizes that go with them.
#include "dft/plan.h"

#include <algorithm>

#include "fft/engine.h"

namespace zel::dft {
namespace {

// The shortest convolution that a transform of n points fits into, among those that are fast.
int chirpLenFor(int n)
{
    static constexpr int chirpLenTable[] = {128,  144,  160,  192,  200,  256,  288,  320,  384,  400,  512,
                                            576,  640,  768,  800,  1024, 1152, 1280, 1536, 1600, 2048, 2304,
                                            2560, 3072, 3200, 4096, 4608, 5120, 6144, 6400, 8192};
    for (const int len : chirpLenTable)
        if (len >= 2 * n - 1) return len;
    return 2 << (31 - __builtin_clz(unsigned(2 * n - 1)));
}

constexpr Rules singleRules(int variant)
{
    Rules rules = {};
    rules.element = sizeof(Zel32fc);
    rules.maxPrime = rules.maxRealPrime = 50;
    rules.block = 4;
    rules.rootBytes = 16;
    rules.groupLen = 2000;
    rules.minOutOfOrder = 2000;
    rules.variant = variant;
    return rules;
}

constexpr Rules doubleRules(int variant)
{
    Rules rules = {};
    rules.element = sizeof(Zel64fc);
    rules.maxPrime = variant == 0 ? 90 : 75;
    rules.maxRealPrime = variant == 0 ? 90 : 100;
    rules.block = variant == 0 ? 2 : 0;
    rules.rootBytes = variant == 0 ? 24 : 16;
    rules.realTablePadding = variant == 0 ? 16 : 0;
    rules.groupLen = 500;
    rules.minOutOfOrder = 5000;
    rules.variant = variant;
    return rules;
}

} // namespace

const Rules ruleSets[2][2] = {{singleRules(0), singleRules(1)}, {doubleRules(0), doubleRules(1)}};

Plan::Plan(const Rules& rules, Data data, int len, int flag)
    : rules(rules), data(data), len(len), flag(flag), served(len)
{
    const int64_t header = alignedSize(sizeof(DftRecord<Zel64f>));
    status = isFftFlag(flag) ? choose() : zelErrFftFlag;
    if (status == zelOk && !fitsInt(withSlack(header + specSize), withSlack(initSize), withSlack(bufSize)))
        status = zelErrSize;
    if (status != zelOk) specSize = initSize = bufSize = 0;
    specSize = withSlack(header + specSize);
    initSize = withSlack(initSize);
    bufSize = withSlack(bufSize);
}

// Up to the constructor's end the three sizes are without header and slack.
ZelStatus Plan::choose()
{
    const int64_t element = rules.element;
    if (len <= maxCodeletLen) return zelOk;
    if ((len & (len - 1)) == 0) return choosePowerOfTwo();
    if (len * element >= 1 << 30) return zelErrSize;

    needsInitBuffer = true;
    initSize = alignedSize(element * len);
    const bool realOdd = data == Data::real && len % 2 != 0;
    if (data == Data::real && !realOdd) {
        served = len / 2;
        specSize = 2 * alignedSize((len + 3) / 4 * element + rules.realTablePadding);
        if (served <= maxCodeletLen) return zelOk;
    }

    const bool outOfOrder = data == Data::outOfOrder && len >= rules.minOutOfOrder;
    if (factorise(outOfOrder)) {
        path = outOfOrder ? Path::outOfOrder : Path::mixedRadix;
        addFactorBytes();
    } else if (served <= (realOdd ? rules.maxRealPrime : rules.maxPrime)) {
        path = Path::direct;
        const int64_t bytes = served * (realOdd ? element / 2 : element);
        specSize += alignedSize(served * rules.rootBytes);
        bufSize = alignedSize(bytes);
        workBytes = withSlack(bytes);
    } else {
        if (served * element >= 1 << 29) return zelErrSize;
        path = Path::chirp;
        addChirpBytes();
    }
    return zelOk;
}

ZelStatus Plan::choosePowerOfTwo()
{
    path = Path::powerOfTwo;
    const auto [refused, spec, init, work] = fft().sizes(order());
    if (refused) return refused;
    specSize = alignedSize<int64_t>(spec);
    initSize = alignedSize<int64_t>(init);
    bufSize = alignedSize<int64_t>(work);
    workBytes = work;
    return zelOk;
}

// The radices decide the last bits of the results, and the order of an out-of-order spectrum.
bool Plan::factorise(bool outOfOrder)
{
    const bool merges = rules.block != 0 && !outOfOrder;
    int radices[maxFactors], count = 0, rest = served;
    const auto take = [&](int radix) { radices[count++] = radix, rest /= radix; };

    // A 2, the 4s, the odd primes from the smallest on. A power of two at the front takes in the next 4, a 2 the
    // next 3.
    const int twos = __builtin_ctz(unsigned(served));
    if (twos % 2 != 0) take(2);
    if (merges && twos >= 3) {
        if (count == 0) take(4);
        radices[0] *= 4, rest /= 4;
    } else if (merges && twos == 1 && rest % 3 == 0) {
        radices[0] *= 3, rest /= 3;
    }
    while (rest % 4 == 0) take(4);
    for (int d = 3; d <= rules.maxPrime; d += 2)
        while (rest % d == 0 && rest != d) take(d);
    if (count == 0 || rest > (merges && served % rules.block == 0 ? maxRadix : rules.maxPrime)) return false;
    take(rest);
    if (merges && twos != 0) std::swap(radices[0], radices[count - 1]); // the even radix needs no twiddles then

    factorCount = count;
    for (int k = 0, stride = 1; k < count; stride *= radices[k++]) {
        factors[k].radix = radices[k];
        factors[k].stride = stride;
        factors[k].subLen = served / stride / radices[k];
    }
    return true;
}

// The sizes have room for tables and scratch memory that the passes do without, and that room lets the inner stages
// keep their twiddles in the faster, wide form: see dft/tables.cpp.
void Plan::addFactorBytes()
{
    const int64_t element = rules.element;
    int lastPrime = 0, scratch = 0, indices = 1;
    for (int k = 0; k < factorCount; ++k) {
        const DftFactor& f = factors[k];
        const bool isStage = k + 1 < factorCount;
        if (f.radix > maxFixedRadix) {
            if (f.radix != lastPrime) specSize += alignedSize(f.radix * rules.rootBytes);
            lastPrime = f.radix;
            const bool blocked = path == Path::mixedRadix && rules.block != 0 && f.subLen % rules.block == 0;
            scratch = std::max(scratch, f.radix * (blocked ? rules.block : 1));
        }
        if (isStage) specSize += alignedSize(element * f.radix * f.subLen);
        if (k + 2 < factorCount) indices = f.radix * f.subLen > rules.groupLen ? 1 : indices * f.radix;
    }
    specSize += alignedSize(4 * indices);
    if (path == Path::mixedRadix)
        workBytes = (served + scratch) * element + 128;
    else if (scratch != 0)
        workBytes = scratch * element + 128;
    bufSize = alignedSize(workBytes);
}

void Plan::addChirpBytes()
{
    const int64_t element = rules.element;
    chirpLen = chirpLenFor(served);
    const Plan convolution = inner();
    const int64_t values = element * chirpLen, work = alignedSize(convolution.bufSize) + values + 64;
    specSize += alignedSize(element * served) + alignedSize(values) + alignedSize(convolution.specSize);
    initSize += alignedSize(2 * served) + alignedSize(convolution.initSize) + alignedSize(work);
    bufSize = alignedSize(convolution.bufSize) + alignedSize(work);
    workBytes = convolution.workBytes + values + 64;
}

} // namespace zel::dft
