/*
 * Keeps one tile for each scene and trigger of the peer and reconciles what the user taps with
 * what the peer tells. SetLists builds the tiles, ReportAll and Report bring later states, and
 * Advance counts playing time and takes back taps that stay unconfirmed. A tile's `on` may run
 * ahead of `reportedOn` only until its confirmation ends. `indexes` holds positions in `tiles`, so
 * the two have to be filled and cleared together.
 */
#include "sorvane/link/control/scene_board.h"

namespace sorvane {
namespace {

constexpr int kConfirmationMs = 2000;
constexpr int kGlanceMs = 500;  // from reading a button to tapping it
constexpr int kRedrawMs = 100;
constexpr int kWholeZone = 0;  // as the id of a scene

SpKind KindOf(const ButtonKey &key) {
    return key.isTrigger ? SpKind::Trigger : SpKind::Scene;
}

// Switch and Advance build the subject alike, so a withdrawal names just the request of that
// button. Zone 2 and id 5 give "2 5"; the space keeps zone 1, id 23 apart from zone 12, id 3.
QByteArray SubjectOf(const ButtonKey &key) {
    return QByteArray::number(key.zone) + ' ' + QByteArray::number(key.id);
}

template <class Visitor>
void ForEachEntry(const SpState &state, Visitor visit) {
    for (const bool isTrigger : {false, true}) {
        for (const SpScene &entry : isTrigger ? state.triggers : state.scenes) {
            visit(ButtonKey{isTrigger, entry.area, entry.id}, entry);
        }
    }
}

}  // namespace

CSceneBoard::CSceneBoard(CDataStore &store, CSession &session) : store(store), session(session) {}

const SceneTile *CSceneBoard::Find(const ButtonKey &key) const {
    return indexes.contains(key) ? &tiles[indexes[key]] : nullptr;
}

void CSceneBoard::Tap(const ButtonKey &key) {
    if (const SceneTile *found = Find(key); found && !found->arrival.IsRunning()) {
        SceneTile &tile = tiles[indexes[key]];
        Switch(tile, !tile.on);
        emit statesChanged();
    }
}

// The tile changes only when the session has taken the request. Switching off leaves `elapsedMs`
// alone, so a scene whose end isn't confirmed goes on from where it stood.
void CSceneBoard::Switch(SceneTile &tile, bool on) {
    const ButtonKey &key = tile.Key();
    SpScene request;
    request.id = key.id;
    request.area = key.zone;
    request.on = on;
    request.name = tile.reportedName;
    // Programs number by places: another button may stand there by now.
    if (!session.Queue(KindOf(key), SpSceneContent(request, !session.IsDevice()), SubjectOf(key))) {
        return;
    }
    tile.on = on;
    tile.confirmation.Start(kConfirmationMs);
    if (on) {
        tile.elapsedMs = 0;
    }
}

void CSceneBoard::ApplyCustom() {
    for (SceneTile &tile : tiles) {
        // Copied, since the next line replaces the look that holds it.
        const SceneTiming before = tile.look.timing;
        tile.look = store.ShownButton(tile.Key(), tile.reportedName);
        const SceneTiming &timing = tile.look.timing;
        const bool endsNow = (timing.timed && !before.timed) || (timing.autoStop && !before.autoStop);
        // Cutting a scene from 60 s to 30 s when it has played 50 s would put it past its end, so
        // its time starts again at zero. The same goes for a time limit or an automatic stop that
        // is turned on when no time is left.
        if (timing.durationMs != before.durationMs || (endsNow && !tile.IsRunningOut())) {
            tile.elapsedMs = 0;  // editing a scene doesn't end it
        }
    }
    emit tilesChanged();
}

void CSceneBoard::Advance(int elapsedMs) {
    bool changed = false;
    // Countdowns get a capped step, so that a long sleep of the computer isn't charged in full
    // against the peer's answer. Playing time takes the whole step, because the peer has played
    // on.
    const int awakeMs = std::min(elapsedMs, CSpAgreement::kLongestStepMs);
    for (SceneTile &tile : tiles) {
        tile.arrival.Advance(awakeMs);
        if (tile.confirmation.Advance(awakeMs)) {
            // Withdrawn together with the tile's change, or a request that still waits could
            // switch the button after the tile has fallen back.
            session.Withdraw(KindOf(tile.Key()), SubjectOf(tile.Key()));
            tile.on = tile.reportedOn;
            changed = true;
        }
        const SceneTiming &timing = tile.look.timing;
        // A duration of zero means no end: such a scene neither counts nor stops by itself.
        if (!tile.on || !timing.timed || timing.durationMs == 0) {
            continue;
        }
        const int before = tile.elapsedMs;
        // One that has started since the last step didn't play while the computer slept.
        tile.elapsedMs = std::min(before + (before == 0 ? awakeMs : elapsedMs), timing.durationMs);
        // Listeners hear of time only when it enters another tenth of a second: 180 to 210 ms
        // counts, 210 to 240 ms doesn't. The last condition adds the end itself, as in a step from
        // 240 to a duration of 250 ms.
        changed = changed || before / kRedrawMs != tile.elapsedMs / kRedrawMs ||
                  (before < timing.durationMs && !tile.IsRunningOut());
        // A stop that wasn't confirmed has just set `on` back to true above, with the time still
        // used up, so it is sent again in the same step. While a confirmation runs or the session
        // is in doubt, it waits.
        if (timing.autoStop && !tile.IsRunningOut() && !tile.confirmation.IsRunning() && !session.IsInDoubt()) {
            Switch(tile, false);  // again, until the peer confirms it
        }
    }
    if (changed) {
        emit statesChanged();
    }
}

void CSceneBoard::Clear() {
    store.EnterShow({});
    tiles.clear();
    indexes.clear();
    zoneCount = 1;
    emit tilesChanged();
}

// The sizes are compared as well as the keys, since a button that has gone would not show up among
// the entries. Three known buttons with one new name give 1; two entries for three tiles give
// none.
std::optional<int> CSceneBoard::CountRenamed(const SpState &state) const {
    bool areSame = state.scenes.size() + state.triggers.size() == tiles.size();
    int renamed = 0;
    ForEachEntry(state, [&](const ButtonKey &key, const SpScene &entry) {
        const SceneTile *tile = Find(key);
        areSame = areSame && tile;
        renamed += int(tile && tile->reportedName != entry.name);
    });
    return areSame ? std::optional(renamed) : std::nullopt;
}

bool CSceneBoard::SetLists(const SpState &state) {
    const std::optional<int> renamed = CountRenamed(state);
    // An empty board goes the long way even when the new lists are empty too, so that the store
    // still enters the show.
    if (!tiles.isEmpty() && renamed == 0) {
        ReportAll(state);  // the place in the list stays
        return true;
    }
    for (const SpKind kind : {SpKind::Scene, SpKind::Trigger}) {
        session.Withdraw(kind);  // the numbers have got other meanings
    }
    QVector<ButtonCustom> buttons;
    ForEachEntry(state, [&buttons](const ButtonKey &key, const SpScene &entry) {
        buttons.append(ButtonCustom::Plain(key, entry.name));
    });
    // Comes before the tiles are built, because they ask the store for their looks.
    store.EnterShow(buttons);
    const QVector<SceneTile> before = std::exchange(tiles, {});
    indexes.clear();
    zoneCount = 1;
    ForEachEntry(state, [&](const ButtonKey &key, const SpScene &entry) {
        // The first entry of a key wins; a second tile with the same key could not be reached
        // through `indexes`.
        if (indexes.contains(key)) {
            return;
        }
        SceneTile tile;
        tile.reportedName = entry.name;
        tile.look = store.ShownButton(key, entry.name);
        tile.on = tile.reportedOn = entry.on;
        for (const SceneTile &former : before) {  // its time runs on
            // With a single new name and no other change, a button was renamed in place, and its
            // key finds it. Otherwise buttons may have moved, so kind and name decide: a scene
            // that went from id 3 to id 4 keeps its time.
            const bool isIt = renamed == 1
                                  ? former.Key() == key
                                  : former.Key().isTrigger == key.isTrigger && former.reportedName == entry.name;
            if (isIt && former.on && entry.on) {
                tile.elapsedMs = former.elapsedMs;
            }
            if (former.Key() == key) {
                // A guard that already runs outlasts the rebuilding. A new name under the same key
                // starts it afresh, and Tap ignores the button for 500 ms.
                tile.arrival = former.arrival;
                if (former.reportedName != entry.name) {
                    tile.arrival.Start(kGlanceMs);
                }
            }
        }
        indexes.insert(key, tiles.size());
        tiles.append(tile);
        // Zone 2 gives a count of 3. Zones past the last one still get tiles but don't raise the
        // count above kZones.
        zoneCount = std::max(zoneCount, std::min(key.zone, kZones - 1) + 1);
    });
    emit tilesChanged();
    return renamed == 0;
}

// Word that a button is on restarts its time, even if it was shown as playing already.
void CSceneBoard::Confirm(SceneTile &tile, bool on) {
    tile.on = tile.reportedOn = on;
    tile.confirmation.Stop();
    if (on) {
        tile.elapsedMs = 0;
    }
}

void CSceneBoard::Report(const SpScene &entry, bool isTrigger) {
    const ButtonKey key{isTrigger, entry.area, entry.id};
    // Without a current peer, scenes count as excluding each other.
    const bool isAlone = !isTrigger && !(session.CurrentPeer() && session.CurrentPeer()->MixesScenes());
    // Such an entry ends all scenes of its zone, whatever its `on` says.
    const bool endsZone = isAlone && entry.id == kWholeZone;
    for (SceneTile &tile : tiles) {
        const bool isInZone = !tile.Key().isTrigger && tile.Key().zone == entry.area;
        if (endsZone && isInZone) {
            Confirm(tile, false);
        } else if (tile.Key() == key) {
            Confirm(tile, entry.on);
        } else if (isAlone && isInZone && entry.on) {
            // Confirm isn't used, as the word is about another button: a tap that waits on this
            // one keeps its countdown.
            tile.on = tile.reportedOn = false;
        }
    }
    if (entry.on && !isTrigger) {
        emit sceneStarted(entry.area);
    }
    emit statesChanged();
}

bool CSceneBoard::ReportAll(const SpState &state) {
    bool allKnown = true, changed = false;
    ForEachEntry(state, [&](const ButtonKey &key, const SpScene &entry) {
        const int index = indexes.value(key, -1);
        allKnown = allKnown && index >= 0;
        // Compared with what was reported, not with what is shown, so an old state that arrives
        // after a tap doesn't end the wait for its confirmation.
        if (index < 0 || tiles[index].reportedOn == entry.on) {
            return;
        }
        Confirm(tiles[index], entry.on);
        changed = true;
        if (entry.on && !key.isTrigger) {
            emit sceneStarted(key.zone);
        }
    });
    if (changed) {
        emit statesChanged();
    }
    return allKnown && state.scenes.size() + state.triggers.size() == tiles.size();
}

}  // namespace sorvane
