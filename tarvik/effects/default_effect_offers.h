#pragma once

#include <QtCore/QVector>

#include "tarvik/effects/effect.h"

/// A ready-made effect that suits fixtures which were just patched.
struct DefaultEffectOffer {
    QString name;
    QString family;  ///< "Preset", "Trichro", "Matrix" or "Pan Tilt"
    std::unique_ptr<CEffect> effect;
};

/// Those that the open show doesn't have yet, family by family. Without `newFixtures` only those for the matrix, which
/// may be null.
std::vector<DefaultEffectOffer> OfferDefaultEffects(const QVector<CFixtureProfileData *> &profiles, CMatrix *matrix,
                                                    bool newFixtures);

/// An effect scene for each, in new rows of a grid with so many columns.
void AddDefaultEffects(std::vector<DefaultEffectOffer> offers, int columns);
