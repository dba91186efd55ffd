#include "sorvane/pages/controls/look.h"

#include <QApplication>
#include <QFile>
#include <QPalette>

namespace sorvane {
namespace {

constexpr QSize kUsualSize{499, 832};
constexpr double kPixelsPerPoint = 96.0 / 72;

QSize pageSize = kUsualSize;

}  // namespace

QSize FitPagesToScreen(int availableHeight) {
    const int height = int(availableHeight * 0.8);
    pageSize = {int(height * 0.6), height};
    return pageSize;
}

int OfWidth(double share) {
    return int(pageSize.width() * share);
}

int OfHeight(double share) {
    return int(pageSize.height() * share);
}

int Fitted(int pixels) {
    return std::max(1, qRound(double(pixels) * pageSize.height() / kUsualSize.height()));
}

QFont BoldFont(int points) {
    QFont font(QStringLiteral("Arial"));
    font.setBold(true);
    font.setPixelSize(Fitted(qRound(points * kPixelsPerPoint)));
    return font;
}

void ApplyDarkStyle() {
    QPalette palette(kTileColor, kBackColor);
    palette.setColor(QPalette::Base, kBarColor);
    palette.setColor(QPalette::AlternateBase, kBackColor);
    palette.setColor(QPalette::Highlight, kOnColor);
    palette.setColor(QPalette::HighlightedText, kBarColor);
    palette.setColor(QPalette::Disabled, QPalette::Highlight, kTileColor);
    for (const auto role : {QPalette::Text, QPalette::WindowText, QPalette::ButtonText}) {
        palette.setColor(role, Qt::white);
        palette.setColor(QPalette::Disabled, role, kHintColor.darker(130));
    }
    palette.setColor(QPalette::PlaceholderText, kHintColor.darker(130));
    QApplication::setStyle(QStringLiteral("Fusion"));
    QApplication::setPalette(palette);
    QFile sheet(QStringLiteral(":/Sorvane/Style.qss"));
    if (sheet.open(QIODevice::ReadOnly)) {
        qApp->setStyleSheet(QString::fromUtf8(sheet.readAll()));
    }
}

}  // namespace sorvane
