#pragma once

#include <QVector>
#include <QWidget>

#include "common/base/texts.h"
#include "tarvik/widgets/skin_pictures.h"
#include "tarvik/windows/desk_window.h"

class CEditorStack;

/// An editor that takes the place of the buttons in the pages window, from CEditorStack::Open until it closes itself.
/// For as long it hears of everything as a CDeskWindow, also while another editor covers it; LanguageChanged is for its
/// texts, ViewsOutdated with View::Selection for the fixtures.
class CPageEditor : public QWidget, public CDeskWindow {
public:
    struct Tab {
        Text text;
        Icon16 icon;
    };

    explicit CPageEditor(PagesMode mode);

    /// It is shown, and the desk is in its mode. Whatever changes the show or the desk begins here.
    virtual void Opened() = 0;
    /// The editor that covered it has closed.
    virtual void Uncovered(bool accepted);
    /// It has left the stack, by itself or with the show, and lets go of what it holds of the desk.
    virtual void Closed();

    // Only while it is in front.
    virtual void Tick(int elapsedMs);
    virtual void TabChosen(int tab);
    /// Pressed in the editor, or in another pane that had no use for it. False leaves the key to the desk.
    virtual bool KeyPressed(int key, bool ctrl);

protected:
    /// The scene becomes the edited one, and the desk is in edit mode until the buttons come back.
    void BeginEditing(CScene &scene);
    void SetMode(PagesMode newMode);
    /// The strip above it; none without tabs. The texts follow the language by themselves.
    void SetTabs(const QVector<Tab> &newTabs, int current);
    /// To open another editor over this one, or to close it.
    CEditorStack &Editors() const { return *stack; }

    void keyPressEvent(QKeyEvent *event) override;

private:
    friend class CEditorStack;

    CEditorStack *stack = nullptr;
    PagesMode mode;
    QVector<Tab> tabs;
    int currentTab = 0;
};
