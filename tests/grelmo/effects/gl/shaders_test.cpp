// Walks through all built-in shaders on a matrix of 16 x 16.
#include <gtest/gtest.h>

#include "grelmo/effects/gl/gl_mailbox.h"
#include "grelmo/effects/shaders/shader_effect.h"

namespace {

constexpr int kSide = 16;
constexpr float kMoments[] = {1.3f, 2.9f, 6.1f, 11.7f};
/// Levels, on average over all channels of a film.
constexpr double kVisible = 4;

/// The pixels at all moments.
using Film = std::vector<quint8>;
constexpr size_t kFrameBytes = kSide * kSide * 3;

Film Shoot(CShaderPlan::Order order, float start = 0, float pace = 1) {
    Film film;
    CGlMailbox mailbox;
    QImage picture;
    order.patienceMs = INT_MAX;
    for (const float moment : kMoments) {
        order.time = start + pace * moment;
        mailbox.Post<CShaderPlan>({kSide, kSide}, order);
        EXPECT_TRUE(mailbox.Wait(120'000) && mailbox.Take(picture));
        const QImage plain = picture.convertToFormat(QImage::Format_RGB888);
        film.insert(film.end(), plain.constBits(), plain.constBits() + plain.sizeInBytes());
    }
    return film;
}

double Difference(const Film &a, const Film &b) {
    qint64 sum = 0;
    const quint8 *other = b.data();
    for (const quint8 *level = a.data(), *end = level + a.size(); level != end; ++level, ++other) {
        sum += *level > *other ? *level - *other : *other - *level;
    }
    return double(sum) / double(a.size());
}

/// Against itself, so many bytes on.
double Change(const Film &film, size_t bytes) {
    Film shifted = film;
    std::rotate(shifted.begin(), shifted.begin() + ptrdiff_t(bytes), shifted.end());
    return Difference(film, shifted);
}

/// As the editor sets it when it is picked.
CShaderPlan::Order Picked(int number) {
    CShaderEffect effect;
    effect.shaderNumber = number;
    effect.color1 = GetShaderTraits(number).color1;
    effect.color2 = GetShaderTraits(number).color2;
    return effect.Inputs();
}

}  // namespace

TEST(Shaders, EachMovesHasContrastAndAnswersToJustWhatTheTableSays) {
    for (int number = 1; number <= kShaderCount; ++number) {
        SCOPED_TRACE(number);
        const ShaderTraits &traits = GetShaderTraits(number);
        const CShaderPlan::Order picked = Picked(number);
        const float pace = traits.isClock ? 3000 : 1;
        const Film film = Shoot(picked, 0, pace);
        ASSERT_FALSE(CGlThread::ForEffects().TakeFailure());
        EXPECT_GT(Change(film, 3 * (5 * kSide + 3)), 2 * kVisible) << "contrast";
        if (number != kSpectrumShader) {
            EXPECT_GT(Change(film, kFrameBytes), kVisible) << "motion";
            EXPECT_GT(Change(Shoot(picked, 60'000, pace), kFrameBytes), kVisible) << "motion after hours";
        }

        const auto answers = [&](auto member, auto value) {
            CShaderPlan::Order changed = picked;
            changed.*member = value;
            return Difference(film, Shoot(changed, 0, pace)) > kVisible;
        };
        using Order = CShaderPlan::Order;
        EXPECT_EQ(answers(&Order::size, 0.9f), traits.usesSize);
        EXPECT_EQ(answers(&Order::color1, QVector3D(1, 1, 1) - picked.color1), traits.usesColor1);
        EXPECT_EQ(answers(&Order::color2, QVector3D(1, 1, 1) - picked.color2), traits.usesColor2);
        EXPECT_EQ(answers(&Order::spectra, decltype(Order::spectra){}), traits.usesSound);
    }
}

TEST(Shaders, ThoseOfACategoryDifferAndTheBlackAndWhiteOnesAre) {
    QSet<int> offered;
    for (const ShaderCategory &category : ShaderCategories()) {
        std::vector<std::pair<int, Film>> films;
        for (const ShaderPage &page : category.pages) {
            for (const int number : page.shaders) {
                offered.insert(number);
                const Film film = Shoot(Picked(number));
                for (const auto &[other, otherFilm] : films) {
                    EXPECT_GT(Difference(film, otherFilm), 2 * kVisible) << number << " and " << other;
                }
                films.emplace_back(number, film);
                bool isGrey = true;
                for (size_t i = 0; i < film.size(); i += 3) {
                    isGrey = isGrey && film[i] == film[i + 1] && film[i] == film[i + 2];
                }
                EXPECT_TRUE(isGrey || category.name != "B and W") << number;
            }
        }
    }
    EXPECT_EQ(offered.size(), 354);
    EXPECT_EQ(QImage(":/Grelmo/Images/Common/ShaderEffects.png").size(), QSize(384, 2688));
}
