#include "tarvik/shell/user_lock.h"

bool CUserLock::CheckLock(int) {
    return true;
}
bool CUserLock::IsLocked(int) const {
    return {};
}
