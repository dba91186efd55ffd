#include "grelmo/windows/standalone/scroll_sa_wnd.h"

#include "grelmo/windows/standalone/stand_alone_wnd.h"

namespace {

constexpr int kTitleIconSize = 16;

}  // namespace

CScrollSaWnd::CScrollSaWnd(CDeviceManager &devices, DmxEngine &output, CDockTimeLineWnd &timeLines, QWidget *parent)
    : OLDockWidget("Stand Alone", "Stand Alone", parent, kTitleIconSize, SkinSheet::LightToolBar),
      host(devices, output, timeLines) {
    AddTitleLabel();
    SetLocked(true);
}

// Its controls use the session to the last.
CScrollSaWnd::~CScrollSaWnd() {
    delete widget();
}

void CScrollSaWnd::Start() {
    if (std::exchange(isStarted, true)) {
        return;
    }
    host.Open();
    session.Start();
    if (!content) {
        content = new CStandAloneWnd(session, host, [this] { closeWanted(); });
        SetScrolledWidget(content);
    }
}

void CScrollSaWnd::Shutdown() {
    if (std::exchange(isStarted, false)) {
        session.Stop();
        host.Close();
    }
}

QSize CScrollSaWnd::sizeHint() const {
    return content ? content->minimumSizeHint() + QSize(0, titleBarWidget()->sizeHint().height())
                   : OLDockWidget::sizeHint();
}
