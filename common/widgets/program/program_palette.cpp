/*
 * Builds a whole palette from four colours; the shades between them are plain averages of each
 * channel.
 */
#include "common/widgets/program/program_palette.h"

QColor ColorBetween(const QColor &a, const QColor &b) {
    // Whole numbers, rounded down: 255 and 0 give 127. The result is opaque, whatever the alpha of
    // the two.
    return QColor((a.red() + b.red()) / 2, (a.green() + b.green()) / 2, (a.blue() + b.blue()) / 2);
}

QPalette MakeProgramPalette(const QColor &ground, const QColor &text, const QColor &field, const QColor &highlight) {
    QPalette palette(ground, ground);  // sets the shades of edges too
    for (const auto role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText, QPalette::ToolTipText,
                            QPalette::HighlightedText}) {
        palette.setColor(role, text);
        // Must follow the line above, which sets all groups and would overwrite it.
        palette.setColor(QPalette::Disabled, role, ColorBetween(text, ground));
    }
    palette.setColor(QPalette::PlaceholderText, ColorBetween(text, field));
    palette.setColor(QPalette::Base, field);
    palette.setColor(QPalette::ToolTipBase, field);
    palette.setColor(QPalette::AlternateBase, ColorBetween(field, ground));
    palette.setColor(QPalette::Highlight, highlight);
    return palette;
}
