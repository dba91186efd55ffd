// The OpenGL thread, and what is drawn on it. Without OpenGL these tests fail.
#include <gtest/gtest.h>

#include <QDeadlineTimer>
#include <QProcess>
#include <QSemaphore>
#include <QTemporaryDir>
#include <QTest>
#include <QThread>

#include "grelmo/effects/gl/3d_matrix.h"
#include "grelmo/effects/objects/3d_object_effect.h"
#include "grelmo/effects/objects/particles_effect.h"
#include "grelmo/effects/shaders/shader_effect.h"
#include "tests/common/support/media_files.h"
#include "tests/grelmo/support/effects.h"

namespace {

constexpr int kPatienceMs = 120'000;

struct AnyPainter {
    using Order = std::function<void(CGlCanvas &)>;
    void Draw(CGlCanvas &canvas, const Order &order) { order(canvas); }
};

AnyPainter::Order Clearing(float red, float blue) {
    return [=](CGlCanvas &canvas) {
        canvas.glClearColor(red, 0, blue, 0);
        canvas.glClear(GL_COLOR_BUFFER_BIT);
    };
}

std::string Colors(const QImage &image) {
    return Letters(image, {Qt::black, Qt::red, Qt::green, Qt::blue, Qt::white});
}

QImage FinishedPicture(CGlMailbox &mailbox) {
    QImage picture;
    EXPECT_TRUE(mailbox.Wait(kPatienceMs) && mailbox.Take(picture));
    return picture;
}

std::string Finished(CGlMailbox &mailbox) {
    return Colors(FinishedPicture(mailbox));
}

/// Red, green; blue, white.
QImage FourColors() {
    QImage image(2, 2, kImageFormat);
    const QRgb pixels[] = {0xffff0000, 0xff00ff00, 0xff0000ff, 0xffffffff};
    std::copy_n(pixels, 4, reinterpret_cast<QRgb *>(image.bits()));
    return image;
}

class Drawing : public testing::Test, public CEffectProject {
protected:
    static std::string Played(C3DViewEffect &effect, const QSize &size, int ms) {
        effect.InitSize(size.width(), size.height());
        effect.Play(ms);
        AwaitPicture(effect);
        return Colors(effect.image);
    }
};

}  // namespace

TEST_F(Drawing, NobodyWaitsForADrawingThatHangsAndTheNewestOrderWins) {
    QSemaphore begun, release;
    auto hanging = std::make_unique<CGlMailbox>();
    hanging->Post<AnyPainter>({1, 1}, [&](CGlCanvas &) {
        begun.release();
        release.acquire();
    });
    ASSERT_TRUE(begun.tryAcquire(1, kPatienceMs));
    hanging.reset();

    CShaderEffect effect;
    effect.InitSize(2, 1);
    effect.Play(25);
    EXPECT_EQ(Colors(effect.image), "00");
    CGlMailbox mailbox, view(CGlThread::ForViews());
    mailbox.Post<AnyPainter>({1, 1}, [](CGlCanvas &) { ADD_FAILURE() << "replaced before its turn"; });
    mailbox.Post<AnyPainter>({2, 1}, Clearing(1, 0));
    view.Post<AnyPainter>({1, 1}, Clearing(0, 1));
    EXPECT_EQ(Finished(view), "3");
    EXPECT_TRUE(mailbox.IsBusy());

    release.release();
    EXPECT_EQ(Finished(mailbox), "11");
}

TEST_F(Drawing, AThreadThatHangsIsLeftBehind) {
    QSemaphore begun, release, ended;
    {
        CGlThread thread;
        CGlMailbox mailbox(thread);
        mailbox.Post<AnyPainter>({1, 1}, [&](CGlCanvas &) {
            begun.release();
            release.acquire();
            QObject::connect(QThread::currentThread(), &QThread::finished, [&] { ended.release(); });
        });
        ASSERT_TRUE(begun.tryAcquire(1, kPatienceMs));
    }
    release.release();
    EXPECT_TRUE(ended.tryAcquire(1, kPatienceMs));
}

/// For the next test, in a program of its own.
TEST_F(Drawing, DISABLED_DrawsForSecondsAfterTheProgramsEnd) {
    QSemaphore begun;
    CGlMailbox mailbox;
    mailbox.Post<AnyPainter>({200, 200}, [&](CGlCanvas &canvas) {
        begun.release();
        CShaderPlan::Order order;
        for (const QDeadlineTimer end(6000); !end.hasExpired();) {
            order.file = CShaderPlan::FileOf(++order.number);
            CShaderPlan().Draw(canvas, order);
        }
    });
    ASSERT_TRUE(begun.tryAcquire(1, kPatienceMs));
}

