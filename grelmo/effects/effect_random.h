#pragma once

#include <QtCore/QRandomGenerator>
#include <algorithm>
#include <random>

/// The dice of one effect. Each new one, a copy too, throws its own numbers unless it is given a seed.
class CEffectRandom {
public:
    static constexpr int kLargest = 32767;

    CEffectRandom() : generator(QRandomGenerator::global()->generate()) {}
    CEffectRandom(const CEffectRandom &) : CEffectRandom() {}
    CEffectRandom &operator=(const CEffectRandom &) { return *this; }

    void Seed(unsigned seed) { generator.seed(seed); }

    /// 0 to kLargest
    int Next() { return int(generator() >> 16); }
    /// 0 to `largest`, which itself is rare.
    int UpTo(int largest) { return int(qint64(largest) * Next() / kLargest); }
    /// 0 to 1
    float Unit() { return float(Next()) / kLargest; }
    float Between(float a, float b) { return std::min(a, b) + Unit() * std::abs(b - a); }

private:
    std::minstd_rand generator;
};
