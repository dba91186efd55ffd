/*
 * Gives a dock a tool bar in place of its title bar, with the owner's commands and buttons that
 * detach and maximize it. The bar is filled in the order of the Add calls. Whether the dock is
 * locked and whether it floats decide its features and, together with the window state, the
 * buttons. UpdateButtons works these out anew each time, and does nothing until AddTitleButtons
 * has made them.
 */
#include "grelmo/widgets/dock_widget.h"

#include <QMainWindow>
#include <QPainter>
#include <QProxyStyle>
#include <QScrollArea>
#include <QToolBar>
#include <QToolButton>

#include "common/widgets/bars/tool_button_style.h"
#include "common/widgets/frame.h"
#include "common/widgets/icon_sheet.h"
#include "common/widgets/program/floating_keys.h"

namespace {

constexpr int kTitleHeight = 32;
constexpr int kTitleGap = 4;
constexpr int kFloatingFrame = 4;

/// A floating dock has no frame of the system. Its own must be wide enough to be caught for resizing.
class CFloatingFrameStyle : public QProxyStyle {
public:
    // setStyle takes no ownership, so the dock becomes the parent and deletes the style.
    explicit CFloatingFrameStyle(QWidget *dock) : QProxyStyle(QStringLiteral("Fusion")) { setParent(dock); }

    int pixelMetric(PixelMetric metric, const QStyleOption *option, const QWidget *widget) const override {
        return metric == PM_DockWidgetFrameWidth ? kFloatingFrame : QProxyStyle::pixelMetric(metric, option, widget);
    }
};

/// The dock's title, as a watermark in the room that the commands leave.
class OLDockBarTitle : public QWidget {
public:
    explicit OLDockBarTitle(QWidget *dock) : QWidget(dock), dock(dock) {
        setFixedHeight(kTitleHeight);
        setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
        setFont(QFont(QStringLiteral("Arial"), 16, QFont::ExtraBold));
    }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        painter.setPen(CSkinManager::Color(SkinColor::Hover));
        const int room = width() - kTitleGap;
        // Measured at each paint, so the title fits the width that is left: a widget of 200 pixels
        // gives it 196, and a longer title ends in dots.
        painter.drawText(QRect(0, 0, room, height()), Qt::AlignRight | Qt::AlignVCenter,
                         fontMetrics().elidedText(dock->windowTitle(), Qt::ElideRight, room));
    }

private:
    const QWidget *dock;
};

}  // namespace

OLDockWidget::OLDockWidget(const char *name, const Form::CCaption &title, QWidget *parent, int iconSize,
                           SkinSheet sheet)
    : QDockWidget(parent), titleBar(new QToolBar(this)) {
    setObjectName(QString::fromLatin1(name));
    Form::Follow(this, [this, title] { setWindowTitle(title()); });
    titleBar->setIconSize({iconSize, iconSize});
    titleBar->setToolButtonStyle(Qt::ToolButtonIconOnly);
    titleBar->setStyleSheet(CSkinManager::StyleSheet(sheet));
    setTitleBarWidget(titleBar);
    setStyle(new CFloatingFrameStyle(this));
    PassKeysToParent(*this);
    // Both can also change without this class's methods, as when the user drags the dock out.
    connect(this, &QDockWidget::featuresChanged, this, &OLDockWidget::UpdateButtons);
    connect(this, &QDockWidget::topLevelChanged, this, &OLDockWidget::UpdateButtons);
}

void OLDockWidget::SetLocked(bool on) {
    isLocked = on;
    UpdateFeatures();
}

void OLDockWidget::UpdateFeatures() {
    if (isLocked) {
        setFeatures(NoDockWidgetFeatures);
    } else {
        // A floating dock can be closed but not dragged back into the main window; its button
        // docks it, through SwitchFloating.
        setFeatures(isFloating() ? DockWidgetClosable : DockWidgetClosable | DockWidgetMovable | DockWidgetFloatable);
    }
    // setFeatures signals only a real change, so the buttons are brought up to date here in any
    // case.
    UpdateButtons();
}

