/*
 * Sets the project's own arithmetic and object pool against plain C++. MyFactor competes with
 * thousandths in an int64_t, MyInt3::Normalize with a square root in double, and PooledTool with
 * new and delete. Both sides of a pair work on matching inputs and report items per second, so a
 * change to the inputs has to reach both.
 */
#include "core/math/my_int3.h"
#include "core/pooled_tool.h"

#include <benchmark/benchmark.h>

#include <cmath>

namespace client {
namespace {

constexpr int32_t COUNT = 1024;

// Quantities of a battle: thousandths, here and there a fraction.
std::vector<MyFactor> Factors() {
    // Each sixteenth value is 1/2, 2/2 or 3/2, and the others lie between 1000/1000 and 5999/1000:
    // i = 1 gives 1037/1000. None is zero, so any of them can be a divisor.
    std::vector<MyFactor> factors;
    for (int32_t i = 0; i < COUNT; ++i)
        factors.push_back(i % 16 ? MyFactor(1000 + i * 37 % 5000, 1000) : MyFactor(1 + i % 3, 2));
    return factors;
}

template <typename Operation>
void EachFactor(benchmark::State& state, Operation operation) {
    std::vector<MyFactor> factors = Factors();
    for (auto _ : state) {
        // Takes neighbours as operands, which makes 1023 operations from 1024 values.
        for (int32_t i = 1; i < COUNT; ++i)
            benchmark::DoNotOptimize(operation(factors[i - 1], factors[i]));
    }
    state.SetItemsProcessed(state.iterations() * (COUNT - 1));
}

// The same in plain fixed point with three decimals.
template <typename Operation>
void EachInteger(benchmark::State& state, Operation operation) {
    std::vector<int64_t> numbers;
    // Exact for all these values: 3/2 becomes 1500 and 1037/1000 becomes 1037.
    for (MyFactor factor : Factors())
        numbers.push_back(factor.nom * 1000 / factor.den);
    for (auto _ : state) {
        for (int32_t i = 1; i < COUNT; ++i)
            benchmark::DoNotOptimize(operation(numbers[i - 1], numbers[i]));
    }
    state.SetItemsProcessed(state.iterations() * (COUNT - 1));
}

// Generic, so the same lambda serves both number types. Multiplying and dividing need a version of
// their own for fixed point.
auto add = [](auto a, auto b) { return a + b; };
auto less = [](auto a, auto b) { return a < b; };
auto multiply = [](MyFactor a, MyFactor b) { return a * b; };
// The product of two thousandths is in millionths, so it is scaled back: 1500 * 2000 / 1000 =
// 3000.
auto multiplyFixed = [](int64_t a, int64_t b) { return a * b / 1000; };
auto divide = [](MyFactor a, MyFactor b) { return a / b; };
// Scales up before dividing, or the decimals would be lost: 3000 * 1000 / 1500 = 2000.
auto divideFixed = [](int64_t a, int64_t b) { return a * 1000 / b; };

BENCHMARK_CAPTURE(EachFactor, Add, add);
BENCHMARK_CAPTURE(EachInteger, Add, add);
BENCHMARK_CAPTURE(EachFactor, Compare, less);
BENCHMARK_CAPTURE(EachInteger, Compare, less);
BENCHMARK_CAPTURE(EachFactor, Multiply, multiply);
BENCHMARK_CAPTURE(EachInteger, Multiply, multiplyFixed);
BENCHMARK_CAPTURE(EachFactor, Divide, divide);
BENCHMARK_CAPTURE(EachInteger, Divide, divideFixed);

// x is never 0 for these i, since 7919 shares no factor with 40000. So no direction has length
// zero, which PlainNormalize relies on when it divides.
std::vector<MyInt3> Directions() {
    std::vector<MyInt3> directions;
    for (int32_t i = 0; i < COUNT; ++i)
        directions.push_back({i * 7919 % 40000 - 20000, i % 100, i * 104729 % 40000 - 19999});
    return directions;
}

void MyInt3Normalize(benchmark::State& state) {
    std::vector<MyInt3> directions = Directions();
    for (auto _ : state) {
        // Takes a copy, so the inputs stay the same from one iteration to the next.
        for (MyInt3 direction : directions)
            benchmark::DoNotOptimize(direction.Normalize());
    }
    state.SetItemsProcessed(state.iterations() * COUNT);
}
BENCHMARK(MyInt3Normalize);

void PlainNormalize(benchmark::State& state) {
    std::vector<MyInt3> directions = Directions();
    for (auto _ : state) {
        for (MyInt3 v : directions) {
            int64_t x = v.x, y = v.y, z = v.z;
            // Cuts the root to a whole number, then scales to a length of about 1000: {3000, 0,
            // 4000} has length 5000 and becomes {600, 0, 800}.
            int64_t length = static_cast<int64_t>(std::sqrt(static_cast<double>(x * x + y * y + z * z)));
            x = x * 1000 / length;
            y = y * 1000 / length;
            z = z * 1000 / length;
            benchmark::DoNotOptimize(x);
            benchmark::DoNotOptimize(y);
            benchmark::DoNotOptimize(z);
        }
    }
    state.SetItemsProcessed(state.iterations() * COUNT);
}
BENCHMARK(PlainNormalize);

// As large as a battle object's usual helper.
struct Plain {
    virtual ~Plain() = default;
    int32_t numbers[24] = {};
};

struct Numbers {
    int32_t numbers[24] = {};
};
struct Recycled : Pooled<Numbers> {};

void PoolCreateRelease(benchmark::State& state) {
    std::vector<Recycled*> held(COUNT);
    for (auto _ : state) {
        // All 1024 are held before the first is released, so the pool cannot get by with handing
        // one object out again and again.
        for (Recycled*& item : held)
            item = PooledTool::Create<Recycled>();
        for (Recycled* item : held)
            item->Release();
    }
    state.SetItemsProcessed(state.iterations() * COUNT);
}
BENCHMARK(PoolCreateRelease);

void NewDelete(benchmark::State& state) {
    std::vector<Plain*> held(COUNT);
    for (auto _ : state) {
        // Lets the pointer escape, so the compiler cannot drop the new together with its delete.
        for (Plain*& item : held)
            benchmark::DoNotOptimize(item = new Plain);
        for (Plain* item : held)
            delete item;
    }
    state.SetItemsProcessed(state.iterations() * COUNT);
}
BENCHMARK(NewDelete);

} // namespace
} // namespace client
