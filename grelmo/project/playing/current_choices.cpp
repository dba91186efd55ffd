/*
 * Holds the selection, transition and blend mode for the next start and carries changes of them
 * into the items that play on the current selection. Selection and transition are plain pointers
 * to objects that can be deleted elsewhere, so Forget has to come before such a deletion. Whatever
 * changes a choice ends in UpdateLamps, which compares the lamps that should be lit with those in
 * lit and sends the difference. playingTransition points into a play item, not into the project's
 * list.
 */
#include "grelmo/project/playing/current_choices.h"

#include "grelmo/effects/basic/color_effect.h"
#include "grelmo/project/access.h"
#include "grelmo/project/mapper.h"
#include "grelmo/project/project.h"

namespace {

// The lowest comes first, so back() is the top item for the methods below.
std::vector<CSceneRenderer *> CurrentItems(const CProject &project) {
    return project.playSlots.PlayingOn(project.choices.Selection());
}

/// Whether something plays on the selection in the slots below `end`.
bool IsPlayedOn(const CPlaySlots &playSlots, int end, const CMatrixSelection &selection) {
    for (int slot = 0; slot < end; ++slot) {
        const CSceneRenderer *top = playSlots.At(slot)->Top();
        // A slot with a top item is not empty, so its Selection() is not null here. The order of
        // the two tests matters.
        if (top && playSlots.At(slot)->Selection()->Overlaps(selection)) {
            return true;
        }
    }
    return false;
}

}  // namespace

// --- Selection

void CCurrentChoices::SetCurrentSelection(CMatrixSelection &chosen) {
    selection = &chosen;
    lit.removeOne(&chosen.triggers);  // it is told again: some controllers switch a lamp off when its button is let go
    UpdateLamps();
}

void CCurrentChoices::UpdateLamps() {
    QVector<const CTriggerSet *> chosen;
    for (const auto &listed : project.content.selections) {
        // The areas are compared, not the addresses: a work selection also lights its twin in the
        // list, and several listed twins light up together.
        if (listed->IsSame(*selection)) {
            chosen.append(&listed->triggers);
        }
    }
    if (transition) {
        chosen.append(&transition->triggers);
    }
    // Only differences are sent, the lamps to switch off first. From {A, T} to {B, T}, A goes off,
    // B goes on and T gets no message.
    const QVector<const CTriggerSet *> before = std::exchange(lit, chosen);
    for (const CTriggerSet *lamp : before) {
        if (!lit.contains(lamp)) {
            GetMapper().TriggerOutput(*lamp, false);
        }
    }
    for (const CTriggerSet *lamp : qAsConst(lit)) {
        if (!before.contains(lamp)) {
            GetMapper().TriggerOutput(*lamp, true);
        }
    }
}

void CCurrentChoices::LetGoOfLamp(const CTriggerSet &triggers) {
    // The address leaves lit together with the lamp's light; lit must not keep a pointer to
    // triggers that are about to be deleted.
    if (lit.removeOne(&triggers)) {
        GetMapper().TriggerOutput(triggers, false);
    }
}

void CCurrentChoices::RefreshPlaySelection() {
    UpdateLamps();
    GetMapper().ViewsOutdated(View::Scenes | View::Selections);
}

void CCurrentChoices::SetSelectionShape(int shape) {
    work.shape = whole.shape = shape;
    GetMapper().ViewsOutdated(View::Shape);
}

void CCurrentChoices::GetSelectionMatrices(QVector<int> &matrices) const {
    for (const AreaParts &parts : selection->areaLists) {
        for (const CMatrixArea &part : parts) {
            if (!matrices.contains(part.matrix)) {
                matrices.append(part.matrix);
            }
        }
    }
}

int CCurrentChoices::GetSelectionFirstMatrix() const {
    const int matrix = selection->HasArea() ? selection->areaLists.front().front().matrix : -1;
    // The selection may name a matrix that is not in the layout; that counts as none too.
    return project.Layout().matrices.IsValid(matrix) ? matrix : -1;
}

void CCurrentChoices::RebuildWholeSelection() {
    // The shape is the user's choice and not part of the layout, so it is carried over the copying
    // of the areas.
    const int shape = whole.shape;
    whole.CopyAreas(project.Layout().WholeSelection());
    whole.shape = shape;
    selection = &whole;
}

void CCurrentChoices::UpdateSelections(const CellChange &change) {
    // The old areas have to be saved before the rebuild overwrites them, since the LayoutChange
    // below needs both. The rebuild also makes the whole selection current, whatever was chosen
    // before.
    const CMatrixSelection before = whole;
    RebuildWholeSelection();
    const auto follow = [&](CMatrixSelection &stored) {
        stored.Follow(change);
        stored.UpdateGeometry(project.Layout());
    };
    follow(work);
    project.content.ForEachSelection(follow);
    const LayoutChange all{before, whole, change, project.Layout()};
    for (const auto &scene : project.content.scenes) {
        scene->FollowLayout(all);
    }
    GetMapper().LayoutChanged(all);
    project.playback.FollowLayout(all);
    // Lamps are matched by area, so they can be compared only after the listed selections have
    // followed the change.
    RefreshPlaySelection();
}

// --- Transition

void CCurrentChoices::SetCurrentTransition(CTransition *chosen) {
    transition = chosen;
    if (chosen) {
        lit.removeOne(&chosen->triggers);  // see SetCurrentSelection
        ApplyTransitionToSlot(chosen);
    } else {
        playingTransition = nullptr;
        for (CSceneRenderer *item : CurrentItems(project)) {
            item->ClearTransition();
        }
    }
    UpdateLamps();
}

