// The parts of a Viterbi decoder's step.
#include "tests/support/zt.h"

#include <algorithm>

using namespace zt;

// Two rows up is the same subset as two columns to the right.
static const Zel8u subsets[16] = {0, 7, 4, 3, 5, 2, 1, 6, 4, 3, 0, 7, 1, 6, 5, 2};

TEST(Viterbi, CandidatesAreTheNearestPointsOfTheirSubsets)
{
    const int steps[12][2] = {{0, 0}, {1, 0},  {1, 1}, {0, 1},  {0, 2},  {1, 2},
                              {2, 1}, {1, -1}, {2, 0}, {-1, 0}, {0, -1}, {-1, 1}};
    std::vector<Zel16sc> points = random<Zel16sc>(200);
    points.insert(points.end(), {{128, 128}, {131, 131}, {-32768, -32768}, {32767, 32767}});
    for (Zel16sc point : points)
        for (int states : {16, 32, 0}) {
            const int count = states == 16 ? 4 : 8;
            const Vector<Zel16sc> found(count);
            Zel16sc base;
            ASSERT_EQ(zelsGetVarPointDV_16sc(&point, &base, found, subsets, states), zelOk);
            // The differences wrap at 16 bits. For -32768 the nearest base below is -32896, stored
            // as 32640; -32768 - 32640 = -65408 then becomes 128, which is the true distance.
            const int dx = Zel16u(point.re - base.re), dy = Zel16u(point.im - base.im);
            ASSERT_TRUE(dx < 256 && dy < 256 && (base.re & 255) == 128 && (base.im & 255) == 128);
            std::vector<Zel16sc> wanted(count, {32767, 0});
            // With 16 states only the first four labels compete, the corners of the square around
            // the point. Their subset numbers are folded from eight to four by the remainder
            // below.
            for (int label = 0; label < (states == 16 ? 4 : 12); ++label) {
                const int i = 256 * steps[label][0], j = 256 * steps[label][1];
                const auto place = [](int coordinate) { return Zel16u(coordinate + 384) / 256 % 4; };
                Zel16sc& best = wanted[subsets[4 * place(base.im + j) + place(base.re + i)] % count];
                // Each square is divided by 16 on its own, so both quotients are cut off before
                // the sum. The sum is at most 16384 + 4096 and fits 16 bits. On a tie the later
                // label wins.
                const int distance = (i - dx) * (i - dx) / 16 + (j - dy) * (j - dy) / 16;
                if (distance <= best.re) best = {Zel16s(distance), Zel16s(label)};
            }
            for (int k = 0; k < count; ++k) ASSERT_TRUE(same(found.at(k), wanted[k])) << "subset " << k;
        }
}

TEST(Viterbi, SymbolTableTakesTheBestPairOfEachSubset)
{
    for (int states : {16, 32, 64})
        for (int seed = 0; seed < 40; ++seed) {
            // Labels that tell the entry, and distances with ties and with sums beyond 15 bits.
            std::vector<Zel16sc> candidates = random<Zel16sc>(states == 16 ? 12 : 16, seed);
            // Distances are 0, 6500, 13000 or 19500, so two of them can reach 39000. The low bits
            // of a label repeat its index within its group of eight, and the bit 0x100 must not
            // show in the table.
            for (size_t i = 0; i < candidates.size(); ++i)
                candidates[i] = {Zel16s((candidates[i].re & 3) * 6500), Zel16s(0x100 + i % 8)};
            const int entries = states / 2, offset = seed % (states == 64 ? 32 : 8);
            const Vector<Zel16sc> table(entries);
            ASSERT_EQ(
                zelsBuildSymblTableDV4D_16sc(Vector<Zel16sc>(candidates), table, states, offset + 64 * (seed - 20)),
                zelOk);
            for (int entry = 0; entry < entries; ++entry) {
                // For 64 states and k = 13, p is 3 and q is (3 + 13) % 4 = 0, so the pairs are {3,
                // 0} and {7, 4}. The offset only permutes the entries, and the multiples of 64
                // added to it in the call must not matter.
                const int k = entry ^ offset, p = k / 4 + (states == 32 ? 2 : 0), q = (p + k) % 4;
                std::vector<std::pair<int, int>> pairs = {{p, q}, {p ^ 4, q + 4}};
                if (states == 16) pairs[1] = {p ^ 2, q ^ 2};
                if (states == 32) pairs.insert(pairs.end(), {{p ^ 2, q ^ 2}, {p ^ 6, (q ^ 2) + 4}});
                const auto sum = [&](std::pair<int, int> at) {
                    return candidates[at.first].re + candidates[8 + at.second].re;
                };
                std::pair<int, int> best = pairs[0];
                // Sums are compared as int, and the first pair wins a tie. Only the stored sum is
                // cut to 16 bits: 39000 becomes -26536.
                for (auto pair : pairs) best = sum(pair) < sum(best) ? pair : best;
                ASSERT_TRUE(same(table.at(entry), Zel16sc{Zel16s(best.first + 256 * best.second), Zel16s(sum(best))}))
                    << states << " states, entry " << entry << ", offset " << offset;
            }
        }
}

