#pragma once

#include <QtCore/QVector>
#include <QtGui/QBrush>
#include <QtGui/QImage>

#include "grelmo/project/output/universe_store.h"

class CPresetEffect;

/// What set a level.
enum class LevelSource : quint8 {
    Hand,
    Preset,      // the preset effect that made the step
    PresetFine,  // the same; it is the low byte of the level before it
};

/// The level of one channel; universe and channel count from 0.
struct StepLevel {
    int universe = 0, channel = 0;
    quint8 level = 0;
    LevelSource source = LevelSource::Hand;
};

/// Where the level of a channel belongs when fixtures get other addresses. Two matrices may have shown the same one.
struct LevelMove {
    bool stays = true;
    int target = kAllChannels;  // absolute; this one for nowhere else
};
/// For each absolute channel. Those beyond the end stay.
using LevelMoves = std::vector<LevelMove>;

/// The order of the channels.
inline bool IsBefore(const StepLevel &a, const StepLevel &b) {
    return std::tie(a.universe, a.channel) < std::tie(b.universe, b.channel);
}

/// One step of a step effect: a picture for the matrices, and levels for the channels that carry no pixel.
class CEffectStep {
public:
    CEffectStep() = default;
    CEffectStep(const CEffectStep &other, CPresetEffect *newGroup) : CEffectStep(other) { group = newGroup; }

    /// By universe, then channel; each at most once.
    const QVector<StepLevel> &Levels() const { return levels; }
    bool GetLevel(int universe, int channel, quint8 &level) const;
    /// A channel that doesn't exist isn't taken. Fastest in rising order.
    void SetLevel(int universe, int channel, quint8 level, LevelSource source = LevelSource::Hand);
    // Many at once, in the order of Levels().
    void SetLevels(const QVector<StepLevel> &newLevels);
    /// Only those whose channel the step doesn't have yet.
    void AddMissingLevels(const QVector<StepLevel> &newLevels);
    QVector<StepLevel> LevelsByHand() const;
    /// Those by hand stay, and lie over them.
    void ReplacePresetLevels(const QVector<StepLevel> &newLevels);
    void MoveLevels(const LevelMoves &moves);

    void ApplyLevels(CUniverseStore &store) const;
    void ClearLevels(CUniverseStore &store) const;

    /// Fills the rectangle, or only the shape stretched into it (CShapes::Mask). A step without a picture first gets a
    /// black one of `pictureSize`, the size of the whole selection's area.
    void DrawShape(const QRect &rect, const QBrush &brush, const QImage &shape, QSize pictureSize);

    int fade = 0, wait = 1000;       // ms
    CPresetEffect *group = nullptr;  // that made the step; the step effect owns it
    QImage image;                    // null until something is drawn

private:
    /// Where the channel stands or would stand.
    int PlaceOf(int universe, int channel) const;
    bool IsAt(int place, int universe, int channel) const;

    QVector<StepLevel> levels;  // shared with the copies that play, so that a start copies nothing
};
