/*
 * Sets up three walls, six scenes, five selections and two fades, and then presses scenes at
 * random on them. Open must come first, as it seeds the generator and fills the project; each
 * press then draws from that generator and adds to the story, so a seed is enough to repeat an
 * evening. Light reads the levels in the universes back into one entry per lamp, which makes walls
 * with different profiles comparable. FirstDifference compares two such readings.
 */
#include "tests/grelmo/support/small_club.h"

#include "common/profiles/channel_types.h"
#include "grelmo/effects/steps/step_effect.h"

/// What was freed is used again after 64 MB in place of 256, which is still evenings later: to have it fetched anew all
/// the time takes longer than the evenings themselves.
extern "C" const char *__asan_default_options();
// The address sanitizer's runtime looks this function up by its exact C name at startup, hence the
// extern "C" declaration. In a build without the sanitizer nothing calls it.
const char *__asan_default_options() {
    return "quarantine_size_mb=64";
}

namespace {

constexpr QSize kWalls[] = {{5, 3}, {4, 3}, {3, 3}};

/// The level of the lamp's channel of this type; `missing` when it has none.
int LevelOf(const CUniverseStore &store, const CMatrix &wall, const PatchEntry &lamp, int type, int missing) {
    for (int offset = 0; offset < wall.GetChannelCount(); ++offset) {
        if (wall.profile->GetChannel(offset)->type == type) {
            return store.GetLevel(lamp.universe, lamp.address + offset);
        }
    }
    return missing;
}

}  // namespace

// Each part is compared by itself and the limit is included: with a tolerance of 2, red 100 and
// 102 are near, 100 and 103 are not.
bool LampLight::IsNear(const LampLight &other, int tolerance) const {
    return std::abs(red - other.red) <= tolerance && std::abs(green - other.green) <= tolerance &&
           std::abs(blue - other.blue) <= tolerance && std::abs(white - other.white) <= tolerance &&
           std::abs(pan - other.pan) <= tolerance;
}

void PrintTo(const LampLight &light, std::ostream *out) {
    *out << light.red << '/' << light.green << '/' << light.blue << " white " << light.white << " pan " << light.pan;
}

CSmallClub::CSmallClub() {
    // Set once, because it belongs to the mapper, which Open leaves as it is.
    mapper.state.staticFades = true;
}

// The walls come first: the scenes read the patch of the dimmed wall, and the selections take
// their geometry from the layout.
void CSmallClub::Open(unsigned seed) {
    random.seed(seed);
    story.clear();
    project.Clear();
    project.Layout().cells = {};
    AddWalls();
    AddScenes();
    AddSelections();
    AddTransition(kLongestFadeMs / 2);
    AddTransition(kLongestFadeMs);
}

void CSmallClub::AddWalls() {
    using namespace ChannelType;
    const auto profile = MakeProfile({{Pan}, {Dimmer}, {Red}, {Green}, {Blue}, {White}});
    for (int wall = 0; wall < int(std::size(kWalls)); ++wall) {
        // Each wall starts a universe of its own, so their channels can't overlap. A null profile
        // makes AddMatrix take RGB.
        AddMatrix(kWalls[wall], wall * kUniverseChannels, wall == kDimmedWall ? profile : nullptr);
    }
}

void CSmallClub::AddScenes() {
    project.content.scenes.Append(CMatrixScene::MakeBlackOut());
    AddScene("Orange", QColor(250, 130, 0));
    AddScene("Green", QColor(0, 200, 50));
    AddScene("Dim", Qt::white);
    Scene(3).intensity = 40;
    AddScene("Levels", QColor(100, 0, 255));
    // The length is given because the bytes contain zeros, at which a plain C string would end.
    // There are six, as many as the dimmed wall's profile has channels.
    Scene(4).staticLevels = {{}, QByteArray("\x40\xa0\0\0\0\x78", 6)};
    AddScene("Steps", Qt::black);
    auto steps = std::make_unique<CStepEffect>();
    CEffectStep &step = *steps->NewStep(0, nullptr);
    const QSize size = project.choices.WholeSelection().areaSizes.front();
    step.DrawShape({QPoint(), size}, Qt::blue, {}, size);
    step.DrawShape({1, 1, 6, 2}, Qt::yellow, {}, size);
    for (const PatchEntry &lamp : project.Layout().matrices.At(kDimmedWall)->patch) {
        // The lamp's address is its first channel, which is Pan in this profile. Columns 0 to 3
        // get 100, 110, 120 and 130, so each column points elsewhere.
        step.SetLevel(lamp.universe, lamp.address, quint8(100 + 10 * lamp.x));
    }
    Scene(5).layers[0] = std::move(steps);
}

