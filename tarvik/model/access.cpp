/*
 * Holds the three pointers behind the access functions. CPublished sets them and clears them to
 * null, not to earlier values, so two of them must not overlap.
 */
#include "tarvik/model/access.h"

#include "tarvik/model/desk.h"

namespace {

CShow *currentShow = nullptr;
COptionsStore *currentOptions = nullptr;
CDesk *currentDesk = nullptr;

}  // namespace

CShow *GetShow() {
    return currentShow;
}

COptionsStore *GetOptions() {
    return currentOptions;
}

CDesk &GetDesk() {
    // Made at the first call and kept, so its state carries over between uses.
    static CDesk silent;
    return currentDesk ? *currentDesk : silent;
}

CPublished::CPublished(CShow &show, COptionsStore &options, CDesk &desk) {
    currentShow = &show;
    currentOptions = &options;
    currentDesk = &desk;
}

CPublished::~CPublished() {
    currentShow = nullptr;
    currentOptions = nullptr;
    currentDesk = nullptr;
}
