#pragma once

#include <QPointer>
#include <QRect>
#include <functional>
#include <vector>

class CToolWnd;
class CToolsWnd;
class QMainWindow;

/// The tools beside the pages: one is in the panel, the others wait behind their tabs or float in windows of their own.
class CToolTabs : public QObject {
    Q_OBJECT

public:
    /// Places in the settings, and the order of the tabs.
    enum Tool { Presets, Cursors, Commands, Fading, TimeLine, kTools };

    CToolTabs(QMainWindow &window, CToolsWnd &panel);

    /// In the order of Tool; a tool that the desk doesn't have is left out. `shown` runs whenever it comes to the
    /// front. With `add`, the panel shows its button for as long, which runs that.
    void AddTool(Tool tool, QWidget &widget, std::function<void()> shown = {}, std::function<void()> add = {});
    /// Once all are there: the tool in front, as the settings have it.
    void RestoreFront();
    /// The same, and the floating windows. The main window has to be on the screen, or they would lie behind it.
    void Restore();
    void StorePlaces() const;

    void ApplyLockToWindows();  // after the options changed
    int CurrentTool() const;    // -1 without tools
    QRect ToolRect(int tool) const;
    void Retranslate();

private:
    struct Entry {
        Tool tool;
        QWidget *widget;
        std::function<void()> shown, add;
        QPointer<CToolWnd> floating;
        bool awaitsScreen = false;  // it will float when that is there again
    };

    void OnTabChanged(int tab);
    void OnTabDetached(int tab);
    void Float(int tab);
    void OnAttach(int tab);
    void Show(int tab);
    void EmptyPanel();
    int FreeTab(int wantedTool = -1) const;

    QMainWindow &window;
    CToolsWnd &panel;
    std::vector<Entry> entries;  // by tab
    int current = -1;
};