QAction *OLDockWidget::AddTitleAction(SkinPicture picture, const Form::CCaption &tip,
                                      const std::function<void()> &action) {
    QAction *added = titleBar->addAction(Centred(CSkinManager::Picture(picture), titleBar->iconSize()), {});
    // The bar shows icons only; Qt offers the text as the button's tip.
    Form::Follow(added, [added, tip] { added->setText(tip()); });
    connect(added, &QAction::triggered, this, action);
    // The button exists only once the action is in the bar.
    UseToolButtonStyle(titleBar->widgetForAction(added));
    return added;
}

void OLDockWidget::AddTitleLabel() {
    titleBar->addWidget(new OLDockBarTitle(this));
}

void OLDockWidget::AddTitleSpacer() {
    auto *spacer = new QWidget(titleBar);
    spacer->setFixedHeight(titleBar->iconSize().height());
    // Takes the free width, so that what is added later stands at the far end.
    spacer->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    titleBar->addWidget(spacer);
}

void OLDockWidget::AddTitleButtons() {
    floatAction = AddTitleAction(Icon16::Float, Text::Detach, [this] { SwitchFloating(); });
    floatAction->setObjectName(QStringLiteral("float"));
    // A click toggles the mark by itself; UpdateButtons then sets it by the dock's real state.
    floatAction->setCheckable(true);
    maximizeAction = AddTitleAction(Icon16::Maximize, Text::Fullscreen, [this] { Maximize(); });
    maximizeAction->setObjectName(QStringLiteral("maximize"));
    UpdateButtons();
}

void OLDockWidget::SetScrolledWidget(QWidget *panel) {
    setWidget(NewScrollArea(panel));
}

QWidget *OLDockWidget::NewScrollArea(QWidget *panel) {
    auto *area = new QScrollArea(this);
    area->setFrameShape(QFrame::NoFrame);
    area->setWidgetResizable(true);
    area->setAlignment(Qt::AlignCenter);
    area->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOn);  // buttons would change places when it comes
    area->setWidget(panel);
    return area;
}

void OLDockWidget::paintEvent(QPaintEvent *) {
    if (isFloating()) {
        QPainter painter(this);
        // As wide as the margin that CFloatingFrameStyle leaves.
        DrawFrame(painter, rect(), CSkinManager::Color(SkinColor::Frame), kFloatingFrame);
    }
}

void OLDockWidget::changeEvent(QEvent *event) {
    QDockWidget::changeEvent(event);
    if (event->type() == QEvent::WindowStateChange) {
        // The system can change the state as well as Maximize, so the button's picture is renewed
        // here.
        UpdateButtons();
    }
}

void OLDockWidget::LeaveWholeScreen() {
    if (isFloating() && (isMaximized() || isFullScreen())) {
        const QRect before = normalGeometry();
        showNormal();
        setGeometry(before);  // the system tells it too late
    }
}

void OLDockWidget::SwitchFloating() {
    // Comes first, so that `before` is the normal size and not that of the screen.
    LeaveWholeScreen();
    const QSize before = size();
    if (isFloating()) {
        // Used again for the next floating, the system's window would report the screen's corner as its place.
        hide();
        destroy();
    }
    setFloating(!isFloating());
    // A dock that floated was hidden above.
    show();
    UpdateFeatures();
    // One that has floated since the start has no docked size, and would come back as a sliver.
    auto *mainWindow = qobject_cast<QMainWindow *>(parentWidget());
    // The flag is set by the first switch in either direction, so the size is corrected only if
    // that one docks. A dock of 900 by 700 in a main window of 1200 by 800 asks for 600 by 400.
    if (!std::exchange(hasSwitched, true) && !isFloating() && mainWindow) {
        const QSize wanted = before.boundedTo(mainWindow->size() / 2);
        mainWindow->resizeDocks({this}, {wanted.width()}, Qt::Horizontal);
        mainWindow->resizeDocks({this}, {wanted.height()}, Qt::Vertical);
    }
}

void OLDockWidget::Maximize() {
    if (isMaximized()) {
        showNormal();
    } else {
        showMaximized();
    }
}

void OLDockWidget::UpdateButtons() {
    if (!floatAction || !maximizeAction) {
        return;
    }
    floatAction->setVisible(!isLocked);
    floatAction->setChecked(isFloating());
    maximizeAction->setVisible(!isLocked && isFloating());
    maximizeAction->setIcon(
        Centred(CSkinManager::Picture(isMaximized() ? Icon16::Restore : Icon16::Maximize), titleBar->iconSize()));
}
