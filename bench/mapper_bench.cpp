// floor: grelmo_engine grelmo_support common_support
#include "bench/limits.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <QDir>
#include <QTemporaryDir>

#include "common/profiles/channel_types.h"
#include "grelmo/effects/basic/color_effect.h"
#include "grelmo/effects/blend_modes.h"
#include "grelmo/effects/steps/step_effect.h"
#include "grelmo/engine/sacn_manager.h"
#include "tests/common/support/loopback.h"
#include "tests/grelmo/support/test_project.h"

// The mapper's tick for 255 x 170 pixels on 255 universes, each part against the least that could do its work.

namespace {

using Clock = std::chrono::steady_clock;

// 15 tiles side by side and 17 rows of them cover the wall exactly, which makes 255 tiles. A tile
// has 170 pixels, so with three colours it needs 510 channels.
constexpr QSize kWall(255, 170), kTile(17, 10);
constexpr int kTickMs = 25;

QImage Filled(QSize size, QRgb color) {
    QImage image(size, kImageFormat);
    image.fill(color);
    return image;
}

// Time on the clock, waiting included, unlike the processor time that CompareTimes takes.
double MsSince(Clock::time_point start) {
    return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
}

/// A bare loop over a table of offsets. It is called as the patch is: inlined, it measures what the compiler makes of
/// one known picture.
class CBarePatch {
public:
    // Works out all offsets beforehand, so that Render only reads and writes. The tables stand in
    // the order of the layout's matrices, and the images given to Render must have the same order.
    explicit CBarePatch(const CMatrixLayout &layout) {
        for (const auto &matrix : layout.matrices) {
            std::vector<Point> &table = tables.emplace_back();
            for (const PatchEntry &entry : matrix->patch) {
                const int universe = entry.universe * kUniverseChannels;
                // On a matrix 255 wide, the pixel at x 3 and y 2 has the index 2 * 255 + 3 = 513.
                // This works across rows because pixels of four bytes leave no padding at a row's
                // end.
                table.push_back({int(entry.y) * matrix->width + int(entry.x), universe + entry.redChannel,
                                 universe + entry.greenChannel, universe + entry.blueChannel});
            }
        }
    }

    [[gnu::noinline]] void Render(const MatrixImages &images) {
        for (size_t i = 0; i < tables.size(); ++i) {
            const auto *pixels = reinterpret_cast<const QRgb *>(images[i].constBits());
            for (const Point point : tables[i]) {
                const QRgb pixel = pixels[point.pixel];
                levels[size_t(point.red)] = quint8(qRed(pixel));
                levels[size_t(point.green)] = quint8(qGreen(pixel));
                levels[size_t(point.blue)] = quint8(qBlue(pixel));
            }
        }
        // Nothing else reads the levels, so without this the compiler could drop the loop.
        benchmark::DoNotOptimize(levels);
    }

private:
    /// Profiles have their colours in any order.
    struct Point {
        int pixel, red, green, blue;
    };
    std::vector<std::vector<Point>> tables;
    LevelBank levels{};
};

struct Wall : CTestProject {
    // Builds the same 255 x 170 pixels either as one matrix or as one tile for each universe.
    // Without a profile, the choice is left to AddMatrix.
    explicit Wall(bool asTiles = false, const std::shared_ptr<const CProfile> &profile = nullptr) {
        for (int i = 0; i < (asTiles ? kUniverses : 1); ++i) {
            CMatrix &matrix = AddMatrix(asTiles ? kTile : kWall, i * kUniverseChannels, profile);
            // Tile 16 stands in column 1 and row 1, so its offsets are 17 * 0.25 = 4.25 and 10 *
            // -0.25 = -2.5.
            matrix.viewOffsetX = float(i % 15 * kTile.width()) * 0.25f;
            matrix.viewOffsetY = float(i / 15 * kTile.height()) * -0.25f;
        }
        project.UpdateMatrices();
    }

    // Selects the wall as 255 separate pieces, each one pixel wide and 170 high.
    CMatrixSelection &AddColumns() {
        std::vector<QRect> columns;
        for (int x = 0; x < kWall.width(); ++x) {
            columns.emplace_back(x, 0, 1, kWall.height());
        }
        return AddSelection(columns);
    }

