#include "common/windows/shell/password_lock.h"

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/program/end_signals.h"
#include "common/windows/shell/unattended.h"

bool CPasswordLock::IsLocked(int feature) const {
    return !CUnattended::IsActive() && IsGuarded(feature) && unlocked.count(feature) == 0 && !IsPassword(QString());
}

bool CPasswordLock::CheckLock(int feature) {
    if (!IsLocked(feature) || IsToldToEnd()) {
        return true;
    }
    if (!AskPassword(&window, Translate(Text::Lock), Label(feature),
                     [this](const QString &typed) { return IsPassword(typed); })) {
        return false;
    }
    unlocked.insert(feature);
    OnUnlocked(feature);
    return true;
}
