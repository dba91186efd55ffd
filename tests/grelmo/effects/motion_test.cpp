// What the effects that are drawn with OpenGL work out before they draw. This program has no OpenGL.
#include <gtest/gtest.h>
#include <unistd.h>

#include <QTime>

#include "grelmo/effects/gl/3d_cell_picker.h"
#include "grelmo/effects/objects/particles_effect.h"
#include "grelmo/effects/objects/sequence.h"
#include "grelmo/effects/shaders/shader_effect.h"
#include "tests/grelmo/support/effects.h"

namespace {

bool IsClose(const QVector3D &a, const QVector3D &b) {
    return (a - b).length() < 0.01f;
}

// Runs in the child process of a death test, which GoogleTest judges by exit code and stderr, so
// the result is printed there. The second Play gives an effect another chance to report, which
// would show as a repeated message.
[[noreturn]] void PlayAllThatNeedOpenGl() {
    struct Listener : CMapper {
        void EffectFailed(const QString &, const QString &text) override { log += text.toStdString(); }
        std::string log;
    } mapper;
    const auto project = std::make_unique<CProject>();
    const CPublished published(*project, mapper);
    for (const EffectType type : {EffectType::Shader, EffectType::Particles, EffectType::Object3D}) {
        const std::unique_ptr<CEffect> effect = MakeEffect(type);
        effect->InitSize(2, 1);
        effect->Play(25);
        AwaitPicture(dynamic_cast<CAwaitedEffect &>(*effect));
        effect->Play(25);
        mapper.log += ' ' + Letters(effect->image, {Qt::black});
    }
    fprintf(stderr, "told: %s\n", mapper.log.c_str());
    _exit(0);
}

}  // namespace

