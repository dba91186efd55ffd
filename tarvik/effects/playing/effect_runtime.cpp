/*
 * Owns one effect and turns it into tables of levels, with one byte per frame for each cell.
 * SetEffect builds the empty cells, and Generate then picks a generator by the effect's type.
 * Colour frames are copied into raw levels first, and ComputeLevels derives the final ones from
 * them, so intensity, saturation and white can change without generating again. Curves are
 * different: their outputs live in the effect's channels, one for each fixture. A second runtime
 * can compute the same effect and hand its tables over through TakeComputed.
 */
#include "tarvik/effects/playing/effect_runtime.h"

#include <algorithm>
#include <array>
#include <limits>

#include "common/effects/fixture_spread.h"
#include "common/files/attributes.h"
#include "tarvik/effects/kinds/curve_effect.h"
#include "tarvik/effects/kinds/matrix_anim_effect.h"
#include "tarvik/effects/kinds/matrix_text_effect.h"
#include "tarvik/effects/kinds/pan_tilt_effect.h"
#include "tarvik/effects/kinds/trichro_effect.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"

namespace {

constexpr int kMaxMatrixCells = kMaxUniverses * kUniverseChannels;  // every cell takes a channel at least

template <class Cell>
bool HaveSameFixtures(const std::vector<Cell> &a, const std::vector<Cell> &b) {
    // Given both ends, the comparison also fails when the lists differ in length.
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](const Cell &one, const Cell &other) { return one.fixture == other.fixture; });
}

}  // namespace

CEffectRuntime::CEffectRuntime() = default;
CEffectRuntime::~CEffectRuntime() = default;

void CEffectRuntime::SetEffect(std::unique_ptr<CEffect> newEffect) {
    if (!newEffect) {
        // Null changes nothing: the present effect stays. TakeEffect is the way to empty the
        // runtime.
        return;
    }
    Clear(true);
    effect = std::move(newEffect);
    if (effect->IsPanTiltEffect()) {
        // The generator keeps a pointer into the effect, so Clear has to detach it before the
        // effect is destroyed.
        shapeGenerator.SetShape(&static_cast<CPanTiltEffect &>(*effect).shape);
    }
    RebuildCells();
}

void CEffectRuntime::Clear(bool deleteEffect) {
    colorCells.clear();
    panTiltCells.clear();
    frameCount = cellCount = 0;
    if (!deleteEffect) {
        return;
    }
    shapeGenerator.SetShape(nullptr);
    effect.reset();
}

std::unique_ptr<CEffect> CEffectRuntime::TakeEffect() {
    // The effect is moved out first; Clear then finds null and can't destroy what the caller
    // receives.
    std::unique_ptr<CEffect> taken = std::move(effect);
    Clear(true);
    return taken;
}

void CEffectRuntime::RebuildCells() {
    // The levels go as well, so Generate has to run before there is anything to play.
    Clear(false);
    if (!effect) {
        return;
    }
    whiteMode = GetOptions()->whiteMode;
    const CMatrix *matrix = effect->Matrix();
    rows = matrix ? matrix->height : 0;
    columns = matrix ? matrix->width : 0;
    cellCount = int(effect->cells.size());
    if (effect->IsMatrixEffect()) {
        // A size from a file can be anything.
        const auto &picture = static_cast<const CMatrixColorEffect &>(*effect);
        // The product is taken in 64 bits, since two large sides could overflow an int and pass
        // the test. A size that doesn't fit becomes 0 by 0, for which Generate sets the length to
        // 0, except for video.
        const bool fits =
            picture.rows > 0 && picture.columns > 0 && qint64(picture.rows) * picture.columns <= kMaxMatrixCells;
        rows = fits ? picture.rows : 0;
        columns = fits ? picture.columns : 0;
    }
    if (effect->IsColorEffect()) {
        colorCells.resize(effect->cells.size());
        for (size_t i = 0; i < colorCells.size(); ++i) {
            colorCells[i].fixture = effect->cells[i].fixture;
            colorCells[i].head = effect->cells[i].head;
        }
        return;
    }
    if (effect->IsPanTiltEffect()) {
        panTiltCells.resize(effect->cells.size());
        for (size_t i = 0; i < panTiltCells.size(); ++i) {
            panTiltCells[i].fixture = effect->cells[i].fixture;
            panTiltCells[i].head = effect->cells[i].head;
        }
        return;
    }
    // Channels are driven fixture by fixture.
    cellCount = int(effect->fixtures.size());
    // From here on rows and columns count fixtures instead of cells, to match the outputs of
    // curves.
    rows = matrix ? matrix->rows : 0;
    columns = matrix ? matrix->columns : 0;
    if (effect->Type() == EffectType::Curve) {
        BuildCurveOutputs();
    }
}

