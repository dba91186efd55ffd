/*
 * Paints a picture button and turns mouse events into pressed or editButton. A plain button emits
 * pressed in the press itself. An editable one hands the press to longPress and decides at the
 * release. The setters only store state and ask for a repaint, and paintEvent picks patch and
 * picture from it. Hiding ends a press like a release, but without a signal.
 */
#include "sorvane/pages/controls/button.h"

#include <QMouseEvent>
#include <QPainter>
#include <QWindow>

#include "sorvane/pages/controls/look.h"

namespace sorvane {
namespace {

constexpr int kFlashMs = 500;
constexpr QColor kHeldPatch{255, 255, 255, 48}, kChosenPatch{255, 255, 255, 20};

/// The second click on a button that has hidden itself isn't meant for what lies there now.
class CSecondClick : public QObject {
public:
    // The window owns the filter, so it is freed with the window even if no further press comes.
    explicit CSecondClick(QWindow *window) : QObject(window) { window->installEventFilter(this); }

private:
    bool eventFilter(QObject *, QEvent *event) override {
        // Qt marks the press from which it makes a double click. A press without the mark is a new
        // click: the filter's work is over and the press passes. After a marked one it stays and
        // swallows the double click that follows.
        if (event->type() == QEvent::MouseButtonPress &&
            !static_cast<QMouseEvent *>(event)->flags().testFlag(Qt::MouseEventCreatedDoubleClick)) {
            // Not a plain delete, as the object is still running its own filter.
            deleteLater();
            return false;
        }
        return event->type() == QEvent::MouseButtonDblClick;
    }
};

}  // namespace

CButton::CButton(Icon icon, int size, const QString &name, QWidget *parent)
    : QWidget(parent), picture(Picture(icon)), iconSize(size) {
    setFixedSize(size, size);
    setToolTip(name);
    // Keeps presses from going on to the parent, which may react to them too.
    setAttribute(Qt::WA_NoMousePropagation);
    flash.setSingleShot(true);
    // Without this repaint the flashed icon would stay after its time.
    connect(&flash, &QTimer::timeout, this, qOverload<>(&QWidget::update));
    connect(&longPress, &CLongPress::edit, this, &CButton::editButton);
}

void CButton::SetPixmap(const QPixmap &pixmap) {
    picture = pixmap;
    update();
}

void CButton::SetIconSize(int size) {
    iconSize = size;
}

void CButton::Flash(Icon icon) {
    flashPicture = Picture(icon);
    // Starting a running timer begins the half second anew, so the latest flash is shown in full.
    flash.start(kFlashMs);
    update();
}

void CButton::SetChosen(bool chosen) {
    isChosen = chosen;
    update();
}

void CButton::ShowName() {
    showsName = true;
}

void CButton::EnableEditButton() {
    isEditable = true;
}

void CButton::SetHeld(bool held) {
    isHeld = held;
    update();
}

void CButton::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    const int radius = Fitted(showsName ? 20 : 10);
    if (showsName) {
        painter.setBrush(isChosen ? kOnColor.darker(300) : kTileColor);
        painter.drawRoundedRect(rect(), radius, radius);
    }
    // A chosen tile already has a darker ground, so it gets a patch only while held. Held goes
    // before chosen.
    if (isHeld || (isChosen && !showsName)) {
        painter.setBrush(isHeld ? kHeldPatch : kChosenPatch);
        painter.drawRoundedRect(rect(), radius, radius);
    }
    QRect area = rect();
    if (showsName) {
        // The lowest line is kept for the name: with a line of 20, a tile 100 high leaves 80 to
        // centre the icon in. The name is placed from the icon's lower edge, so it stays close to
        // it on a tall tile.
        const int line = Fitted(20);
        area.setBottom(area.bottom() - line);
        painter.setPen(isChosen ? kOnColor : QColor(Qt::white));
        painter.setFont(BoldFont(11));
        painter.drawText(QRect(0, CentredSquare(area, iconSize).bottom() + Fitted(4), width(), line), Qt::AlignCenter,
                         toolTip());
    }
    const bool showsHeld = isHeld && !heldPicture.isNull();
    // A running flash goes before the held picture, and that before the normal one.
    Draw(painter, CentredSquare(area, iconSize), flash.isActive() ? flashPicture : showsHeld ? heldPicture : picture);
}

void CButton::mousePressEvent(QMouseEvent *event) {
    // On an editable button the right mouse button doesn't light the patch.
    SetHeld(!isEditable || event->button() != Qt::RightButton);
    if (isEditable) {
        longPress.Press(*event);
    } else {
        emit pressed();
    }
}

void CButton::mouseReleaseEvent(QMouseEvent *event) {
    SetHeld(false);
    // Cancel stands first so that it also runs when the finger has slid off the button. In that
    // case nothing is emitted.
    if (longPress.Cancel() && rect().contains(event->pos())) {
        emit pressed();
    }
}

/// A button that hides its own page hears of no release.
void CButton::hideEvent(QHideEvent *) {
    // Only a button hidden in the middle of a press needs the filter. This must be asked before
    // SetHeld clears the flag.
    if (isHeld) {
        new CSecondClick(window()->windowHandle());
    }
    SetHeld(false);
    longPress.Cancel();
}

}  // namespace sorvane