TEST(Sequence, GoesFromPoseToPoseByTheTimeThatItIsGiven) {
    CSequence sequence;
    sequence.transformations = {{1000, Qt::red, {1, 1, 1}, {4, 0, 0}, {}},
                                {0, Qt::green, {3, 3, 3}, {}, {}},
                                {1000, Qt::blue, {1, 1, 1}, {}, {0, 0, 180}}};
    sequence.speed = 2;
    sequence.Start();
    sequence.Update(125);
    EXPECT_EQ(sequence.Pose().position, QVector3D(1, 0, 0));
    // At speed 2 the first 125 ms counted as 250 of the 1000 that lead to the red pose, so x was 4
    // / 4 = 1. The hour is a whole number of rounds of 2000 ms, and the other 1250 reach 1500:
    // halfway from green to blue, at scale 2 and turned by 90 degrees.
    sequence.Update(625 + 3600'000);
    EXPECT_EQ(sequence.Pose().color, QColor(0, 127, 127));
    EXPECT_TRUE(IsClose(sequence.Pose().Matrix().map(QVector3D(1, 0, 0)), {0, 2, 0}));

    sequence.SetCurrent(0);
    sequence.Update(300);
    EXPECT_EQ(sequence.Pose().color, QColor(Qt::red));
    // The higher index goes first, so that 0 still names the same entry. What remains has a length
    // of 0 ms and must be shown all the same.
    sequence.RemoveTransformation(2);
    sequence.RemoveTransformation(0);
    sequence.Update(25);
    EXPECT_EQ(sequence.Pose().color, QColor(Qt::green));
}

TEST(Particles, FlyWhereTheyAreAimedAndAgeAlongTheColours) {
    CParticlesEffect effect;
    effect.particleType = ParticleType::Beam;
    effect.heading = 25;
    effect.gravity = 0;
    effect.particleRotation = 90;
    effect.colorCount = 3;
    effect.BuildColorRamp();
    effect.SetEmitterFromView({300, 50}, {400, 200});
    effect.Seed(1);
    effect.InitSize(0, 0);
    effect.Play(10'000);
    ASSERT_EQ(effect.Sprites().size(), 1000u);
    int young = 0;
    for (const Sprite &sprite : effect.Sprites()) {
        // The step is a thirtieth of a second at most.
        EXPECT_NEAR(sprite.position.x(), 29 - 0.83, 0.84);
        EXPECT_NEAR(sprite.position.y(), 15, 0.001);
        // The angle grows from 0 to 90 over a life and so tells the age. At 0.5 the size is 2.5
        // and the colour 0, 0.25, 1, on the way from black through blue to cyan.
        const float lived = sprite.angle / 90;
        young += lived < 0.5f;
        if (sprite.size > 0) {
            EXPECT_NEAR(sprite.size, 5 * (1 - lived), 0.001);
            EXPECT_TRUE(IsClose(sprite.color, {0, std::max(1.5f * lived - 0.5f, 0.0f), std::min(3 * lived, 1.0f)}));
        }
    }
    EXPECT_NEAR(young, 500, 60);
}

TEST(Particles, ASpiralTurnsClockwise) {
    CParticlesEffect effect;
    effect.particleType = ParticleType::Spiral;
    effect.heading = 50;  // a turn in 200 particles
    effect.InitSize(0, 0);
    EXPECT_TRUE(IsClose(effect.Sprites()[0].position, {0, 1, 0}));
    EXPECT_TRUE(IsClose(effect.Sprites()[50].position, {1, 0, 0}));
}

TEST(Shader, IsGivenItsTimeAndWhatIsHeard) {
    CEffectProject world;
    CShaderEffect effect;
    effect.InitSize(0, 0);
    EXPECT_TRUE(IsClose(QVector3D(effect.Inputs().spectra[2]), {0, 0.495f, 0.861f}));
    effect.Play(2000);
    EXPECT_FLOAT_EQ(effect.Inputs().time, 5);

    // The loudness takes the first slot and the bands follow, so the ninth band lands in
    // spectra[2].y. The first band is capped from 1.7 to 1, and the tenth, 0.75, is not passed on.
    world.mapper.state.sound = {true, 0.25f, {1.7f, 0, 0, 0, 0, 0, 0, 0, 0.5f, 0.75f}};
    EXPECT_NE(effect.Inputs().spectra[0].x(), 0.25f);
    effect.SetSound(true);
    EXPECT_EQ(effect.Inputs().spectra[0], QVector4D(0.25f, 1, 0, 0));
    EXPECT_EQ(effect.Inputs().spectra[2], QVector4D(0, 0.5f, 0, 0));

    effect.SetSound(false);
    effect.shaderNumber = 335;
    const QTime shown = QTime(0, 0).addSecs(int(effect.Inputs().time));
    // If midnight falls between the two readings the difference is negative: 23:59:59 against
    // 00:00:01 gives -86398, and adding a day makes it 2.
    EXPECT_LT((shown.secsTo(QTime::currentTime()) + 86400) % 86400, 60);
}

TEST(Shader, WithoutOpenGlItIsBlackAndToldOnce) {
    // In a process of its own, which has told nothing yet and has no screen.
    testing::GTEST_FLAG(death_test_style) = "threadsafe";
    qunsetenv("DISPLAY");
    EXPECT_EXIT(PlayAllThatNeedOpenGl(), testing::ExitedWithCode(0), "told: OpenGL is not available. 00 00 00");
}

TEST(CellPicker, FindsTheNearestCellInFrontOfTheEye) {
    // The view spans 90 degrees in height from 10 units away, so it shows the plane z = 0 from -10
    // to 10 in y and from -20 to 20 in x. Its upper right corner therefore hits the sphere at 20,
    // 10, and its middle meets the one at the origin after 10 - 1 = 9.
    C3DCellPicker picker{{200, 100}, 90, {0, 0, -10}, {}, {0, -1, 0}, {}};
    picker.spheres = {
        {{0, 0, 5}, {1, 0, 0}, 1}, {{0, 0, 0}, {2, 0, 0}, 1}, {{0, 0, -20}, {3, 0, 0}, 1}, {{20, 10, 0}, {4, 0, 0}, 1}};
    const auto pick = [&picker](int x, int y) {
        return picker.Pick(picker.MakeRay({x, y})).value_or(C3DCellPicker::Hit());
    };
    EXPECT_EQ(pick(100, 50).cell.x(), 2);
    EXPECT_FLOAT_EQ(pick(100, 50).distance, 9);
    EXPECT_EQ(pick(200, 0).cell.x(), 4);
    EXPECT_EQ(pick(200, 100).cell.x(), 0);
    // From inside a sphere the near crossing lies behind the eye, so the far one at 3 counts.
    picker.spheres.push_back({picker.eye, {5, 0, 0}, 3});
    EXPECT_FLOAT_EQ(pick(100, 50).distance, 3);
}