void CEffectRuntime::BuildCurveOutputs() {
    auto &curves = static_cast<CCurveEffect &>(*effect);
    curves.onMatrix = curves.Matrix() != nullptr;
    // The new outputs are empty, so the next GenerateCurve must fill all active channels and not
    // just the selected ones.
    curves.regenerateAll = true;
    for (CCurveEffect::Channel &channel : curves.channels) {
        channel.outputs.assign(size_t(cellCount), {});
        for (size_t i = 0; i < channel.outputs.size(); ++i) {
            channel.outputs[i].fixture = curves.fixtures[i].fixture;
        }
    }
}

void CEffectRuntime::Generate() {
    if (!effect || cellCount == 0) {
        return;
    }
    // Video is let through without a size and reaches its own generator.
    if (effect->IsMatrixEffect() && effect->Type() != EffectType::MatrixVideo && rows == 0) {
        effect->length = 0;
        return;
    }
    switch (effect->Type()) {
        case EffectType::Gradient:
            return GenerateGradient();
        case EffectType::Rgb:
            return GenerateRgb();
        case EffectType::Curve:
            return GenerateCurve();
        case EffectType::PanTilt:
            return GeneratePanTilt();
        case EffectType::MatrixAnimation:
            return GenerateAnimation();
        case EffectType::MatrixGif:
            return GenerateGif();
        case EffectType::MatrixMedia:
            return GenerateMedia();
        case EffectType::MatrixText:
            return GenerateText();
        case EffectType::MatrixVideo:
            return GenerateVideo();
        case EffectType::Preset:
        case EffectType::None:
            return;
    }
}

void CEffectRuntime::Resize(int frames) {
    // With an unchanged count the old levels stay, so a generator has to overwrite them itself.
    if (frames <= 0 || frames == frameCount) {
        return;
    }
    frameCount = frames;
    // Copies of a QByteArray share their memory until one is written to, so blackening many cells
    // takes a single allocation.
    const QByteArray black(frames, 0);
    for (ColorCell &cell : colorCells) {
        for (QByteArray *levels : {&cell.rawRed, &cell.rawGreen, &cell.rawBlue, &cell.rawWhite, &cell.red, &cell.green,
                                   &cell.blue, &cell.white}) {
            *levels = black;
        }
    }
    for (PanTiltCell &cell : panTiltCells) {
        for (QByteArray *levels : {&cell.pan, &cell.tilt, &cell.panFine, &cell.tiltFine}) {
            levels->fill(0, frames);
        }
    }
}

void CEffectRuntime::SetLength(int frameTime, int frames) {
    // The product can exceed an int, as 1,000,000 ms times 5,000 frames does, so it is limited
    // while still in 64 bits.
    effect->length = int(qBound<qint64>(0, qint64(frameTime) * frames, kLongestTime));
}

void CEffectRuntime::TakeFrames(const CColorFrames &frames) {
    if (frames.Count() == 0) {
        return;
    }
    Resize(frames.Count());
    // The generator may have made more or fewer cells than there are here; the smaller number
    // keeps both sides within bounds.
    const size_t cells = std::min(colorCells.size(), size_t(frames.Cells()));
    for (size_t i = 0; i < cells; ++i) {
        ColorCell &cell = colorCells[i];
        // The raw arrays may still share memory with the final levels. New ones avoid copying old
        // bytes that the loop below overwrites completely, which is also why they may start
        // uninitialized.
        for (QByteArray *levels : {&cell.rawRed, &cell.rawGreen, &cell.rawBlue, &cell.rawWhite}) {
            *levels = QByteArray(frameCount, Qt::Uninitialized);
        }
        char *red = cell.rawRed.data(), *green = cell.rawGreen.data(), *blue = cell.rawBlue.data(),
             *white = cell.rawWhite.data();
        for (int frame = 0; frame < frames.Count(); ++frame) {
            // Frames come as one row of cells per frame, while a cell wants its own run of frames,
            // so the loop swaps the two axes.
            const Rgbw &color = frames[frame][i];
            red[frame] = char(color.red);
            green[frame] = char(color.green);
            blue[frame] = char(color.blue);
            white[frame] = char(color.white);
        }
    }
    ComputeLevels();
}

void CEffectRuntime::GenerateRgb() {
    const auto &sequence = static_cast<const CTrichroEffect &>(*effect);
    const int frames = colorGenerator.Generate(sequence, cellCount);
    // Without frames the length becomes 0, but the cells keep their previous levels.
    SetLength(sequence.frameTime, frames);
    if (frames > 0) {
        TakeFrames(colorGenerator.frames);
    }
    // The levels were copied into the cells, so the generator needn't hold its frames any longer.
    colorGenerator.frames.Release();
}