/// The drawing is over when the program no longer waits for it, but still closes its screen.
TEST_F(Drawing, DISABLED_DrawsUntilTheProgramsEnd) {
    static std::atomic<bool> isClosing = false;
    qAddPostRoutine([] {  // after that of the thread, which has yet to start
        isClosing = true;
        QThread::msleep(500);
    });
    struct LatePainter {
        using Order = QSemaphore *;
        void Draw(CGlCanvas &, Order begun) {
            begun->release();
            while (!isClosing) {
                QThread::msleep(1);
            }
        }
        ~LatePainter() { std::abort(); }
    };
    QSemaphore begun;
    CGlMailbox mailbox;
    mailbox.Post<LatePainter>({1, 1}, &begun);
    ASSERT_TRUE(begun.tryAcquire(1, kPatienceMs));
}

TEST_F(Drawing, AProgramEndsSoundlyInTheMiddleOfADrawing) {
    for (const char *drawing : {"--gtest_filter=*AfterTheProgramsEnd", "--gtest_filter=*UntilTheProgramsEnd"}) {
        QProcess program;
        program.setProcessChannelMode(QProcess::ForwardedChannels);
        program.start(QCoreApplication::applicationFilePath(), {"--gtest_also_run_disabled_tests", drawing});
        EXPECT_TRUE(program.waitForFinished(kPatienceMs));
        EXPECT_EQ(program.exitStatus(), QProcess::NormalExit) << drawing;
        EXPECT_EQ(program.exitCode(), 0) << drawing;
    }
}

TEST_F(Drawing, AShaderThatFailsOrIsTooSlowIsBlackAndToldOnce) {
    CShaderPlan::Order broken, slow;
    broken.number = 1;
    broken.file = MakeFile("broken.frag", "void main() { nonsense; }");
    slow.number = 2;
    slow.file = MakeFile(
        "slow.frag", "varying vec2 texCoordOut; void main() { gl_FragColor = vec4(step(0.5, texCoordOut), 0, 1); }");
    slow.patienceMs = 0;
    CGlMailbox mailbox;
    for (int i = 0; i < 2; ++i) {
        mailbox.Post<CShaderPlan>({1, 1}, broken);
        EXPECT_EQ(Finished(mailbox), "0");
    }
    for (const char *picture : {"2? 01", "2? 01", "00 00"}) {
        mailbox.Post<CShaderPlan>({2, 2}, slow);
        EXPECT_EQ(Finished(mailbox), picture);
    }
    QStringList titles;
    while (const std::optional<GlFailure> failure = CGlThread::ForEffects().TakeFailure()) {
        titles << failure->title;
        EXPECT_FALSE(failure->text.isEmpty());
    }
    EXPECT_EQ(titles, (QStringList{"Shader Effect #1", "Shader Effect #2"}));
}

TEST_F(Drawing, ObjectsStandInAGridInTheMiddleSquare) {
    C3DObjectEffect effect;
    effect.repeatX = 2;
    EXPECT_EQ(Played(effect, {8, 4}, 25), "00000000 00000000 00000000 00000000");
    effect.sequence.transformations = {{1000, Qt::red, {2.5f, 2.5f, 2.5f}, {2.5f, 7.5f, 0}, {}}};
    for (const ObjectKind kind : {ObjectKind::Cube, ObjectKind::Sphere, ObjectKind::Pyramid}) {
        effect.objectKind = kind;
        EXPECT_EQ(Played(effect, {8, 4}, 25), "00010100 00000000 00000000 00000000") << int(kind);
    }
    QImage preview;
    EXPECT_TRUE(QTest::qWaitFor([&] { return effect.RenderPreview({4, 4}, preview); }, kPatienceMs));
    EXPECT_EQ(Colors(preview), "0101 0000 0000 0000");
}

TEST_F(Drawing, SpritesAreUprightTintedAndLeaveThePictureOpaque) {
    QTemporaryDir folder;
    QImage sprite = FourColors();
    sprite.setPixel(1, 0, 0);
    sprite.save(folder.filePath("sprite.png"));
    const Sprite lower{{}, {0, 1, 0}, 2, 180}, upper{{}, {1, 0, 1}, 2, 0};
    CGlMailbox mailbox;
    mailbox.Post<C2DParticles>({2, 2}, {{lower, upper}, folder.filePath("sprite.png"), 1});
    EXPECT_EQ(Finished(mailbox), "10 3?");

    CParticlesEffect effect;
    effect.colors.fill(Qt::white);
    effect.BuildColorRamp();
    EXPECT_EQ(Played(effect, {25, 25}, 25)[12 * 26 + 12], '4');
}

