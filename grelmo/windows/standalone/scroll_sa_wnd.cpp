/*
 * Hosts the stand-alone window in a locked dock and ties it to the host and the session. Start()
 * opens the host, then starts the session, and builds the window the first time; Shutdown() goes
 * the other way round. The window stays between the two, so a later Start() finds it again.
 */
#include "grelmo/windows/standalone/scroll_sa_wnd.h"

#include <QScrollArea>
#include <QToolBar>

#include "grelmo/windows/standalone/stand_alone_wnd.h"

namespace {

constexpr int kTitleIconSize = 16;

QWidget *NewCloseButton(const std::function<void()> &close) {
    constexpr QSize kSize(62, 32), kPictureSize(60, 30);
    auto *button = new QPushButton(CSkinManager::Picture(Icon60::Cancel), {});
    button->setFixedSize(kSize);
    button->setIconSize(kPictureSize);
    button->setFlat(true);
    button->setFocusPolicy(Qt::NoFocus);
    Form::Follow(button, [button] { button->setToolTip(Translate(Text::Close)); });
    QObject::connect(button, &QPushButton::clicked, button, close);
    return button;
}

}  // namespace

CScrollSaWnd::CScrollSaWnd(CDeviceManager &devices, DmxEngine &output, CDockTimeLineWnd &timeLines, QWidget *parent)
    : OLDockWidget("Stand Alone", "Stand Alone", parent, kTitleIconSize, SkinSheet::LightToolBar),
      host(devices, output, timeLines) {
    AddTitleLabel();
    // The handler looks up closeWanted at the click, so the owner can set it after construction.
    titleBar->addWidget(NewCloseButton([this] { closeWanted(); }));  // the rest may scroll away
    SetLocked(true);
}

// Its controls use the session to the last.
CScrollSaWnd::~CScrollSaWnd() {
    // The session and the host are members and go before the base class deletes its child widgets.
    // Without this the controls would outlive the session they refer to.
    delete widget();
}

void CScrollSaWnd::Start() {
    if (std::exchange(isStarted, true)) {
        return;
    }
    host.Open();
    session.Start();
    if (!content) {
        content = new CStandAloneWnd(session, host);
        SetScrolledWidget(content);
        // The cast relies on SetScrolledWidget() having made a scroll area the dock's widget.
        static_cast<QScrollArea *>(widget())->setVerticalScrollBarPolicy(Qt::ScrollBarAsNeeded);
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