void CCurrentChoices::ApplyTransitionToSlot(const CTransition *applied) {
    const std::vector<CSceneRenderer *> items = CurrentItems(project);
    for (CSceneRenderer *item : items) {
        item->SetTransition(applied);
    }
    // This points to the top item's own copy of the transition. RemoveItems of CPlayback sets it
    // to null when that item goes.
    playingTransition = items.empty() ? nullptr : &items.back()->transition;
}

void CCurrentChoices::FollowSlotTransition() {
    const std::vector<CSceneRenderer *> items = CurrentItems(project);
    playingTransition = nullptr;
    if (items.empty()) {
        return;
    }
    // The top item decides. If it has a copy of a listed transition, that one becomes current; if
    // it has a transition that is not listed, the current one stays as it is, but the item's own
    // is the playing one. Only an item without any is given the current transition.
    CSceneRenderer &top = *items.back();
    for (const auto &listed : project.content.transitions) {
        if (top.HasCopyOf(*listed)) {
            transition = listed.get();
            UpdateLamps();
        }
    }
    if (top.HasTransition()) {
        playingTransition = &top.transition;
    } else if (transition) {
        ApplyTransitionToSlot(transition);
    }
}

// --- Blend mode

void CCurrentChoices::SetBlendMode(QPainter::CompositionMode mode) {
    blendMode = mode;
    const std::vector<CSceneRenderer *> items = CurrentItems(project);
    // The mode is kept for later starts in any case. Plain SourceOver needs nothing below it and
    // can be set on the top item at once; other modes wait until it lies over something.
    if (!items.empty() && (mode == QPainter::CompositionMode_SourceOver || IsBlendAllowed(false))) {
        items.back()->blendMode = mode;
    }
}

bool CCurrentChoices::IsBlendAllowed(bool forNewItem) const {
    const CPlaySlots &playSlots = project.playSlots;
    const std::vector<CSceneRenderer *> items = CurrentItems(project);
    // A new item comes to lie on top, so anything that plays on the selection, or overlaps it in
    // whatever slot, will be below it.
    if (forNewItem) {
        return !items.empty() || IsPlayedOn(playSlots, playSlots.Count(), *selection);
    }
    // Of two items on the selection the upper one lies over the lower. A single one has to look
    // into the slots below its own: from slot 2 these are 0 and 1.
    return items.size() > 1 ||
           (items.size() == 1 && IsPlayedOn(playSlots, playSlots.SlotOf(*items[0]), items[0]->Selection()));
}

// --- Into what plays

void CCurrentChoices::SetLiveColor(const CMatrixScene &control, const QColor &color) {
    project.playSlots.ForEachItem([&](const CSceneRenderer &item) {
        if (&item.scene != &control || !item.IsOn(*selection)) {
            return;
        }
        for (const EffectLayers &area : item.Layers()) {
            for (const auto &layer : area) {
                // Items paint from their own copies of the layers, so the colour goes into those.
                // The image is filled anew because it is what gets painted; other kinds of effect
                // among the layers are passed over.
                if (auto *effect = dynamic_cast<CColorEffect *>(layer.get())) {
                    effect->color = color;
                    effect->FillImage();
                }
            }
        }
    });
}

// Calls act with the first layer of every area of each item of this scene, queued ones included,
// and the scene's own first layer as the model. A scene without layers changes nothing. Each area
// is expected to hold at least one layer.
template <class Act>
void CCurrentChoices::ForEachFirstCopy(const CMatrixScene &scene, Act act) {
    const CEffect *first = scene.layers.First();
    project.playSlots.ForEachItem([&](const CSceneRenderer &item) {
        if (!first || &item.scene != &scene) {
            return;
        }
        for (const EffectLayers &area : item.Layers()) {
            act(*area.front(), *first);
        }
    });
}

void CCurrentChoices::SyncSceneBeatMode(const CMatrixScene &scene) {
    ForEachFirstCopy(scene, [](CEffect &copy, const CEffect &first) { copy.beatMode = first.beatMode; });
}

void CCurrentChoices::SyncSceneSound(const CMatrixScene &scene) {
    ForEachFirstCopy(scene, [](CEffect &copy, const CEffect &first) {
        // Both sides need the option; otherwise the copy keeps the sound settings it has.
        if (copy.HasSoundOption() && first.HasSoundOption()) {
            copy.CopySound(first);
        }
    });
}

void CCurrentChoices::UpdatePlayingPreview(const CMatrixScene &scene) {
    if (CSceneRenderer *item = project.playback.ItemOf(scene)) {
        item->UpdateScenePreview();
    }
}

// --- Before they are deleted

void CCurrentChoices::Forget(const CMatrixSelection &gone) {
    LetGoOfLamp(gone.triggers);
    if (selection == &gone) {
        // Falling back to the whole selection, which is a member here, keeps the pointer from ever
        // being null.
        selection = &whole;
    }
}

void CCurrentChoices::Forget(const CTransition &gone) {
    LetGoOfLamp(gone.triggers);
    // playingTransition can stay, as it points to an item's copy and not to the listed transition.
    if (transition == &gone) {
        transition = nullptr;
    }
}

void CCurrentChoices::Clear() {
    selection = &whole;
    SetCurrentTransition(nullptr);
    // The call above goes through UpdateLamps, which may have lit a listed selection equal to the
    // whole one. So the lamps are put out last; each call takes one entry from lit, which ends the
    // loop.
    while (!lit.isEmpty()) {
        LetGoOfLamp(*lit.last());
    }
}
