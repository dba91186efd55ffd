/*
 * Answers the stand-alone windows from the open show, the options and the skin. ListScenes has the
 * show prepare its stand-alone lists before reading them. UsesAreas, AreaEnds and CompleteShow
 * read the same lists without preparing them, so their answers are as fresh as the last
 * preparation. A scene is known to the windows by its address: SetDefaultScene looks it up in the
 * show again, while Render uses it directly.
 */
#include "tarvik/windows/standalone/desk_sa_host.h"

#include <QFileInfo>

#include "common/devices/device_manager.h"
#include "common/widgets/theme.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/scenes/scene_texts.h"
#include "tarvik/model/scenes/stand_alone_steps.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/standalone/scene_sources.h"

namespace {

// Picture takes the role as an index and does not look at the first member, so the rows must
// follow the order of SaPic without a gap.
constexpr std::pair<SaPic, SkinPicture> kPictures[] = {
    {SaPic::ConfigTab, Icon16::Universe},
    {SaPic::ClockTab, Icon16::Clock},
    {SaPic::OptionsTab, Icon16::Tools},
    {SaPic::RolesTab, Icon16::Priority},
    {SaPic::ButtonTrigger, Icon16::ButtonTrigger},
    {SaPic::RemoteTrigger, Icon16::RemoteTrigger},
    {SaPic::ContactTrigger, Icon16::ContactTrigger},
    {SaPic::DmxTrigger, Icon16::DmxTrigger},
    {SaPic::TimeTrigger, Icon16::Clock},
    {SaPic::Restart, Icon16::RestoreAfterPowerOff},
    {SaPic::FallingLight, Icon16::FallingLight},
    {SaPic::RisingLight, Icon16::RisingLight},
    {SaPic::ReadLight, Icon16::Refresh},
    {SaPic::Loops, Icon16::LoopCount},
    {SaPic::EndStop, Icon16::JumpStop},
    {SaPic::EndHold, Icon16::JumpPause},
    {SaPic::EndNextScene, Icon16::JumpNext},
    {SaPic::EndTarget, Icon16::JumpToScene},
    {SaPic::Copy, Icon16::Copy},
    {SaPic::Paste, Icon16::Paste},
    {SaPic::Remove, Icon16::Remove},
    {SaPic::ReadClock, Icon32::Refresh},
    {SaPic::SummerTime, Icon32::SummerTime},
    {SaPic::Plus, Icon24::Plus},
    {SaPic::Minus, Icon24::Minus},
    {SaPic::ZoomIn, Icon32::ZoomIn},
    {SaPic::ZoomOut, Icon32::ZoomOut},
    {SaPic::ScenesMode, Icon32::ScenesMode},
    {SaPic::PagesMode, Icon32::PagesMode},
    {SaPic::ColorsMode, Icon32::ColorsMode},
    {SaPic::SpeedMode, Icon32::SpeedMode},
    {SaPic::DimmerMode, Icon32::DimmerMode},
    {SaPic::AreasMode, Icon32::ZonesMode},
    {SaPic::ScheduleMode, Icon32::Calendar},
    {SaPic::AddMode, Icon32::Add},
    {SaPic::Write, Icon128::Write},
    {SaPic::WriteConfig, Icon128::WriteSettings},
    {SaPic::WriteMemory, Icon128::WriteMemory},
    {SaPic::WriteInternalCard, Icon128::WriteInternalCard},
    {SaPic::WriteCard, Icon128::WriteExternalCard},
    {SaPic::WriteArtNet, Icon128::WriteArtNetFile},
    {SaPic::ResetMemory, Icon64::ResetMemory},
    {SaPic::ModeOff, Icon64::StandAloneOff},
    {SaPic::ModeOn, Icon64::StandAloneOn},
};
static_assert(HasEachRoleInOrder(kPictures));

/// How an interface calls the channels that its own dimmer and colours act on.
constexpr std::pair<int, quint8> kChannelKinds[] = {
    {ChannelType::Dimmer, 1},  {ChannelType::ColorDimmer, 1}, {ChannelType::Red, 2},
    {ChannelType::Green, 3},   {ChannelType::Blue, 4},        {ChannelType::Cyan, 5},
    {ChannelType::Magenta, 6}, {ChannelType::Yellow, 7},      {ChannelType::White, 8},
};

// EntryOf casts the jump mode of a scene to SaEnd by its number. If either enum is rearranged, the
// build stops here instead of scenes ending in the wrong way.
static_assert(int(SaEnd::Hold) == int(Jump::Hold) && int(SaEnd::NextScene) == int(Jump::NextScene) &&
              int(SaEnd::Target) == int(Jump::Target));

SaHost::Traits DeskTraits(bool isCompact) {
    SaHost::Traits traits;
    traits.isCompact = isCompact;
    return traits;
}

/// Null for a scene that is gone.
CScene *SceneOf(SaSceneId id) {
    // The id is only compared and not followed, so even the address of a deleted scene can be
    // looked up.
    for (const auto &page : GetShow()->Content().pages) {
        for (const auto &scene : page->scenes) {
            if (scene.get() == id) {
                return scene.get();
            }
        }
    }
    return nullptr;
}

SaEntry EntryOf(CScene &scene, int area, int index) {
    // The entry points into the scene for its trigger, memory and position, so it must not outlive
    // the scene. The name, times and counts are copies from the moment of listing.
    SaEntry entry;
    entry.id = &scene;
    entry.trigger = &scene.timeTrigger;
    entry.isInMemory = &scene.memory;
    entry.position = &scene.standAloneIndex;
    entry.name = scene.name;
    entry.area = area;
    entry.index = index;
    entry.stepCount = CStandAloneSteps(scene).Count();
    entry.passMs = PlayedMs(scene, scene.loopLength);
    entry.lengthMs = PlayedMs(scene, scene.TotalLength());
    entry.fadeInMs = scene.fadeIn;
    // A negative loop count is passed on as 0.
    entry.loops = std::max(int(scene.loops), 0);
    entry.end = SaEnd(scene.jumpMode);
    entry.target = scene.jumpTarget;
    // For a jump to the next scene the target is worked out from the page. In the other modes, or
    // if no page is found, the target stored in the scene stays.
    const CPage *page = scene.jumpMode == Jump::NextScene ? GetShow()->pages.PageOf(scene) : nullptr;
    if (page) {
        entry.target = page->SceneBeside(scene, 1, true);
    }
    if (scene.Video()) {
        entry.loss = Translate(Text::VideoNeedsComputer);
    }
    return entry;
}

// Without areas in use their bounds stay as the show has them, for the day when such an interface is back.
void PrepareShow(CShow &show) {
    // A copy is needed, since the call below may change the list. The dimmer marks are then set up
    // anew only if the fixtures differ, so an unchanged patch keeps its marks.
    const QVector<CFixture *> fixturesBefore = show.standAlone.fixtures;
    show.PrepareStandAloneLists();
    if (show.standAlone.fixtures != fixturesBefore) {
        show.patch.InitSaDimmerMarks();
    }
    if (!show.standAlone.usesAreas) {
        return;
    }
    show.pages.InitSaAreaBounds();
    auto &bounds = show.Content().saAreaBounds;
    // Only the bounds of the areas in use are checked, and those behind them may hold anything.
    const auto end = bounds.begin() + show.standAlone.scenes.size();
    // Finds an end that is not above the one before it. With ends of 204 and 204, the second area
    // would run from 205 to 204 and hold no channel.
    if (std::adjacent_find(bounds.begin(), end, std::greater_equal<>()) != end) {
        bounds[0] = -1;  // an area without channels: all are spread anew
        show.pages.InitSaAreaBounds();
    }
}

void DescribeFixture(const CFixture &fixture, SaOutputChannels &output, size_t &pairCount) {
    for (const auto &channel : *fixture.profile->Mode()) {
        const int address = fixture.Address() + channel->index;
        // A fine channel gets no kind of its own, as it is listed with its coarse partner below.
        // Channels beyond the end of the universe would fall outside the table of kinds.
        if (channel->lsb || address >= kUniverseChannels) {
            continue;
        }
        for (const auto &[type, kind] : kChannelKinds) {
            // A channel type that is not in the table leaves its entry as it was.
            if (type == channel->type) {
                output.kinds[size_t(address)] = kind;
            }
        }
        // Pairs that no longer fit into the output are left out.
        if (channel->msb && channel->pair && pairCount < output.coarse.size()) {
            // Pairs count from 1, unlike the index into the kinds: a fixture at 100 whose first
            // two channels form a pair gives 101 and 102.
            output.coarse[pairCount] = quint16(address + 1);
            output.fine[pairCount++] = quint16(fixture.Address() + channel->pair->index + 1);
        }
    }
}

SaOutputChannels ChannelsOf(int universe) {
    const CShow &show = *GetShow();
    SaOutputChannels output;
    // An output may have a universe that the show does not, and then its description stays at the
    // defaults.
    if (universe < 0 || universe >= show.UniverseCount()) {
        return output;
    }
    // Runs on across the fixtures, so that the pairs of all of them fill one list without
    // overwriting each other.
    size_t pairCount = 0;
    for (const CFixture *fixture : show.standAlone.fixtures) {
        if (fixture->Universe() == universe && fixture->profile && fixture->profile->Mode()) {
            DescribeFixture(*fixture, output, pairCount);
        }
    }
    for (size_t address = 0; address < output.kinds.size(); ++address) {
        if (show.layers.saDimmerMarks[size_t(universe)][address] != 0) {
            // The mark is added to the kind and does not replace it, so it needs a bit that the
            // kinds, which go up to 8, leave free.
            output.kinds[address] |= kSaMarkedChannel;
        }
    }
    return output;
}

}  // namespace

