/*
 * Connects the stand-alone window to the mapper's project and time line. Open turns the blocks of
 * the current tab into the items of a page, which the window edits through the pointers that
 * ListScenes hands out. SetModified carries the edits back to the blocks, and Close adds an undo
 * step if they differ from the state at opening. For writing, Render plays the time line frame by
 * frame from a scene's start; the first call suspends the tab's editing, and EndRender has to
 * follow to resume it.
 */
#include "grelmo/windows/standalone/mapper_sa_host.h"

#include <QScopedValueRollback>

#include "common/widgets/theme.h"
#include "grelmo/project/access.h"
#include "grelmo/project/file/sections.h"
#include "grelmo/project/file/stored_text.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/project/standalone/sa_frame_renderer.h"
#include "grelmo/windows/timeline/dock_time_line_wnd.h"

namespace {

constexpr int kOmbraType = 18;
/// Where the modes of a show hold the animations.
enum AnimationByte { kLowAnimations = 8, kHighAnimations, kAnimationDelay };

constexpr std::pair<const char *, int> kScenesOfSmallModels[] = {{"VN 32", 12}, {"VN 128", 30}};

constexpr std::pair<SaPic, SkinPicture> kPictures[] = {
    {SaPic::ConfigTab, Icon16::Universe},
    {SaPic::ClockTab, Icon16::Clock},
    {SaPic::OptionsTab, Icon16::Options},
    {SaPic::RolesTab, Icon16::MasterSlave},
    {SaPic::ButtonTrigger, Icon16::ButtonTrigger},
    {SaPic::RemoteTrigger, Icon16::RemoteTrigger},
    {SaPic::ContactTrigger, Icon16::ContactTrigger},
    {SaPic::DmxTrigger, Icon16::DmxTrigger},
    {SaPic::TimeTrigger, Icon16::Clock},
    {SaPic::Restart, Icon16::RestoreAfterPowerOff},
    {SaPic::FallingLight, Icon16::FallingLight},
    {SaPic::RisingLight, Icon16::RisingLight},
    {SaPic::ReadLight, Icon16::Refresh},
    {SaPic::Loops, Icon16::Repeat},
    {SaPic::EndStop, Icon16::EndStop},
    {SaPic::EndHold, Icon16::EndPause},
    {SaPic::EndNextScene, Icon16::EndNext},
    {SaPic::EndTarget, Icon16::EndJump},
    {SaPic::Copy, Icon16::Copy},
    {SaPic::Paste, Icon16::Paste},
    {SaPic::Remove, Icon16::Remove},
    {SaPic::ReadClock, Icon32::Refresh},
    {SaPic::SummerTime, Icon32::SummerTime},
    {SaPic::Plus, Icon32::Plus},
    {SaPic::Minus, Icon32::Minus},
    {SaPic::ZoomIn, Icon32::ZoomIn},
    {SaPic::ZoomOut, Icon32::ZoomOut},
    {SaPic::ScenesMode, Icon32::ScenesMode},
    {SaPic::PagesMode, Icon32::PagesMode},
    {SaPic::ColorsMode, Icon32::ColorsMode},
    {SaPic::SpeedMode, Icon32::SpeedMode},
    {SaPic::DimmerMode, Icon32::DimmerMode},
    {SaPic::AreasMode, Icon32::ZonesMode},
    {SaPic::ScheduleMode, Icon32::ScheduleMode},
    {SaPic::AddMode, Icon32::Add},
    {SaPic::Write, Icon128::WriteMemory},
    {SaPic::WriteConfig, Icon128::WriteSettings},
    {SaPic::WriteMemory, Icon128::WriteMemory},
    {SaPic::WriteInternalCard, Icon128::WriteCard},
    {SaPic::WriteCard, Icon128::WriteCard},
    {SaPic::WriteArtNet, Icon128::WriteCard},
    {SaPic::ResetMemory, Icon64::ResetMemory},
    {SaPic::ModeOff, Icon64::StandAloneOff},
    {SaPic::ModeOn, Icon64::StandAloneOn},
};
// Picture uses the role as an index into this table, so a missing or misplaced row would give
// wrong pictures.
static_assert(HasEachRoleInOrder(kPictures));

SaHost::Traits MapperTraits() {
    SaHost::Traits traits;
    traits.lineCount = 4;
    traits.fillsMemory = traits.offersMerge = traits.offersDimmerChannels = false;
    traits.keepsPositionsOutside = true;
    return traits;
}

/// Empty until the stand-alone window was opened.
const OwnedList<CSaPageItem> &Items() {
    // Static, because the function returns a reference that has to stay valid after the call.
    static const OwnedList<CSaPageItem> none;
    const std::vector<SaPage> &pages = GetProject()->standAlone.pages;
    return pages.empty() ? none : pages.front().items;
}

// The order counts: ItemsOf makes one item for each of these blocks, and SetModified writes the
// items back by the same index.
std::vector<CSaTimeBlock *> BlocksOf(const CTimeLineTab &tab) {
    std::vector<CSaTimeBlock *> blocks;
    ForEachBlock(tab.Lines(), [&blocks](CTimeBlock &block) {
        if (block.kind == CTimeBlock::StandAlone) {
            blocks.push_back(static_cast<CSaTimeBlock *>(&block));
        }
    });
    return blocks;
}

/// As files have it.
QByteArray SettingsOf(const CTimeLineTab &tab) {
    return StoredText([&tab](CProjectXml &file) {
        for (const CSaTimeBlock *block : BlocksOf(tab)) {
            file.AddElement(file.RootElement(), "VNTBlock");
            WriteStandAlone(file, *block);
        }
    });
}

/// No block reaches beyond the end of its time line.
std::vector<CSaPageItem> ItemsOf(CTimeLineTab &tab) {
    const int limit = tab.Pane().parts.scale.View().Length();
    std::vector<CSaPageItem> items;
    for (const CSaTimeBlock *block : BlocksOf(tab)) {
        CSaPageItem &item = items.emplace_back(block->name);
        item.start = block->start;
        // With a limit of 60000 a block from 50000 to 70000 gets a length of 10000. One that
        // starts beyond the limit gets a negative length, and ListScenes leaves it out.
        item.length = std::min(block->EndOr(limit), limit) - block->start;
        // Assigns only the part that block and item have in common, the stand-alone settings.
        static_cast<SaSettings &>(item) = *block;
    }
    return items;
}

CTimeLineData &StoredTimeLine() {
    CTimeLineSet &all = GetProject()->content.timeLines;
    return all.timeLines[size_t(all.currentTab)];
}

class CFrameSource : public SaLevelSource {
public:
    CFrameSource(CTimeLineTab &tab, int startMs)
        : frames(
              *GetProject(), [&tab](int ms) { tab.SeekBlocks(ms); }, startMs) {}

