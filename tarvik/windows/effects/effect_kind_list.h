#pragma once

#include <QListWidget>

#include "tarvik/effects/effect.h"

/// All kinds of effect that an effect scene can have. Those that don't suit the selected fixtures are grey, and a press
/// on one says so.
class CEffectKindList : public QListWidget {
    Q_OBJECT

public:
    explicit CEffectKindList(QWidget *parent = nullptr);

    void UpdateItemStates();

signals:
    void chosen(EffectType type);

protected:
    void mousePressEvent(QMouseEvent *event) override;
};
