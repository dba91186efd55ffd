#pragma once

#include <QtCore/QSet>
#include <QtCore/QString>
#include <memory>
#include <vector>

#include "tarvik/model/fixtures/channel_marks.h"
#include "tarvik/model/forward.h"

/// The numbers are those of the files.
enum class EffectType {
    None = 0,
    Gradient = 1,
    Rgb = 2,
    Curve = 3,
    PanTilt = 4,
    Preset = 5,
    MatrixAnimation = 10,
    MatrixGif = 11,
    MatrixMedia = 12,
    MatrixText = 13,
    MatrixVideo = 14
};

/// The next kind by number, and None behind the last. A new kind is entered here: the compiler then finds all tables
/// and switches that lack it.
constexpr EffectType NextEffectType(EffectType type) {
    switch (type) {
        case EffectType::None:
            return EffectType::Gradient;
        case EffectType::Gradient:
            return EffectType::Rgb;
        case EffectType::Rgb:
            return EffectType::Curve;
        case EffectType::Curve:
            return EffectType::PanTilt;
        case EffectType::PanTilt:
            return EffectType::Preset;
        case EffectType::Preset:
            return EffectType::MatrixAnimation;
        case EffectType::MatrixAnimation:
            return EffectType::MatrixGif;
        case EffectType::MatrixGif:
            return EffectType::MatrixMedia;
        case EffectType::MatrixMedia:
            return EffectType::MatrixText;
        case EffectType::MatrixText:
            return EffectType::MatrixVideo;
        case EffectType::MatrixVideo:
            return EffectType::None;
    }
    return EffectType::None;
}

/// For a static_assert below a table whose rows have a `type`. It may leave one out.
template <class Rows>
constexpr bool HasEachEffectType(const Rows &rows, EffectType without = EffectType::None) {
    for (EffectType type = NextEffectType(EffectType::None); type != EffectType::None; type = NextEffectType(type)) {
        bool isThere = type == without;
        for (const auto &row : rows) {
            isThere = isThere || row.type == type;
        }
        if (!isThere) {
            return false;
        }
    }
    return true;
}

/// A fixture that an effect is bound to; null for an empty place of a matrix.
struct EffectFixture {
    CFixture *fixture = nullptr;
    bool enabled = false;
};

/// What an effect drives as one unit: a colour head, a dimmer, a single channel, a pan/tilt head, a cell of a matrix.
struct EffectCell {
    CFixture *fixture = nullptr;
    int head = -1;  // the fixture's own cell that the unit belongs to
    bool enabled = false;
};

/// The parameters of one effect and the fixtures that it is bound to. It computes nothing: CEffectRuntime does. The
/// show binds it (CEffectBinding); it never owns a fixture, and a matrix only when that was made for it.
class CEffect {
public:
    virtual ~CEffect();
    CEffect &operator=(const CEffect &) = delete;

    int length = 0;      // ms, one pass
    int phase = 0;       // delay between successive fixtures
    int sceneId = -1;    // which effect scene it belongs to, -1 for none
    int loopLength = 0;  // ms; when positive, how long the steps made from this effect play
    bool modified = false;

    std::vector<EffectFixture> fixtures;  // of a matrix: one entry for each fixture place
    std::vector<EffectCell> cells;
    ChannelMarks driven;     // where its steps show it; noted while the first of them is rendered
    quint32 madeLevels = 0;  // CEffectSteps::AreAsMade knows by this whether they were changed since

    EffectType Type() const { return type; }
    CMatrix *Matrix() const { return matrix; }
    bool OwnsMatrix() const { return ownMatrix != nullptr; }

    virtual bool IsMatrixEffect() const { return false; }
    virtual bool IsColorEffect() const { return false; }
    virtual bool IsPanTiltEffect() const { return false; }
    virtual QString Name() const;
    virtual bool LacksFile() const { return false; }  // it would show nothing

    virtual void SetMatrix(CMatrix *shared);  // one of the show's; null changes nothing but the reference
    virtual void SetMatrix(std::unique_ptr<CMatrix> owned);  // one that was made for this effect
    void ReleaseMatrix();                                    // an owned one is deleted

    /// On the current element; what it doesn't have keeps its value.
    virtual void ReadXml(CEffectsFile &file);
    virtual void WriteXml(CEffectsFile &file) const;

    void Assign(const CEffect &other);  // takes over matrix, fixtures and cells; the parameters stay
    void ClearFixtures();               // the matrix stays
    /// In a matrix their places stay, empty. True when it was bound to one of them.
    bool RemoveFixtures(const QSet<const CFixture *> &leaving);
    bool HasEnabledFixture() const;

protected:
    explicit CEffect(EffectType type);
    CEffect(const CEffect &other);  // an owned matrix is copied, another one shared; the copy is not modified

private:
    void CopyMatrix(const CEffect &other);

    EffectType type;
    CMatrix *matrix = nullptr;
    std::unique_ptr<CMatrix> ownMatrix;
};

/// An effect of that type with the defaults of a file reader; null when there is no such type.
std::unique_ptr<CEffect> CreateEffect(int type);

/// A copy of the same class; null for null.
std::unique_ptr<CEffect> CloneEffect(const CEffect *effect);
