/*
 * Hosts the stand-alone window in a scroll area and ties the session to the life of the dialog:
 * Start opens both, done ends both. Changes in the desk arrive through the CDeskWindow methods and
 * are gathered into one delayed reload of the scenes.
 */
#include "tarvik/windows/standalone/stand_alone_dlg.h"

#include <QEvent>
#include <QScreen>
#include <QScrollArea>
#include <QTimer>

#include "common/widgets/form.h"
#include "common/widgets/program/floating_keys.h"
#include "tarvik/model/access.h"
#include "tarvik/model/scenes/scene.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/windows/standalone/stand_alone_wnd.h"

namespace {

constexpr int kCompactEdition = 20;
constexpr int kFrameRoom = 40;
constexpr QSize kFullSize(1210, 850), kCompactSize(926, 570);

}  // namespace

CStandAloneDlg::CStandAloneDlg(CDeviceManager &devices, DmxEngine &output, QWidget *mainWindow)
    : QDialog(mainWindow, Qt::Tool),
      host(devices, output, GetBranding().edition == kCompactEdition),
      content(std::make_unique<QScrollArea>()) {
    Form::Follow(this, [this] { setWindowTitle(Translate(Text::StandAloneMode)); });
    PassKeysToParent(*this);
    content->setWidget(new CStandAloneWnd(session));
    content->setWidgetResizable(true);
    content->setFrameShape(QFrame::NoFrame);
    auto *frame = new QVBoxLayout(this);
    frame->setContentsMargins({});
    frame->addWidget(content.get());

    // On a screen that is too low it scrolls, and keeps its title bar in reach.
    const QRect room = screen()->availableGeometry();
    QSize size = (host.traits.isCompact ? kCompactSize : kFullSize).expandedTo(content->widget()->minimumSizeHint());
    // With 768 pixels available, 850 exceeds 768 - 40, so the height becomes 728 and the width
    // grows by the scroll bar. The window then sits at the top, centred, or at the left edge if it
    // is too wide.
    if (size.height() > room.height() - kFrameRoom) {
        size = {size.width() + style()->pixelMetric(QStyle::PM_ScrollBarExtent), room.height() - kFrameRoom};
        move(room.left() + std::max(room.width() - size.width(), 0) / 2, room.top());
    }
    resize(size.boundedTo(room.size()));
}

// Defined here, where QScrollArea is a complete type, as the unique_ptr needs for deleting it.
CStandAloneDlg::~CStandAloneDlg() = default;

void CStandAloneDlg::Start() {
    isOpen = GetDesk().state.standAloneOpen = true;
    session.Start();
    show();
    activateWindow();
}

// OK, Cancel and the close button all end here. The session stops before QDialog::done emits
// finished.
void CStandAloneDlg::done(int result) {
    isOpen = GetDesk().state.standAloneOpen = false;
    session.Stop();
    QDialog::done(result);
}

// What happens in the desk meanwhile

void CStandAloneDlg::ReloadSoon() {
    // A closed dialog must not set isReloadDue, and further calls before the timer fires add
    // nothing.
    if (!isOpen || std::exchange(isReloadDue, true)) {
        return;
    }
    QTimer::singleShot(0, this, [this] {
        isReloadDue = false;
        // The dialog may have closed since the reload was requested.
        if (isOpen) {
            session.scenes.Reload();
        }
    });
}

void CStandAloneDlg::changeEvent(QEvent *event) {
    if (event->type() == QEvent::ActivationChange && isActiveWindow()) {
        ReloadSoon();
    }
    QDialog::changeEvent(event);
}

void CStandAloneDlg::SceneRenamed(CScene &) {
    ReloadSoon();
}

void CStandAloneDlg::StepsEdited(int, const QString &) {
    ReloadSoon();
}

void CStandAloneDlg::SceneGone(CScene &scene) {
    if (isOpen) {
        // This can't wait for the reload, because the scene pointer may be invalid by then.
        session.scenes.Forget(&scene);
        ReloadSoon();
    }
}

void CStandAloneDlg::PatchChanged() {
    if (isOpen) {
        session.devices.FitChannelCounts();
        ReloadSoon();
    }
}
