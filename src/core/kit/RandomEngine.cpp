/*
 * Supplies random numbers in two ways. The static methods draw from the engine's shared source,
 * and each call moves that on. The others build a series from a copy of this object's generator,
 * shaped by the chosen distribution; the single draws are just series of one.
 */
#include "core/kit/RandomEngine.h"

#include <algorithm>
#include <type_traits>

#include "base/random.h"
#include "core/time/Time.h"

namespace Common {

namespace {

template <class Number, class Draw>
std::vector<Number> series(int count, Draw draw) {
    // A negative count gives an empty series.
    std::vector<Number> numbers(std::max(count, 0));
    std::generate(numbers.begin(), numbers.end(), [&] { return static_cast<Number>(draw()); });
    return numbers;
}

template <class Number>
std::vector<Number> drawSeries(std::mt19937 generator, RandomEngine::DistributionType type, int a, int b,
                               int count) {
    // The generator came in by value, so the draws below advance only the copy.
    if (a >= b) return {};
    switch (type) {
    // Whole numbers can reach b itself, while fractions stay below it: 1 and 3 give 1, 2 or 3 as
    // integers.
    case RandomEngine::Uniform: {
        using Distribution =
            std::conditional_t<std::is_integral_v<Number>, std::uniform_int_distribution<int>,
                               std::uniform_real_distribution<double>>;
        Distribution uniform(a, b);
        return series<Number>(count, [&] { return uniform(generator); });
    }
    case RandomEngine::Normal: {
        std::normal_distribution<double> normal;
        // Scaled by hand because the distribution demands a positive deviation, and b may be zero
        // or negative here. Integer series drop the fraction, so 2.9 becomes 2.
        return series<Number>(count, [&] { return a + b * normal(generator); });
    }
    case RandomEngine::Binomial: {
        // The distribution allows neither a negative number of trials nor a probability outside 0
        // to 1, so both are clamped first.
        std::binomial_distribution<int> binomial(std::max(a, 0), std::clamp<double>(b, 0, 1));
        return series<Number>(count, [&] { return binomial(generator); });
    }
    }
    return {};
}

template <class Number>
Number first(const std::vector<Number>& numbers) {
    return numbers.empty() ? Number(0) : numbers.front();
}

} // namespace

RandomEngine::RandomEngine() {
    ResetGenerator();
}

void RandomEngine::ResetGenerator() {
    // Engines seeded from the same clock reading give the same series.
    m_generator.seed(static_cast<uint32_t>(Time::GetCurrentInMillSec()));
}

float RandomEngine::Rand01() {
    constexpr int kFloatBits = 24; // more would round up to 1
    return static_cast<float>(engine::Random::next() >> (31 - kFloatBits)) / (1 << kFloatBits);
}

int RandomEngine::RandSmallInt(int a, int b) {
    return a + engine::Random::below(b - a);
}

float RandomEngine::RandSmallFloat(float a, float b) {
    constexpr int kSteps = 10000;
    // From 1 to 1.5 there are 5000 steps, numbered 0 to 4999, so the highest result is about
    // 1.4999.
    return a + static_cast<float>(RandSmallInt(0, static_cast<int>((b - a) * kSteps))) / kSteps;
}

std::vector<double> RandomEngine::GetRandFloatList(int a, int b, int count) const {
    return drawSeries<double>(m_generator, m_type, a, b, count);
}

std::vector<int> RandomEngine::GetRandIntList(int a, int b, int count) const {
    return drawSeries<int>(m_generator, m_type, a, b, count);
}

float RandomEngine::GetIndependentRandFloat(int a, int b) const {
    return static_cast<float>(first(GetRandFloatList(a, b, 1)));
}

int RandomEngine::GetIndependentRandInt(int a, int b) const {
    return first(GetRandIntList(a, b, 1));
}

} // namespace Common
