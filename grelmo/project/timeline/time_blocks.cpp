#include "grelmo/project/timeline/time_blocks.h"

#include <map>

#include "common/timeline/tracks.h"

namespace {

const QString kEmptyLabel = QStringLiteral("EMPTY");

std::unique_ptr<CTimeBlock> MakeBlock(const CTimeBlockRecord &record, int index) {
    switch (record.kind) {
        case CTimeBlock::Scene:
            return std::make_unique<CSceneTimeBlock>(record.scene, record.selection, record);
        case CTimeBlock::Transition:
            return std::make_unique<CTransitionTimeBlock>(record.transition, record);
        case CTimeBlock::Media:
            return std::make_unique<CMediaTimeBlock>(record);
        case CTimeBlock::StandAlone:
            break;
    }
    auto block = std::make_unique<CSaTimeBlock>(QStringLiteral("SA Block %1").arg(index + 1), record);
    block->trigger = record.trigger;
    return block;
}

CTimeBlockRecord MakeRecord(const CTimeBlock &block) {
    CTimeBlockRecord record(block.kind);
    if (const auto *scene = dynamic_cast<const CSceneTimeBlock *>(&block)) {
        record.scene = scene->scene;
        record.selection.CopyAreas(scene->selection);
    } else if (const auto *transition = dynamic_cast<const CTransitionTimeBlock *>(&block)) {
        record.transition = transition->transition;
    } else if (const auto *standAlone = dynamic_cast<const CSaTimeBlock *>(&block)) {
        record.trigger = standAlone->trigger;
    }
    return record;
}

}  // namespace

CSceneTimeBlock::CSceneTimeBlock(CMatrixScene *scene, const SelectionAreas &areas, const TimeBlockData &times)
    : CTimeBlock(Scene, times), scene(scene) {
    selection.CopyAreas(areas);
    CSceneTimeBlock::UpdateText();
}

std::unique_ptr<CTimeBlock> CSceneTimeBlock::Clone() const {
    auto copy = std::make_unique<CSceneTimeBlock>(*this);
    copy->item = 0;
    copy->incoming = copy->outgoing = nullptr;
    copy->UpdateText();
    return copy;
}

void CSceneTimeBlock::UpdateText() {
    label = scene ? scene->name : kEmptyLabel;
}

bool CSceneTimeBlock::IsOutside(int time) const {
    return CTimeBlock::IsOutside(time) && (!incoming || incoming->IsOutside(time)) &&
           (!outgoing || outgoing->IsOutside(time));
}

CTransitionTimeBlock::CTransitionTimeBlock(CTransition *source, const TimeBlockData &times)
    : CTimeBlock(Transition, times), transition(source), own(source ? source->Duplicate() : CTransition()) {
    CTransitionTimeBlock::UpdateText();
}

std::unique_ptr<CTimeBlock> CTransitionTimeBlock::Clone() const {
    auto copy = std::make_unique<CTransitionTimeBlock>(*this);
    copy->sceneBefore = copy->sceneAfter = nullptr;
    copy->UpdateText();
    return copy;
}

void CTransitionTimeBlock::UpdateText() {
    label = transition ? transition->name : kEmptyLabel;
}

CSaTimeBlock::CSaTimeBlock(const QString &name, const TimeBlockData &times)
    : CTimeBlock(StandAlone, times), name(name) {
    CSaTimeBlock::UpdateText();
}

std::unique_ptr<CTimeBlock> CSaTimeBlock::Clone() const {
    auto copy = std::make_unique<CSaTimeBlock>(*this);
    copy->UpdateText();
    return copy;
}

void LinkBlocks(CTimeLine &line) {
    std::multimap<int, CSceneTimeBlock *> byStart, byStop;
    for (const auto &block : line.blocks) {
        if (auto *scene = dynamic_cast<CSceneTimeBlock *>(block.get())) {
            scene->incoming = scene->outgoing = nullptr;
            byStart.emplace(scene->start, scene);
            if (scene->HasEnd()) {
                byStop.emplace(scene->stop, scene);
            }
        }
    }
    for (const auto &block : line.blocks) {
        auto *transition = dynamic_cast<CTransitionTimeBlock *>(block.get());
        if (!transition) {
            continue;
        }
        transition->sceneBefore = transition->sceneAfter = nullptr;
        for (auto [at, end] = byStart.equal_range(transition->stop); at != end && transition->HasEnd(); ++at) {
            transition->sceneAfter = at->second;
            at->second->incoming = transition;
        }
        for (auto [at, end] = byStop.equal_range(transition->start); at != end; ++at) {
            transition->sceneBefore = at->second;
            at->second->outgoing = transition;
        }
    }
}

std::unique_ptr<CTimeLine> MakeTimeLine(const CTimeLineTrack &track) {
    std::unique_ptr<CTimeLine> line = LineFromTrack(track, MakeBlock);
    LinkBlocks(*line);
    return line;
}

CTimeLineTrack MakeTrack(const CTimeLine &line) {
    return TrackFromLine<CTimeBlockRecord>(line, MakeRecord);
}
