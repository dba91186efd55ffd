#pragma once

#include <QtCore/QPoint>
#include <QtCore/QRect>
#include <QtCore/QStringList>
#include <vector>

#include "common/triggers/trigger_set.h"

// Time lines as a show file stores them. Desk and mapper share all but the scene blocks: each program derives its own
// block record from TimeBlockData. Times are milliseconds.

constexpr int kTimeStepMs = 40;  // times picked with the mouse are whole steps, and no block is shorter
constexpr int kLongestTimeLineMs = 24 * 3600 * 1000;
constexpr int kHighestFilter = 20000;  // Hz

constexpr int WholeTimeSteps(int ms) {
    return ms - ms % kTimeStepMs;
}

/// "1h 2m 5s 4"
QString TimeLabel(int ms);

enum TrackKind { kSceneTrack, kSoundTrack, kVideoTrack, kStandAloneTrack };

/// A sound or video file on a time line.
struct TimeMedia {
    QString file;
    int length = -1;  // -1 until the file was read
    bool loop = true;
    bool stereo = false;
    bool beats = false;  // beats are looked for; mapper only
    bool filter = false;
    int filterWidth = 4000;  // Hz, low-pass
    int filterShift = 0;     // Hz by which the pass band is moved up
};

struct TimeBlockData {
    int start = -1;
    int stop = -1;  // 0 or less: no end
    int length = -1;
    TimeMedia media;
    bool isOff = false;  // it was playing, but its scene wasn't any more
};

struct CTimeMarkerData {
    CTimeMarkerData() { triggers.Init(false, false, true, false); }

    /// The name, or the time when it has none.
    QString GetLabel() const;

    int time = -1;
    QString name;
    bool pause = false;  // playback pauses here
    CTriggerSet triggers;
};

template <class Block>
struct TrackData {
    bool IsMedia() const { return kind == kSoundTrack || kind == kVideoTrack; }

    QString name;
    int kind = kSceneTrack;
    int display = 1;  // of a video: 0 stretched, 1 fitted, 2 centred
    bool sound = false, wave = false;
    std::vector<Block> blocks;
};

struct TimeLineOptions {
    bool playLength = false;  // stop after the last block
    bool loop = true;
    bool playFrom = true;  // start at the current time
    bool keepPlaying = false;
    bool lock = false, lockMarker = false, moveMarker = true;
};

template <class Block>
struct TimeLineData : TimeLineOptions {
    QString name = QStringLiteral("New");
    int length = 15 * 60000;
    int loadedLength = 0;  // the length when it was read
    int currentTime = 0;
    int viewStart = -1, viewWidth = -1;  // what the scale shows, per mille; -1 until it was shown
    std::vector<TrackData<Block>> tracks;
    std::vector<CTimeMarkerData> markers;
};

struct VideoWindowData {
    bool visible = false, onTop = true, maximized = false;
    QRect videoRect;  // while it isn't maximised
};

template <class TimeLine>
struct TimeShowData : VideoWindowData {
    /// Where the blocks lie that match: "Line 1, 0h 1m 5s 0".
    template <class Matches>
    QStringList PlacesOf(Matches matches) const {
        QStringList places;
        for (const TimeLine &timeLine : timeLines) {
            for (const auto &track : timeLine.tracks) {
                for (const auto &block : track.blocks) {
                    if (matches(block)) {
                        places << timeLine.name + ", " + TimeLabel(block.start);
                    }
                }
            }
        }
        return places;
    }

    int currentTab = 0;
    bool playing = false;  // starts as soon as its window has loaded it
    bool paused = false;   // or stands still then, where it was
    std::vector<TimeLine> timeLines;
};
