/*
 * Keeps the levels of a step as one flat array, with a list of places that says which stretch
 * belongs to which fixture. Steps with the same fixtures can share one list, so each change of it
 * has to go through OwnPlaces, which makes a copy while others use it. The places lie without gaps
 * in the order of the list. Inserting, resizing and removing therefore have to keep the list and
 * the array in step.
 */
#include "tarvik/model/steps/step_renderer.h"

#include <algorithm>

#include "tarvik/effects/effect.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/scenes/scene.h"

CStepRenderer::CStepRenderer(CScene &scene, int fade, int wait)
    : fade(fade), wait(wait), scene(&scene), places(std::make_shared<LevelPlaces>()) {
    places->patchRevision = CFixture::PatchRevision();
}

CStepRenderer::CStepRenderer(CScene &scene, int fade, int wait, CEffect &effect) : CStepRenderer(scene, fade, wait) {
    this->effect = &effect;
    // Places that are switched off or have no fixture get no levels.
    for (const EffectFixture &place : effect.fixtures) {
        if (place.enabled && place.fixture) {
            AddWriter(*place.fixture);
        }
    }
}

// Copies the levels but shares the list of places until one of the two steps changes it.
CStepRenderer::CStepRenderer(CScene &scene, const CStepRenderer &other, CEffect *effect)
    : fade(other.fade), wait(other.wait), scene(&scene), effect(effect), places(other.places), levels(other.levels) {}

// --- Fixtures

bool CStepRenderer::HasSameLevels(const CStepRenderer &other) const {
    // Compares only the fixtures and their order here; the levels themselves are compared as one
    // array.
    const auto isSame = [](const LevelPlace &a, const LevelPlace &b) { return a.fixture == b.fixture; };
    const std::vector<LevelPlace> &own = places->list, &others = other.places->list;
    return levels == other.levels && std::equal(own.begin(), own.end(), others.begin(), others.end(), isSame);
}

// Starts behind the last hit: after a hit at 3 it tries 4 first, and only then searches from the
// beginning. The memory changes even in a const step, but it only affects speed, not the result.
int CStepRenderer::FindWriterIndex(const CFixture *fixture) const {
    const std::vector<LevelPlace> &list = places->list;
    const int count = int(list.size());
    // Most callers walk through the fixtures in the order in which they joined.
    const int next = lastFound + 1;
    if (next < count && list[size_t(next)].fixture == fixture) {
        return lastFound = next;
    }
    for (int i = 0; i < count; ++i) {
        if (list[size_t(i)].fixture == fixture) {
            return lastFound = i;
        }
    }
    return -1;
}

std::optional<CFixtureLevelWriter> CStepRenderer::FindWriter(const CFixture *fixture) {
    const int index = FindWriterIndex(fixture);
    return index < 0 ? std::nullopt : std::optional(Writers()[size_t(index)]);
}

std::optional<const CFixtureLevelWriter> CStepRenderer::FindWriter(const CFixture *fixture) const {
    // The search itself changes nothing, and the writer is handed out as const again.
    return const_cast<CStepRenderer *>(this)->FindWriter(fixture);
}

CFixtureLevelWriter CStepRenderer::FindOrAddWriter(CFixture &fixture) {
    const std::optional<CFixtureLevelWriter> writer = FindWriter(&fixture);
    return writer ? *writer : AddWriter(fixture);
}

CFixtureLevelWriter CStepRenderer::AddWriter(CFixture &fixture) {
    return InsertWriter(int(places->list.size()), fixture);
}

CFixtureLevelWriter CStepRenderer::AddWriter(CFixture &fixture, const quint8 *newLevels, int count) {
    const CFixtureLevelWriter writer = AddWriter(fixture);
    const LevelPlace &place = writer.Place();
    // Copies no more than the fixture has channels; if fewer levels are given, the remaining ones
    // keep their value.
    std::copy_n(newLevels, std::min<int>(count, place.count), levels.begin() + place.first);
    return writer;
}

CFixtureLevelWriter CStepRenderer::InsertWriter(int position, CFixture &fixture) {
    std::vector<LevelPlace> &list = OwnPlaces();
    const auto place = list.insert(list.begin() + position, LevelPlace(fixture));
    // Set before ResizeLevels, which works out from it where to open the gap. Behind a place that
    // starts at 10 with 4 channels, the new one starts at 14.
    place->first = position == 0 ? 0 : quint32(place[-1].first + place[-1].count);
    ResizeLevels(size_t(position), fixture.ChannelCount());
    return Writers()[size_t(position)];
}

