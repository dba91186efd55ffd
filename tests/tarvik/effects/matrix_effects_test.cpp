/*
 * Runs the effects for matrices, from patterns and texts to pictures and videos, mostly on two
 * cells side by side, whose colours can be listed in full. Run gives a copy of an effect its cells
 * and lets the runtime compute it, Colors lists the outcome, and ReadAs builds an effect from a
 * piece of XML. The later tests hand effects to a worker, which computes them in a runtime of its
 * own and passes that to a callback; TakeComputed then takes over the frames. The callback comes
 * while the test waits with qWaitFor, not during Start.
 */
#include <gtest/gtest.h>

#include <QtCore/QFile>
#include <QtCore/QTemporaryDir>
#include <QtTest/QTest>
#include <atomic>
#include <thread>

#include "tarvik/document/effects_file.h"
#include "tarvik/effects/kinds/matrix_anim_effect.h"
#include "tarvik/effects/kinds/matrix_gif_effect.h"
#include "tarvik/effects/kinds/matrix_media_effect.h"
#include "tarvik/effects/kinds/matrix_text_effect.h"
#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/effects/playing/effect_runtime.h"
#include "tarvik/effects/playing/effect_worker.h"
#include "tests/common/support/media_files.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

constexpr Rgbw kRed{255, 0, 0, 0}, kBlue{0, 0, 255, 0};

template <class Effect>
Effect ReadAs(const QByteArray &element) {
    CEffectsFile file;
    // ASSERT_TRUE can't be used here, since it returns without a value and this function has to
    // return an effect.
    EXPECT_TRUE(file.LoadXml("<VNFile Version=\"2.0\">" + element + "</VNFile>") && file.SelectElement("VNEffect"));
    file.EnterEffect();
    Effect effect;
    effect.ReadXml(file);
    return effect;
}

/// A picture two pixels wide and one high.
QImage MakePair(QColor left, QColor right) {
    QImage image(2, 1, QImage::Format_RGB32);
    image.setPixelColor(0, 0, left);
    image.setPixelColor(1, 0, right);
    return image;
}

/// Knows whether it died on the thread that made it: one with a video must.
class CHomelyEffect : public CMatrixAnimEffect {
public:
    CHomelyEffect(const CMatrixAnimEffect &effect, std::atomic<int> &strays)
        : CMatrixAnimEffect(effect), strays(strays) {}
    // Adds 1 if the effect dies on another thread than the one that built it. The counter is
    // atomic because that may happen on the worker's thread, and it has to outlive the effect.
    ~CHomelyEffect() override { strays += std::this_thread::get_id() != home; }

private:
    const std::thread::id home = std::this_thread::get_id();
    std::atomic<int> &strays;
};

/// What a worker still holds of it goes late.
struct Lingering {
    // A copy takes this value along instead of asking again, so copies made on a worker's thread
    // still know where the first one was built.
    std::thread::id home = std::this_thread::get_id();
    ~Lingering() {
        if (std::this_thread::get_id() != home) {
            QTest::qSleep(50);
        }
    }
};

/// Effects on a matrix of two cells, without fixtures.
class MatrixEffects : public testing::Test {
protected:
    ShowBuilder desk;
    CEffectRuntime runtime;
    QTemporaryDir folder;

    QString Path(const char *name) { return folder.filePath(QString::fromLatin1(name)); }

    void Write(const char *name, const QByteArray &bytes) {
        QFile file(Path(name));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(bytes);
    }
    template <class Effect>
    void Run(Effect effect) {
        // The effect is a copy, so the caller's stays unchanged and can be altered and run again.
        // The computed length has to be read from the runtime's effect.
        effect.rows = 1;
        effect.columns = 2;
        effect.cells.assign(2, {nullptr, 0, true});
        runtime.SetEffect(std::make_unique<Effect>(effect));
        runtime.Generate();
    }
    /// The colour of each cell, frame by frame.
    std::vector<Rgbw> Colors() const {
        std::vector<Rgbw> colors;
        // Frames form the outer loop: with two cells, entries 0 and 1 are the first frame, 2 and 3
        // the second.
        for (int frame = 0; frame < runtime.FrameCount(); ++frame) {
            for (const ColorCell &cell : runtime.ColorCells()) {
                colors.push_back({quint8(cell.red[frame]), quint8(cell.green[frame]), quint8(cell.blue[frame]),
                                  quint8(cell.white[frame])});
            }
        }
        return colors;
    }
};

}  // namespace

