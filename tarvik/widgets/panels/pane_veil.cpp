/*
 * Disables a pane and dims it with a translucent child widget in the panel colour. EnablePane
 * creates this veil when a pane is first disabled, and afterwards just shows or hides it. The veil
 * watches the events of its pane to keep covering it.
 */
#include "tarvik/widgets/panels/pane_veil.h"

#include <QEvent>
#include <QPainter>

#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kOpacity = 150;  // of 255

/// Stays as large as the pane, and above the controls that come later.
class CPaneVeil : public QWidget {
public:
    explicit CPaneVeil(QWidget &pane) : QWidget(&pane) {
        setObjectName("veil");
        setAttribute(Qt::WA_TransparentForMouseEvents);
        pane.installEventFilter(this);
        setGeometry(pane.rect());
    }

protected:
    void paintEvent(QPaintEvent *) override {
        QColor color = CSkinManager::Color(SkinColor::Panel);
        color.setAlpha(kOpacity);
        QPainter(this).fillRect(rect(), color);
    }
    bool eventFilter(QObject *watched, QEvent *event) override {
        // Qt sends ChildPolished to the pane for a new child, which would otherwise lie above the
        // veil.
        if (event->type() == QEvent::Resize || event->type() == QEvent::ChildPolished) {
            setGeometry(parentWidget()->rect());
            raise();
        }
        return QWidget::eventFilter(watched, event);
    }
};

}  // namespace

void EnablePane(QWidget &pane, bool on) {
    pane.setEnabled(on);
    // Only direct children count, or the veil of a pane nested in this one could be taken for its
    // own.
    auto *veil = pane.findChild<QWidget *>("veil", Qt::FindDirectChildrenOnly);
    if (!veil && !on) {
        veil = new CPaneVeil(pane);
    }
    if (veil) {
        veil->setVisible(!on);
        veil->raise();
    }
}
