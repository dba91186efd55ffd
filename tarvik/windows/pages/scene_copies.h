#pragma once

#include <QPointer>

#include "tarvik/model/forward.h"

class COffsetSceneDlg;
class CPageWnd;

/// Copies scenes and effect scenes, and moves scenes to other pages. The user may say no, or be locked out.
class CSceneCopies {
public:
    explicit CSceneCopies(CPageWnd &window) : window(window) {}

    void Duplicate(const CScene &scene, CPage &page);
    void Duplicate(const CEffectScene &scene);
    void MoveTo(CScene &scene, CPage &page);

    /// A copy for other fixtures. The dialog stays open beside the desk and follows the selection.
    void AskOffset(CScene &scene);
    void SelectionChanged();
    void SceneGone(const CScene &scene);
    void ShowClosing();

private:
    /// Asks for the copy's name. False when it isn't wanted.
    bool AskName(QString &name) const;
    void AddShifted(const COffsetSceneDlg &dialog);

    CPageWnd &window;
    QPointer<COffsetSceneDlg> offsetDialog;
};
