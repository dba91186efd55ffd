#pragma once

#include "tarvik/windows/main_wnd.h"

/// Protected actions ask for the owner's password, each feature once in a run of the program.
class CUserLock : public UserLock {
public:
    explicit CUserLock(QWidget &window) : window(window) {}

    bool CheckLock(int feature) override;
    bool IsLocked(int feature) const override;

private:
    QWidget &window;
};