TEST(Viterbi, StepsKeepTheFirstOfTheBestBranches)
{
    for (int states : {16, 32, 64}) {
        const int branches = states / 4;
        std::vector<Zel8u> next = {0, 4, 9, 13, 2, 6, 11, 15, 16, 20, 25, 29, 18, 22, 27, 31,
                                   1, 5, 8, 12, 3, 7, 10, 14, 17, 21, 24, 28, 19, 23, 26, 30};
        next.resize(states == 32 ? 32 : 0);
        for (int i = int(next.size()); i < states * branches; ++i)
            next.push_back(Zel8u((3 * i + i / branches) % states));
        std::vector<Zel8u> given = next;
        if (states == 32) std::fill_n(given.begin(), 32, 255); // these rows are fixed

        // With 32 states the new metrics start at 0 here, yet the wanted ones start at 65535. That
        // step therefore must not take what it finds in them as a bound.
        const Vector<Zel16u> path(std::vector<Zel16u>(states), 1),
            fresh(std::vector<Zel16u>(states, states == 32 ? 0 : 65535));
        const Vector<Zel32u> survivors(std::vector<Zel32u>(3 * states));
        for (int step = 0; step < 3; ++step) {
            std::vector<Zel16sc> table = random<Zel16sc>(2 * branches, step);
            for (Zel16sc& symbol : table) symbol.im &= 7;
            std::vector<Zel16u> metrics(states, 65535);
            std::vector<Zel32u> words = survivors.values();
            // Going backwards and replacing on equality leaves the lowest branch number among the
            // best ones in place.
            for (int i = states * branches; i-- > 0;) {
                const int from = i / branches;
                const Zel16sc symbol = table[from % 2 + 2 * (i % branches)];
                if (path.at(from) + symbol.im > metrics[next[i]]) continue;
                metrics[next[i]] = Zel16u(path.at(from) + symbol.im);
                words[step * states + next[i]] = from * 65536 + Zel16u(symbol.re);
            }
            // The position is relative to the second row of survivors, so step 0 passes -states
            // and must write the first row. The comparison of all words shows that the other rows
            // stay untouched.
            ASSERT_EQ(zelsCalcStatesDV_16sc(path, given.data(), fresh, table.data(), survivors + states, states,
                                            (step - 1) * states),
                      zelOk);
            ASSERT_EQ(fresh.values(), metrics);
            ASSERT_EQ(survivors.values(), words);

            Zel16u least;
            Zel8u best;
            ASSERT_EQ(zelsUpdatePathMetricsDV_16u(fresh, &least, &best, path, states == 64 ? 8 : states), zelOk);
            EXPECT_EQ(best, std::min_element(metrics.begin(), metrics.end()) - metrics.begin());
            EXPECT_EQ(least, metrics[best]);
            for (int i = 0; i < states; ++i) EXPECT_TRUE(path.at(i) == metrics[i] - least && fresh.at(i) == 65535);
        }
    }
}

TEST(Viterbi, SumsWrapOnlyWith16States)
{
    const std::vector<Zel16u> path(16, 65520);
    const std::vector<Zel8u> next(16 * 16);
    // All branches lead to state 0, so one metric and one survivor are enough. 65520 + 32 wraps to
    // 16 with 16 states but stops at 65535 when 8 is passed. With 0 states nothing is written.
    const struct {
        int states;
        Zel16s distance;
        Zel16u wanted;
    } cases[] = {{16, 32, 16}, {8, 32, 65535}, {8, -1, 65519}, {0, -1, 65535}};
    for (auto [states, distance, wanted] : cases) {
        const std::vector<Zel16sc> table(32, {0, distance});
        Zel16u metric = 65535;
        Zel32u survivor;
        EXPECT_EQ(zelsCalcStatesDV_16sc(path.data(), next.data(), &metric, table.data(), &survivor, states, 0), zelOk);
        EXPECT_EQ(metric, wanted);
    }
    EXPECT_EQ(zelsCalcStatesDV_16sc(path.data(), next.data(), nullptr, nullptr, nullptr, 0, 0), zelErrNullPtr);
}
