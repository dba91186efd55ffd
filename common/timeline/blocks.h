#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "common/timeline/identity.h"
#include "common/timeline/records.h"

// Time lines as a window shows and edits them. Lines own their blocks.

/// A marker of the time scale.
class CTimeMarker : public CTimeMarkerData {
public:
    explicit CTimeMarker(int time) { this->time = time; }
    explicit CTimeMarker(const CTimeMarkerData &data) : CTimeMarkerData(data) {}

    /// Whether one is a copy of the other, as undo points make them.
    bool IsSame(const CTimeMarker &other) const { return identity == other.identity; }
    const CIdentity &Identity() const { return identity; }

private:
    CIdentity identity;
};

class CMediaTimeBlock;

/// Something that plays from start to stop.
class CTimeBlock {
public:
    enum Kind { Scene, Transition, Media, StandAlone };

    explicit CTimeBlock(Kind kind) : kind(kind) {}
    CTimeBlock(Kind kind, const TimeBlockData &data);
    virtual ~CTimeBlock() = default;
    CTimeBlock &operator=(const CTimeBlock &) = delete;

    /// Another block like it, not playing.
    virtual std::unique_ptr<CTimeBlock> Clone() const = 0;
    virtual void UpdateText() = 0;
    void Reset() { playing = false; }
    /// Whether time lies before or after the block, so that it stops.
    virtual bool IsOutside(int time) const;
    /// How long it lasts without a length of its own; 0 or less: until the next block.
    virtual int NaturalLength() const { return -1; }
    /// What it played was deleted; something else can be dropped onto it.
    virtual bool IsEmpty() const { return false; }
    /// Whether this copy can go on with what the other one plays.
    virtual bool PlaysSame(const CTimeBlock & /*other*/) const { return true; }
    virtual void GoOnFor(CTimeBlock &other) { playing = std::exchange(other.playing, false); }

    /// Null for the other kinds.
    CMediaTimeBlock *AsMedia();
    const CMediaTimeBlock *AsMedia() const { return const_cast<CTimeBlock *>(this)->AsMedia(); }

    /// Whether it plays at time; limit is the end of the time line, -1 for none.
    bool IsActiveAt(int time, int limit = -1) const;
    bool HasEnd() const { return stop > 0; }
    int EndOr(int limit) const { return HasEnd() ? stop : limit; }
    int LatestStart(int limit) const { return HasEnd() ? stop - kTimeStepMs : limit; }
    /// Where it would end if no block followed; -1 for never.
    int OwnEnd() const;

    const Kind kind;
    CTimeMarker *marker = nullptr;  // its start is tied to it
    int start = 0, length = -1;
    int stop = -1;  // from CTimeLine::UpdateEnds
    bool playing = false;
    bool isOff = false;  // as TimeBlockData has it
    QString label;
    CIdentity identity;  // shared by the copies of a whole line

protected:
    CTimeBlock(const CTimeBlock &other);
};

class CMediaTimeBlock : public CTimeBlock {
public:
    CMediaTimeBlock() : CTimeBlock(Media) {}
    explicit CMediaTimeBlock(const TimeBlockData &data);

    std::unique_ptr<CTimeBlock> Clone() const override;
    void UpdateText() override;
    int NaturalLength() const override { return media.length; }

    TimeMedia media;

protected:
    CMediaTimeBlock(const CMediaTimeBlock &other);
};

/// One line of a time line.
class CTimeLine {
public:
    CTimeLine(const QString &name, int kind) : name(name), kind(kind) {}
    /// With copies of the blocks.
    CTimeLine(const CTimeLine &other);
    CTimeLine &operator=(const CTimeLine &) = delete;

    bool IsMedia() const { return kind == kSoundTrack || kind == kVideoTrack; }

    /// The block that ends last, when all blocks are over before time; allBefore tells whether they are.
    CTimeBlock *LastBlockBefore(int time, bool &allBefore) const;
    void SortBlocks();  // by start; those that start together keep their order
    /// After each change of a start or a length: a block ends by itself, or where the next one starts.
    void UpdateEnds();

    // `limit` is the length of the time line.
    int End(int limit) const;
    /// The room that its neighbours leave a block.
    int EarliestStart(const CTimeBlock &block) const;
    int LatestEnd(const CTimeBlock &block, int limit) const;

    QString name;
    int kind;  // TrackKind
    std::vector<std::unique_ptr<CTimeBlock>> blocks;
    bool sound = true, wave = true;  // of media lines, as is display
    int display = 1;
};