void CSmallClub::AddSelections() {
    AddSelection({{0, 0, 3, 2}}, 0);
    AddSelection({{1, 0, 2, 3}}, kDimmedWall);
    AddSelection({{0, 0, 4, 3}}, kDimmedWall);
    CMatrixSelection &both = AddSelection({{3, 1, 2, 2}}, 0);
    // Columns 0 to 1 and rows 0 to 1 of the second wall, with both ends included. The area must be
    // in before the conversion, so that the shape is made from both walls.
    both.areaLists.push_back({{kDimmedWall, 0, 1, 0, 1}});
    both.ConvertToShape(project.Layout());
    AddSelection({{0, 0, 1, 1}, {3, 2, 1, 1}}, kDimmedWall).ConvertToShape(project.Layout());
}

void CSmallClub::ChooseAny() {
    const OwnedList<CMatrixSelection> &selections = project.content.selections;
    // With five selections the draw is 0 to 6. Both 5 and 6 are past the end and mean all walls,
    // which thus come up twice as often as any one part.
    const int chosen = Any(selections.Count() + 2);
    Choose(selections.IsValid(chosen) ? *selections.At(chosen) : project.choices.WholeSelection());
    project.choices.FollowSlotTransition();
    story += selections.IsValid(chosen) ? "\non part " + std::to_string(chosen) : "\non all";
}

void CSmallClub::Press(int scene) {
    story += " press " + Scene(scene).name.toStdString();
    project.playback.PressScene(scene);
}

void CSmallClub::PressAny(int most) {
    for (int left = Any(most) + 1; left > 0; left--) {
        ChooseAny();
        project.choices.SetCurrentTransition(project.content.transitions.At(Any(3)));
        Press(Any(project.content.scenes.Count()));
        // The draw is below 100 / 25 + 2 = 6, so the wait is 0 to 125 ms in steps of 25. Only 125
        // is longer than the longest fade; after 0 the next press comes at once.
        const int ms = 25 * Any(kLongestFadeMs / 25 + 2);
        project.Tick(ms);
        story += ", " + std::to_string(ms) + " ms";
    }
}

// Ticks at least once, since the state is looked at only after a tick, and gives up without a word
// after six. One item that is still, not yet fully in or on its way out is enough to go on.
void CSmallClub::Settle() {
    bool isFading = true;
    for (int tick = 0; tick < 6 && isFading; ++tick) {
        project.Tick(kLongestFadeMs);
        isFading = false;
        project.playSlots.ForEachItem([&isFading](const CSceneRenderer &item) {
            isFading |= item.IsStill() || item.state != CSceneRenderer::State::Playing || item.Share() < 1;
        });
    }
}

ClubLight CSmallClub::Light() const {
    constexpr int kOpen = 255;
    ClubLight light;
    for (int index = 0; index < project.Layout().matrices.Count(); ++index) {
        const CMatrix &wall = *project.Layout().matrices.At(index);
        for (const PatchEntry &lamp : wall.patch) {
            const auto level = [&](int type, int missing = 0) {
                return LevelOf(project.universes, wall, lamp, type, missing);
            };
            // A lamp without a dimmer counts as fully open, so its colours stay as they are: 200 *
            // 255 / 255 = 200. With the dimmer at 128, red 200 becomes 25600 / 255 = 100, rounded
            // down. Pan is not light and is not scaled.
            const int dimmer = level(ChannelType::Dimmer, kOpen);
            light[{index, int(lamp.x), int(lamp.y)}] = {
                level(ChannelType::Red) * dimmer / kOpen, level(ChannelType::Green) * dimmer / kOpen,
                level(ChannelType::Blue) * dimmer / kOpen, level(ChannelType::White) * dimmer / kOpen,
                level(ChannelType::Pan)};
        }
    }
    return light;
}

// Goes by wall, then column, then row, as the map is sorted. A lamp that is in only one of the two
// is passed over, so adding or removing a wall is no difference in itself.
std::string FirstDifference(const ClubLight &before, const ClubLight &after, int tolerance) {
    for (const auto &[place, was] : before) {
        const auto found = after.find(place);
        if (found != after.end() && !found->second.IsNear(was, tolerance)) {
            const auto [wall, column, row] = place;
            std::ostringstream text;
            text << "wall " << wall << " column " << column << " row " << row << ": ";
            PrintTo(was, &text);
            text << " -> ";
            PrintTo(found->second, &text);
            return text.str();
        }
    }
    return {};
}
