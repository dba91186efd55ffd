/*
 * Lets the user page through a universe's channels and set the page size. A valid arrow press or
 * an applied size ends in ShowPage(), which stores the first channel and tells listeners what to
 * show. Painting reads only the held arrow, not the page.
 */
#include "common/widgets/numbers/get_nb_channels_ctrl.h"

#include <QMouseEvent>
#include <QPainter>
#include <QPushButton>

#include "common/base/texts.h"
#include "common/base/universe.h"
#include "common/widgets/frame.h"
#include "common/widgets/numbers/number_box.h"
#include "common/widgets/numbers/universe_selector.h"
#include "common/widgets/theme.h"
#include "common/widgets/theme_icon.h"

namespace {

constexpr int kSmallestPage = 32;

constexpr QSize kSize(108, 105);
constexpr QRect kCaption(0, 0, 108, 30);
constexpr QRect kSizeBox(15, 43, 50, 22);
constexpr QRect kApply(73, 44, 20, 20);
// The two arrows share the bottom rows without overlapping, so a click hits at most one of them.
constexpr QRect kPrevious(0, 79, 54, 26);
constexpr QRect kNext(54, 79, 54, 26);
constexpr int kIcon = 16;

}  // namespace

CGetNbChannelsCtrl::CGetNbChannelsCtrl(int size, const QPixmap &sign, QWidget *parent)
    : QWidget(parent), sign(sign), pageSize(qBound(1, size, kUniverseChannels)), sizeBox(new CNumberBox(this)) {
    // A page size below 32 is kept as given, though the box then shows 32; Apply() would take over
    // the 32.
    setFixedSize(kSize);
    sizeBox->setRange(kSmallestPage, kUniverseChannels);
    sizeBox->setValue(pageSize);
    sizeBox->setGeometry(kSizeBox);
    sizeBox->setFocusPolicy(Qt::ClickFocus);

    auto *apply = new QPushButton(this);
    apply->setFlat(true);
    apply->setFocusPolicy(Qt::NoFocus);
    apply->setGeometry(kApply);
    ShowIcon(apply, Pic::Ok, {kIcon, kIcon});
    connect(apply, &QPushButton::pressed, this, &CGetNbChannelsCtrl::Apply);
}

void CGetNbChannelsCtrl::Apply() {
    // The button takes no focus, so the box may still hold typed text that it hasn't turned into
    // its value.
    sizeBox->interpretText();
    pageSize = sizeBox->value();
    Theme().ReturnFocus();
    ShowPage(0);
}

void CGetNbChannelsCtrl::ShowPage(int firstChannel) {
    first = firstChannel;
    // With 512 channels and pages of 100, the page from 500 has 12. Callers must pass a first
    // channel inside the universe, or the count would drop to 0 or less.
    emit pageChanged(first, qMin(pageSize, kUniverseChannels - first));
}

void CGetNbChannelsCtrl::mousePressEvent(QMouseEvent *event) {
    const int step = int(kNext.contains(event->pos())) - int(kPrevious.contains(event->pos()));
    const int wanted = first + step * pageSize;
    // Past either end nothing happens, and the arrow isn't drawn as held.
    if (step != 0 && wanted >= 0 && wanted < kUniverseChannels) {
        heldStep = step;
        update();
        ShowPage(wanted);
    }
}

void CGetNbChannelsCtrl::mouseReleaseEvent(QMouseEvent *) {
    heldStep = 0;
    update();
}

void CGetNbChannelsCtrl::paintEvent(QPaintEvent *) {
    const CTheme &theme = Theme();
    QPainter painter(this);
    DrawBox(painter, rect(), theme.Color(Col::UniverseBack), theme.Color(Col::UniverseFrame));
    DrawSelectorButton(painter, kCaption, false);
    painter.drawPixmap(7, 7, kIcon, kIcon, sign);
    painter.setPen(theme.Color(Col::UniverseText));
    painter.drawText(kCaption.adjusted(30, 0, 0, 0), Qt::AlignLeft | Qt::AlignVCenter, Translate(Text::Channels));

    for (const int step : {-1, 1}) {
        const QRect &area = step < 0 ? kPrevious : kNext;
        DrawSelectorButton(painter, area, heldStep == step);
        painter.drawPixmap(area.center() + QPoint(-8, -7),
                           theme.Picture(step < 0 ? Pic::PageLeft : Pic::PageRight, kIcon));
    }
}
