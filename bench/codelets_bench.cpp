// The transforms of small fixed lengths.
#include "bench/bench.h"

#include <cmath>

#include "codelets/codelets.h"

// The textbook transform of 16 points: bit reversal, then four radix-2 stages with a table of twiddles.
static void radix2(const Zel32fc* src, Zel32fc* dst, const Zel32fc* twiddles)
{
    // Reverses the four bits of the index, so 1 goes to 8 and 2 to 4. The copy is out of place:
    // src and dst mustn't overlap.
    for (int i = 0; i < 16; ++i) dst[(i & 1) << 3 | (i & 2) << 1 | (i & 4) >> 1 | i >> 3] = src[i];
    for (int half = 1; half < 16; half *= 2) {
        for (int start = 0; start < 16; start += 2 * half) {
            for (int k = 0; k < half; ++k) {
                // The table holds steps of a sixteenth of a turn, so a stage with half = 2 takes
                // entries 0 and 4. a and b are copies because both their places are overwritten
                // below.
                const Zel32fc w = twiddles[k * (8 / half)], a = dst[start + k], b = dst[start + k + half];
                const Zel32fc t = {b.re * w.re - b.im * w.im, b.re * w.im + b.im * w.re};
                dst[start + k] = {a.re + t.re, a.im + t.im};
                dst[start + k + half] = {a.re - t.re, a.im - t.im};
            }
        }
    }
}

static zb::Suite suite("codelets", [] {
    // Static, so that the lambdas below can use the arrays without a capture.
    static Zel32fc twiddles[8], src[16], dst[16];
    for (int k = 0; k < 8; ++k) {
        const double angle = -std::acos(-1.0) * k / 8;
        twiddles[k] = {float(std::cos(angle)), float(std::sin(angle))};
    }
    for (int i = 0; i < 16; ++i) src[i] = {float(i % 5), float(i % 3)};
    zb::compare(
        "codelet C_32fc / radix 2", 16, [] { zel::fftCodeletTableFwd_C_32fc[4](src, dst); },
        [] { radix2(src, dst, twiddles); });
});
