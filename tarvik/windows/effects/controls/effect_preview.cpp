/*
 * Paints the current colours of a running effect, one cell for each lamp or matrix point. On each
 * paint Area finds the largest fitting rectangle for the grid from Cells, DrawCells fills a small
 * image with one pixel per cell, and the painter enlarges it into that rectangle. Colours are read
 * at that moment, so a repaint is what brings the picture up to date.
 */
#include "tarvik/windows/effects/controls/effect_preview.h"

#include <QPainter>

#include "common/widgets/colors/display_color.h"
#include "common/widgets/frame.h"
#include "tarvik/effects/effect_manager.h"
#include "tarvik/effects/playing/effect_runtime.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kStripHeight = 20, kLeastSide = 64, kLeastCell = 4;

}  // namespace

CEffectPreview::CEffectPreview(const CEffectRuntime &runtime, const CTrichroEffectManager &player, QWidget *parent)
    : QWidget(parent), runtime(runtime), player(player) {
    setMinimumSize(kLeastSide, kLeastSide);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
}

QSize CEffectPreview::Cells() const {
    if (runtime.Rows() > 0) {
        return {runtime.Columns(), runtime.Rows()};
    }
    // Hundreds of lamps go on in the next line.
    const int columns = std::clamp(runtime.CellCount(), 1, std::max(width() / kLeastCell, 1));
    // Rounds up, so that a last line which isn't full still counts: 250 lamps at a width of 400
    // give 100 columns and 3 lines. No lamps give 1 column and 0 lines, which Area takes as empty.
    return {columns, (runtime.CellCount() + columns - 1) / columns};
}

QRect CEffectPreview::Area() const {
    const QSize cells = Cells();
    if (cells.isEmpty()) {
        return {};
    }
    // A single line of lamps that isn't a matrix is drawn at most 20 high instead of filling the
    // height.
    const bool isStrip = runtime.Rows() == 0 && cells.height() == 1;
    const int room = isStrip ? kStripHeight : height();
    // Whole pixels keep the cells square and equal: 16 by 9 cells in 200 by 100 get a side of 11,
    // so 176 by 99.
    const int side = std::min(width() / cells.width(), room / cells.height());
    const QSize squeezed = !isStrip ? cells.scaled(size(), Qt::KeepAspectRatio) : QSize(width(), room);
    // The side is 0 when there are more cells than pixels; then the grid is squeezed to fit.
    QRect area({}, side > 0 ? cells * side : squeezed);
    area.moveCenter(rect().center());
    return area;
}

void CEffectPreview::DrawCells() {
    if (canvas.size() != Cells()) {
        canvas = QImage(Cells(), QImage::Format_RGB32);
    }
    canvas.fill(CSkinManager::Color(SkinColor::TestUnlit));
    // Before the first frame all cells stay in the unlit colour.
    if (runtime.FrameCount() == 0) {
        return;
    }
    const std::vector<ColorCell> &cells = runtime.ColorCells();
    // In this format a pixel fills 32 bits and lines have no padding, so the image can be written
    // as one array, line after line.
    auto *pixels = reinterpret_cast<QRgb *>(canvas.bits());
    // The smaller count wins, so neither the cells nor the image are overrun when they differ.
    for (size_t i = 0; i < std::min(cells.size(), size_t(canvas.width()) * size_t(canvas.height())); ++i) {
        const CFixture *fixture = cells[i].fixture;
        // A cell may lack a fixture and then counts as having no white; a fixture, however, must
        // have its profile.
        pixels[i] = DisplayColor(player.GetColor(cells[i]), fixture && fixture->profile->tables.headsHaveWhite).rgb();
    }
}

void CEffectPreview::paintEvent(QPaintEvent *) {
    const QRect area = Area();
    // Leaves before DrawCells, which would otherwise make an image without size.
    if (area.isEmpty()) {
        return;
    }
    DrawCells();
    QPainter painter(this);
    painter.drawImage(area, canvas);
    DrawFrame(painter, area, Qt::black);
}
