#pragma once

#include <QtCore/QRect>
#include <QtCore/QVector>
#include <memory>
#include <vector>

#include "common/timeline/records.h"

// Time lines as a window shows and edits them. Lines own their blocks.

/// A marker of the time scale.
class CTimeMarker : public CTimeMarkerData {
public:
    explicit CTimeMarker(int time, int x = -1);
    explicit CTimeMarker(const CTimeMarkerData &data) : CTimeMarkerData(data) {}

    int x = -1;  // pixel on the scale, -1 until it is laid out
    QRect rect;
};

/// Something that plays from start to stop.
class CTimeBlock {
public:
    enum Kind { Scene, Transition, Media, StandAlone };

    explicit CTimeBlock(Kind kind) : kind(kind) {}
    CTimeBlock(Kind kind, const TimeBlockData &data);
    virtual ~CTimeBlock() = default;
    CTimeBlock &operator=(const CTimeBlock &) = delete;

    /// The same block, not playing.
    virtual std::unique_ptr<CTimeBlock> Clone() const = 0;
    virtual void UpdateText() = 0;
    virtual void Reset() { playing = false; }
    /// Whether time lies before or after the block, so that it stops.
    virtual bool IsOutside(int time) const;

    /// Whether it plays at time; limit is the end of the time line, -1 for none.
    bool IsActiveAt(int time, int limit = -1) const;
    bool HasEnd() const { return stop > 0; }

    const Kind kind;
    CTimeMarker *marker = nullptr;  // its start is tied to it
    QRect rect;
    int start = 0, stop = -1, length = -1;
    bool playing = false;
    QString label;

protected:
    CTimeBlock(const CTimeBlock &other);
};

class CMediaTimeBlock : public CTimeBlock {
public:
    CMediaTimeBlock() : CTimeBlock(Media) {}
    explicit CMediaTimeBlock(const TimeBlockData &data);

    std::unique_ptr<CTimeBlock> Clone() const override;
    void UpdateText() override;

    enum class Path { Missing, Found, Moved };
    /// Finds a file that now lies in the folder "Media" beside the program. Moved: the block changed and is to be
    /// saved.
    Path ResolveMediaPath();

    /// A level curve, 25 values for each second.
    struct Wave {
        int peak = 0;
        QVector<int> levels;
    };

    TimeMedia media;
    Wave readLeft, readRight, shownLeft, shownRight;  // as read from the file, and after the filter
    bool restartPending = false, playAfterSeek = false;

protected:
    CMediaTimeBlock(const CMediaTimeBlock &other);
};

/// One line of a time line.
class CTimeLine {
public:
    CTimeLine(const QString &name, int kind) : name(name), kind(kind) {}
    CTimeLine(const CTimeLine &other);
    CTimeLine &operator=(const CTimeLine &) = delete;

    bool IsMedia() const { return kind == kSoundTrack || kind == kVideoTrack; }

    /// The block that ends last, when all blocks are over before time; allBefore tells whether they are.
    CTimeBlock *LastBlockBefore(int time, bool &allBefore) const;
    void SortBlocks();  // by start; those that start together keep their order

    QString name;
    int kind;  // TrackKind
    QRect rect;
    std::vector<std::unique_ptr<CTimeBlock>> blocks;
    bool sound = true, wave = true;  // of media lines, as is display
    int display = 1;
};
