/*
 * Tells the base class which features are guarded, whether a password fits and how a locked
 * feature is called. One table serves both the check and the label, while the flags and the
 * password come from the options.
 */
#include "grelmo/shell/frame/user_lock.h"

#include <map>

#include "common/base/texts.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/windows/options/options_host.h"

namespace {

/// The features that ask, and the words that tell the user what is locked.
const std::map<int, std::vector<Text>> kFeatureTexts{
    {kLockClose, {Text::LockClosing}},
    {kLockOptions, {Text::Options}},
    {kLockEditButtons, {Text::Buttons, Text::EditionLocked}},
    {kLockAddButtons, {Text::Buttons, Text::AddRemoveLocked}},
    {kLockMoveButtons, {Text::Buttons, Text::MoveLocked}},
    {kLockPlayTimeLine, {Text::Timeline, Text::PlayingLocked}},
    {kLockEditTimeLine, {Text::Timeline, Text::EditionLocked}},
};

}  // namespace

bool CUserLock::IsGuarded(int feature) const {
    // A feature outside the table counts as unguarded, and its flag is not even looked up.
    return kFeatureTexts.count(feature) > 0 && GetOptions()->LockFlag(LockFeature(feature));
}

bool CUserLock::IsPassword(const QString &text) const {
    return GetOptions()->CheckLockPassword(text);
}

QString CUserLock::Label(int feature) const {
    QStringList words;
    // Needs a feature from the table, since at() throws for others.
    for (const Text text : kFeatureTexts.at(feature)) {
        words += Translate(text);
    }
    return words.join(QStringLiteral(" / "));
}

void CUserLock::OnUnlocked(int) {
    AnnounceOptions();
}
