// The sparse IIR filter.
#include <climits>

#include "tests/support/zt.h"

namespace {

using Floats = std::vector<float>;
using Ints = std::vector<Zel32s>;

TEST(IirSparse, GivesTheModelsBitsHoweverTheSignalIsCut)
{
    // Feedback from 4 and from 16 samples back allows wider steps.
    const std::pair<Ints, Ints> cases[] = {
        {{0}, {1}}, {{1}, {3}}, {{0, 2, 5}, {4, 7}}, {{3, 40}, {15, 16}}, {{0, 1, 9, 33}, {16, 21, 70}}};
    for (const auto& [p, q] : cases)
        for (bool atRest : {false, true}) {
            // Positions ascend, so the last one of each list is the longest delay.
            const int numTaps = int(p.size()), numFeedback = int(q.size()), order = p.back(), feedbackOrder = q.back();
            Ints positions = p;
            positions.insert(positions.end(), q.begin(), q.end());
            Floats taps = zt::random<float>(positions.size());
            for (float& tap : taps) tap *= 0.4f;
            // The delay line holds the past inputs first and then the past outputs, newest first
            // in both parts.
            const size_t pastLen = size_t(order + feedbackOrder);
            const Floats past = atRest ? Floats(pastLen) : zt::random<float>(pastLen, 2);

            int size = 0;
            ASSERT_EQ(zelsIIRSparseGetStateSize_32f(numTaps, numFeedback, order, feedbackOrder, &size), zelOk);
            const zt::Vector<Zel8u> memory(size_t(size), 15);
            const zt::Vector<float> delay(past, 1);
            ZelsIIRSparseState_32f* state;
            // At rest the filter gets no delay line at all, which must act like the zeros that the
            // model starts from.
            ASSERT_EQ(zelsIIRSparseInit_32f(&state, zt::Vector<float>(taps, 1), zt::Vector<Zel32s>(positions, 1),
                                            numTaps, numFeedback, atRest ? nullptr : &delay[0], memory),
                      zelOk);

            // The whole signals, oldest first
            Floats x(past.rend() - order, past.rend()), y(past.rbegin(), past.rend() - order);
            // The cuts fall just around the two longest delays as well, and the state must carry
            // over from call to call whatever the length.
            for (int len :
                 {1, 1, 2, 3, 5, 4, 20, 20, 20, 20, order + 1, 1, feedbackOrder, feedbackOrder + 1, 300, 33, 7}) {
                const Floats in = zt::random<float>(size_t(len), unsigned(x.size()));
                for (float sample : in) {
                    x.push_back(sample);
                    float sum = 0;
                    // Float sums depend on their order, so the bits match only if the terms are
                    // added from the last tap to the first, numerator before feedback. The input
                    // is already pushed, so position 0 is end()[-1]; the output isn't yet, so a
                    // feedback position of 1 is end()[-1] too.
                    for (size_t j = p.size(); j-- > 0;) sum += taps[j] * x.end()[-1 - p[j]];
                    for (size_t k = q.size(); k-- > 0;) sum += taps[p.size() + k] * y.end()[-q[k]];
                    y.push_back(sum);
                }
                const zt::Vector<float> out(in.size(), size_t(len % 3));
                ASSERT_EQ(zelsIIRSparse_32f(zt::Vector<float>(in, size_t(len % 2)), out, len, state), zelOk);
                ASSERT_EQ(out.values(), Floats(y.end() - len, y.end())) << "feedback from " << q[0] << ", len " << len;
            }
        }
}

TEST(IirSparse, Sizes)
{
    const struct {
        // One column serves for both results: a success adds a status of 0 to the size, and a
        // refusal adds a size still at 0 to the status. Bad counts are reported before bad
        // positions. No feedback taps are accepted here, though the init below refuses them.
        int numTaps, numFeedback, order, feedbackOrder, sizeOrStatus;
    } cases[] = {{3, 2, 5, 7, 240},
                 {1, 1, 0, 1, 144},
                 {5, 0, 9, 0, 208},
                 {0, 1, -1, 1, zelErrIirOrder},
                 {1, -1, 0, 1, zelErrIirOrder},
                 {1, 1, -1, 1, zelErrSparsePos},
                 {1, 1, 0, -1, zelErrSparsePos},
                 {1, 1, 1 << 29, 1, zelErrSparsePos},
                 {INT_MAX, INT_MAX, INT_MAX, INT_MAX, zelErrSparsePos}};
    for (const auto& c : cases) {
        int size = 0;
        const ZelStatus status =
            zelsIIRSparseGetStateSize_32f(c.numTaps, c.numFeedback, c.order, c.feedbackOrder, &size);
        EXPECT_EQ(status + size, c.sizeOrStatus);
    }
    // A null result pointer is reported before the zero counts.
    EXPECT_EQ(zelsIIRSparseGetStateSize_32f(0, 0, 0, 0, nullptr), zelErrNullPtr);
}

TEST(IirSparse, Refusals)
{
    ZelsIIRSparseState_32f* state = nullptr;
    float values[4] = {};
    // Two numerator positions, then two feedback positions. The bad lists each spoil one rule:
    // numerator positions start at 0 or later, feedback positions at 1 or later, both ascend
    // without repeats, and none is as far as 1 << 29.
    const Zel32s good[] = {0, 1, 1, 2};
    // One byte will do, because the inits below must refuse before they place a state in it.
    const zt::Vector<Zel8u> memory(1);
    for (const Ints& bad :
         {Ints{-1, 1, 1, 2}, {1, 1, 1, 2}, {2, 1, 1, 2}, {0, 1, 0, 2}, {0, 1, -3, 2}, {0, 1, 2, 2}, {0, 1 << 29, 1, 2}})
        EXPECT_EQ(zelsIIRSparseInit_32f(&state, values, bad.data(), 2, 2, nullptr, memory), zelErrSparsePos);
    EXPECT_EQ(zelsIIRSparseInit_32f(&state, values, good, INT_MAX, 2, nullptr, memory), zelErrSparsePos);
    EXPECT_EQ(zelsIIRSparseInit_32f(&state, values, good, 0, 2, nullptr, memory), zelErrIirOrder);
    EXPECT_EQ(zelsIIRSparseInit_32f(&state, values, good, 2, 0, nullptr, memory), zelErrIirOrder);
    EXPECT_EQ(state, nullptr);

    // This isn't a state, so the calls that get it must fail before they read from it.
    auto* some = reinterpret_cast<ZelsIIRSparseState_32f*>(values);
    EXPECT_EQ(zelsIIRSparse_32f(values, values + 1, 0, some), zelErrSize);
    // The counts and lengths are 0 as well, so null pointers have to be checked first.
    for (ZelStatus status : {zelsIIRSparseInit_32f(nullptr, values, good, 0, 0, nullptr, memory),
                             zelsIIRSparseInit_32f(&state, nullptr, good, 0, 0, nullptr, memory),
                             zelsIIRSparseInit_32f(&state, values, nullptr, 0, 0, nullptr, memory),
                             zelsIIRSparseInit_32f(&state, values, good, 0, 0, nullptr, nullptr),
                             zelsIIRSparse_32f(nullptr, values, 0, some), zelsIIRSparse_32f(values, nullptr, 0, some),
                             zelsIIRSparse_32f(values, values + 1, 0, nullptr)})
        EXPECT_EQ(status, zelErrNullPtr);
}

} // namespace