void CEffectRuntime::GenerateAnimation() {
    const auto &animation = static_cast<const CMatrixAnimEffect &>(*effect);
    const int frames = matrixGenerator.GeneratePattern(animation, {columns, rows});
    SetLength(animation.frameTime, frames);
    if (frames > 0) {
        TakeFrames(matrixGenerator.frames);
    }
    matrixGenerator.frames.Release();
}

void CEffectRuntime::GenerateText() {
    const auto &text = static_cast<const CMatrixTextEffect &>(*effect);
    const int frames = matrixGenerator.GenerateText(text, {columns, rows});
    SetLength(text.frameTime, frames);
    if (frames > 0) {
        TakeFrames(matrixGenerator.frames);
    }
    matrixGenerator.frames.Release();
}

void CEffectRuntime::ApplyLevels() {
    // Only the final levels are computed anew, from the raw ones that the last generation left.
    whiteMode = GetOptions()->whiteMode;
    ComputeLevels();
}

void CEffectRuntime::ComputeLevels() {
    if (!effect || !effect->IsColorEffect()) {
        return;
    }
    const auto &colors = static_cast<const CColorEffect &>(*effect);
    const bool isPlain = colors.intensity == 100 && colors.saturation == 0;

    // What each raw level becomes.
    std::array<char, 256> level, white;
    const float intensity = float(colors.intensity) / 100;
    // Saturation scales the colours but not white: intensity 50 and saturation 50 give a factor of
    // 0.75, so a raw 200 becomes 150 in a colour and 100 in white. Results above 255 are cut off
    // there.
    const float factor = intensity * (float(colors.saturation) + 100) / 100;
    for (size_t raw = 0; raw < 256; ++raw) {
        level[raw] = char(quint8(qBound(0.0f, float(raw) * factor, 255.0f)));
        white[raw] = char(quint8(qBound(0.0f, float(raw) * intensity, 255.0f)));
    }
    const auto convert = [&](const QByteArray &raw, const std::array<char, 256> &table, QByteArray &levels) {
        levels = raw;
        if (isPlain) {
            return;  // both share their memory
        }
        // Writing detaches the copy from the raw array, which has to stay unchanged for the next
        // ApplyLevels.
        for (char &value : levels) {
            value = table[quint8(value)];
        }
    };
    for (ColorCell &cell : colorCells) {
        convert(cell.rawRed, level, cell.red);
        convert(cell.rawGreen, level, cell.green);
        convert(cell.rawBlue, level, cell.blue);
        // In mode 0 white comes from its own raw levels. In other modes it is worked out from the
        // final red, green and blue, so those must be converted first.
        if (whiteMode == 0) {
            convert(cell.rawWhite, white, cell.white);
            continue;
        }
        cell.white.resize(frameCount);
        for (int frame = 0; frame < frameCount; ++frame) {
            cell.white[frame] = char(RgbToWhite(quint8(cell.red.at(frame)), quint8(cell.green.at(frame)),
                                                quint8(cell.blue.at(frame)), whiteMode));
        }
    }
}

bool CEffectRuntime::TakeComputed(CEffectRuntime &computed) {
    // The tables only fit if type, number and order of the fixtures agree, since cells are matched
    // by position. Curves fill neither list of cells and are therefore refused.
    if (!effect || !computed.effect || effect->Type() != computed.effect->Type() || computed.frameCount == 0 ||
        (colorCells.empty() && panTiltCells.empty()) || !HaveSameFixtures(colorCells, computed.colorCells) ||
        !HaveSameFixtures(panTiltCells, computed.panTiltCells)) {
        return false;
    }
    // Swapping avoids a copy and leaves the former cells with the other runtime.
    colorCells.swap(computed.colorCells);
    panTiltCells.swap(computed.panTiltCells);
    frameCount = computed.frameCount;
    effect->length = computed.effect->length;
    return true;
}

// --- Curves

namespace {

/// How many times the delay the fixture at a place of the matrix runs ahead, by direction.
int GetMatrixLead(int direction, int row, int column, int rows, int columns) {
    // Directions 5 to 7 count from the opposite edge to 1 to 3. With 3 rows and 4 columns, row 1,
    // column 2 leads by 3 in direction 2 and by 3 + 4 - 2 - 1 - 2 = 2 in direction 6. Direction 4
    // and the default can give negative leads.
    switch (direction) {
        case 1:
            return column;
        case 2:
            return row + column;
        case 3:
            return row;
        case 4:
            return row - column;
        case 5:
            return columns - 1 - column;
        case 6:
            return rows + columns - 2 - row - column;
        case 7:
            return rows - 1 - row;
        default:
            // The caller admits only 1 to 8, so this is direction 8.
            return column - row;
    }
}

}  // namespace

