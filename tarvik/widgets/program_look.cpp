#include "tarvik/widgets/program_look.h"

#include <QApplication>
#include <QFont>
#include <QPalette>

#include "tarvik/widgets/skin_colors.h"

namespace {

constexpr int kFontPixels = 12;

QColor Between(const QColor &a, const QColor &b) {
    return QColor((a.red() + b.red()) / 2, (a.green() + b.green()) / 2, (a.blue() + b.blue()) / 2);
}

QPalette MakePalette(int skin) {
    const QColor ground = GetSkinColor(skin, 4);
    const QColor text = GetSkinColor(skin, 8);
    const QColor field = skin == 1 ? QColor(Qt::white) : GetSkinColor(skin, 3);

    // Buttons are lighter than their colour, which red text can't stand. The first one sets the shades of edges too.
    QPalette palette(skin == 3 ? field : ground, ground);
    for (const auto role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText, QPalette::ToolTipText,
                            QPalette::HighlightedText}) {
        palette.setColor(role, text);
        palette.setColor(QPalette::Disabled, role, Between(text, ground));
    }
    palette.setColor(QPalette::PlaceholderText, Between(text, field));
    palette.setColor(QPalette::Base, field);
    palette.setColor(QPalette::ToolTipBase, field);
    palette.setColor(QPalette::AlternateBase, Between(field, ground));
    // Faint enough for texts that keep their colour on it, and for a frame in the full one.
    palette.setColor(QPalette::Highlight, skin == 3 ? GetSkinColor(skin, 14) : Between(GetSkinColor(skin, 15), field));
    return palette;
}

}  // namespace

void ApplyProgramLook(int skin) {
    QApplication::setPalette(MakePalette(skin));
    QFont font = QApplication::font();
    font.setPixelSize(kFontPixels);
    QApplication::setFont(font);
}
