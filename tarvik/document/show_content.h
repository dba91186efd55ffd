#pragma once

#include <QtCore/QStringList>
#include <QtCore/QVector>
#include <array>

#include "common/base/owned_list.h"
#include "common/standalone/sa_areas.h"
#include "common/triggers/trigger_set.h"
#include "tarvik/document/fading_button.h"
#include "tarvik/document/position_preset.h"
#include "tarvik/effects/effect.h"
#include "tarvik/model/fixtures/custom_channel.h"
#include "tarvik/model/forward.h"
#include "tarvik/model/timeline/time_line_set.h"

class CSceneHistory;

/// For every universe, a pointer for each address.
template <class T>
using AddressTable = std::vector<std::array<T *, kUniverseChannels>>;

/// What the profiles of the selected fixtures offer.
struct SelectionInfo {
    // All of them have such heads.
    bool allCellColor = false, allMasterColor = false, allPanTilt = false, allMasterPanTilt = false;
    // At least one has.
    bool anyCellColor = false, anyPanTilt = false, anyDimmer = false, anyMasterDimmer = false, anyColorDimmer = false;
    bool anyWhite = false, anyFineColor = false, anyFinePanTilt = false;
    int colorMode = 0;                        // 0 RGB, also for a mixture; 1 CMY, 2 HSV
    QVector<CFixtureProfileData *> profiles;  // each kind of fixture once
};

/// A trigger that sets the level of one DMX channel.
struct ChannelTrigger {
    int universe = 0, address = 0;
    CTriggerSet triggers;
};

/// A scene that was playing when the show was saved. It is started again after the show was opened.
struct SavedPlay {
    CPage *page = nullptr;  // null for an effect scene
    CScene *scene = nullptr;
    std::unique_ptr<CEffect> selection;  // the fixtures and heads that an effect scene played on; may be null
    int order = 0;                       // of the starts; older files don't have it
};

/// All that belongs to one show and goes with it. A show that is opened is read into a new object, which then takes the
/// place of the old one; both know nothing of the other. The level layers, the live commands and what belongs to the
/// desk stay in CShow.
class ShowContent {
public:
    explicit ShowContent(int universeCount);
    ~ShowContent();
    Q_DISABLE_COPY(ShowContent)

    QString showVersion;       // of the file that was read
    QString triggerPath;       // file of the triggers of presets and channels; empty for none
    QString commandPositions;  // layout of the live commands window

    // The patch. Groups only refer to fixtures and matrices; the first one, "General", holds them all.
    OwnedList<CFixtureProfileData> profiles;
    OwnedList<CFixture> fixtures;
    OwnedList<CMatrix> matrices;
    OwnedList<CGroup> groups;
    CGroup *allFixturesGroup = nullptr;    // groups[0]
    CGroup *currentGroup = nullptr;        // its selection is what editing changes
    OwnedList<CFixture> channelRecords;    // stand for single DMX channels; made on demand by CPatch::GetChannelFixture
    QVector<CFixture *> invertedFixtures;  // with inverted pan or tilt
    SelectionInfo selectionInfo;
    OwnedList<CPositionPreset> posPresets;  // by number; CPositionPresets::GetPosPreset adds them

    // Tables by universe and address, rebuilt by CShow::UpdatePatch.
    std::vector<quint8> universeUsed;  // 1 when something is patched there: only these are merged and searched
    AddressTable<CFixture> channelRecordTable;
    AddressTable<CFixture> addressFixtures;  // null where nothing is patched
    AddressTable<CProfileChannel> addressChannels;

    // Pages and scenes. There is always a page and a group once a show exists.
    OwnedList<CPage> pages;
    CPage *currentPage = nullptr;          // shown in the pages window
    CPage *playingPage = nullptr;          // effect scenes run there
    QVector<CPageScene *> playingEntries;  // of all pages, in start order; the pages own them
    OwnedList<CEffectScene> effectScenes;
    OwnedList<CEffectScene> runningEffectScenes;  // instances that play; each knows its effect scene
    CScene *editScene = nullptr;                  // open in the scene editor, null for none
    CSceneHistory *editHistory = nullptr;         // of the scene editor, which owns it
    std::unique_ptr<CScene> recordScene;          // is being recorded from DMX input
    OwnedList<Mask> masks;
    Mask *currentMask = nullptr;  // is being edited
    OwnedList<CFadingButton> fadingButtons;
    OwnedList<CCustomChannel> customChannels;
    CTimeLineSet timeLineSet;  // never empty after CShow::UpdatePatch

    std::unique_ptr<CScene> copiedSteps;  // the step clipboard, null while it is empty

    // The panel of effect scenes.
    CTriggerSet effectsTriggerSet;
    QString effectsPicturePath;
    int effectsPictureMode = 0;
    bool effectsPictureOn = false;

    OwnedList<ChannelTrigger> channelTriggers;

    // Stand-alone areas.
    std::array<int, kSaAreas> saAreaBounds;            // upper bound 0 to 1023, -1 when not set
    std::array<CScene *, kSaAreas> saDefaultScenes{};  // null for none
    // Where the user marked other channels as dimmers or colours than the patch gives; CPatch::ChooseSaDimmerMarks.
    std::vector<Mask::Channel> saDimmerChoices;

    // What the windows show, as far as a show file holds it. They fill it in CDesk::StoreViews.
    bool fixturesLocked = false;  // items of the fixtures view can't be moved
    QStringList artNetNodes;      // CArtNetNode::ToString

    int savedUniverses = 0;  // that the desk had when it wrote the file; 0 when the file doesn't tell

    // Only between reading a file and CShow::StartSavedScenes.
    QVector<CFixture *> restoreSelFixtures;  // the selection of the group "General"
    QVector<CMatrix *> restoreSelItems;
    std::vector<SavedPlay> restartScenes;
    std::vector<Mask::Channel> savedLiveLevels;

    int UniverseCount() const { return int(universeUsed.size()); }
    bool IsChannel(int universe, int address) const {
        return universe >= 0 && universe < UniverseCount() && address >= 0 && address < kUniverseChannels;
    }
};
