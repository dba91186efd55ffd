#include "tarvik/shell/frame/user_lock.h"

#include <array>
#include <optional>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/time_line_window.h"

namespace {

/// Tells the user what is locked.
struct FeatureText {
    std::optional<Text> group;
    Text what;
};
/// Features count from 1.
constexpr std::array<FeatureText, 17> kFeatureTexts{{
    {{}, Text::LockClosing},
    {{}, Text::LockLivePanel},
    {{}, Text::LockPresetsTab},
    {{}, Text::LockCursorsTab},
    {{}, Text::LockCommandsTab},
    {{}, Text::LockFadingTab},
    {{}, Text::LockTimelineTab},
    {Text::Buttons, Text::EditionLocked},
    {Text::Buttons, Text::AddRemoveLocked},
    {Text::Buttons, Text::MoveLocked},
    {Text::Buttons, Text::PlayingLocked},
    {Text::Groups, Text::EditionLocked},
    {Text::Groups, Text::AddRemoveLocked},
    {Text::PresetsCommands, Text::LockPresetPlaces},
    {Text::PresetsCommands, Text::LockCommandPlaces},
    {Text::Timeline, Text::PlayingLocked},
    {Text::Timeline, Text::EditionLocked},
}};

}  // namespace

bool CUserLock::IsLocked(int feature) const {
    if (feature < 1 || feature > int(kFeatureTexts.size())) {
        return false;
    }
    const COptionsStore &options = *GetOptions();
    const size_t flag = size_t(feature < 3 ? feature - 1 : feature);  // flag 2 is no lock
    return options.lockFlags[flag] && !options.unlockedFeatures[size_t(feature - 1)] &&
           !options.CheckLockPassword(QString());
}

bool CUserLock::CheckLock(int feature) {
    if (!IsLocked(feature)) {
        return true;
    }
    const auto &[group, what] = kFeatureTexts[size_t(feature - 1)];
    const QString label = group ? Translate(*group) + QStringLiteral(" / ") + Translate(what) : Translate(what);
    if (!GetOptions()->CheckLockPassword(AskPassword(&window, Translate(Text::Lock), label))) {
        return false;
    }
    GetOptions()->unlockedFeatures[size_t(feature - 1)] = true;
    CTimeLineWindow *const timeLine = GetMainWnd().Windows().timeLine;
    if (feature == kLockEditTimeLine && timeLine) {
        timeLine->SetLock(true);
    }
    return true;
}