    // An empty result ends the scene. After any other, LevelsOf gives the levels of the frame just
    // rendered.
    std::optional<Times> Next() override { return frames.RenderNext() ? std::optional(Times()) : std::nullopt; }
    const quint8 *LevelsOf(int universe) const override { return frames.LevelsOf(universe); }

private:
    CSaFrameRenderer frames;
};

}  // namespace

bool IsOmbra(const DeviceRef &device) {
    return device && device->typeCode == kOmbraType;
}

CMapperSaHost::CMapperSaHost(CDeviceManager &manager, DmxEngine &engine, CDockTimeLineWnd &dock)
    : SaHost(manager, engine, MapperTraits()), offline(manager), timeLines(dock) {}

void CMapperSaHost::Open() {
    timeLines.StopAll();
    // While the window is open the items stand for the blocks by index, so the blocks mustn't be
    // added, removed or moved.
    timeLines.widget()->setEnabled(false);
    CTimeLineTab &tab = *timeLines.CurrentTab();
    // Taken before anything can be edited, as Close compares with it.
    opening = SettingsOf(tab);
    CStandAloneData &data = GetProject()->standAlone;
    data.BuildStandAlonePage(ItemsOf(tab), tab.Pane().parts.editor.ContentEnd(), StoredTimeLine().standAlone);
    data.ResetStandAloneAreas();
    offline.Load();
}

