#pragma once

#include <QDockWidget>

#include "common/widgets/form.h"
#include "grelmo/widgets/skin_manager.h"

class QToolBar;

/// A dock whose title bar is a tool bar. A subclass adds its commands, then the label or a spacer, then the buttons.
/// Title and tool tips follow the language.
class OLDockWidget : public QDockWidget {
public:
    /// Stored layouts know the dock by `name`, which is the same in every language.
    OLDockWidget(const char *name, const Form::CCaption &title, QWidget *parent, int iconSize = 32,
                 SkinSheet sheet = SkinSheet::ToolBar);

    /// A locked dock can't be moved, floated or closed.
    void SetLocked(bool on);
    /// After a layout was restored: a floating dock can only be closed, and comes back by its button.
    void UpdateFeatures();
    /// Before it is docked: else it would float as large as the screen the next time.
    void LeaveWholeScreen();

protected:
    QAction *AddTitleAction(SkinPicture picture, const Form::CCaption &tip, const std::function<void()> &action);
    void AddTitleLabel();
    void AddTitleSpacer();
    void AddTitleButtons();
    /// Makes the panel the dock's content, in a scroll area.
    void SetScrolledWidget(QWidget *panel);
    QWidget *NewScrollArea(QWidget *panel);

    void paintEvent(QPaintEvent *event) override;
    void changeEvent(QEvent *event) override;

    QToolBar *const titleBar;

private:
    void SwitchFloating();
    void Maximize();
    void UpdateButtons();

    QAction *floatAction = nullptr;
    QAction *maximizeAction = nullptr;
    bool isLocked = false;
    bool hasSwitched = false;  // between floating and docked
};
