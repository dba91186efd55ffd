/*
 * Keeps the channel levels of a step in one list sorted by universe and channel, and paints the
 * step's picture. Single levels are found by binary search; whole lists are combined by a merge in
 * which the first list wins. Both rely on the order of IsBefore, so whatever changes the list has
 * to keep it.
 */
#include "grelmo/effects/effect_step.h"

#include <algorithm>

#include "grelmo/effects/effect.h"
#include "grelmo/project/output/universe_store.h"

namespace {

/// Where both have a channel, the first holds.
QVector<StepLevel> Merged(const QVector<StepLevel> &first, const QVector<StepLevel> &second) {
    QVector<StepLevel> merged;
    merged.reserve(std::max(first.size(), second.size()));
    // For equal channels set_union takes the entry of the first range, and IsBefore ignores level
    // and source. Both lists must be sorted and hold no channel twice, as repeats within one list
    // would survive.
    std::set_union(first.begin(), first.end(), second.begin(), second.end(), std::back_inserter(merged), IsBefore);
    return merged;
}

}  // namespace

int CEffectStep::PlaceOf(int universe, int channel) const {
    return int(std::lower_bound(levels.begin(), levels.end(), StepLevel{universe, channel}, IsBefore) - levels.begin());
}

bool CEffectStep::IsAt(int place, int universe, int channel) const {
    // The place may be one past the end, so the size has to be compared before the entry is read.
    return place < levels.size() && levels[place].universe == universe && levels[place].channel == channel;
}

bool CEffectStep::GetLevel(int universe, int channel, quint8 &level) const {
    const int place = PlaceOf(universe, channel);
    if (!IsAt(place, universe, channel)) {
        return false;
    }
    level = levels[place].level;
    return true;
}

void CEffectStep::SetLevel(int universe, int channel, quint8 level, LevelSource source) {
    const int place = PlaceOf(universe, channel);
    if (IsAt(place, universe, channel)) {
        levels[place] = {universe, channel, level, source};
    } else if (IsChannel(universe, channel)) {
        levels.insert(place, {universe, channel, level, source});
    }
}

void CEffectStep::SetLevels(const QVector<StepLevel> &newLevels) {
    levels = Merged(newLevels, levels);
}

void CEffectStep::AddMissingLevels(const QVector<StepLevel> &newLevels) {
    // When nothing is missing the list isn't touched, so it stays shared with its copies.
    if (!std::includes(levels.cbegin(), levels.cend(), newLevels.begin(), newLevels.end(), IsBefore)) {
        levels = Merged(levels, newLevels);
    }
}

QVector<StepLevel> CEffectStep::LevelsByHand() const {
    QVector<StepLevel> found;
    std::copy_if(levels.begin(), levels.end(), std::back_inserter(found),
                 [](const StepLevel &entry) { return entry.source == LevelSource::Hand; });
    return found;
}

void CEffectStep::ReplacePresetLevels(const QVector<StepLevel> &newLevels) {
    // All earlier preset levels go, even those the new list lacks. With channel 3 at 200 by hand,
    // new levels 3 at 10 and 4 at 20 give 3 at 200 and 4 at 20.
    levels = Merged(LevelsByHand(), newLevels);
}

void CEffectStep::MoveLevels(const LevelMoves &moves) {
    QVector<StepLevel> moved, copied, others;
    for (const StepLevel &entry : std::as_const(levels)) {
        const int channel = entry.universe * kUniverseChannels + entry.channel;
        // An entry can stay, move, do both, or vanish when it neither stays nor has a target. With
        // 512 channels in a universe, target 517 becomes universe 1, channel 5.
        const auto [stays, target] = size_t(channel) < moves.size() ? moves[size_t(channel)] : LevelMove();
        if (stays || target == channel) {
            others.append(entry);
        }
        if (target < kAllChannels && target != channel) {
            (stays ? copied : moved)
                .append({target / kUniverseChannels, target % kUniverseChannels, entry.level, entry.source});
        }
    }
    // Targets come in the order of the old channels, so they must be sorted before merging.
    std::sort(moved.begin(), moved.end(), IsBefore);
    std::sort(copied.begin(), copied.end(), IsBefore);
    // A moved level beats one that stayed on the same channel; a copied one just fills a channel
    // that is still empty.
    levels = Merged(moved, others);
    AddMissingLevels(copied);
}

void CEffectStep::ApplyLevels(CUniverseStore &store) const {
    for (const StepLevel &entry : levels) {
        store.SetLevel(entry.universe, entry.channel, entry.level);
    }
}

void CEffectStep::ClearLevels(CUniverseStore &store) const {
    for (const StepLevel &entry : levels) {
        store.SetLevel(entry.universe, entry.channel, 0);
    }
}

void CEffectStep::DrawShape(const QRect &rect, const QBrush &brush, const QImage &shape, QSize pictureSize) {
    if (image.isNull()) {
        image = QImage(pictureSize, kImageFormat);
        image.fill(Qt::black);
    }
    // An empty picture size leaves the image null, and there is nothing to paint on.
    if (image.isNull()) {
        return;
    }
    QPainter painter(&image);
    if (shape.isNull()) {
        painter.fillRect(rect, brush);
        return;
    }
    QImage tinted = shape.convertToFormat(kImageFormat);
    QPainter tint(&tinted);
    // SourceIn keeps the alpha of the shape and takes the colour from the brush. The brush is laid
    // over the shape's own pixels and then stretched with it into the rectangle.
    tint.setCompositionMode(QPainter::CompositionMode_SourceIn);
    tint.fillRect(tinted.rect(), brush);
    tint.end();
    painter.drawImage(rect, tinted);
}
