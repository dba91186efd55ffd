#pragma once

#include <QWidget>

#include "grelmo/effects/effect.h"

class CColorButton;
class CEffectTabWnd;
class CMatrixScene;
class CPictureButton;
class CSizeButton;
class CTabsWnd;
class CVSliderCtrl;
class QLineEdit;

/// The layers of a scene as tabs, above what belongs to its button. Layers, intensity and triggers change in the scene
/// at once; name and look wait for StoreToScene.
class CEditSceneWnd : public QWidget {
    Q_OBJECT

public:
    explicit CEditSceneWnd(QWidget *parent);

    /// Before it is shown. A scene without layers gets an empty one.
    void SetScene(CMatrixScene &newScene);
    void StoreToScene();
    /// Name and look are no longer the scene's.
    bool HasNewLook() const;
    /// Static levels are for channels of the current selection.
    void SelectionChanged();

    /// Of the layer that is shown; null for none.
    const CEffect *CurrentEffect() const;
    /// Gives that layer a copy, under the name and with the blend mode that the layer has.
    void ReplaceEffect(const CEffect &effect);
    void ShowCurrentLayer();

    /// The scene's button, Ok and Cancel; see CEditorPane.
    QWidget *ButtonBar() const { return buttonBar; }

signals:
    void ok();
    void cancel();
    void editDmxLevels();
    void editEffect(EffectType type);
    /// One went, or two have changed places.
    void layersChanged();
    void blendModeChanged(int layer);

private:
    QWidget *CreateButtonRow();
    void ConnectLayers();
    std::unique_ptr<CEffect> &CurrentLayer() const;
    void AddTab();
    void OnTabAdded();
    void OnTabClosed(int tab);
    void Rename(const QString &name);
    void SetBlendMode(QPainter::CompositionMode mode);

    CMatrixScene *scene = nullptr;
    QString nameToCome;  // typed for a layer that has no effect yet
    CTabsWnd *tabs;
    CEffectTabWnd *layer;
    CVSliderCtrl *intensity;
    QLineEdit *nameEdit;
    CColorButton *colorButton;
    CSizeButton *sizeButton;
    CPictureButton *pictureButton;
    QWidget *levelsButton, *buttonBar;
};