// With an undo point of their own, the triggers aren't lost when the next edit of the time line is taken back.
void CMapperSaHost::Close() {
    if (CTimeLineTab *tab = timeLines.CurrentTab(); tab && SettingsOf(*tab) != opening) {
        // Puts the count of changes back at the end of the block. Commit is to add the undo point
        // without counting as another change, since SetModified has reported the edits already.
        const QScopedValueRollback<CChangeCount> maybeSaved(GetMapper().state.changes);
        tab->Pane().parts.editor.Commit();
    }
    timeLines.widget()->setEnabled(true);
}

// The show

std::vector<SaEntry> CMapperSaHost::ListScenes() {
    std::vector<SaEntry> entries;
    for (int index = 0; index < Items().Count(); ++index) {
        CSaPageItem &item = *Items().At(index);
        // A block shorter than one tick has no step to play. It is skipped, but still counts for
        // the index, which is the place among the items and not among the entries.
        if (item.length < kSaTickMs) {
            continue;
        }
        SaEntry &entry = entries.emplace_back();
        // Render casts this back to the item, and the pointers below lead into the same item. The
        // entries are therefore of use only until the page is built again.
        entry.id = &item;
        entry.trigger = &item.trigger;
        entry.isInMemory = &item.enabled;
        entry.position = &item.position;
        entry.name = item.name;
        entry.index = index;
        // Whole ticks only; the rest of the division stays in the length but gets no step.
        entry.stepCount = item.length / kSaTickMs;
        entry.passMs = entry.lengthMs = item.length;
    }
    return entries;
}

QString CMapperSaHost::DurationText(int ms, bool longForm) const {
    // A throwaway item, used for the way it writes times. Both fields are set because the two
    // forms are separate methods.
    CSaPageItem item;
    item.length = item.time = ms;
    return longForm ? item.LengthText() : item.TimeText();
}

SaSceneId CMapperSaHost::DefaultScene(int) const {
    const auto found = std::find_if(Items().begin(), Items().end(), [](const auto &item) { return item->isDefault; });
    return found == Items().end() ? nullptr : found->get();
}

void CMapperSaHost::SetDefaultScene(int, SaSceneId scene) {
    // Goes through all items so that at most one stays the default. With a null scene none does.
    for (const auto &item : Items()) {
        item->isDefault = item.get() == scene;
    }
}

int CMapperSaHost::UniverseCount() const {
    return kUniverses;
}

bool CMapperSaHost::IsUsed(int universe) const {
    return GetProject()->universes.used[size_t(universe)];
}

void CMapperSaHost::SetModified() {
    CTimeLineTab &tab = *timeLines.CurrentTab();
    // The items start out with the settings of the blocks, take on those of the page and are then
    // written back to the blocks.
    std::vector<CSaPageItem> items = ItemsOf(tab);
    GetProject()->standAlone.ApplyStandAlonePage(items);
    const std::vector<CSaTimeBlock *> blocks = BlocksOf(tab);
    for (size_t i = 0; i < blocks.size(); ++i) {
        static_cast<SaSettings &>(*blocks[i]) = items[i];
    }
    // The page may have one item more than there are blocks: with three blocks, the item at index
    // 3 holds the settings of the time line as a whole, which Open passed in.
    if (Items().Count() > int(blocks.size())) {
        StoredTimeLine().standAlone = *Items().At(Items().Count() - 1);
    }
    offline.Store();
    GetMainWnd().SetModified();
}

