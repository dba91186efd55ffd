/*
 * Stores the steps of a scene and reads them back. Writing takes one visible step at a time: what
 * an effect can make again goes out as a single effect step, the rest as recorded steps with their
 * raw levels. A recorded step can lean on the list of an earlier one, so one list is carried
 * through the writing and one CStepReader through the reading, and the steps must be read in the
 * order they were written. Once they are read, their times are cut so that the sum fits.
 */
#include "tarvik/document/sections/scenes/steps_section.h"

#include <QtCore/QSet>
#include <algorithm>
#include <optional>

#include "common/files/attributes.h"
#include "tarvik/document/sections/fixture_ids.h"
#include "tarvik/document/sections/scenes/effect_steps_section.h"
#include "tarvik/document/show.h"
#include "tarvik/document/tarvik_file.h"
#include "tarvik/effects/effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/scenes/scene.h"

// A recorded step holds the levels of all its fixtures as one block, and the list that says which level belongs to
// which fixture only when it isn't that of the step before.

namespace {

// The list -1, 2, 40, 7, 5 means one level for address 40 of universe 2, then five levels for the
// fixture with number 7: six bytes in the block.
constexpr int kSingleChannel = -1;  // in the list: universe and address follow; else the fixture's number, then a count

/// Steps of preset effects, and those in which the effect's own levels were changed, can't be made again from it.
bool IsRecorded(const CScene &scene, int firstStep, const std::function<void()> &breathe) {
    const CEffect *effect = scene.steps.At(firstStep)->effect;
    return !effect || effect->Type() == EffectType::Preset || !CEffectSteps::AreAsMade(scene, firstStep, breathe);
}

// `known` is the list last written for this scene. It starts without a value, which differs from
// any list, so the first recorded step writes its own even when that is empty.
void WriteRecordedStep(CTarvikFile &file, const CStepRenderer &step, std::optional<QVector<int>> &known) {
    file.WriteInt("VNFade", step.fade);
    file.WriteInt("VNWait", step.wait);
    QVector<int> places;
    places.reserve(3 * int(step.Writers().size()));
    QByteArray levels;
    for (const CFixtureLevelWriter &writer : step.Writers()) {
        const CFixture &fixture = writer.Fixture();
        if (fixture.IsChannelRecord()) {
            places << kSingleChannel << fixture.Universe() << fixture.Address();
        } else {
            places << fixture.id << writer.Count();
        }
        // A channel record has exactly one byte here, whatever its writer counts, because its
        // entry in the list has no count and the reader assumes 1.
        const int count = fixture.IsChannelRecord() ? 1 : writer.Count();
        levels.append(reinterpret_cast<const char *>(writer.Levels()), count);
    }
    file.AddElement("SData");
    if (known != places) {
        file.WriteIntList("SIds", places);
        known = std::move(places);
    }
    file.WriteData("SLvl", levels);
}

/// Reads the recorded steps of one scene.
class CStepReader {
public:
    explicit CStepReader(const CFixtureIds &fixtures) : fixtures(fixtures) {}

    void Read(CTarvikFile &file, CStepRenderer &step) {
        const AttributeReader io{file};
        io.Time("VNFade", step.fade);
        io.Time("VNWait", step.wait);
        if (!file.SelectElement("SData")) {
            ReadStepFixtures(file, step, fixtures);  // what the light edition has instead
            return;
        }
        QVector<int> ids;
        // Without a list of its own the step keeps the places of the last one read. A list that is
        // there replaces them completely.
        if (file.ReadIntList("SIds", ids)) {
            FindPlaces(ids);
        }
        QByteArray levels;
        file.ReadData("SLvl", levels);
        AddWriters(step, levels);
        file.SelectElement("..");
    }

private:
    struct Place {
        CFixture *fixture;  // null where the levels belong to nothing
        int count;
    };

