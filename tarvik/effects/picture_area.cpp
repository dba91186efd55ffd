/*
 * Cuts out the part of a picture that was marked in a display rectangle and scales it to the cells
 * of a matrix; if the area is off or inverted, the whole picture is scaled instead.
 */
#include "tarvik/effects/picture_area.h"

#include "tarvik/document/effects_file.h"

bool PictureArea::IsValid() const {
    return on && area.right() >= area.left() && area.bottom() >= area.top();
}

QImage PictureArea::Fit(const QImage &source, const QSize &cells) const {
    if (source.isNull() || cells.isEmpty()) {
        return {};
    }
    if (!IsValid()) {
        return source.scaled(cells);
    }
    const float widthRatio = float(display.width()) / float(source.width());
    const float heightRatio = float(display.height()) / float(source.height());
    // The picture as the editor showed it: as large as fits, and centred.
    QSize shown = display.size();
    // The smaller ratio decides: a picture of 200 by 100 in a display of 100 by 100 has ratios 0.5
    // and 1, so it is shown as 100 by 50 with a margin of 25 above.
    if (widthRatio >= heightRatio) {
        shown.setWidth(int(float(source.width()) * heightRatio));
    } else {
        shown.setHeight(int(widthRatio * float(source.height())));
    }
    if (shown.isEmpty()) {
        return {};
    }
    const QPoint margin((display.width() - shown.width()) / 2, (display.height() - shown.height()) / 2);
    return source.scaled(shown).copy(area.translated(-margin)).scaled(cells);
}

void PictureArea::ReadXml(CEffectsFile &file) {
    file.ReadBool("VNEArea", on);
    if (!on) {
        return;
    }
    file.ReadRect("VNERcArea", area);
    file.ReadRect("VNERcDisplay", display);
}

void PictureArea::WriteXml(CEffectsFile &file) const {
    file.WriteBool("VNEArea", on);
    if (!on) {
        return;
    }
    file.WriteRect("VNERcArea", area);
    file.WriteRect("VNERcDisplay", display);
}
