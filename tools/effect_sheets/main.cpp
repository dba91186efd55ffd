// Draws contact sheets of the mapper's effects into a folder, and the shaders' icons. Those need OpenGL, which a build
// doesn't have: after a change of a shader, copy ShaderEffects.png to resources/grelmo/embedded/Images/Common.
#include <QtCore/QDir>
#include <QtGui/QGuiApplication>
#include <cstdio>

#include "grelmo/effects/objects/3d_object_effect.h"
#include "grelmo/effects/objects/particles_effect.h"
#include "grelmo/effects/patterns/2d_matrix_effect.h"
#include "grelmo/effects/patterns/3d_matrix_effect.h"
#include "grelmo/effects/pictures/gradient_effect.h"
#include "grelmo/effects/shaders/shader_effect.h"
#include "grelmo/project/access.h"
#include "grelmo/project/mapper.h"
#include "grelmo/project/project.h"

namespace {

// Time passes in steps of this size: 23 ticks between two pictures are 575 ms.
constexpr int kTickMs = 25;
constexpr int kTile = 80;
constexpr int kIconSide = 48;
constexpr int kIconsInRow = 8;

/// A label and some pictures for each entry.
class CSheet {
public:
    void Add(const QString &label, const std::vector<QImage> &pictures) { entries.push_back({label, pictures}); }