CDeskSaHost::CDeskSaHost(CDeviceManager &deviceManager, DmxEngine &engine, bool isCompact)
    : SaHost(deviceManager, engine, DeskTraits(isCompact)) {}

// The show

std::vector<SaEntry> CDeskSaHost::ListScenes() {
    CShow &show = *GetShow();
    // Must come first, as the loops below read the lists that it prepares.
    PrepareShow(show);
    std::vector<SaEntry> entries;
    for (size_t area = 0; area < show.standAlone.scenes.size(); ++area) {
        const QVector<CScene *> &scenes = show.standAlone.scenes[area];
        for (int index = 0; index < scenes.size(); ++index) {
            // Scenes without steps are left out but still counted: if the second of three is
            // empty, the entries have the indexes 0 and 2.
            if (!scenes[index]->steps.IsEmpty()) {
                entries.push_back(EntryOf(*scenes[index], int(area), index));
            }
        }
    }
    return entries;
}

QString CDeskSaHost::DurationText(int ms, bool longForm) const {
    return FormatDuration(ms, longForm);
}

SaSceneId CDeskSaHost::DefaultScene(int area) const {
    return GetShow()->Content().saDefaultScenes[size_t(area)];
}

void CDeskSaHost::SetDefaultScene(int area, SaSceneId scene) {
    // The lookup turns a scene that is gone into null, so the show does not keep its address.
    GetShow()->Content().saDefaultScenes[size_t(area)] = SceneOf(scene);
}

