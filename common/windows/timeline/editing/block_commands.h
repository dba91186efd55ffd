#pragma once

#include <QCoreApplication>
#include <memory>

class CMediaTimeBlock;
class CTimeBlock;
class CTimeLine;
class QMenu;
class QWidget;
struct TimeLineParts;
struct TimeMedia;

/// What the user can do with the selected blocks from menus, bars and keys. Each command minds the user lock, and does
/// nothing while the time line runs.
class CBlockCommands {
    Q_DECLARE_TR_FUNCTIONS(CBlockCommands)

public:
    /// Dialogs open above the window.
    CBlockCommands(TimeLineParts &parts, QWidget &window) : parts(parts), window(window) {}

    /// For the current block.
    void FillMenu(QMenu &menu);

    /// At the cursor; it warns when another block starts there.
    void AddAtCursor(CTimeLine &line, std::unique_ptr<CTimeBlock> block);
    void OpenMedia();
    void WarnOfNoRoom();

    void Remove();
    void Copy();
    void Recolor(bool useDefault);
    void ToggleLoop();
    void EditFilter();

private:
    bool MayEditSelection();
    CMediaTimeBlock *MediaToEdit();
    void FillMediaMenu(QMenu &menu, const TimeMedia &media);

    void AskTime(bool isEnd);
    void SetStart(const CTimeLine &line, int ms);
    void Toggle(bool TimeMedia::*setting);
    void SetDefaultSize();
    void ChangeFile();
    void CommitCurrentLine();

    TimeLineParts &parts;
    QWidget &window;
};
