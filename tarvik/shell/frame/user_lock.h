#pragma once

#include "common/windows/shell/password_lock.h"
#include "tarvik/windows/main_wnd.h"

/// What the owner of the desk can lock: see LockFeature.
class CUserLock : public CPasswordLock {
public:
    using CPasswordLock::CPasswordLock;

protected:
    bool IsGuarded(int feature) const override;
    bool IsPassword(const QString &text) const override;
    QString Label(int feature) const override;
    void OnUnlocked(int feature) override;
};