    // The first entry decides the width of all cells, so there must be at least one entry and all
    // need the same number of pictures. Four pictures make a cell of 4 * 82 + 10 = 338 by 98
    // pixels.
    void Save(const QString &path, int columns) const {
        const QSize cell(int(entries.front().second.size()) * (kTile + 2) + 10, kTile + 18);
        // Rounds up, so that a row begun is counted: 5 entries in 4 columns give (5 + 3) / 4 = 2.
        const int rows = (int(entries.size()) + columns - 1) / columns;
        QImage sheet(columns * cell.width(), rows * cell.height(), QImage::Format_RGB32);
        sheet.fill(Qt::darkGray);
        QPainter painter(&sheet);
        int index = 0;
        for (const auto &[label, pictures] : entries) {
            // The 16 pixels on top are for the label, whose baseline lies 3 pixels above the first
            // picture.
            QRect tile(index % columns * cell.width(), index / columns * cell.height() + 16, kTile, kTile);
            painter.drawText(tile.topLeft() - QPoint(0, 3), label);
            for (const QImage &picture : pictures) {
                // Drawing into a rectangle scales the picture, so stills of 16 and of 96 pixels
                // both fill a tile of 80.
                painter.drawImage(tile, picture);
                tile.translate(kTile + 2, 0);
            }
            ++index;
        }
        sheet.save(path);
    }

private:
    std::vector<std::pair<QString, std::vector<QImage>>> entries;
};

/// Until the effect shows what it has drawn in other threads.
void AwaitPicture(CEffect &effect) {
    // The cast gives null for an effect that isn't awaited, and the loop is skipped. Otherwise it
    // asks until FetchPicture says yes, with no limit on the time.
    auto *awaited = dynamic_cast<CAwaitedEffect *>(&effect);
    while (awaited && !awaited->FetchPicture()) {
    }
}

/// So many pictures, `ticks` apart.
std::vector<QImage> Film(CEffect &effect, const EffectArea &area, int count, int ticks) {
    effect.Init(area);
    std::vector<QImage> pictures;
    // Counting from 1 puts the first picture after a full interval and the last on the final tick:
    // 4 pictures 23 ticks apart are taken at 23, 46, 69 and 92.
    for (int tick = 1; tick <= count * ticks; ++tick) {
        effect.Play(kTickMs);
        if (tick % ticks == 0) {
            AwaitPicture(effect);
            // The deep copy gives each picture pixels of its own while the effect plays on.
            pictures.push_back(effect.image.copy());
        }
    }
    return pictures;
}

// A fresh effect makes the whole way to `ms` in a single step, so no still depends on another. The
// shader and its own colours are chosen before the size is set and the effect plays.
QImage ShaderStill(int number, int side, int ms) {
    CShaderEffect effect;
    effect.shaderNumber = number;
    effect.color1 = GetShaderTraits(number).color1;
    effect.color2 = GetShaderTraits(number).color2;
    effect.InitSize(side, side);
    effect.Play(ms);
    AwaitPicture(effect);
    return effect.image;
}

void DrawShaders(const QDir &folder) {
    constexpr int kIconMs = 1700;
    // The division drops a remainder, so the number of shaders has to be a multiple of the icons
    // in a row for the last ones to have room.
    QImage icons(kIconsInRow * kIconSide, kShaderCount / kIconsInRow * kIconSide, QImage::Format_RGB32);
    QPainter painter(&icons);
    std::map<QString, CSheet> sheets;
    for (int number = 1; number <= kShaderCount; ++number) {
        // Drawn at twice the size and scaled down smoothly, which softens the edges of the icon.
        const QImage still = ShaderStill(number, 2 * kIconSide, kIconMs);
        // Shaders are numbered from 1: number 9 lands at column 8 % 8 = 0 and row 8 / 8 = 1.
        painter.drawImage((number - 1) % kIconsInRow * kIconSide, (number - 1) / kIconsInRow * kIconSide,
                          still.scaled(kIconSide, kIconSide, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
        QString code = QStringLiteral("none");
        for (const ShaderCategory &category : ShaderCategories()) {
            for (const ShaderPage &page : category.pages) {
                // The search goes on after a hit, so the last category that lists the shader wins;
                // one in no category stays with "none".
                code = std::count(page.shaders.begin(), page.shaders.end(), number) ? category.name : code;
            }
        }
        // A sheet comes into being with its first shader, so none is empty when saved. The second
        // still is tiny and from a later moment.
        sheets[code].Add(QString::number(number), {still, ShaderStill(number, 16, 4400)});
    }
    icons.save(folder.filePath("ShaderEffects.png"));
    for (const auto &[code, sheet] : sheets) {
        sheet.Save(folder.filePath("shaders " + code + ".png"), 10);
    }
}

void DrawFlatPatterns(const QDir &folder) {
    CMatrixLayout &layout = GetProject()->Layout();
    const CMatrixSelection whole = layout.WholeSelection();
    CSheet sheet;
    for (int type = 0; type < kFlatPatternCount; ++type) {
        for (const bool other : {false, true}) {
            C2DMatrixEffect effect;
            // The thresholds here and below compare positions in the enum, so a pattern inserted
            // there can change the settings of others. `other` swaps the last two flags and also
            // turns the effect vertical.
            effect.pattern = {type, 5, type >= int(FlatPattern::Rainbow) ? 90 : 6, 4, 2, !other, other};
            effect.vertical = other;
            effect.speed = type >= int(FlatPattern::Stack) && type != int(FlatPattern::Divisions) ? 100 : 50;
            // Stack is filmed every 125 ms, the others every 575 ms.
            const int ticks = type == int(FlatPattern::Stack) ? 5 : 23;
            sheet.Add(QString::number(type), Film(effect, EffectArea(whole, 0, layout), 4, ticks));
        }
    }
    sheet.Save(folder.filePath("patterns.png"), 4);
}

void DrawSpacePatterns(const QDir &folder) {
    constexpr int kStages = 8;
    CSheet sheet;
    for (int type = 0; type < kSpacePatternCount; ++type) {
        for (const SpaceDirection direction : {SpaceDirection::ToLastStage, SpaceDirection::Up}) {
            C3DMatrixEffect effect;
            effect.pattern = {type, 4, 4, 3};
            effect.direction = direction;
            effect.speed = C2DEffect::kNormalSpeed;
            // Run only to play 14 ticks, or 350 ms; its picture is dropped, as the stages are read
            // one by one afterwards.
            Film(effect, EffectArea({16, 16}, kStages), 1, 14);
            std::vector<QImage> stages;
            for (int stage = 0; stage < kStages; ++stage) {
                stages.push_back(effect.StageImage(stage));
            }
            sheet.Add(QString::number(type), stages);
        }
    }
    sheet.Save(folder.filePath("volumes.png"), 2);
}

// Objects, particles and gradients share one sheet, which works because each is filmed in four
// pictures. The 3 + 5 + 8 entries fill four rows of four.
void DrawOthers(const QDir &folder) {
    const EffectArea area({kTile, kTile});
    CSheet sheet;
    for (int kind = 0; kind < 3; ++kind) {
        C3DObjectEffect effect;
        effect.objectKind = ObjectKind(kind);
        effect.repeatX = effect.repeatY = kind + 1;
        effect.sequence.transformations = {{1000, Qt::red, {3, 3, 3}, {}, {30, 40, 90}},
                                           {1000, Qt::blue, {1, 1, 1}, {}, {}}};
        sheet.Add(QStringLiteral("object %1").arg(kind), Film(effect, area, 4, 14));
    }
    for (int type = 0; type < 5; ++type) {
        CParticlesEffect effect;
        effect.particleType = ParticleType(type);
        effect.opening = type == int(ParticleType::Spiral) ? 0 : 20;
        effect.heading = type == int(ParticleType::Spiral) ? 50 : 0;
        sheet.Add(QStringLiteral("particles %1").arg(type), Film(effect, area, 4, 30));
    }
    for (int variant = 0; variant < 8; ++variant) {
        CGradientEffect effect;
        effect.pegs = {{Qt::red, 0, true}, {Qt::yellow, 0.4, false}, {Qt::blue, 0.6, true}, {Qt::red, 1, true}};
        // The shape repeats after three while the direction runs through eight, so each shape is
        // seen in more than one direction.
        effect.shape = GradientShape(variant % 3);
        effect.direction = GradientDirection(variant);
        sheet.Add(QStringLiteral("gradient %1").arg(variant), Film(effect, area, 4, 70));
    }
    sheet.Save(folder.filePath("others.png"), 4);
}

}  // namespace

int main(int argc, char **argv) {
    QGuiApplication application(argc, argv);
    if (argc != 2 || !QDir().mkpath(argv[1])) {
        fprintf(stderr, "effect_sheets FOLDER\n");
        return 2;
    }
    CMapper mapper;
    const auto project = std::make_unique<CProject>();
    // Declared after the project and the mapper it refers to, so it is destroyed before them. It
    // stands ahead of the drawing, where the flat patterns ask GetProject() for the layout.
    const CPublished published(*project, mapper);
    project->Reset(true, false);
    for (const auto draw : {DrawFlatPatterns, DrawSpacePatterns, DrawOthers, DrawShaders}) {
        draw(QDir(argv[1]));
    }
    // Asked after the shaders have been drawn. The sheets are written in either case, and 1 tells
    // the caller that OpenGL was missing; 2 means a wrong call or a folder that can't be made.
    return CGlThread::ForEffects().IsUnavailable() ? 1 : 0;
}
