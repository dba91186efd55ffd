#include "tarvik/windows/standalone/stand_alone_dlg.h"

#include <QEvent>
#include <QScreen>
#include <QScrollArea>
#include <QTimer>

#include "common/widgets/floating_keys.h"
#include "common/widgets/form.h"
#include "common/widgets/modal_boxes.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/scenes/scene.h"
#include "tarvik/windows/standalone/stand_alone_wnd.h"

namespace {

constexpr QSize kFullSize(1210, 850), kCompactSize(926, 570);

}  // namespace

CStandAloneDlg::CStandAloneDlg(CDeviceManager &devices, DmxEngine &output, QWidget *mainWindow)
    : QDialog(mainWindow, Qt::Tool), host(devices, output), content(std::make_unique<QScrollArea>()) {
    Form::Follow(this, [this] { setWindowTitle(Translate(Text::StandAloneMode)); });
    PassKeysToParent(*this);
    content->setWidget(new CStandAloneWnd(session));
    content->setWidgetResizable(true);
    content->setFrameShape(QFrame::NoFrame);
    auto *frame = new QVBoxLayout(this);
    frame->setContentsMargins({});
    frame->addWidget(content.get());

    // A screen that is too low leaves room for the scroll bar.
    QSize size = (host.traits.isCompact ? kCompactSize : kFullSize).expandedTo(content->widget()->minimumSizeHint());
    if (size.height() >= screen()->availableSize().height()) {
        size.rwidth() += style()->pixelMetric(QStyle::PM_ScrollBarExtent);
    }
    resize(size.boundedTo(screen()->availableSize()));
}

CStandAloneDlg::~CStandAloneDlg() = default;

void CStandAloneDlg::Start() {
    isOpen = GetDesk().state.standAloneOpen = true;
    session.Start();
    show();
    if (std::exchange(GetShow()->standAlone.timeTriggersOutdated, false)) {
        ShowInformation(this, Translate(Text::Warning),
                        QStringLiteral("Please update your Time triggers.\nFormat changed from older releases."));
    }
}

void CStandAloneDlg::done(int result) {
    isOpen = GetDesk().state.standAloneOpen = false;
    session.Stop();
    QDialog::done(result);
}

// What happens in the desk meanwhile

void CStandAloneDlg::ReloadSoon() {
    if (!isOpen || std::exchange(isReloadDue, true)) {
        return;
    }
    QTimer::singleShot(0, this, [this] {
        isReloadDue = false;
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

void CStandAloneDlg::SceneGone(CScene &scene, CScene *successor) {
    if (isOpen) {
        session.scenes.Forget(&scene, successor);
        ReloadSoon();
    }
}

void CStandAloneDlg::PatchChanged() {
    if (isOpen) {
        session.devices.FitChannelCounts();
        ReloadSoon();
    }
}
