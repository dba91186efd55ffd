#pragma once

#include <QString>
#include <vector>

class CProfile;

// The models with which the visualiser draws fixtures.

/// What can be set for the model of a profile.
struct ModelSettings {
    enum Setting {
        Opening = 1 << 0,
        Color = 1 << 1,
        Intensity = 1 << 2,
        Pan = 1 << 3,  ///< and the sense of rotation
        Tilt = 1 << 4,
        SmallOrBig = 1 << 5,
        Medium = 1 << 6,
        Centimetres = 1 << 7,
    };
    int settings = 0;
    /// The numbers of beams that it can have; empty where there is no choice.
    std::vector<int> beamsAcross = {}, beamsDown = {};
};
ModelSettings GetModelSettings(const CProfile &profile);

/// The folder with the pictures of a fixture type's models, without a slash at its end.
QString GetModelFolder(int fixtureType);
/// Gives the profile a model, or with an empty path the first of its type, and the values that go with that.
void ApplyModel(CProfile &profile, const QString &picture);
/// Gives it a type and a symbol, and the model that looks like that.
void ApplySymbol(CProfile &profile, int fixtureType, int symbol);
