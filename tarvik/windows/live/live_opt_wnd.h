#pragma once

#include <QDialog>

#include "tarvik/windows/desk_window.h"

class CDeskWindows;
class CProSlider;
class CTitleWnd;
class QPushButton;

/// The live options of one scene: pause, black-out, full white, speed, dimmer and phasing, and their triggers. It hears
/// of the desk's changes by itself, and closes with the scene.
class CLiveOptWnd : public QDialog, public CDeskWindow {
    Q_OBJECT

public:
    explicit CLiveOptWnd(CScene &scene, QWidget *parent = nullptr);
    ~CLiveOptWnd() override;

    void SetScene(CScene &newScene);
    CScene *Scene() const { return scene; }  ///< null once it is gone
    void Refresh();

    void StorePlaces() override;
    void LiveValuesChanged() override { Refresh(); }
    void SceneStarted(CPage &page, CScene &started) override;  // which ends its pause
    void SceneRenamed(CScene &) override { Refresh(); }
    void SceneGone(CScene &gone) override;
    void ShowClosing() override { Forget(); }

signals:
    void edit();  ///< the user wants to edit the scene; its button shows only where somebody listens

protected:
    void showEvent(QShowEvent *event) override;
    void closeEvent(QCloseEvent *event) override;

private:
    static constexpr int kOptions = 3;

    QWidget *NewSwitch(int option);
    QWidget *NewSliderColumn(int option);
    void ShowName();
    void ShowPictures();
    void Press(int option);
    void Move(int option, int percent);
    void OnEdit();
    void ShowTriggers();
    void Forget();

    CDeskWindows &windows;
    CScene *scene = nullptr;
    CTitleWnd *title;  ///< window managers have no room for it above so narrow a window
    QPushButton *switches[kOptions];
    CProSlider *sliders[kOptions];
    QPushButton *defaultButtons[kOptions];
    QPushButton *editButton, *triggersButton, *topButton;
};
