#pragma once

#include <QObject>

#include "grelmo/windows/mapper_window.h"

class CDockTimeLineWnd;
class CScrollSaWnd;
class Grelmo;

/// Takes the main window into stand-alone programming and back, each with its own layout. It belongs to the time line
/// dock, after which it must hear of projects.
class CStandAloneMode : public QObject, public CMapperWindow {
public:
    CStandAloneMode(Grelmo &mapper, CDockTimeLineWnd &timeLines);

    void OnStandAlone();
    void CloseStandAlone();

    // The mode outlasts a change of the project.
    void ProjectClosing() override;
    void ProjectLoaded(bool isNew) override;

private:
    void SwitchLayout(const char *file);

    Grelmo &mapper;
    CScrollSaWnd *const dock;
    bool isOpen = false;
};