bool CDeskSaHost::UsesAreas() const {
    return GetShow()->standAlone.usesAreas;
}

std::vector<int> CDeskSaHost::AreaEnds() const {
    const auto &bounds = GetShow()->Content().saAreaBounds;
    const size_t count = GetShow()->standAlone.scenes.size();
    // The show may hold more bounds than there are areas in use, so the list is cut to their
    // number. With a single area the base class answers instead, and the bounds of the show are
    // not used.
    return count > 1 ? std::vector(bounds.begin(), bounds.begin() + count) : SaHost::AreaEnds();
}

int CDeskSaHost::UniverseCount() const {
    return GetShow()->UniverseCount();
}

int CDeskSaHost::NeededChannels(int universe) const {
    return GetShow()->patch.GetUniverseEnd(universe);
}

void CDeskSaHost::SetModified() {
    GetDesk().state.showChanges.Add();
}

// The settings

QList<DeviceRef> CDeskSaHost::ListDevices() const {
    return devices.OpenList();
}

std::vector<quint8> CDeskSaHost::Modes() const {
    return {GetOptions()->saModes.begin(), GetOptions()->saModes.end()};
}

void CDeskSaHost::SetModes(const std::vector<quint8> &modes) {
    // Copies as many modes as the options hold, so the caller must pass at least that number.
    std::copy_n(modes.begin(), GetOptions()->saModes.size(), GetOptions()->saModes.begin());
}

SaButtonColors &CDeskSaHost::ButtonColors() {
    // This is the stored object itself, so what the caller changes is changed in the options at
    // once.
    return GetOptions()->saColors;
}

CSummerDates &CDeskSaHost::DefaultSummerDates() {
    return GetOptions()->summerDates;
}

// Writing

void CDeskSaHost::CompleteShow(const DeviceRef &, const std::array<int, 2> &universes, SaShow &show) {
    show.outputs = {ChannelsOf(universes[0]), ChannelsOf(universes[1])};
}

std::unique_ptr<SaLevelSource> CDeskSaHost::Render(const SaEntry &entry, bool asFrames) {
    // The cast is valid because EntryOf fills the id with the address of a CScene.
    const CScene &scene = *static_cast<const CScene *>(entry.id);  // none is deleted while the window is open
    return asFrames ? NewFrameSource(scene) : NewStepSource(scene);
}

QString CDeskSaHost::BackupName(const QString &date) const {
    // Drops the folder and the last suffix, so Gala.2.ol3 gives Gala.2. A show without a path
    // gives an empty name, and the display name of the branding takes its place.
    const QString name = QFileInfo(GetDesk().state.showPath).completeBaseName();
    // Passing both texts to one call fills them in together, so a percent sign in the name of a
    // show is not taken for a place marker.
    return QStringLiteral("%1_backup_%2.ol3").arg(name.isEmpty() ? GetBranding().displayName : name, date);
}

void CDeskSaHost::SaveBackup(const QString &path, const std::function<void(const FileReport &)> &done) {
    GetShow()->saver.Save(path, GetShow()->effectSteps.breathe, done);
}

// The look

QPixmap CDeskSaHost::Picture(SaPic role) const {
    return CSkinManager::Picture(kPictures[int(role)].second);
}

QColor CDeskSaHost::CalendarRowColor() const {
    return CSkinManager::Color(SkinColor::StandAloneRow);
}
