/*
 * Draws repeatable pseudo-random numbers from a table of 55 running values. The seed fills and
 * mixes the table, each Sample replaces one entry with a difference of two, and Range scales that
 * to the wanted interval. All draws share m_Random, so one extra draw shifts every later result.
 */
#include "core/math/seed_random.h"

#include "core/clock.h"
#include "core/log_util.h"

namespace client {

namespace {

constexpr int32_t MBIG = 2147483647;
constexpr int32_t MSEED = 161803398;

// Brings a negative difference back into the positive range: 5 - 7 gives 2147483645.
int32_t Difference(int32_t a, int32_t b) {
    int32_t difference = a - b;
    return difference < 0 ? difference + MBIG : difference;
}

} // namespace

SeedRandom::Generator::Generator(int32_t seed) {
    int32_t mj = MSEED - (seed < 0 ? -seed : seed);
    int32_t mk = 1;
    table[55] = mj;
    for (int32_t i = 1; i < 55; ++i) {
        // 21 and 55 share no factor, so the steps 21, 42, 8 and so on reach each entry from 1 to
        // 54 once.
        int32_t ii = 21 * i % 55;
        table[ii] = mk;
        mk = Difference(mj, mk);
        mj = table[ii];
    }
    for (int32_t round = 0; round < 4; ++round) {
        // The order matters: from i = 25 on, the second operand is an entry already changed in
        // this round.
        for (int32_t i = 1; i < 56; ++i)
            table[i] = Difference(table[i], table[1 + (i + 30) % 55]);
    }
}

double SeedRandom::Generator::Sample() {
    first = first == 55 ? 1 : first + 1;
    second = second == 55 ? 1 : second + 1;
    table[first] = Difference(table[first], table[second]);
    return table[first] * 0x1.00000002p-31; // the double nearest to 1 / MBIG
}

SeedRandom::SeedRandom() : m_Random(Clock::TickCount()) {}

void SeedRandom::SetSeed(int32_t seed) {
    m_Random = Generator(seed);
    if (LogUtil::IsSyncLogOn())
        LogUtil::TextLog("enter SetSeed seed {0} stack {1}", seed, LogUtil::CallStack());
}

int32_t SeedRandom::Range(int32_t min, int32_t max) {
    if (max < min)
        throw ArgumentError("Min value is greater than max value.");
    // Unsigned, since the span from -2000000000 to 2000000000 doesn't fit in int32_t.
    uint32_t difference = static_cast<uint32_t>(max) - static_cast<uint32_t>(min);
    int32_t result = min;
    if (difference > 1) {
        double offset = difference * m_Random.Sample();
        result = static_cast<int32_t>(static_cast<uint32_t>(min) + static_cast<uint32_t>(offset));
    }
    if (LogUtil::IsSyncLogOn())
        LogUtil::TextLog("enter Range {0} {1} Result {2} Stack {3}", min, max, result, LogUtil::CallStack());
    return result;
}

MyFactor SeedRandom::Range(MyFactor min, MyFactor max) {
    int32_t from = PortableMath::TruncateToInt(min.single() * 1000.0f);
    // The upper bound stays exclusive: from 0.5 to 2 the highest result is 1999 / 1000.
    int32_t to = PortableMath::TruncateToInt(max.single() * 1000.0f);
    return {Range(from, to), 1000};
}

} // namespace client
