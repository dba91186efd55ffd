#pragma once

#include "tarvik/windows/effects/editors/color_effect_wnd.h"

class CSelectAreaCtrl;
class CVideoPane;
struct PictureArea;

/// The editor of an effect that shows a file of the user's on a matrix, or the part of it that he marks.
class CPictureEffectWnd : public CColorEffectWnd {
public:
    /// Open and Select; with a video also Play and Stop.
    EffectTools Tools() const override;
    void UseTool(EffectTool tool) override;

protected:
    using CColorEffectWnd::CColorEffectWnd;

    /// The tiles, and room for the viewer.
    void LayOut(std::initializer_list<QWidget *> tiles);
    /// Takes the place of the one before, which is deleted. `area` is the widget or lies in it; `part` is the effect's.
    void SetViewer(QWidget *widget, CSelectAreaCtrl &area, PictureArea &part);
    virtual void OpenFile() = 0;

    static QString VideoPatterns();
    static bool IsVideoFile(const QString &file);

    CVideoPane *video = nullptr;  ///< while the file is one

private:
    void ToggleSelecting();
    void TakeArea();

    QBoxLayout *viewerPlace = nullptr;
    QWidget *viewer = nullptr;
    CSelectAreaCtrl *selection = nullptr;
    PictureArea *marked = nullptr;
};