TEST_F(MatrixEffects, AnAnimatedPictureGivesItsFrames) {
    // Two pictures of 2 x 1 pixels: red, then blue.
    const QByteArray gif = QByteArray::fromHex(
        "474946383961020001008000 00ff00000000ff 2c000000000200010000 0202040a00 2c000000000200010000 02024c0a00 3b");
    Write("fire.gif", gif);
    CMatrixGifEffect effect(40);
    effect.file = Path("fire.gif");
    Run(effect);
    EXPECT_EQ(Colors(), (std::vector<Rgbw>{kRed, kRed, kBlue, kBlue}));
    // Two frames of 40 ms each.
    EXPECT_EQ(runtime.Effect()->length, 80);

    CMatrixMediaEffect media(40);
    media.kind = CMatrixMediaEffect::Animation;
    media.file = effect.file;
    Run(media);
    EXPECT_EQ(Colors(), (std::vector<Rgbw>{kRed, kRed, kBlue, kBlue}));
    // As a plain picture the same file gives its first frame and no movement.
    media.kind = CMatrixMediaEffect::Picture;
    Run(media);
    EXPECT_EQ(Colors(), (std::vector<Rgbw>{kRed, kRed}));

    // Nothing is compared for these contents: an empty file, a bare header, a file cut off after
    // 30 bytes and one without any structure just have to be run through.
    for (const QByteArray &damaged : {QByteArray(), QByteArray("GIF89a"), gif.left(30), QByteArray(500, 'x')}) {
        Write("damaged.gif", damaged);
        effect.file = media.file = Path("damaged.gif");
        Run(effect);
        Run(media);
    }
    effect.file = media.file = Path("missing.gif");
    Run(effect);
    EXPECT_EQ(runtime.Effect()->length, 40) << "one dark frame keeps the effect's place in the scene";
    EXPECT_EQ(runtime.FrameCount(), 1);
    Run(media);
    EXPECT_EQ(runtime.Effect()->length, 40);
}

TEST_F(MatrixEffects, RecordedPicturesAreStoredInTheEffect) {
    CMatrixMediaEffect effect(100);
    effect.kind = CMatrixMediaEffect::Sequence;
    effect.SetImageSize(640, 480);
    effect.AddFrame(MakePair(Qt::red, Qt::blue));
    effect.AddFrame(MakePair(Qt::blue, Qt::blue));
    // The longer side becomes 100 and the other follows in proportion: 480 x 100 / 640 = 75. The
    // added picture is stretched to that size whatever its own shape.
    EXPECT_EQ(effect.pictures[0].size(), QSize(100, 75));

    CEffectsFile file;
    file.NewDocument();
    file.AddEffect(effect.Type());
    effect.WriteXml(file);
    QByteArray xml = file.GetXml(0);
    // The last closing tag is that of the document's root. Cutting before it leaves the effect's
    // element alone, which ReadAs then puts into a root of its own.
    xml = xml.mid(xml.indexOf("<VNEffect"), xml.lastIndexOf("</") - xml.indexOf("<VNEffect"));
    CMatrixMediaEffect copy = ReadAs<CMatrixMediaEffect>(xml);
    ASSERT_EQ(copy.pictures.size(), 2);
    // An unreadable picture keeps its place as a dark frame, so the pictures behind it don't move
    // forward in time, and the length is 3 x 100.
    copy.pictures.insert(1, QImage());  // one that couldn't be read
    Run(copy);
    EXPECT_EQ(Colors(), (std::vector<Rgbw>{kRed, kBlue, {}, {}, kBlue, kBlue}));
    EXPECT_EQ(runtime.Effect()->length, 300);
    // With a size given, fill also enlarges the list; each picture becomes one frame.
    copy.pictures.fill(MakePair(Qt::red, Qt::blue), CMatrixMediaEffect::kMostPictures);
    Run(copy);
    EXPECT_EQ(runtime.FrameCount(), 15000);

    // For 5000 x 10 the shorter side would be 10 x 100 / 5000 = 0.2 and is kept at 1. Without any
    // size the result is a full square.
    const struct {
        int width, height;
        QSize size;
    } cases[] = {{480, 640, {75, 100}}, {300, 300, {100, 100}}, {5000, 10, {100, 1}}, {0, 0, {100, 100}}};
    for (const auto &row : cases) {
        effect.SetImageSize(row.width, row.height);
        // Setting a size drops the recorded pictures, so that all pictures in the list have the
        // same size.
        EXPECT_TRUE(effect.pictures.isEmpty());
        effect.AddFrame(MakePair(Qt::red, Qt::blue));
        EXPECT_EQ(effect.pictures[0].size(), row.size);
    }
    const auto damaged = ReadAs<CMatrixMediaEffect>(
        R"(<VNEffect VNEMediaType="2"><VNEParams><VNEPixmap VNEData="zz"/><VNEPixmap/></VNEParams></VNEffect>)");
    ASSERT_EQ(damaged.pictures.size(), 2);
    Run(damaged);
    // Both damaged pictures count, which makes two dark frames of two cells.
    EXPECT_EQ(Colors(), std::vector<Rgbw>(4));
}

