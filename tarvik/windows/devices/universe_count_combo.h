#pragma once

#include <QComboBox>

/// The numbers of universes that the desk can run.
class CUniverseCountCombo : public QComboBox {
public:
    CUniverseCountCombo();

    void ShowCount(int universes);  ///< or the next larger one that is offered
    int UniverseCount() const { return currentData().toInt(); }
};
