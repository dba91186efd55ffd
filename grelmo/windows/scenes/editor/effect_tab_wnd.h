#pragma once

#include <QWidget>

#include "grelmo/effects/effect.h"

class OLButtonsWnd;
class QLineEdit;
class QPushButton;

/// One layer of a scene: its name, the kinds of effect that it can have, and how it is blended. It changes nothing
/// itself.
class CEffectTabWnd : public QWidget {
    Q_OBJECT

public:
    explicit CEffectTabWnd(QWidget *parent = nullptr);

    /// Null for a layer without an effect. The lowest layer can neither be removed nor blended.
    void SetEffect(const CEffect *effect, bool showLayerControls);

signals:
    void nameEdited(const QString &name);
    void addWanted();
    void removeWanted();
    /// The type of the effect that is shown, if it belongs to the button that was clicked.
    void typeChosen(EffectType type);
    void blendModeChosen(QPainter::CompositionMode mode);

private:
    QLineEdit *nameEdit;
    QPushButton *removeButton;
    OLButtonsWnd *typeButtons, *blendButtons;
    EffectType shownType = EffectType::None;
};

/// What its tab says.
QString LayerName(const CEffect *effect);
