// Records that calls only read may be shared: several threads on one get the results of a single thread.
#include "tests/support/zt.h"

#include <thread>

using namespace zt;

// Results computed on one thread serve as the reference, and then several threads repeat the same
// calls at once on one record and must reproduce them byte for byte. Each test builds its records,
// hands expectShareable a lambda that holds the record's pointer, and releases the record only
// after the helper has joined its threads. The record is thus the one thing shared that a call
// could change; inputs and references are only read while the threads run.
constexpr int room = 10000;

// call(src, dst) works on the shared record, with up to `room` elements on each side.
template <class S, class D = S, class Call>
static void expectShareable(Call call)
{
    constexpr int threads = 4, rounds = 10;
    std::vector<S> x[threads];
    std::vector<D> wanted[threads];
    for (int t = 0; t < threads; ++t) {
        // A seed per thread gives each its own input, so data that leaks from one thread's call
        // into another's changes a result. resize fills the reference with zeros.
        x[t] = random<S>(room, t), wanted[t].resize(room);
        ASSERT_EQ(call(x[t].data(), wanted[t].data()), zelOk);
    }
    std::vector<std::thread> running;
    // t is copied because the loop goes on changing it while the threads run; everything else is
    // captured by reference and outlives them thanks to the joins below.
    for (int t = 0; t < threads; ++t)
        running.emplace_back([&, t] {
            for (int round = 0; round < rounds; ++round) {
                // Zeroed anew like the reference, so elements past what the call writes compare
                // equal and the whole room can be compared.
                std::vector<D> y(room);
                EXPECT_EQ(call(x[t].data(), y.data()), zelOk);
                // Bits are compared, so even a zero of the other sign counts as a difference.
                EXPECT_EQ(std::memcmp(y.data(), wanted[t].data(), room * sizeof(D)), 0);
            }
        });
    for (std::thread& thread : running) thread.join();
}

TEST(Threads, ShareFourierSpecs)
{
    ZelsFFTSpec_R_32f* fft;
    ASSERT_EQ(zelsFFTInitAlloc_R_32f(&fft, 12, zelFftFlagDivFwd, zelHintNone), zelOk);
    expectShareable<Zel32f>([=](auto x, auto y) { return zelsFFTFwd_RToCCS_32f(x, y, fft, nullptr); });
    zelsFFTFree_R_32f(fft);

    for (int n : {47, 1009, 2000, 2187, 17 * 64}) { // direct, chirp-z, and mixed radices
        ZelsDFTSpec_C_32fc* complex;
        ZelsDFTSpec_R_16s* real;
        ZelsDFTOutOrdSpec_C_32fc* unordered;
        ASSERT_EQ(zelsDFTInitAlloc_C_32fc(&complex, n, zelFftFlagDivFwd, zelHintNone), zelOk);
        ASSERT_EQ(zelsDFTInitAlloc_R_16s(&real, n, zelFftFlagDivFwd, zelHintNone), zelOk);
        ASSERT_EQ(zelsDFTOutOrdInitAlloc_C_32fc(&unordered, n, zelFftFlagDivFwd, zelHintNone), zelOk);
        expectShareable<Zel32fc>([=](auto x, auto y) { return zelsDFTInv_CToC_32fc(x, y, complex, nullptr); });
        expectShareable<Zel16s>([=](auto x, auto y) { return zelsDFTFwd_RToPack_16s_Sfs(x, y, real, 0, nullptr); });
        expectShareable<Zel32fc>([=](auto x, auto y) { return zelsDFTOutOrdFwd_CToC_32fc(x, y, unordered, nullptr); });
        zelsDFTFree_C_32fc(complex), zelsDFTFree_R_16s(real), zelsDFTOutOrdFree_C_32fc(unordered);
    }
}

TEST(Threads, ShareCosineAndHilbertSpecs)
{
    for (int n : {24, 1000, 2048}) {
        ZelsDCTFwdSpec_32f* dct;
        ZelsHilbertSpec_32f32fc* hilbert;
        ASSERT_EQ(zelsDCTFwdInitAlloc_32f(&dct, n, zelHintNone), zelOk);
        ASSERT_EQ(zelsHilbertInitAlloc_32f32fc(&hilbert, n, zelHintNone), zelOk);
        expectShareable<Zel32f>([=](auto x, auto y) { return zelsDCTFwd_32f(x, y, dct, nullptr); });
        expectShareable<Zel32f, Zel32fc>([=](auto x, auto y) { return zelsHilbert_32f32fc(x, y, hilbert); });
        zelsDCTFwdFree_32f(dct), zelsHilbertFree_32f32fc(hilbert);
    }
}