TEST_F(MatrixEffects, APartOfThePictureFillsTheMatrix) {
    // Four stripes of 50 pixels; the editor showed them in half the size, 25 pixels below the upper edge.
    QImage picture(200, 100, QImage::Format_RGB32);
    for (int x = 0; x < 200; ++x) {
        for (int y = 0; y < 100; ++y) {
            // The integer division makes the stripes: x = 120 gives 120 / 50 x 50 = 100. Red thus
            // tells the stripe and green the half.
            picture.setPixelColor(x, y, QColor(x / 50 * 50, y < 50 ? 0 : 200, 0));
        }
    }
    CMatrixMediaEffect effect;
    effect.columns = 2;
    effect.rows = 1;
    // The second value is the selected area, the third the editor's view, in which the area is
    // measured. The picture of 200 x 100 fits into the view at half its size, 100 x 50, with 25
    // pixels left above it. The area therefore begins at (25 x 2, (25 - 25) x 2) = (50, 0) and is
    // 100 x 50 pixels large, which covers the stripes 50 and 100.
    effect.part = {true, QRect(25, 25, 50, 25), QRect(0, 0, 100, 100)};
    const auto colors = [&] {
        const QImage fitted = effect.GetMatrixImage(picture);
        return std::make_pair(fitted.pixel(0, 0), fitted.pixel(1, 0));
    };
    EXPECT_EQ(colors(), std::make_pair(qRgb(50, 0, 0), qRgb(100, 0, 0)));
    effect.part.area = QRect(0, 50, 100, 25);
    // Scaling down picks single pixels: mixing the stripes would give a red of 25 and 125 instead
    // of 0 and 100.
    EXPECT_EQ(colors(), std::make_pair(qRgb(0, 200, 0), qRgb(100, 200, 0)));
    effect.part.area = QRect(50, 50, 0, 25);  // nothing selected: the whole picture
    EXPECT_EQ(colors().first, effect.GetMatrixImage(picture).pixel(0, 0));
    EXPECT_EQ(effect.GetMatrixImage(picture).size(), QSize(2, 1));
    // With an empty view there is no scale to convert the area by, and the result is a null
    // picture.
    effect.part = {true, QRect(0, 0, 5, 5), QRect()};
    EXPECT_TRUE(effect.GetMatrixImage(picture).isNull());
    EXPECT_TRUE(effect.GetMatrixImage(QImage()).isNull());
}

TEST_F(MatrixEffects, MissingAttributesTakeTheirDefaults) {
    auto animation = ReadAs<CMatrixAnimEffect>(R"(<VNEffect VNESize="6"/>)");
    EXPECT_EQ(animation.space, 6);
    EXPECT_EQ(animation.fadeSize, 3);
    EXPECT_TRUE(animation.hasFade && animation.colors.isEmpty());

    const auto text = ReadAs<CMatrixTextEffect>(R"(<VNEffect VNEFadeTime="1" VNETextClr="9|0|0|0"/>)");
    EXPECT_EQ(text.font.family(), "Arial");
    EXPECT_EQ(text.backColor, Rgbw());
    EXPECT_TRUE(text.blendsFrames);
    // The flag isn't taken over by a copy.
    EXPECT_FALSE(CMatrixTextEffect(text).blendsFrames);

    const auto media = ReadAs<CMatrixMediaEffect>(R"(<VNEffect VNEArea="1" VNERcArea="10|20|100"/>)");
    // Three numbers don't make a rectangle, so the area stays empty, and the part isn't valid even
    // though it is switched on.
    EXPECT_EQ(media.part.area, QRect());
    EXPECT_FALSE(media.part.IsValid());
}

