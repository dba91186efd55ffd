#include "sorvane/pages/controls/look.h"

#include <QApplication>
#include <QFile>
#include <QPalette>
#include <QProxyStyle>

#include "sorvane/pages/controls/pictures.h"

namespace sorvane {
namespace {

constexpr QSize kUsualSize{499, 832};
constexpr double kPixelsPerPoint = 96.0 / 72;
constexpr int kSmallestFont = 8;  // in pixels; smaller letters can't be told apart
const QColor kDisabledColor = kHintColor.darker(130);
constexpr int kMenuIconSize = 28;

QSize pageSize = kUsualSize;

class CDarkStyle : public QProxyStyle {
public:
    CDarkStyle() : QProxyStyle(QStringLiteral("Fusion")) {}

    /// Fusion's way to grey an icon is made for dark ones: ours would stay white.
    QPixmap generatedIconPixmap(QIcon::Mode mode, const QPixmap &pixmap, const QStyleOption *option) const override {
        return mode == QIcon::Disabled ? Tinted(pixmap, kDisabledColor)
                                       : QProxyStyle::generatedIconPixmap(mode, pixmap, option);
    }
    /// A menu with a style sheet asks for its icons' size without saying who asks.
    int pixelMetric(PixelMetric metric, const QStyleOption *option, const QWidget *widget) const override {
        return metric == PM_SmallIconSize && !widget ? kMenuIconSize : QProxyStyle::pixelMetric(metric, option, widget);
    }
};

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
    font.setPixelSize(std::max(kSmallestFont, Fitted(qRound(points * kPixelsPerPoint))));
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
        palette.setColor(QPalette::Disabled, role, kDisabledColor);
    }
    palette.setColor(QPalette::PlaceholderText, kDisabledColor);
    QApplication::setStyle(new CDarkStyle);
    QApplication::setPalette(palette);
    QFile sheet(QStringLiteral(":/Sorvane/Style.qss"));
    if (sheet.open(QIODevice::ReadOnly)) {
        qApp->setStyleSheet(QString::fromUtf8(sheet.readAll()));
    }
}

}  // namespace sorvane
