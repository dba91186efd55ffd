/*
 * Builds a legend: one picture with all the colour swatches at the left, and a column of
 * translated state names beside it. The texts are translated once, in the constructor. The panel
 * has a fixed width and paints its own background and frame.
 */
#include "tarvik/widgets/panels/caption_wnd.h"

#include <QGridLayout>
#include <QLabel>
#include <QPainter>

#include "common/base/texts.h"
#include "common/widgets/theme.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kSwatchHeight = 19;  ///< in the picture of all swatches

}  // namespace

CCaptionWnd::CCaptionWnd(QWidget *parent) : QWidget(parent) {
    // The order must be that of the swatches in the picture, since position alone ties a name to
    // its colour.
    const QString states[] = {Translate(Text::Active), Translate(Text::Mask),  Translate(Text::Live),
                              Translate(Text::Midi),   Translate(Text::DmxIn), Translate(Text::Disabled)};
    auto *swatches = new QLabel;
    swatches->setPixmap(CSkinManager::Picture(CommonPicture::ChannelsCaption));
    auto *grid = new QGridLayout;
    grid->setContentsMargins(0, 0, 0, 0);
    grid->setHorizontalSpacing(4);
    grid->setVerticalSpacing(0);
    // The picture spans all the rows, while each label is kSwatchHeight high with no spacing, so
    // that names and swatches line up: the third name starts 38 pixels down.
    grid->addWidget(swatches, 0, 0, int(std::size(states)), 1);
    int row = 0;
    for (const QString &state : states) {
        auto *label = new QLabel(state);
        label->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
        label->setFixedHeight(kSwatchHeight);
        grid->addWidget(label, row++, 1);
    }
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(10, 10, 10, 10);
    // The stretches above and below share the free height, which keeps the rows from being pulled
    // apart in a tall panel.
    column->addStretch();
    column->addLayout(grid);
    column->addStretch();
    setFixedWidth(108);
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Expanding);
}

void CCaptionWnd::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.fillRect(rect(), Theme().Color(Col::Panel));
    painter.setPen(Theme().Color(Col::Frame));
    painter.drawRect(rect().adjusted(0, 0, -1, -1));
}
