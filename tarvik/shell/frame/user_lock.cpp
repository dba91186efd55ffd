/*
 * Supplies the desk's own answers to the general password lock: whether a feature is locked,
 * whether a password fits, how the feature is called, and what follows its unlocking. The feature
 * number ties these together, as it selects both the flag in the options and the row of the text
 * table.
 */
#include "tarvik/shell/frame/user_lock.h"

#include <array>
#include <optional>

#include "common/base/texts.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/time_line_window.h"

namespace {

/// Tells the user what is locked.
struct FeatureText {
    // Without a group, the label is the second text alone.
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

bool CUserLock::IsGuarded(int feature) const {
    // The table's length sets the range: 1 to 17 are looked up in the options, while 0 and 18
    // count as not guarded.
    if (feature < 1 || feature > int(kFeatureTexts.size())) {
        return false;
    }
    return GetOptions()->LockFlag(feature);
}

bool CUserLock::IsPassword(const QString &text) const {
    return GetOptions()->CheckLockPassword(text);
}

QString CUserLock::Label(int feature) const {
    // Feature 8 reads row 7, which gives the texts for Buttons and EditionLocked, joined by a
    // slash. The number has to lie within the table, as it isn't checked here.
    const auto &[group, what] = kFeatureTexts[size_t(feature - 1)];
    return group ? Translate(*group) + QStringLiteral(" / ") + Translate(what) : Translate(what);
}

void CUserLock::OnUnlocked(int feature) {
    CTimeLineWindow *const timeLine = GetMainWnd().Windows().timeLine;
    // No other feature needs a follow-up, and this one only while the time line window exists.
    if (feature == kLockEditTimeLine && timeLine) {
        timeLine->SetLock(true);
    }
}
