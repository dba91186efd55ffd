#pragma once

#include <QAudioDeviceInfo>
#include <QObject>
#include <QTimer>
#include <memory>

#include "common/media/sound_player.h"
#include "common/timeline/media_lane.h"

class CLineEditor;
class CMediaLibrary;
class CTimeScaleCtrl;
class CVideoDlg;
class TimeLineHost;
class TimeLineLook;

/// Sound and picture of one time line: the music player and the video window, each kept in step with its line.
class CTimeLineMedia : public QObject {
    Q_OBJECT

public:
    CTimeLineMedia(CTimeScaleCtrl &scale, CLineEditor &editor, CMediaLibrary &library, TimeLineHost &host,
                   const TimeLineLook &look);
    ~CTimeLineMedia() override;

    // --- What the transport says. Times are milliseconds.

    void Play(int ms);
    /// Ready to go on from there.
    void Hold(int ms);
    void Pause();
    /// The picture stays.
    void Stop();
    /// Unless they run: shows the picture at the place where they stand, or at the cursor, and gets ready to play.
    void Stand();

    // --- Settings

    void SetVolume(int percent);
    void SetAudioDevice(const QAudioDeviceInfo &newDevice);
    /// After the host's were changed.
    void TakePlayerTypes();
    /// After a line's sound was switched.
    void TakeSound();

    // --- The video window

    void SetVideoVisible(bool visible, bool atDefaultPlace);
    void StoreVideoPlace();
    /// Above those of other time lines.
    void RaiseVideo();
    /// Around boxes that it would hide.
    void SuspendVideoOnTop();
    void ResumeVideoOnTop();

signals:
    /// The video window was shown or closed, or its sound was switched.
    void switchesChanged();
    void unplayable(const QString &file);
    /// Of a block whose beats are looked for.
    void beat();

private:
    const CTimeLine *MusicLine() const;
    const CTimeLine *VideoLine() const;
    void Reload();
    void FollowVideoLine();
    void MakeVideoWindow();
    void FindBeat(const CMediaLane &lane, int from, int to);

    CTimeScaleCtrl &scale;
    CLineEditor &editor;
    CMediaLibrary &library;
    TimeLineHost &host;
    const TimeLineLook &look;

    CSoundPlayer soundPlayer{kStreamSound};
    std::unique_ptr<CVideoDlg> videoWindow;  // from its first use on
    const std::unique_ptr<LanePlayer> musicOutput, videoOutput;
    CMediaLane music{*musicOutput}, video{*videoOutput};
    int volume = 100;
    QAudioDeviceInfo device;

    enum class State { Stopped, Held, Running } state = State::Stopped;
    int position = 0;
    QTimer standTimer;  // no tick comes to finish what had to wait for a file
};