    void FindPlaces(const QVector<int> &ids) {
        places.clear();
        QSet<const CFixture *> taken;
        // The entries have different lengths, so each branch moves `i` on by itself. An entry cut
        // off at the end is dropped, and the places found before it stay.
        for (int i = 0; i + 1 < ids.size();) {
            Place place{nullptr, 1};
            if (ids[i] == kSingleChannel) {
                if (i + 2 >= ids.size()) {
                    return;
                }
                place.fixture = GetShow()->patch.GetChannelFixture(ids[i + 1], ids[i + 2]);
                i += 3;
            } else {
                place = {fixtures.Find(ids[i]), ids[i + 1]};
                i += 2;
            }
            // A negative count would move the level pointer backwards in AddWriters. Nothing
            // behind it can be located either, so the list ends here.
            if (place.count < 0) {
                return;
            }
            // A fixture that is named twice gets the levels of its first entry. The later entry
            // keeps its count, so that its bytes are skipped and those behind it still go to the
            // right fixtures.
            if (taken.contains(place.fixture)) {
                place.fixture = nullptr;
            }
            taken.insert(place.fixture);
            places.push_back(place);
        }
    }

    void AddWriters(CStepRenderer &step, const QByteArray &levels) const {
        const auto *next = reinterpret_cast<const quint8 *>(levels.constData());
        int left = levels.size();
        if (left == 0) {
            return;
        }
        for (const Place &place : places) {
            // A block that is too short is shared out as far as it goes: with 8 bytes and two
            // places of 5, the first gets 5 and the second 3. Fixtures after that are added with a
            // count of 0.
            const int count = std::min(place.count, left);
            if (place.fixture) {
                step.AddWriter(*place.fixture, next, count);
            }
            next += count;
            left -= count;
        }
    }

    const CFixtureIds &fixtures;
    std::vector<Place> places;  // of the last list that was read
};

/// So that the sum of its times fits a number, however many steps and effects a file gives it.
void LimitDuration(CScene &scene) {
    // What is left for the times that follow. If it were 100, times of 70, 50 and 20 would become
    // 70, 30 and 0. Negative times become 0, so `room` never falls below 0 and stays a valid upper
    // limit for the clamp.
    int room = kLongestTime;
    for (const auto &step : scene.steps) {
        room -= step->fade = std::clamp(step->fade, 0, room);
        room -= step->wait = std::clamp(step->wait, 0, room);
    }
    // The effects have a budget of their own. A negative loop length is left as it is and uses up
    // nothing.
    room = kLongestTime;
    for (const auto &effect : scene.effects) {
        effect->loopLength = std::min(effect->loopLength, room);
        room -= std::max(effect->loopLength, 0);
    }
}

}  // namespace

void WriteSteps(CTarvikFile &file, const CScene &scene, const std::function<void()> &breathe) {
    const ElementRef sceneElement = file.CurrentElement();
    const ElementRef list = file.AddElement("VNSteps");
    // This counts the steps of the scene, not the elements below, which are fewer where one effect
    // step stands for several. ReadSteps goes by the elements.
    file.WriteInt("VNNumber", scene.steps.Count());
    std::optional<QVector<int>> places;
    for (int i = 0; i < scene.steps.Count();) {
        const int end = scene.NextVisibleStep(i);
        if (!IsRecorded(scene, i, breathe)) {
            file.AddElement(list, "VNStep");
            WriteEffectStep(file, *scene.steps.At(i), breathe);
            // The one element covers all steps up to `end`, so the loop for recorded steps below
            // has nothing left to do.
            i = end;
            breathe();
        }
        for (; i < end; ++i) {
            file.AddElement(list, "VNStep");
            WriteRecordedStep(file, *scene.steps.At(i), places);
            breathe();
        }
    }
    file.GoTo(sceneElement);
}

void ReadSteps(CTarvikFile &file, CScene &scene, const ShowContent &content, const CFixtureIds &fixtures) {
    if (!file.SelectElement("VNSteps")) {
        return;
    }
    CStepReader reader(fixtures);
    for (int i = 0; file.SelectElement("VNStep", i); ++i) {
        // This only asks which kind of step it is. The cursor goes back to the step, from where
        // ReadEffectStep starts.
        if (file.SelectElement("VNEffect")) {
            file.SelectElement("..");
            ReadEffectStep(file, scene, content, fixtures);
        } else {
            CStepRenderer &step = *scene.steps.Append(std::make_unique<CStepRenderer>(scene));
            reader.Read(file, step);
            // The step before is at Count() - 2, as this one has already been appended. The first
            // step of a scene gets itself: -1 becomes 0.
            step.SharePlaces(*scene.steps.At(std::max(scene.steps.Count() - 2, 0)));
        }
        file.SelectElement("..");
    }
    LimitDuration(scene);
    file.SelectElement("..");
}
