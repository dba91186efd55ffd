#pragma once

#include <QElapsedTimer>
#include <QObject>
#include <QTimer>

#include "common/windows/timeline/time_line_host.h"

class CLineEditor;
class CTimeLineMedia;
class CTimeScaleCtrl;

/// Plays one time line: it owns the play position, moves it with the ticks or with time code, pauses at markers, and
/// lets blocks and media follow. Times are milliseconds.
class CTransport : public QObject {
    Q_OBJECT

public:
    CTransport(CTimeScaleCtrl &scale, CLineEditor &editor, CTimeLineMedia &media, TimeLineHost &host,
               TimeLineBlocks &blocks);

    bool IsPlaying() const { return playing; }  // also while it is paused
    bool IsPaused() const { return paused; }
    /// Paused, but not at a marker at its very beginning: who starts there waits again anyway. Time code says itself
    /// where to go on.
    bool StandsStill() const;
    bool IsRunning() const { return playing && !paused && !cursorHeld; }
    bool IsEditable() const { return !playing || paused; }
    /// Not while the time line starts and stops scenes itself.
    bool RecordsScenes() const { return recording && !isStepping; }
    bool IsRecording() const { return recording; }
    int Position() const { return position; }
    /// For time code, whose frames fall between the ticks.
    int PositionNow() const;

    /// As StartPlaying, but asks nobody.
    void GoOn();
    /// As a file that was saved while it stood still leaves it: in a pause at the cursor, with the light that it had.
    void GoOnPaused();
    // All but stopping may ask for the password of the user lock.
    void StartPlaying();
    void StopPlaying();
    void SetPaused(bool on);
    void Record();
    /// Plays on from there.
    void SetPosition(int ms);
    void GoToMarker(int index);
    /// To the marker after the cursor.
    void GoMarker();
    void PrevMarker();
    void NextMarker();

    /// By the given time, or to it when it is time code. Asks the user nothing.
    void AdvanceTime(int ms, bool isTimeCode);

signals:
    /// Started, stopped, paused, resumed or went to a marker.
    void stateChanged();

private:
    void Start(int from);
    void FindEnd();
    void Pause(bool on);
    void PauseAtMarker(bool on);
    void Announce();

    void FollowTimeCode(int ms);
    void ReachEnd();
    void StepTo(int ms);
    void Seek(int ms);
    void Place(int ms);
    void PlayBlocks(int ms, bool isSeek);
    bool HasBlockToEnter(int upTo) const;
    const CTimeMarker *DueMarker() const;
    bool HasCue(int from, int to) const;
    const CTimeMarker *PauseMarkerAhead(int ms) const;

    void OnMarkerSelected(bool isSelected, bool byMouse);
    void AfterStepToMarker(bool hasStepped, TimeLineCommand command);
    void OnCursorHeld(bool isHeld);
    void OnCursorMoved();

    CTimeScaleCtrl &scale;
    CLineEditor &editor;
    CTimeLineMedia &media;
    TimeLineHost &host;
    TimeLineBlocks &blocks;

    bool playing = false, paused = false, recording = false;
    bool cursorHeld = false;  // by the mouse: a pause that nobody is told of
    bool goingToMarker = false, isStepping = false;
    bool hasPassedMarker = false;  // since one was selected: the next one is that after the cursor
    int position = 0;
    bool hasStarted = false;  // the next step is the first
    bool isRestart = false;   // as PlayStep has it
    int endTime = 0;
    int lastStep = 0;                     // what the blocks were told last
    int blocksDone = 0, markersDone = 0;  // up to where they have had their turn
    QElapsedTimer sinceStep;
    QTimer timeCodeSilence;
};
