#pragma once

#include <array>

#include "tarvik/widgets/panels/skin_tool_bar.h"

class CDmxOutputButton;
class CTimeWidget;

/// What the buttons and keys of the scene editor do.
enum class SceneCommand {
    Add,
    Copy,
    Paste,
    Undo,
    Play,
    CopyLive,
    Remove,
    Cut,
    Time,
    Redo,
    Record,
    ShowSteps,
    Previous,
    Next,
    Count
};

/// The buttons of the scene editor, its time display and the switch of the DMX output.
class CSceneToolBar : public CSkinToolBar {
    Q_OBJECT

public:
    explicit CSceneToolBar(QWidget *parent = nullptr);

    void Enable(SceneCommand command, bool on) { buttons[size_t(command)]->setEnabled(on); }
    void SetPlaying(bool on);

    CTimeWidget *time;
    CDmxOutputButton *dmxOutput;

signals:
    void chosen(SceneCommand command);

private:
    CSkinButton *Keep(SceneCommand command, CSkinButton *button);

    std::array<CSkinButton *, size_t(SceneCommand::Count)> buttons{};
};
