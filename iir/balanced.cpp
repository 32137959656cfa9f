// The weights of the balanced form of a section, and the loop that uses them.
#include "iir/balanced.h"

#include <algorithm>
#include <cmath>

#include "simd/complex.h"
#include "simd/lanes.h"

namespace zel::iir {
namespace {

// What a section makes of four inputs and its memory (d0, s).
struct FourSteps {
    double out[4], memory[2];
};

FourSteps fourSteps(const Section<float>& t, double k, double impulse, double d0, double s, int impulseAt = 0)
{
    FourSteps result;
    double d1 = s - k * d0;
    for (int i = 0; i < 4; ++i) {
        const double x = i == impulseAt ? impulse : 0, y = t.b0 * x + d0;
        d0 = t.b1 * x + d1 + t.c1 * y;
        d1 = t.b2 * x + t.c2 * y;
        result.out[i] = y;
    }
    result.memory[0] = d0;
    result.memory[1] = d1 + k * d0;
    return result;
}

// The poles are c1 / 2 plus and minus the square root of this.
double discriminant(const Section<float>& t) { return 0.25 * t.c1 * t.c1 + t.c2; }

Weights weightsOf(const Section<float>& t)
{
    Weights w;
    // With the real part of complex poles the memory turns like a vector in a plane. With the smaller of two real
    // poles d0 and s each decay by one of them.
    w.k = float(0.5 * t.c1 - std::copysign(std::sqrt(std::max(discriminant(t), 0.0)), t.c1));
    const FourSteps fromMemory[2] = {fourSteps(t, w.k, 0, 1, 0), fourSteps(t, w.k, 0, 0, 1)};
    for (int lane = 0; lane < 4; ++lane) {
        const FourSteps fromInput = fourSteps(t, w.k, 1, 0, 0, lane);
        const int own = lane & 1, other = own ^ 1;
        w.response[3 - lane] = float(fromInput.out[3]);
        w.inToMemory[0][lane] = float(fromInput.memory[own]);
        w.inToMemory[1][lane ^ 1] = float(fromInput.memory[other]);
        w.memoryToOut[0][lane] = float(fromMemory[own].out[lane]);
        w.memoryToOut[1][lane] = float(fromMemory[other].out[lane]);
        // A weight close to 1 would lose the digits that tell how fast a narrow filter decays; its difference keeps
        // them.
        w.change[lane] = float(lane < 2 ? fromMemory[own].memory[own] - 1 : fromMemory[other].memory[own]);
    }
    return w;
}

// Rounding the weights moves the poles a little. That shows, beside the noise of filtering sample by sample, where they
// lie very close to the unit circle and far from the real axis. It could even push them out.
bool tooSharp(const Section<float>& t) { return -discriminant(t) > 64 * std::max(1.0 + t.c2, 0.0); }

class Running {
public:
    Running() = default;
    Running(const Weights& weights, const float* delay) : w(&weights)
    {
        const Float4 h = weights.response;
        response[0] = splat(h[0]);
        response[1] = Float4{0, h[1], h[1], h[1]};
        response[2] = Float4{0, 0, h[2], h[2]};
        response[3] = Float4{0, 0, 0, h[3]};
        change[0] = _mm_movelh_ps(weights.change, weights.change);
        change[1] = _mm_movehl_ps(weights.change, weights.change);
        const float d0 = delay[0], s = delay[1] + weights.k * d0;
        memory = Float4{d0, s, d0, s};
    }

    Float4 filter(Float4 x)
    {
        const Float4 exchanged = shuffled<1, 0, 3, 2>(memory);
        // No lane takes a later input, even with a weight of 0: an infinite one would spoil the outputs before it.
        const Float4 y = ((x * response[0] + shuffled<0, 0, 1, 2>(x) * response[1]) +
                          (shuffled<0, 0, 0, 1>(x) * response[2] + shuffled<0, 0, 0, 0>(x) * response[3])) +
                         (memory * w->memoryToOut[0] + exchanged * w->memoryToOut[1]);
        const Float4 halves = x * w->inToMemory[0] + shuffled<1, 0, 3, 2>(x) * w->inToMemory[1];
        memory = (memory + (halves + shuffled<2, 3, 0, 1>(halves))) + memory * change[0] + exchanged * change[1];
        return y;
    }

    void save(float* delay) const
    {
        delay[0] = memory[0];
        delay[1] = memory[1] - w->k * memory[0];
    }

private:
    // The shuffle for integers leaves its source alone, which saves a copy.
    template <int a, int b, int c, int d>
    static Float4 shuffled(Float4 x)
    {
        return Float4(_mm_shuffle_epi32(__m128i(x), _MM_SHUFFLE(d, c, b, a)));
    }

    const Weights* w;
    Float4 response[4], change[2], memory;
};

template <int count>
void pass(const Weights* weights, float* delay, const float* src, float* dst, int n)
{
    Running sections[count];
    for (int k = 0; k < count; ++k) sections[k] = Running(weights[k], delay + 2 * k);
    for (int i = 0; i < n; i += 4) {
        Float4 x = loadVec(src + i);
        for (Running& section : sections) x = section.filter(x);
        storeVec(dst + i, x);
    }
    for (int k = 0; k < count; ++k) sections[k].save(delay + 2 * k);
}

} // namespace

void prepareWeights(Record& record)
{
    if (!record.weights) return;
    record.useWeights = false;
    for (int k = 0; k < record.sectionCount(); ++k) {
        const Section<float> section = record.section<float>(k);
        if (tooSharp(section)) return;
        record.at<Weights>(record.weights)[k] = weightsOf(section);
    }
    record.useWeights = true;
}

void filterBalanced(Record& record, const float* src, float* dst, int n)
{
    const auto* weights = record.at<Weights>(record.weights);
    float* delay = record.at<float>(record.delay);
    // Two sections in a pass fill each other's waits.
    for (int k = 0, count = record.sectionCount(); k < count; k += 2, src = dst)
        (k + 1 < count ? pass<2> : pass<1>)(weights + k, delay + 2 * k, src, dst, n);
}

} // namespace zel::iir
