#pragma once

#include "common/windows/shell/password_lock.h"

/// The mapper's features that a password can guard: see LockFeature.
class CUserLock : public CPasswordLock {
public:
    using CPasswordLock::CPasswordLock;

protected:
    bool IsGuarded(int feature) const override;
    bool IsPassword(const QString &text) const override;
    QString Label(int feature) const override;
    void OnUnlocked(int feature) override;
};