TEST_F(MatrixEffects, EffectsAreNamedByTheirFileOrPattern) {
    const char *const patterns[] = {"Circle", "Square",  "Rain",    "Butterfly", "Border Lines", "Rainbow", "Lines",
                                    "Lines",  "Ellipse", "Bubbles", "Matrix",    "Checkerboard", "Matrix",  "Matrix"};
    CMatrixAnimEffect animation;
    // The place in the list is the pattern's number. Names aren't unique: Lines belongs to 6 and
    // 7, Matrix to 10, 12 and 13.
    for (const char *name : patterns) {
        EXPECT_EQ(animation.Name(), name);
        ++animation.pattern;
    }
    CMatrixMediaEffect media;
    CMatrixGifEffect gif;
    CMatrixVideoEffect video;
    EXPECT_EQ(media.Name() + gif.Name() + video.Name() + CMatrixTextEffect().Name(), "MediaAnimatedVideoText");
    // The name is that of the file with its ending but without its folder.
    media.file = gif.file = video.file = QStringLiteral("/shows/fire.x");
    EXPECT_EQ(media.Name() + gif.Name() + video.Name(), "fire.xfire.xfire.x");
}

TEST_F(MatrixEffects, AnEffectTakesTheSizeOfItsMatrix) {
    CMatrixAnimEffect effect(120);
    CMatrix matrix(&desk.Profile(GenericProfile::Rgb), 1, 5, 3);
    // A plain pointer is borrowed, and the matrix stays with the caller. The effect takes over the
    // size and keeps it when the matrix is gone.
    effect.SetMatrix(&matrix);
    EXPECT_FALSE(effect.OwnsMatrix());
    effect.SetMatrix(nullptr);
    EXPECT_EQ(QSize(effect.columns, effect.rows), QSize(5, 3));
    // A matrix passed as unique_ptr belongs to the effect. Copying the effect then copies the
    // matrix too, so the copy still has its own after the original has released it.
    effect.SetMatrix(std::make_unique<CMatrix>(matrix.profile, 1, 2, 2));
    const CMatrixAnimEffect copy(effect);
    EXPECT_TRUE(copy.OwnsMatrix());
    EXPECT_NE(copy.Matrix(), effect.Matrix());
    effect.ReleaseMatrix();
    EXPECT_EQ(effect.Matrix(), nullptr);
    EXPECT_EQ(copy.Matrix()->width, 2);
}

TEST_F(MatrixEffects, AVideoStartsAgainOrTellsThatItEnded) {
    int ends = 0;
    CMatrixVideoEffect video(40);
    video.onFinished = [&ends] { ++ends; };
    // A video that loops, as it does by default, doesn't report its end.
    emit video.video.finished();
    EXPECT_EQ(ends, 0);
    video.loops = false;
    emit video.video.finished();
    EXPECT_EQ(ends, 1);
    CMatrixVideoEffect copy(video);
    emit copy.video.finished();
    // The copy has a video of its own, and its end doesn't reach the callback of the original.
    EXPECT_EQ(ends, 1);
    EXPECT_TRUE(copy.GetFrameImage().isNull());
}

TEST_F(MatrixEffects, TheCurrentPictureOfAVideoFillsTheMatrix) {
    const QString file = MakeMedia(
        "halves.mp4", {"-f", "lavfi", "-i", "color=black:s=64x32:r=25:d=0.2,drawbox=x=32:w=32:h=32:c=white:t=fill"});
    CMatrixVideoEffect effect(40);
    effect.columns = 2;
    effect.rows = 1;
    ASSERT_TRUE(effect.video.Open(file, false));
    effect.video.Play();
    // Playing delivers its pictures bit by bit, and qWaitFor lets events through in the meantime.
    ASSERT_TRUE(QTest::qWaitFor([&effect] { return !effect.video.GetFrame().isNull(); }));
    const auto greys = [&effect] {
        const QImage picture = effect.GetFrameImage();
        // Comparing with the middle grey is enough, as the encoded video needn't keep black and
        // white exactly.
        return std::make_pair(qGray(picture.pixel(0, 0)) > 127, qGray(picture.pixel(1, 0)) > 127);
    };
    EXPECT_EQ(greys(), std::make_pair(false, true));
    // The view is twice as large as the video of 64 x 32, so the area begins at 70 / 2 = 35 and is
    // 20 pixels wide. It lies entirely in the white half, which begins at 32.
    effect.part = {true, QRect(70, 10, 40, 20), QRect(0, 0, 128, 64)};
    EXPECT_EQ(greys(), std::make_pair(true, true));
    EXPECT_TRUE(CMatrixVideoEffect(effect).GetFrameImage().isNull());
}

