/*
 * Gives the live rows their frame and title bar, and turns dragging and minimising into signals
 * that carry the row's id. CreateColumn makes the handle that SetTitle writes to, so it has to run
 * first. Where a row stands is left to whoever receives the signals.
 */
#include "tarvik/windows/live/live_cmd_wnd.h"

#include <QAction>
#include <QPainter>
#include <QToolBar>

#include "common/base/texts.h"
#include "common/widgets/frame.h"
#include "common/widgets/theme.h"
#include "tarvik/widgets/panels/tool_bar_drag_drop.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/main_wnd.h"

namespace {

constexpr int kTitlePixels = 11;
constexpr int kTitleButtonsWidth = 55;  // the icon before the title, and the button behind it

QFont TitleFont(QFont font) {
    font.setPixelSize(kTitlePixels);
    return font;
}

}  // namespace

CLiveCmdWnd::CLiveCmdWnd(int commandId, QWidget *parent) : QWidget(parent), command(commandId) {}

QVBoxLayout &CLiveCmdWnd::CreateColumn() {
    auto *bar = new QToolBar(this);
    bar->setIconSize({16, 16});
    bar->setToolButtonStyle(Qt::ToolButtonIconOnly);
    handle = new CToolBarDragDrop(command, {});
    handle->setStyleSheet(QStringLiteral("font-size: %1px").arg(kTitlePixels));
    handle->setMinimumWidth(1);  // a long title gives way to the button
    handle->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
    // Reads the id when the drag starts, as SetCommandId may have changed it since the handle was
    // made.
    connect(handle, &CToolBarDragDrop::startDrag, this, [this] { emit startDrag(command); });
    bar->addWidget(handle);
    QAction *hideAction = bar->addAction(QString());
    connect(hideAction, &QAction::triggered, this, &CLiveCmdWnd::OnMinimize);

    const auto applySkin = [bar, hideAction] {
        hideAction->setToolTip(Translate(Text::Minimize));
        bar->setStyleSheet(CSkinManager::StyleSheet(SkinSheet::ToolBar));
        hideAction->setIcon(CSkinManager::Picture(Icon16::Minus));
    };
    applySkin();
    // With the bar as context the connection ends when the bar does, so the lambda's pointers
    // aren't used after that.
    connect(&Theme(), &CTheme::changed, bar, applySkin);

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(0);
    column->addWidget(bar);
    return *column;
}

void CLiveCmdWnd::SetTitle(const QString &title, const QIcon &icon) {
    setWindowTitle(title);  // for the list of minimised rows
    setWindowIcon(icon);
    // Measured by the maximum width, not the present one: a maximum of 100 leaves 45 pixels for
    // the text. TitleFont has to match the pixel size in the handle's style sheet, or the cut
    // falls in the wrong place.
    const int room = maximumWidth() - kTitleButtonsWidth;
    handle->SetText(QFontMetrics(TitleFont(font())).elidedText(title, Qt::ElideRight, room));
    handle->SetPixmap(icon.pixmap(16));
    handle->setToolTip(title);
}

void CLiveCmdWnd::SetHighlighted(bool on) {
    highlighted = on;
    update();
}

void CLiveCmdWnd::OnMinimize() {
    // If the lock refuses, the row stays and no signal goes out.
    if (GetMainWnd().Lock().CheckLock(kLockCommandPlaces)) {
        emit minimize(command);
        hide();
    }
}

QBrush CLiveCmdWnd::Ground() const {
    QLinearGradient ground(0, 0, 0, height());
    ground.setColorAt(0, CSkinManager::Color(SkinColor::PanelLight));
    ground.setColorAt(1, CSkinManager::Color(SkinColor::Panel));
    return ground;
}

void CLiveCmdWnd::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    // The highlight replaces the ground, including one that a subclass supplies.
    DrawBox(painter, rect(), highlighted ? CSkinManager::Color(SkinColor::PanelLight) : Ground(),
            CSkinManager::Color(SkinColor::Frame));
}
