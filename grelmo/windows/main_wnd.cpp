#include "grelmo/windows/main_wnd.h"

#include "grelmo/project/access.h"

namespace {

/// One silent object of each face.
template <class Face>
Face &Silent() {
    static Face face;
    return face;
}

CMainWnd *current = nullptr;

}  // namespace

UserLock &CMainWnd::Lock() {
    return Silent<UserLock>();
}

TriggerEditing &CMainWnd::Triggers() {
    return Silent<TriggerEditing>();
}

TriggerOutput &CMainWnd::Feedback() {
    return Silent<TriggerOutput>();
}

void CMainWnd::SetModified() {
    GetMapper().state.modified = true;
    windows.ForEach(&CMapperWindow::ProjectEdited);
}

CMainWnd &GetMainWnd() {
    return current ? *current : Silent<CMainWnd>();
}

CPublishedMainWnd::CPublishedMainWnd(CMainWnd &window) {
    current = &window;
}

CPublishedMainWnd::~CPublishedMainWnd() {
    current = nullptr;
}
