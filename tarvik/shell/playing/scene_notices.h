#pragma once

#include "tarvik/model/forward.h"

class CDeskWindow;
class CDeskWindows;
class CRemoteLink;

/// Pages tell what they started and stopped; this tells everybody else: the windows, the controllers' lamps and the
/// remote clients.
class CSceneNotices {
public:
    CSceneNotices(CDeskWindows &windows, CRemoteLink &remote) : windows(windows), remote(remote) {}

    void SceneStarted(CPage &page, CScene &scene);
    void SceneEnding(CPage &page, CScene &scene);
    void SceneEnded(CPage &page, CScene &scene);
    void CommandRun(CPage &page, CTriggerButtonData &button, bool on);

private:
    void Tell(void (CDeskWindow::*notice)(CPage &, CScene &), CPage &page, CScene &scene);

    CDeskWindows &windows;
    CRemoteLink &remote;
};