void CEffectRuntime::GenerateCurve() {
    auto &curves = static_cast<CCurveEffect &>(*effect);
    curveGenerator.SetIntensity(curves.intensity);
    for (size_t i = 0; i < curves.channels.size(); ++i) {
        CCurveEffect::Channel &channel = curves.channels[i];
        const bool isActive = curves.regenerateAll && channel.active;
        // Selected channels are generated even when inactive; the others need both the request for
        // all and their active flag.
        if (!isActive && !curves.selectedChannels.contains(int(i))) {
            continue;
        }
        curveGenerator.Generate(channel);
        frameCount = kCurveSamples;

        // A copy, so that the changes below don't reach the settings stored in the channel.
        CurveEntry inRow = channel;
        // The delay is a percentage of the longer side: a phi of 10 on 8 rows and 20 columns gives
        // 2. Fractions are dropped, so a phi of 4 gives 0 there.
        const int delay = int(qint64(channel.phi) * std::max(rows, columns) / 100);
        // The test on columns also guards the division that finds a cell's row below.
        const bool hasDirection = curves.onMatrix && columns > 0 && channel.direction >= 1 && channel.direction <= 8;
        if (curves.onMatrix) {
            inRow.phi = delay;
            inRow.spread = 0;
        }
        for (int cell = 0; cell < int(channel.outputs.size()); ++cell) {
            CCurveEffect::Output &output = channel.outputs[size_t(cell)];
            if (!hasDirection) {
                GetRowLevels(inRow, cell, cellCount, output.coarse, output.fine);
                continue;
            }
            // Outputs run row by row: with 4 columns, cell 9 is row 2, column 1.
            const int lead = GetMatrixLead(channel.direction, cell / columns, cell % columns, rows, columns);
            GetLeadingLevels(channel, qint64(lead) * delay, output.coarse, output.fine);
        }
    }
    // Until something asks for all again, later calls generate the selected channels only.
    curves.regenerateAll = false;
}

void CEffectRuntime::RefreshCurve() {
    if (!effect || effect->Type() != EffectType::Curve || cellCount == 0) {
        return;
    }
    // Without this, only the selected channels would be generated again.
    static_cast<CCurveEffect &>(*effect).regenerateAll = true;
    GenerateCurve();
}

// --- Pan and tilt

void CEffectRuntime::GeneratePanTilt() {
    const auto &movement = static_cast<const CPanTiltEffect &>(*effect);
    const QVector<QPoint> &path = movement.shape.path;
    const int count = path.size();
    // An empty path leaves the levels as they are and keeps the remainders below from dividing by
    // zero.
    if (count == 0) {
        return;
    }
    Resize(count);
    // The phase is a percentage of the path: 25 on 200 points shifts by 50 frames, and 100 is a
    // full turn and shifts by 0.
    const int shift = int(qint64(movement.phase) * count / 100 % count);
    const bool isFanned = movement.panOffset != 0 || movement.tiltOffset != 0;
    // Offsets are counted from the reference on, and then so is the delay.
    const int reference = isFanned ? movement.offsetReference % cellCount : 0;
    for (int i = 0; i < cellCount; ++i) {
        PanTiltCell &cell = panTiltCells[size_t(i)];
        // Adding cellCount keeps the remainder from turning negative. With 5 cells and reference
        // 3, cells 3, 4 and 0 take places 0, 1 and 2.
        const int place = (i - reference + cellCount) % cellCount;
        for (int frame = 0; frame < count; ++frame) {
            const int passed = GetLaggingFrame(frame, place, shift, count);
            // Running backwards can lead below 0, so the index is wrapped into the path.
            const QPoint &point =
                path[WrapFrame(qint64(movement.start) + (movement.backwards ? -passed : passed), count)];
            const int pan = point.x(), tilt = point.y();
            // A position has 16 bits: 33000 splits into 128 coarse and 232 fine. The fan offsets
            // act on the coarse byte alone.
            cell.pan[frame] = char(GetFannedLevel(pan >> 8, movement.panOffset, place, cellCount));
            cell.tilt[frame] = char(GetFannedLevel(tilt >> 8, movement.tiltOffset, place, cellCount));
            cell.panFine[frame] = char(pan & 255);
            cell.tiltFine[frame] = char(tilt & 255);
        }
    }
}