TEST_F(MatrixEffects, LongEffectsAreComputedBesideTheDesk) {
    CMatrixAnimEffect effect(10);
    effect.rows = 1;
    effect.columns = 2;
    effect.cells.assign(2, {nullptr, 0, true});
    // The effect is captured by reference, so later changes to it, such as the smaller number of
    // cells below, show in the next one made.
    const auto make = [&effect](int number) {
        effect.number = number;
        return std::make_unique<CMatrixAnimEffect>(effect);
    };
    runtime.SetEffect(make(8));
    runtime.Generate();
    const std::vector<Rgbw> before = Colors();

    // Declared before the worker, so that the list outlives it and the callbacks that write to it.
    std::vector<int> lengths;
    CEffectWorker worker;
    const auto take = [&](CEffectRuntime &computed) {
        lengths.push_back(computed.FrameCount());
        EXPECT_TRUE(runtime.TakeComputed(computed));
    };
    worker.Start(make(3), take);
    worker.Start(make(5), take);  // overtakes the first one
    // Until a result has been taken over, the runtime keeps showing the old effect.
    EXPECT_EQ(Colors(), before);
    ASSERT_TRUE(QTest::qWaitFor([&lengths] { return !lengths.empty(); }));
    // One callback came, for the effect with number 5: its 10 frames of 10 ms make the length of
    // 100. The overtaken one would have added an entry of its own.
    EXPECT_EQ(lengths, std::vector<int>{10});
    EXPECT_EQ(runtime.FrameCount(), 10);
    EXPECT_EQ(runtime.Effect()->length, 100);
    const std::vector<Rgbw> taken = Colors();
    runtime.SetEffect(make(5));
    runtime.Generate();
    EXPECT_EQ(Colors(), taken);

    worker.Start(make(4), take);
    // After this the callback must not come any more, although the events are processed for a
    // while.
    worker.Cancel();
    QTest::qWait(20);
    EXPECT_EQ(lengths.size(), 1u);
    // A result for one cell doesn't fit the runtime with its two cells and is refused.
    effect.cells.resize(1);
    CEffectRuntime other;
    other.SetEffect(make(4));
    other.Generate();
    EXPECT_FALSE(runtime.TakeComputed(other));
    CEffectWorker leaving;
    // This worker goes out of scope right after its start and must not call back then.
    leaving.Start(make(4), [](auto &) { FAIL(); });
}

TEST_F(MatrixEffects, AComputedEffectDiesOnTheThreadThatMadeIt) {
    CMatrixAnimEffect effect(10);
    effect.rows = 1;
    effect.columns = 2;
    effect.cells.assign(2, {nullptr, 0, true});
    std::atomic<int> strays = 0;
    bool isDone = false;
    {
        CEffectWorker worker;
        // If the worker's thread gives up the callback, the captured object holds it there for 50
        // ms. This stretches the moment in which the effect could be released on the wrong thread.
        worker.Start(std::make_unique<CHomelyEffect>(effect, strays),
                     [&isDone, lingering = Lingering()](CEffectRuntime &) { isDone = true; });
        EXPECT_TRUE(QTest::qWaitFor([&isDone] { return isDone; }));
    }
    // Counted after the block, when the worker is gone and can't hold the effect any longer.
    EXPECT_EQ(strays, 0);
}

TEST_F(MatrixEffects, WhoeverWaitsForALongEffectCanBreathe) {
    CMatrixAnimEffect effect(10);
    effect.rows = effect.columns = 64;
    effect.size = 10;
    effect.number = 20;
    effect.cells.assign(64 * 64, {nullptr, 0, true});
    int breaths = 0;
    // Computing has to work with and without a function to call in between.
    const std::function<void()> breathe[] = {nullptr, [&breaths] { ++breaths; }};
    for (const auto &way : breathe) {
        runtime.SetEffect(std::make_unique<CMatrixAnimEffect>(effect));
        // Compute comes back when the work is done: 20 x 10 = 200 frames are there without waiting
        // for a callback.
        CEffectWorker::Compute(runtime, way);
        EXPECT_EQ(runtime.FrameCount(), 200);
    }
    EXPECT_GT(breaths, 0);
}

TEST_F(MatrixEffects, NumbersWhoseSumsWouldOverflowAreNotTaken) {
    const auto text = ReadAs<CMatrixTextEffect>(
        R"(<VNEffect VNEFade="2147483647" VNEHOffset="2147483647" VNEVOffset="-2147483648"/>)");
    // Numbers at the limits of int are replaced by 0 and not cut to some largest value. Adding
    // even 1 to 2147483647 would already overflow.
    EXPECT_EQ(text.frameTime, 0);
    EXPECT_EQ(text.horizontalOffset, 0);
    EXPECT_EQ(text.verticalOffset, 0);
}
