#pragma once

#include <vector>

#include "grelmo/effects/pictures/gif_effect.h"
#include "grelmo/windows/effects/effect_wnd.h"

class CFileGrid;
class CGifViewer;
class CVSliderCtrl;
class QLabel;
class QTabWidget;

/// Chooses an animation from the folders of the library, or on the last tab from anywhere.
class CGifEffectWnd : public CEffectWnd {
public:
    CGifEffectWnd(const CEffect *source, QWidget *parent);

    bool LacksFile() const override { return effect.file.isEmpty(); }

private:
    QWidget *CreateFileTab();
    void OnTabChanged(int tab);
    void FillLibraryTab(int tab);
    void Open();
    void ShowFile(const QString &file);
    void TakeOwnFile(const QString &file);
    void ClearOthers(const CFileGrid *grid);
    void OnSelChanged(const CFileGrid *grid, const QString &file);

    CGifEffect &effect = Working<CGifEffect>();
    QTabWidget *tabs;
    std::vector<CFileGrid *> grids;  // of the tabs that were shown
    QLabel *fileLabel;
    CGifViewer *viewer;
    CVSliderCtrl *speed;
};
