#pragma once

#include <QString>
#include <set>

#include "common/windows/shell/shell_faces.h"

/// Protected actions ask for the owner's password, each feature once in a run of the program. Each program says which
/// features it has.
class CPasswordLock : public UserLock {
public:
    explicit CPasswordLock(QWidget &window) : window(window) {}

    bool CheckLock(int feature) override;
    bool IsLocked(int feature) const override;

protected:
    /// Whether the owner has ticked it; false for a number that is no feature.
    virtual bool IsGuarded(int feature) const = 0;
    /// The empty text is the password when none is set.
    virtual bool IsPassword(const QString &text) const = 0;
    /// Tells the user what is locked.
    virtual QString Label(int feature) const = 0;
    virtual void OnUnlocked(int /*feature*/) {}

private:
    QWidget &window;
    std::set<int> unlocked;
};
