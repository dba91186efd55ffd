#include "grelmo/effects/steps/step_history.h"

namespace {

constexpr size_t kMostSnapshots = 20;

bool IsSame(const QVector<StepLevel> &a, const QVector<StepLevel> &b) {
    const auto isSame = [](const StepLevel &x, const StepLevel &y) {
        return !IsBefore(x, y) && !IsBefore(y, x) && x.level == y.level && x.source == y.source;
    };
    return a.constData() == b.constData() || std::equal(a.begin(), a.end(), b.begin(), b.end(), isSame);
}

bool IsSame(const CStepList &a, const CStepList &b) {
    const auto isSame = [](const auto &x, const auto &y) {
        return x->fade == y->fade && x->wait == y->wait && !x->group == !y->group && IsSame(x->Levels(), y->Levels()) &&
               (x->image.cacheKey() == y->image.cacheKey() || x->image == y->image);
    };
    return std::equal(a.Steps().begin(), a.Steps().end(), b.Steps().begin(), b.Steps().end(), isSame);
}

}  // namespace

CStepHistory::CStepHistory(CStepList &list) : edited(list) {
    snapshots.push_back(edited);
}

void CStepHistory::Record() {
    if (IsSame(edited, snapshots[position])) {
        return;
    }
    snapshots.resize(position + 1);
    snapshots.push_back(edited);
    if (snapshots.size() > kMostSnapshots) {
        snapshots.erase(snapshots.begin());
    }
    position = snapshots.size() - 1;
}

bool CStepHistory::Undo() {
    Record();
    return Restore(position - 1);
}

bool CStepHistory::Redo() {
    Record();
    return Restore(position + 1);
}

void CStepHistory::FollowMatrices(const LayoutChange &change) {
    for (CStepList &snapshot : snapshots) {
        snapshot.FollowMatrices(change);
    }
}

bool CStepHistory::Restore(size_t snapshot) {
    if (snapshot >= snapshots.size()) {
        return false;
    }
    position = snapshot;
    edited = CStepList(snapshots[position]);
    return true;
}
