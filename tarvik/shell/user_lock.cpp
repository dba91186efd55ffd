/*
 * Decides whether a feature is locked and asks for the password that opens it. IsLocked combines
 * the lock flags of the options with the features already opened; CheckLock builds on it, shows
 * the dialog if needed and records a success in the same options. Callers go on when CheckLock
 * returns true.
 */
#include "tarvik/shell/user_lock.h"

#include <array>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "tarvik/model/access.h"
#include "tarvik/model/options_store.h"

/// The texts that tell the user what is locked; 0 for none. Features count from 1.
static constexpr std::array<std::array<int, 2>, 17> kFeatureTexts{{{555, 0},
                                                                   {165, 0},
                                                                   {705, 0},
                                                                   {706, 0},
                                                                   {707, 0},
                                                                   {708, 0},
                                                                   {709, 0},
                                                                   {194, 543},
                                                                   {194, 544},
                                                                   {194, 545},
                                                                   {194, 546},
                                                                   {407, 543},
                                                                   {407, 544},
                                                                   {556, 557},
                                                                   {556, 558},
                                                                   {347, 546},
                                                                   {347, 543}}};

bool CUserLock::IsLocked(int feature) const {
    // An unknown number counts as not locked, so CheckLock lets it pass without a question. This
    // also keeps the table and flag indexes below in range.
    if (feature < 1 || feature > int(kFeatureTexts.size())) {
        return false;
    }
    const COptionsStore &options = *GetOptions();
    // Features 1 and 2 use flags 0 and 1; from 3 on the number is the index itself, so 3 uses flag
    // 3 and 17 uses flag 17. lockFlags therefore needs at least 18 entries.
    const size_t flag = size_t(feature < 3 ? feature - 1 : feature);  // flag 2 is no lock
    // The two arrays count differently: feature 3 reads lock flag 3 but unlockedFeatures[2]. If
    // the password check accepts a null string, the feature isn't locked, whatever its flag says.
    return options.lockFlags[flag] && !options.unlockedFeatures[size_t(feature - 1)] &&
           !options.CheckLockPassword(QString());
}

bool CUserLock::CheckLock(int feature) {
    if (!IsLocked(feature)) {
        return true;
    }
    // The feature is within 1 to 17 here, because IsLocked returns false for all others.
    const auto &texts = kFeatureTexts[size_t(feature - 1)];
    // Feature 8 shows texts 194 and 543 with a slash between them, feature 1 just text 555.
    const QString label =
        texts[1] ? Translate(texts[0]) + QStringLiteral(" / ") + Translate(texts[1]) : Translate(texts[0]);
    if (!GetOptions()->CheckLockPassword(AskPassword(&window, Translate(108), label))) {
        return false;
    }
    // From now on IsLocked returns false for this feature, so the user isn't asked again while the
    // entry stays set. After a wrong password nothing is stored, and the next call asks anew.
    GetOptions()->unlockedFeatures[size_t(feature - 1)] = true;
    return true;
}
