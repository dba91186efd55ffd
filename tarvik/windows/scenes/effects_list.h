#pragma once

#include <QListWidget>

#include "tarvik/effects/effect.h"

/// The kinds of effect that steps can be made from. Those that don't suit the selected fixtures are grey.
class CEffectsList : public QListWidget {
    Q_OBJECT

public:
    explicit CEffectsList(QWidget *parent = nullptr);

    void UpdateEffectItems();

signals:
    void chosen(EffectType type);
};
