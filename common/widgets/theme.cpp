/*
 * Keeps the program's current theme, and a plain one that answers while none is set. Widgets reach
 * either through Theme() at the time they paint, so a change needs only the signal and a repaint,
 * both sent by AnnounceChange.
 */
#include "common/widgets/theme.h"

#include <QApplication>
#include <QPointer>
#include <QWidget>

void CTheme::AnnounceChange() {
    // The signal goes first, so that widgets have renewed what they keep before they repaint.
    emit changed();
    for (QWidget *widget : QApplication::allWidgets()) {
        widget->update();
    }
}

namespace {

/// Readable without any skin: dark marks on light grounds.
class CPlainTheme : public CTheme {
public:
    QColor Color(Col role) const override {
        switch (role) {
            case Col::Text:
            case Col::Frame:
            case Col::UniverseText:
            case Col::UniverseFrame:
            case Col::TabLine:
            case Col::TabText:
            case Col::TabCurrentText:
            case Col::GridAxes:
            case Col::RulerTicks:
            case Col::RulerLines:
            case Col::Marker:
            case Col::CellFrame:
            case Col::MeterFrame:
            case Col::SmallMeterFrame:
                return Qt::black;
            case Col::UniversePressed:
            case Col::UniverseCurrent:
            case Col::ButtonCheckedFrame:
            case Col::PathPoint:
            case Col::ControlPoint:
            case Col::MarkerSelected:
            case Col::SelectedPeg:
            case Col::SelectedEntry:
                return Qt::blue;
            // Roles not named above are mostly grounds, and get a grey on which black and blue can
            // be read.
            default:
                return Qt::lightGray;
        }
    }
    QPixmap Picture(Pic, int) const override { return {}; }
    int Metric(Met role) const override {
        switch (role) {
            case Met::SplitterHandle:
                return 6;
            case Met::MediumMargin:
                return 5;
            case Met::SmallMargin:
                return 3;
            case Met::DialogMargin:
                return 4;
            case Met::DialogButtonWidth:
            case Met::DialogButtonHeight:
                return 24;
            case Met::DialogButtonSpacing:
                return 6;
            default:
                return 0;
        }
    }
    QString StyleSheet(Sheet) const override { return {}; }
};

// Becomes null by itself when the theme is destroyed; Theme() then falls back to the plain one.
QPointer<CTheme> current;

}  // namespace

CTheme &Theme() {
    if (current) {
        return *current;
    }
    static CPlainTheme plain;
    return plain;
}

void SetTheme(CTheme *theme) {
    // Emits nothing, and connections to the earlier theme's changed() stay with that theme. Set it
    // before widgets connect.
    current = theme;
}
