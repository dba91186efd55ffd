#include "tarvik/windows/live/live_cmd_wnd.h"

#include <QAction>
#include <QPainter>
#include <QToolBar>

#include "common/widgets/frame.h"
#include "common/widgets/theme.h"
#include "tarvik/widgets/panels/tool_bar_drag_drop.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/main_wnd.h"

CLiveCmdWnd::CLiveCmdWnd(int commandId, QWidget *parent) : QWidget(parent), command(commandId) {}

QWidget *CLiveCmdWnd::CreateTitleBar(const QString &title, const QIcon &icon) {
    setWindowTitle(title);  // for the list of minimised rows
    setWindowIcon(icon);
    auto *bar = new QToolBar(this);
    bar->setIconSize({16, 16});
    bar->setToolButtonStyle(Qt::ToolButtonIconOnly);
    bar->addAction(icon, QString());
    auto *handle = new CToolBarDragDrop(command, title);
    handle->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    connect(handle, &CToolBarDragDrop::startDrag, this, &CLiveCmdWnd::startDrag);
    bar->addWidget(handle);
    QAction *hideAction = bar->addAction(QString());
    connect(hideAction, &QAction::triggered, this, &CLiveCmdWnd::OnMinimize);

    const auto applySkin = [bar, hideAction] {
        bar->setStyleSheet(CSkinManager::StyleSheet(SkinSheet::ToolBar));
        hideAction->setIcon(CSkinManager::Picture(Icon16::Minus));
    };
    applySkin();
    connect(&Theme(), &CTheme::changed, bar, applySkin);
    return bar;
}

void CLiveCmdWnd::SetHighlighted(bool on) {
    highlighted = on;
    update();
}

void CLiveCmdWnd::OnMinimize() {
    if (GetMainWnd().Lock().CheckLock(kLockCommandPlaces)) {
        emit minimize(command);
        hide();
    }
}

void CLiveCmdWnd::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    QLinearGradient ground(0, 0, 0, height());
    ground.setColorAt(0, CSkinManager::Color(SkinColor::PanelLight));
    ground.setColorAt(1, CSkinManager::Color(highlighted ? SkinColor::PanelLight : SkinColor::Panel));
    painter.fillRect(rect(), ground);
    DrawFrame(painter, rect(), CSkinManager::Color(SkinColor::Frame));
}
