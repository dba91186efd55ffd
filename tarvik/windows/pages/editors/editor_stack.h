#pragma once

#include <QVector>
#include <QWidget>
#include <memory>

class CDeskWindows;
class CPageEditor;
class CVNTabsWnd;
class QScrollArea;

/// The open editors of the pages window. The one that was opened last is in front: it is shown below its strip of tabs
/// and gives the desk its DeskState::pagesMode. An editor that closes is deleted later, so it may close itself.
class CEditorStack : public QWidget {
    Q_OBJECT

public:
    explicit CEditorStack(QWidget *parent = nullptr);
    ~CEditorStack() override;

    /// Whether the user may open an editor; he may be asked for the password.
    static bool MayEdit();

    void Open(std::unique_ptr<CPageEditor> editor);
    /// The one in front. The one behind it hears of `accepted`; without one the edit mode ends.
    void Close(bool accepted);
    void CloseAll();

    CPageEditor *Front() const { return editors.isEmpty() ? nullptr : editors.last(); }
    /// Takes the mode and the tabs of the editor in front again.
    void FollowFront();

signals:
    void entered();  ///< the first editor is about to be shown
    void left();     ///< the last one has closed

private:
    void HideFront();
    void ShowFront();
    void DropFront();
    void Leave();

    CDeskWindows &windows;
    CVNTabsWnd *strip;
    QScrollArea *area;
    QVector<CPageEditor *> editors;
};
