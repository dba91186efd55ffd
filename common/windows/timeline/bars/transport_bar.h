#pragma once

#include "common/windows/timeline/bars/time_line_bar.h"

class CBlockCommands;

/// Play, record, undo, the options, and the length and the time of a time line.
class CTransportBar : public CTimeLineBar {
    Q_OBJECT

public:
    CTransportBar(TimeLineParts &parts, CBlockCommands &commands);

    // As the buttons do it: with Alt held, they edit their triggers.
    void PlayStop();
    void Record();

    // Also in a pause, as all other edits.
    void Undo();
    void Redo();

    void SetEventsShown(bool shown);
    /// Nothing is recorded or imported while a scene is edited.
    void SetSceneEditing(bool editing);

signals:
    void importWanted();
    void eventsToggled();

protected:
    void ShowState() override;
    void showEvent(QShowEvent *event) override;

private:
    bool EditsTriggers();
    void ShowOptions();
    void ShowCursor();
    void SetLength(int ms);

    QToolButton *play, *record, *pause, *open, *import, *undo, *redo, *lock, *events, *options;
    CHMSMsTimeEdit *length, *time;
    bool eventsShown = false, sceneEditing = false;
};