// Call this before taking references or iterators into the list, since it may put a copy in place
// of the shared one.
std::vector<LevelPlace> &CStepRenderer::OwnPlaces() {
    if (places.use_count() > 1) {
        places = std::make_shared<LevelPlaces>(*places);
    }
    return places->list;
}

// Gives up its own list for an equal one, to save memory. The channel counts have to match too, as
// the starts in the array follow from them; otherwise the levels would be read from the wrong
// places.
void CStepRenderer::SharePlaces(const CStepRenderer &other) {
    const auto isSame = [](const LevelPlace &a, const LevelPlace &b) {
        return a.fixture == b.fixture && a.count == b.count;
    };
    const std::vector<LevelPlace> &own = places->list, &others = other.places->list;
    if (places != other.places && std::equal(own.begin(), own.end(), others.begin(), others.end(), isSame)) {
        places = other.places;
    }
}

void CStepRenderer::AddMissingFixtures(const std::vector<CFixture *> &fixtures) {
    // The thousands of steps that an effect makes have them all, in this order.
    const bool complete = places->list.size() >= fixtures.size() &&
                          std::equal(fixtures.begin(), fixtures.end(), places->list.begin(),
                                     [](const CFixture *a, const LevelPlace &b) { return a == b.fixture; });
    if (complete) {
        return;
    }
    // Holds only the fixtures from before the call, so the given list shouldn't name a new one
    // twice.
    QSet<const CFixture *> known;
    for (const LevelPlace &place : places->list) {
        known.insert(place.fixture);
    }
    for (CFixture *fixture : fixtures) {
        if (!known.contains(fixture)) {
            AddWriter(*fixture);
        }
    }
}

void CStepRenderer::RemoveWriter(int position) {
    // The levels go first, while the place still tells where they lie; this also moves the starts
    // of all places behind it.
    ResizeLevels(size_t(position), 0);
    std::vector<LevelPlace> &list = OwnPlaces();
    list.erase(list.begin() + position);
}

// Closes the gaps in one pass instead of shifting the array for each fixture. With counts 3, 2 and
// 4 and the second leaving, the third block moves from 5 to 3, and 7 levels remain.
void CStepRenderer::RemoveFixtures(const QSet<const CFixture *> &leaving) {
    std::vector<LevelPlace> &list = OwnPlaces();
    size_t kept = 0, end = 0;
    for (LevelPlace &place : list) {
        if (leaving.contains(place.fixture)) {
            continue;
        }
        // Copying forwards within the array works because the target never lies behind the source.
        // The old start is needed here, so it is replaced only afterwards.
        std::copy_n(levels.begin() + place.first, place.count, levels.begin() + long(end));
        place.first = quint32(end);
        end += place.count;
        list[kept++] = place;
    }
    list.erase(list.begin() + long(kept), list.end());
    levels.resize(end);
}

// Grows or cuts a fixture's stretch at its end: new channels start at 0, and going from 5 to 3
// drops the last two.
void CStepRenderer::ResizeLevels(size_t writer, int count) {
    std::vector<LevelPlace> &list = OwnPlaces();
    LevelPlace &place = list[writer];
    const int more = count - place.count;
    const auto end = levels.begin() + place.first + place.count;
    if (more > 0) {
        levels.insert(end, size_t(more), 0);
    } else {
        levels.erase(end + more, end);
    }
    place.count = quint16(count);
    for (size_t next = writer + 1; next < list.size(); ++next) {
        // A negative difference wraps around in unsigned arithmetic and so subtracts: a start of
        // 20 with -2 becomes 18.
        list[next].first += quint32(more);
    }
}

// Changes the list without OwnPlaces on purpose: the patch is the same for all steps that share
// it. The revision lies in the list as well, so the first step to call this does the work for the
// others.
void CStepRenderer::UpdatePlaces() const {
    if (places->patchRevision == CFixture::PatchRevision()) {
        return;
    }
    places->patchRevision = CFixture::PatchRevision();
    for (LevelPlace &place : places->list) {
        place.Update();
    }
}
