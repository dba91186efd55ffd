#pragma once

#include "common/windows/standalone/sa_session.h"
#include "grelmo/widgets/dock_widget.h"
#include "grelmo/windows/standalone/mapper_sa_host.h"

class CStandAloneWnd;

/// The dock of stand-alone programming. The user can neither move nor close it; its window is made when it is first
/// needed.
class CScrollSaWnd : public OLDockWidget {
public:
    CScrollSaWnd(CDeviceManager &devices, DmxEngine &output, CDockTimeLineWnd &timeLines, QWidget *parent);
    ~CScrollSaWnd() override;

    // Each does nothing when it is called twice in a row.
    void Start();
    void Shutdown();

    /// What shows all of it without scrolling.
    QSize sizeHint() const override;

    CMapperSaHost host;
    CSaSession session{host};
    std::function<void()> closeWanted;

private:
    CStandAloneWnd *content = nullptr;
    bool isStarted = false;
};