TEST(Threads, ShareFiltersWithoutHistory)
{
    const std::vector<Zel32f> taps = random<Zel32f>(70);
    ZelsFIRState_32f *single, *multi;
    ASSERT_EQ(zelsFIRStreamInitAlloc_32f(&single, taps.data(), 70), zelOk);
    ASSERT_EQ(zelsFIRMRStreamInitAlloc_32f(&multi, taps.data(), 70, 3, 1, 2, 0), zelOk);
    for (ZelsFIRState_32f* state : {single, multi}) {
        // The same state serves 4 reference calls and then 40 concurrent ones in no fixed order,
        // so anything a call left behind in it could alter a later result. Even at 3 elements an
        // iteration, 1001 iterations need 3003, well within room.
        expectShareable<Zel32f>([=](auto x, auto y) { return zelsFIR_32f(x, y, 1001, state); });
        zelsFIRFree_32f(state);
    }

    ZelsFIRState_16s* integer;
    // The temporary vector of taps is gone after this statement, so the state must not depend on
    // it later.
    ASSERT_EQ(zelsFIRMRStreamInitAlloc_16s(&integer, random<Zel16s>(70).data(), 70, -15, 3, 1, 2, 0, zelRoundModeNear),
              zelOk);
    expectShareable<Zel16s>([=](auto x, auto y) { return zelsFIR_16s_Sfs(x, y, 1001, integer, 1); });
    zelsFIRFree_16s(integer);

    int specSize, bufSize;
    ASSERT_EQ(zelsFIRSRGetSize(70, zelDataType32f, &specSize, &bufSize), zelOk);
    std::vector<Zel8u> memory(specSize);
    auto* spec = reinterpret_cast<ZelsFIRSRSpec_32f*>(memory.data());
    ASSERT_EQ(zelsFIRSRInit_32f(taps.data(), 70, zelAlgTypeAuto, spec), zelOk);
    // The work buffer is created inside each call and lives until it returns; one buffer for all
    // threads would be a second shared object.
    expectShareable<Zel32f>([=](auto x, auto y) {
        return zelsFIRSR_32f(x, y, 1001, spec, nullptr, nullptr, std::vector<Zel8u>(bufSize).data());
    });
}

TEST(Threads, ShareResamplers)
{
    int size, filterLen, phases;
    ASSERT_EQ(zelsResamplePolyphaseFixedGetSize_32f(441, 480, 32, &size, &filterLen, &phases, zelHintNone), zelOk);
    std::vector<Zel8u> memory(size);
    auto* fixed = reinterpret_cast<ZelsResamplePolyphaseFixedState_32f*>(memory.data());
    ASSERT_EQ(zelsResamplePolyphaseFixedInit_32f(441, 480, 32, 0.9f, 8, fixed, zelHintNone), zelOk);
    expectShareable<Zel32f>([=](auto x, auto y) {
        // time and count are passed by address, so each call has its own, and every call starts
        // from the same time.
        double time = 100;
        int count;
        return zelsResamplePolyphaseFixed_32f(x, 1000, y, 1, &time, &count, fixed);
    });

    ASSERT_EQ(zelsResamplePolyphaseGetSize_32f(32, 64, &size, zelHintNone), zelOk);
    // resize may move the bytes and leave fixed dangling, which is harmless only because its
    // threads have been joined and it isn't used again.
    memory.resize(size);
    auto* any = reinterpret_cast<ZelsResamplePolyphaseState_32f*>(memory.data());
    ASSERT_EQ(zelsResamplePolyphaseInit_32f(32, 64, 0.9f, 8, any, zelHintNone), zelOk);
    expectShareable<Zel32f>([=](auto x, auto y) {
        double time = 100;
        int count;
        return zelsResamplePolyphase_32f(x, 1000, y, 0.7, 1, &time, &count, any);
    });
}
