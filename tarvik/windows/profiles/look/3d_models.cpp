/*
 * Holds a table of 3D models by fixture type and fits a profile's values to the model chosen. A
 * model is recognised only by its picture's path in object3D, which ModelOf compares with the
 * paths that PictureOf makes; where none matches, the type's `others` applies. ApplySymbol sets
 * the type, finds the symbol's model and hands it to ApplyModel. The type must be set before a
 * model is looked up, as both the paths and the table row depend on it.
 */
#include "tarvik/windows/profiles/look/3d_models.h"

#include <numeric>

#include "common/profiles/profile.h"

namespace {

using S = ModelSettings;
constexpr int kBeam = S::Opening | S::Intensity;
constexpr int kMoving = kBeam | S::Pan | S::Tilt;
constexpr int kSolid = S::Intensity | S::Centimetres;

// UpTo(3) gives 1, 2 and 3.
std::vector<int> UpTo(size_t last) {
    std::vector<int> numbers(last);
    std::iota(numbers.begin(), numbers.end(), 1);
    return numbers;
}

struct Values {
    int pan = 0, tilt = 0;  // 0 leaves them
    // Taken over as a whole, and only if the first number is above 0.
    std::array<int, 3> size = {};
};

struct Model {
    std::vector<int> numbers;  // in the names of their pictures
    ModelSettings settings;
    Values values = {};
};

struct Type {
    const char *name;  // of its folder, and of its pictures before their number
    Model others;
    std::vector<Model> models = {};
    /// The number of the model for each symbol; without any, all symbols share the models.
    std::vector<int> symbolModels = {};
};

constexpr Values kHeadValues{540, 250};

/// By fixture type.
const Type kTypes[] = {
    {"LED",
     {{}, {kBeam}},
     {{{1}, {kSolid}, {0, 0, {38, 38, 7}}},
      {{2, 4}, {kSolid}, {0, 0, {100, 100, 100}}},
      {{3}, {kSolid}, {0, 0, {50, 100, 50}}},
      {{8, 9}, {kSolid}, {0, 0, {5, 5, 3}}},
      {{10}, {kSolid}, {0, 0, {8, 85, 8}}},
      {{5}, {kBeam, UpTo(12)}},
      {{6}, {kBeam, UpTo(2)}},
      {{7}, {kBeam, {1, 2, 4}}},
      {{11}, {kBeam | S::Tilt, UpTo(10)}, {0, 230}}},
     {5, 1, 8, 8, 8, 6, 6}},
    {"TRAD", {{}, {kBeam}}},
    {"SCAN", {{}, {kMoving | S::SmallOrBig}, {180, 120}}},
    {"MH",
     {{}, {kMoving}, kHeadValues},
     {{{1, 2, 3}, {kMoving | S::SmallOrBig}, kHeadValues},
      {{4}, {kMoving | S::SmallOrBig | S::Medium}, kHeadValues},
      {{7}, {kMoving | S::SmallOrBig | S::Medium, UpTo(9), UpTo(9)}, kHeadValues}},
     {1, 1, 1, 1, 4, 2, 6, 7}},
    {"LASER", {{}, {kMoving | S::Color | S::SmallOrBig}, {120, 90}}},
    {"OTHER",
     {{}, {}},
     {{{4}, {S::Centimetres}, {0, 0, {50, 50, 50}}}, {{5, 6, 7, 8, 9, 10}, {kSolid}}},
     {4, 3, 2, 1, 4, 4}},
};

const Type &TypeOf(int fixtureType) {
    // The type is the index, so the rows must keep the order of FixtureType, with Other last.
    // Negative and unknown types are served by Other.
    return kTypes[fixtureType >= 0 && fixtureType < FixtureType::Other ? fixtureType : FixtureType::Other];
}

QString PictureOf(int fixtureType, int number) {
    return QStringLiteral("%1/%2%3.png").arg(GetModelFolder(fixtureType), TypeOf(fixtureType).name).arg(number);
}

const Model &ModelOf(const CProfile &profile) {
    const Type &type = TypeOf(profile.fixtType);
    for (const Model &model : type.models) {
        for (const int number : model.numbers) {
            if (profile.object3D == PictureOf(profile.fixtType, number)) {
                return model;
            }
        }
    }
    return type.others;
}

void KeepAmong(int &number, const std::vector<int> &allowed) {
    // An empty list allows every number. With {1, 2, 4}, 4 stays and 3 becomes 1.
    if (!allowed.empty() && std::count(allowed.begin(), allowed.end(), number) == 0) {
        number = allowed.front();
    }
}

}  // namespace

ModelSettings GetModelSettings(const CProfile &profile) {
    return ModelOf(profile).settings;
}

QString GetModelFolder(int fixtureType) {
    return QLatin1String("System/3D/") + QLatin1String(TypeOf(fixtureType).name);
}

void ApplyModel(CProfile &profile, const QString &picture) {
    // Must come before ModelOf, which reads the path. No picture means model 1 of the type, such
    // as System/3D/MH/MH1.png.
    profile.object3D = picture.isEmpty() ? PictureOf(profile.fixtType, 1) : picture;
    const Model &model = ModelOf(profile);
    const Values &values = model.values;
    // Pan and tilt are set independently: LED model 11 sets a tilt of 230 and leaves pan and
    // panTiltRot alone.
    if (values.pan > 0) {
        profile.ampliPan = values.pan;
        profile.panTiltRot = false;
    }
    if (values.tilt > 0) {
        profile.ampliTilt = values.tilt;
    }
    if (values.size[0] > 0) {
        std::tie(profile.sizeX, profile.sizeY, profile.sizeZ) = std::tuple_cat(values.size);
    }
    if (profile.fixtType != FixtureType::Led && profile.fixtType != FixtureType::Other) {
        profile.dim = 0;
    }
    KeepAmong(profile.beamNumber, model.settings.beamsAcross);
    KeepAmong(profile.beamNumberY, model.settings.beamsDown);
}

void ApplySymbol(CProfile &profile, int fixtureType, int symbol) {
    const bool isOtherType = std::exchange(profile.fixtType, fixtureType) != fixtureType;
    profile.pictureIndex = symbol;
    profile.Update3DSymbol();
    const std::vector<int> &models = TypeOf(fixtureType).symbolModels;
    // A negative symbol turns into a huge number and fails this test. For LED, symbol 2 leads to
    // model 8, which sets the size to 5, 5, 3.
    if (size_t(symbol) < models.size()) {
        ApplyModel(profile, PictureOf(fixtureType, models[size_t(symbol)]));
    } else if (isOtherType) {
        ApplyModel(profile, {});
    }
}
