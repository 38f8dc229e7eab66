#pragma once

#include <random>
#include <vector>

namespace Common {

// Random numbers: single ones for everyday use, and series drawn from a generator of one's own.
class RandomEngine {
public:
    enum DistributionType {
        Uniform,
        Normal,   // mean a, standard deviation b
        Binomial, // a trials that succeed with probability b
    };

    RandomEngine();
    void ResetGenerator(); // reseeds from the clock
    void SetDistributionType(DistributionType type) { m_type = type; }

    static float Rand01();                         // 0 up to, not including, 1
    static int RandSmallInt(int a, int b);         // a to b - 1; a when there is none
    static float RandSmallFloat(float a, float b); // the same in steps of 0.0001

    // Each draws from the generator's present state without advancing it: the same arguments give
    // the same numbers until the generator is reset. Nothing, or 0, unless a < b.
    std::vector<double> GetRandFloatList(int a, int b, int count) const;
    std::vector<int> GetRandIntList(int a, int b, int count) const;
    float GetIndependentRandFloat(int a, int b) const;
    int GetIndependentRandInt(int a, int b) const;

private:
    std::mt19937 m_generator;
    DistributionType m_type = Uniform;
};

} // namespace Common
