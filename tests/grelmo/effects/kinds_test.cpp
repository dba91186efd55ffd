// What holds for every kind of effect: its form in the project file, and that nothing in a file can harm it.
#include <gtest/gtest.h>

#include <QRegularExpression>

#include "common/profiles/channel_types.h"
#include "grelmo/effects/patterns/2d_matrix_effect.h"
#include "grelmo/effects/shaders/shader_effect.h"
#include "tests/grelmo/support/effect_elements.h"
#include "tests/grelmo/support/effects.h"

namespace {

class Kinds : public testing::Test, public CEffectProject {
protected:
    Kinds() { AddMatrix({5, 3}, 0, MakeProfile({{ChannelType::Pan}, {ChannelType::Tilt}})); }

    void RunBriefly(const CEffect &layer, const EffectArea &area) {
        const std::unique_ptr<CEffect> copy = CloneEffect(&layer);
        copy->InitName();
        copy->Init(area);
        for (const int ms : {25, 0, 3600'000, 25}) {
            copy->Play(ms);
            copy->Step();
        }
        copy->Rewind();
        copy->Stop();
        EXPECT_EQ(copy->image.size(), area.size.isEmpty() ? QSize(0, 0) : area.size);
    }
};

}  // namespace

TEST_F(Kinds, ACopyOfWhatWasReadIsWrittenAsItWas) {
    const auto plain = [](const QString &xml) { return xml.simplified().replace("> <", "><").toStdString(); };
    for (const QString &element : EffectElements()) {
        EXPECT_EQ(plain(Saved(*CloneEffect(Loaded(element).get()))), plain(element));
    }
}

TEST_F(Kinds, NoNumberInAFileAndNoSizeHarmsThem) {
    const QRegularExpression number(R"( VN\w+="(-?\d+))");
    for (const QString &element : EffectElements()) {
        for (auto all = number.globalMatch(element); all.hasNext();) {
            const QRegularExpressionMatch found = all.next();
            for (const char *absurd : {"0", "-2147483648", "2147483647"}) {
                SCOPED_TRACE((element.left(20) + found.captured() + " as " + absurd).toStdString());
                const auto layer =
                    Loaded(QString(element).replace(found.capturedStart(1), found.capturedLength(1), absurd));
                RunBriefly(*layer, WholeArea());
            }
        }
        for (const QSize size : {QSize(1, 1), QSize(0, 0), QSize(7, 1)}) {
            RunBriefly(*Loaded(element), EffectArea(size));
            RunBriefly(*MakeEffect(Loaded(element)->type), EffectArea(size));
        }
    }
}

TEST_F(Kinds, WhatAFileLeavesOutFollowsFromTheRest) {
    const auto pattern = Loaded<C2DMatrixEffect>(R"(<VNEffect Type="6" VNESize="7"/>)");
    EXPECT_EQ(pattern->pattern.space, 7);
    EXPECT_EQ(pattern->pattern.fadeSize, 3);
    EXPECT_EQ(Loaded<CShaderEffect>(R"(<VNEffect Type="7" VNEType="449"/>)")->shaderNumber, 17);
    EXPECT_TRUE(Saved(*Loaded(R"(<VNEffect Type="4" VNEVideoLen="900"/>)")).contains(R"(VNEVideoStop="900")"));
    EXPECT_TRUE(
        Saved(*Loaded(R"(<VNEffect Type="13"/>)")).contains(R"(VNEGradType="0" VNEGradEffect="0" VNDirection="0")"));
}