int CMapperSaHost::MostScenes() const {
    const QList<DeviceRef> connected = devices.OpenList();
    // The table's order decides, not that of the devices: with both models connected the answer is
    // 12. If neither is open it is 0.
    for (const auto &[model, count] : kScenesOfSmallModels) {
        for (const DeviceRef &device : connected) {
            if (device->IsOpen() && device->modelName == QLatin1String(model)) {
                return count;
            }
        }
    }
    return 0;
}

// The settings

QList<DeviceRef> CMapperSaHost::ListDevices() const {
    const QList<DeviceRef> connected = devices.OpenList();
    return connected.isEmpty() ? offline.List() : connected;
}

std::vector<quint8> CMapperSaHost::Modes() const {
    const auto &modes = GetOptions()->standAlone.modes;
    return {modes.begin(), modes.end()};
}

void CMapperSaHost::SetModes(const std::vector<quint8> &modes) {
    auto &stored = GetOptions()->standAlone.modes;
    // The size of the stored array sets the count, so the caller has to pass at least that many
    // modes; more are ignored.
    std::copy_n(modes.begin(), stored.size(), stored.begin());
}

SaButtonColors &CMapperSaHost::ButtonColors() {
    return GetOptions()->saColors;
}

CSummerDates &CMapperSaHost::DefaultSummerDates() {
    return GetOptions()->summerDates;
}

// Writing

void CMapperSaHost::CompleteShow(const DeviceRef &device, const std::array<int, 2> &, SaShow &show) {
    if (!IsOmbra(device)) {
        return;
    }
    const auto &settings = GetOptions()->standAlone;
    std::copy(settings.functions.begin(), settings.functions.end(), show.buttonModes.begin());
    unsigned animations = 0;
    for (size_t i = 0; i < settings.animations.size(); ++i) {
        // Each animation gets the bit of its index. With numbers 0 and 9 on, the sum is 1 + 512 =
        // 513, which goes out as 1 in the low byte and 2 in the high one.
        animations |= unsigned(settings.animations[i]) << i;
    }
    show.buttonModes[kLowAnimations] = quint8(animations);
    show.buttonModes[kHighAnimations] = quint8(animations >> CHAR_BIT);
    // The delay has a single byte, so 300 is stored as 255 and doesn't wrap round to 44.
    show.buttonModes[kAnimationDelay] = quint8(std::min(settings.animationDelay, UCHAR_MAX));
    show.hasAnimations = true;
}

std::unique_ptr<SaLevelSource> CMapperSaHost::Render(const SaEntry &scene, bool) {
    CTimeLineTab &tab = *timeLines.CurrentTab();
    // Only the first scene of a run prepares the time line; the later ones find it suspended.
    if (!rendering) {
        rendering.emplace();
        timeLines.StopAll();  // time code may have started them
        tab.SuspendEditing();
    }
    return std::make_unique<CFrameSource>(tab, static_cast<const CSaPageItem *>(scene.id)->start);
}

bool CMapperSaHost::EndRender() {
    // Without a Render before it there is nothing to resume, and the caller learns that from the
    // result. Otherwise the current tab still has to be the one that Render suspended.
    if (!rendering) {
        return false;
    }
    timeLines.CurrentTab()->ResumeEditing();
    rendering.reset();
    return true;
}

QString CMapperSaHost::BackupName(const QString &date) const {
    // Both arguments go into one call, so a project name that contains %2 isn't filled in with the
    // date.
    return QStringLiteral("%1_backup_%2.ol5").arg(GetProject()->name, date);
}

void CMapperSaHost::SaveBackup(const QString &path, const std::function<void(const FileReport &)> &done) {
    GetProject()->files.SaveCopy(path, breathe, done);
}

// The look

QPixmap CMapperSaHost::Picture(SaPic role) const {
    return CSkinManager::Picture(kPictures[int(role)].second);
}

QColor CMapperSaHost::CalendarRowColor() const {
    return CSkinManager::Color(SkinColor::CalendarLine);
}