    // Initialised before the constructor's body runs, so the scene exists before the first matrix
    // is added.
    const int scene = AddScene("", QColor(200, 100, 50));
};

void PixelPatch(benchmark::State &state, int masterDimmer, double most) {
    Wall wall;
    // The bare loop never dims. At 60 the dimming counts wholly against the mapper, and the limit
    // is wider for it.
    wall.project.masterDimmer = masterDimmer;
    CBarePatch bare(wall.project.Layout());
    CompareTimes(
        state, [&] { wall.project.RenderDmxFrame(); }, [&] { bare.Render(wall.project.frames.frameImages); }, most);
}
// Both are the same few instructions: where their tables lie in memory makes up to a half.
BENCHMARK_CAPTURE(PixelPatch, full, 100, 2);
BENCHMARK_CAPTURE(PixelPatch, dimmed, 60, 2.5);

void WholeTick(benchmark::State &state, bool asTiles) {
    Wall wall(asTiles);
    wall.project.playback.PlayScene(wall.scene);
    CBarePatch bare(wall.project.Layout());
    // The same colour as the scene's: 0xc8, 0x64 and 0x32 are 200, 100 and 50.
    const QImage layer = Filled(kWall, 0xffc86432);
    QImage area = Filled(kWall, 0);
    // A copy, so that the yardstick paints into images of its own: a QImage shares its pixels only
    // until one side writes.
    MatrixImages frames = wall.project.frames.frameImages;
    const AreaParts &parts = wall.project.choices.WholeSelection().areaLists.front();
    // The least that a tick could do: draw the layer, cut out each matrix's part over black, and
    // patch the result. Each painter is a temporary that ends with its statement, so the image is
    // finished before the next step reads it.
    const auto sameWork = [&] {
        QPainter(&area).drawImage(0, 0, layer);
        for (const CMatrixArea &part : parts) {
            QImage &frame = frames[size_t(part.matrix)];
            frame.fill(0xff000000);
            QPainter(&frame).drawImage(QPoint(), area, part.GetOffsetRect());
        }
        bare.Render(frames);
    };
    CompareTimes(
        state, [&] { wall.project.Tick(kTickMs); }, sameWork, 2);
}
BENCHMARK_CAPTURE(WholeTick, one_matrix, false);
BENCHMARK_CAPTURE(WholeTick, 255_matrices, true);

void FourLayers(benchmark::State &state) {
    const BlendMode &blend = kBlendModes[state.range(0)];
    state.SetLabel(blend.name);
    Wall wall;
    std::vector<QImage> layers;
    // Three layers on top of the scene's own colour make the four.
    for (const QRgb color : {0xff3264c8, 0xff80ff40, 0xff602090}) {
        auto layer = std::make_unique<CColorEffect>();
        layer->color = color;
        layer->blendMode = blend.mode;
        wall.Scene(wall.scene).layers.push_back(std::move(layer));
        layers.push_back(Filled(kWall, color));
    }
    wall.project.playback.PlayScene(wall.scene);
    const QImage lowest = Filled(kWall, 0xffc86432);
    QImage area = Filled(kWall, 0), frame = Filled(kWall, 0xff000000);
    const auto sameDraws = [&] {
        QPainter painter(&area);
        painter.drawImage(0, 0, lowest);
        // The lowest layer is drawn before this with the painter's default mode; only those above
        // it blend.
        painter.setCompositionMode(blend.mode);
        for (const QImage &layer : layers) {
            painter.drawImage(0, 0, layer);
        }
        // The painter has to let go of the area before the next one reads from it.
        painter.end();
        QPainter(&frame).drawImage(0, 0, area);
    };
    CompareTimes(
        state, [&] { wall.project.playback.UpdatePlayback(kTickMs); }, sameDraws, 1.3);
}
// DenseRange includes both ends, hence the 1 taken off.
BENCHMARK(FourLayers)->ArgName("blend mode")->DenseRange(0, kBlendModeCount - 1)->Iterations(200);

/// The slowest of the 32, each from its start to its end. They last long enough for circles to be drawn twice.
void SlowestTransition(benchmark::State &state, bool withShape, double most) {
    const QImage below = Filled(kWall, 0xff3264c8), own = Filled(kWall, 0xffc86432);
    QImage product = below.copy(), disc = Filled(kWall, 0);
    // A smooth white disc on a transparent ground. Its painter has to end before the image is
    // handed on as the shape.
    QPainter discPainter(&disc);
    discPainter.setRenderHint(QPainter::Antialiasing);
    discPainter.setBrush(Qt::white);
    discPainter.drawEllipse(disc.rect());
    discPainter.end();
    CTransitionPainter painter;
    painter.SetShape(withShape ? disc : QImage());

    // The slowest quarter of the frames is left out, so that moments in which the machine is busy don't count.
    const auto ratioOf = [&](CTransition transition) {
        std::vector<double> ratios;
        for (transition.SetTiming(kTickMs, 5000, false); !transition.ended; transition.Advance(kTickMs)) {
            const auto start = Clock::now();
            benchmark::DoNotOptimize(painter.Render(transition, below, own, false));
            const double ms = MsSince(start);
            // Outside both measurements. It gives the multiplication a fresh picture each time,
            // instead of the product of the frame before.
            CopyImage(below, product);
            const auto middle = Clock::now();
            QPainter multiply(&product);
            multiply.setCompositionMode(QPainter::CompositionMode_Multiply);
            multiply.drawImage(0, 0, own);
            ratios.push_back(ms / MsSince(middle));
        }
        std::sort(ratios.begin(), ratios.end());
        // Of 200 sorted ratios, this is the one at index 150.
        return ratios[ratios.size() * 3 / 4];
    };
    double slowest = 0;
    for (auto _ : state) {
        // Circles is taken as the last family: one placed after it in the enum wouldn't be
        // measured.
        for (int family = 0; family <= int(TransitionFamily::Circles); ++family) {
            for (int kind = 0; kind < KindCount(TransitionFamily(family)); ++kind) {
                slowest = std::max(slowest, ratioOf(CTransition("", TransitionFamily(family), kind)));
            }
        }
    }
    LimitFigure(state, "ratio", slowest, most);
}
// One iteration already goes through every kind of every family, frame by frame.
BENCHMARK_CAPTURE(SlowestTransition, plain, false, 3)->Iterations(1);
BENCHMARK_CAPTURE(SlowestTransition, with_shape, true, 8)->Iterations(1);

/// Three channels that carry no pixel.
std::shared_ptr<const CProfile> MovingWhite() {
    return MakeProfile({{ChannelType::Pan}, {ChannelType::Tilt}, {ChannelType::White}});
}

void StaticFadeOf255Pieces(benchmark::State &state) {
    Wall wall(false, MovingWhite());
    wall.Scene(wall.scene).staticLevels = {"\x10\x80\xff"};
    CSceneRenderer item(wall.project, wall.Scene(wall.scene), wall.AddColumns());
    std::vector<int> channels;
    for (const PatchEntry &entry : wall.project.Layout().matrices.At(0)->patch) {
        // The position of the entry's first channel among the channels of all universes; the bare
        // loop writes three from there.
        channels.push_back(entry.universe * kUniverseChannels + entry.address);
    }
    std::vector<quint8> levels(kAllChannels), wanted{0x10, 0x80, 0xff};
    float factor = 0.3f;
    const auto bareLoop = [&] {
        // Makes the compiler take the factor as unknown, so that it can't work out the loop for
        // 0.3 beforehand.
        benchmark::DoNotOptimize(factor);
        for (const int first : channels) {
            for (size_t i = 0; i < wanted.size(); ++i) {
                quint8 &level = levels[size_t(first) + i];
                // Both shares are cut to whole numbers before they are added. From 0 towards 128
                // with 0.3, the first round gives 38 and the second 26 + 38 = 64, since the levels
                // are kept between rounds.
                level = quint8(int(level * (1 - factor)) + int(factor * wanted[i]));
            }
        }
        benchmark::DoNotOptimize(levels.data());
    };
    CompareTimes(
        state, [&] { item.LayLevels(factor); }, bareLoop, 1.5);
}
BENCHMARK(StaticFadeOf255Pieces);

void StartOn255Pieces(benchmark::State &state) {
    Wall wall(false, MovingWhite());
    wall.Scene(wall.scene).staticLevels = {"\x10\x80\xff"};
    CMatrixSelection &columns = wall.AddColumns();
    for (auto _ : state) {
        wall.PlayOn(columns, wall.scene);
        wall.project.Tick(kTickMs);
        // Empties the playback, so that each iteration starts the scene anew. This is part of the
        // time that is limited; making the selection is not.
        wall.project.playback.Clear();
    }
    LimitTime(state, 10);
}
BENCHMARK(StartOn255Pieces);

/// Every pixel placed by hand, so that each is an element of the file.
void SaveBetweenTicks(benchmark::State &state) {
    // Declared before the wall, so the folder is removed only after the wall is gone. The current
    // directory moves into it because the project is saved under a bare file name.
    const QTemporaryDir folder;
    const QString before = QDir::currentPath();
    QDir::setCurrent(folder.path());
    Wall wall;
    wall.project.Layout().matrices.At(0)->patchKind = PatchKind::Custom;
    std::vector<double> longestOfEach;
    for (auto _ : state) {
        double &longest = longestOfEach.emplace_back();
        auto last = Clock::now();
        // Stands where a program would tick: each call notes the time since the last one, and the
        // longest of these gaps is the iteration's result.
        const auto breathe = [&] {
            longest = std::max(longest, MsSince(last));
            last = Clock::now();
        };
        wall.project.files.Save("Wall.ol4", breathe, {});
        // Counts the stretch from the saver's last call to its return as well.
        breathe();
        // The save has to end within its iteration, so that the next one doesn't run into it.
        wall.project.files.Wait();
    }
    QDir::setCurrent(before);
    std::sort(longestOfEach.begin(), longestOfEach.end());
    // The median, at index 4 of nine, so a few disturbed saves don't decide.
    LimitFigure(state, "ms without a tick", longestOfEach[longestOfEach.size() / 2], 10);
}
BENCHMARK(SaveBetweenTicks)->Iterations(9);

/// A key waits until the saver has what it writes.
void KeyWhileHundredsOfPaintedStepsAreSaved(benchmark::State &state) {
    const QTemporaryDir folder;
    const QString before = QDir::currentPath();
    QDir::setCurrent(folder.path());
    Wall wall;
    auto effect = std::make_unique<CStepEffect>();
    for (int i = 0; i < 500; ++i) {
        // No two of the 500 steps share a centre: x repeats after 255 steps and y after 170, so
        // the pair repeats only after 510.
        QRadialGradient patch(i * 37 % kWall.width(), i * 53 % kWall.height(), 60);
        patch.setColorAt(0, QColor::fromHsv(i * 7 % 360, 255, 255));
        patch.setColorAt(1, Qt::black);
        effect->NewStep(i - 1, nullptr);
        // Leaves row i as the only selected one, since the painting goes to all selected steps.
        effect->ClearSelection();
        effect->SelectRow(i);
        effect->PaintSelectedSteps({{}, kWall}, patch, {}, kWall);
    }
    wall.Scene(wall.scene).layers.front() = std::move(effect);
    std::vector<double> waits;
    for (auto _ : state) {
        const auto start = Clock::now();
        wall.project.files.Save("Wall.ol4", {}, {});
        // Taken before Wait, so only the time until Save returns counts, not the writing that goes
        // on after it.
        waits.push_back(MsSince(start));
        wall.project.files.Wait();
    }
    QDir::setCurrent(before);
    std::sort(waits.begin(), waits.end());
    LimitFigure(state, "ms", waits[waits.size() / 2], 50);
}
BENCHMARK(KeyWhileHundredsOfPaintedStepsAreSaved)->Iterations(5);

// Sends one packet for each universe through the manager, and the same number of equally long ones
// through bare calls to sendto. Both go to a socket on this machine that is never read.
void SacnFrame(benchmark::State &state) {
    CsACNManager sacn(QUuid::createUuid());
    const QHostAddress far(LoopbackAddress(2));
    sockaddr_in to = {};
    to.sin_family = AF_INET;
    to.sin_port = htons(kSacnPort);
    // Qt gives the address in the machine's byte order, the socket wants it in the network's.
    to.sin_addr.s_addr = htonl(far.toIPv4Address());
    const int receiver = socket(AF_INET, SOCK_DGRAM, 0), sender = socket(AF_INET, SOCK_DGRAM, 0);
    const int on = 1;
    // Has an effect on the bind only if it is set before it.
    setsockopt(receiver, SOL_SOCKET, SO_REUSEADDR, &on, sizeof(on));
    if (!sacn.Start(0, LoopbackAddress(), false, false) ||
        bind(receiver, reinterpret_cast<sockaddr *>(&to), sizeof(to)) != 0) {
        state.SkipWithError("no loopback");
    }
    const quint8 bytes[CSacnPacket::kSize] = {};
    const auto frame = [&] {
        for (int universe = 0; universe < kUniverses; ++universe) {
            sacn.SendUnicast(universe, far, bytes);
        }
        sacn.EndFrame();
    };
    const auto bareSends = [&] {
        for (int universe = 0; universe < kUniverses; ++universe) {
            // MSG_DONTWAIT keeps a full buffer from blocking the yardstick.
            sendto(sender, bytes, sizeof(bytes), MSG_DONTWAIT, reinterpret_cast<sockaddr *>(&to), sizeof(to));
        }
    };
    CompareTimes(state, frame, bareSends, 1.3);
    close(receiver);
    close(sender);
}
BENCHMARK(SacnFrame);

}  // namespace