TEST_F(Drawing, MatricesShowTheirPixelsAsCells) {
    CMatrix &matrix = AddMatrix({2, 2}, 0);
    matrix.viewOffsetX = 1;
    matrix.viewOffsetY = 3;
    project.Layout().cells = {{1, 1, 1}, {1, 1, 1}};
    CGlMailbox mailbox(CGlThread::ForViews());
    const auto flat = [&] {
        const MatrixOutline outline(matrix, project.Layout().cells, true);
        EXPECT_EQ(outline.ViewRect(), QRectF(1, -3, 3, 3));
        mailbox.Post<AnyPainter>({16, 12}, [outline](CGlCanvas &canvas) {
            QMatrix4x4 projection;
            projection.ortho(0, 4, 0, 3, -1, 1);
            C2DMatrix object(outline);
            object.SetTexture(FourColors());
            object.Draw(canvas, projection, 1);
        });
        return Colors(FinishedPicture(mailbox).scaled(4, 3));
    };
    const auto spatial = [&] {
        mailbox.Post<AnyPainter>({3, 3}, [outline = VolumeOutline(project.Layout(), 0)](CGlCanvas &canvas) {
            C3DMatrix object(outline);
            object.stages.at(0)->SetTexture(FourColors());
            object.Draw(canvas, FlatProjection(canvas.Size(), 1.5f), {}, 1);
        });
        return Finished(mailbox);
    };
    EXPECT_EQ(flat(), "0102 0000 0304");
    EXPECT_EQ(spatial(), "102 000 304");

    QTemporaryDir folder;
    FourColors().copy(0, 1, 1, 1).save(folder.filePath("blue.png"));
    matrix.hasBackground = true;
    matrix.backgroundFile = folder.filePath("blue.png");
    matrix.patchKind = PatchKind::Custom;
    matrix.patch.resize(1);
    EXPECT_EQ(flat(), "0133 0333 0333");
    EXPECT_EQ(spatial(), "000 000 300");
}

TEST_F(Drawing, LinesBetweenCellsAreEvenAtEachSize) {
    constexpr int kCells = 20, kMostWidth = 400;
    const CMatrix &matrix = AddMatrix({kCells, 1}, 0);
    const MatrixOutline outline(matrix, {}, true);
    QImage white(kCells, 1, kImageFormat);
    white.fill(Qt::white);
    CGlMailbox mailbox(CGlThread::ForViews());
    for (int width = kCells; width < kMostWidth; width += 7) {
        mailbox.Post<AnyPainter>({width, 1}, [&](CGlCanvas &canvas) {
            QMatrix4x4 projection;
            projection.ortho(0, float(outline.ViewRect().width()), -0.1f, 0, -1, 1);
            C2DMatrix object(outline);
            object.SetTexture(white);
            object.Draw(canvas, projection, 1);
        });
        const QStringList lines = QString::fromStdString(Finished(mailbox)).split('4', Qt::SkipEmptyParts);
        EXPECT_EQ(lines.size(), width < 4 * kCells ? 0 : kCells - 1) << width;
        EXPECT_LE(QSet<QString>(lines.begin(), lines.end()).size(), 1) << width;
    }
}

TEST_F(Drawing, AReopenedSceneOfAShaderUnderAPatternReachesTheChannels) {
    QTemporaryDir folder;
    const QString before = QDir::currentPath();
    QDir::setCurrent(folder.path());
    AddMatrix({16, 8}, 0);
    const int index = AddScene("Rings", Qt::white);
    Scene(index).layers.push_back(Loaded(R"(<VNEffect Type="7" VNEType="1" VNEColor="65535"/>)"));
    Scene(index).layers.push_back(Loaded(R"(<VNEffect Type="6" VNEType="10"><VNEColors>
        <VNEColor VNEClr="0"/><VNEColor VNEClr="16711935"/></VNEColors></VNEffect>)"));
    ASSERT_TRUE(PlayOn(AddSelection({{0, 0, 16, 8}}), index));
    EXPECT_TRUE(project.files.SaveNow("Rings.ol4").ok && project.files.Open("Rings.ol4").ok);
    QDir::setCurrent(before);

    // Yellow times magenta.
    const auto sendsRed = [this] {
        Advance(25);
        QSet<QRgb> sent;
        for (int pixel = 0; pixel < 16 * 8; ++pixel) {
            sent.insert(Sent(3 * pixel) & RGB_MASK);
        }
        return sent.contains(0xff0000) && sent.contains(0) && !sent.contains(0xffff00);
    };
    EXPECT_TRUE(QTest::qWaitFor(sendsRed, kPatienceMs));
}

TEST_F(Drawing, AShaderStaysLitWhileAMatrixIsMoved) {
    AddMatrix({8, 8}, 0);
    AddMatrix({8, 8}, kUniverseChannels);
    const int index = AddScene("Rings", Qt::white);
    Scene(index).layers[0] = Loaded(R"(<VNEffect Type="7" VNEType="1" VNEColor="65535"/>)");
    ASSERT_TRUE(project.playback.PlayScene(index));
    ASSERT_TRUE(QTest::qWaitFor([this] { return Advance(25), !IsDark(); }, kPatienceMs));
    for (int move = 0; move < 5; ++move) {
        project.Layout().matrices.At(1)->viewOffsetY -= project.Layout().cells.Pitch().y();
        project.choices.UpdateSelections();
        for (int tick = 0; tick < 10; ++tick) {
            Advance(25);
            ASSERT_FALSE(IsDark()) << "move " << move << ", tick " << tick;
            QTest::qWait(5);
        }
    }
}
