/*
 * Keeps one lock check for all callers; an empty one allows everything.
 */
#include "tarvik/widgets/user_lock.h"

namespace {

std::function<bool(int)> lockCheck;

}  // namespace

bool CheckLock(int feature) {
    return !lockCheck || lockCheck(feature);
}

void SetLockCheck(std::function<bool(int)> check) {
    lockCheck = std::move(check);
}
