#pragma once

#include <QtGui/QImage>
#include <QtGui/QPainter>
#include <memory>

#include "grelmo/effects/effect_area.h"
#include "grelmo/project/forward.h"

/// The format of every image of effects, areas and frames.
constexpr QImage::Format kImageFormat = QImage::Format_ARGB32_Premultiplied;

/// The kinds of effect, by the numbers that files store. A new kind goes before Count: the compiler then finds all
/// tables that lack it.
enum class EffectType {
    None = -1,
    BlackOut,
    Color,
    Picture,
    Gif,
    Video,
    Text,
    Matrix2D,
    Shader,
    Particles,
    Object3D,
    Matrix3D,
    Steps,
    Broadcast,
    Gradient,
    Count,
};

/// For a static_assert below a table whose rows have a `type`. It may leave some out.
template <class Rows>
constexpr bool HasEachEffectType(const Rows &rows, std::initializer_list<EffectType> without = {}) {
    for (int number = 0; number < int(EffectType::Count); ++number) {
        bool isThere = false;
        for (const EffectType type : without) {
            isThere = isThere || int(type) == number;
        }
        for (const auto &row : rows) {
            isThere = isThere || int(row.type) == number;
        }
        if (!isThere) {
            return false;
        }
    }
    return true;
}

/// What drives an effect. The last two are only for steps.
enum class BeatMode {
    Time,
    Beat,
    FadeOnBeat,
    FullFadeOnBeat,  // beats during a fade don't count
};

/// A picture for a button: a tile of one of the skin's sheets, which only windows can resolve, or an image.
struct EffectIcon {
    EffectIcon() = default;
    EffectIcon(const QString &sheet, int number) : sheet(sheet), number(number) {}
    explicit EffectIcon(const QImage &image) : image(image) {}

    bool IsNull() const { return sheet.isEmpty() && image.isNull(); }

    QString sheet;  // the file's name, such as "Effects.png"
    int number = 0;
    QImage image;
};

/// One layer of a scene: it paints into an image of its own, on each tick or on each beat. The scene's layers are only
/// patterns. What plays is a copy for each area (CloneEffect, Init, then Play and Step, at last Stop), so a kind's copy
/// constructor copies the settings and nothing that runs. GUI thread only.
///
/// As it stands it is the effect that paints nothing.
class CEffect {
public:
    explicit CEffect(EffectType type = EffectType::None) : type(type) {}
    CEffect(const CEffect &other) = default;
    CEffect &operator=(const CEffect &) = delete;
    virtual ~CEffect() = default;

    virtual EffectIcon Icon() const { return {}; }
    /// Gives it the name of its kind; some kinds keep a name that it has.
    virtual void InitName() {}

    /// Makes a new, transparent image of the area's size. Kinds call this first, then paint their first picture. The
    /// area is only valid during the call.
    virtual void Init(const EffectArea &area);
    void InitSize(int newWidth, int newHeight) { Init(EffectArea(QSize(newWidth, newHeight))); }
    /// Paints the next picture into the image that is there.
    virtual void Play(int /*elapsedMs*/) {}
    /// The same for a beat.
    virtual void Step() {}
    virtual void Rewind() {}
    virtual void Stop() {}
    /// What a stage of a 3D project shows. Only 3D effects have a picture for each.
    virtual const QImage &StageImage(int /*stage*/) const { return image; }

    virtual bool Is3D() const { return false; }
    /// It is drawn with OpenGL.
    virtual bool IsView() const { return false; }
    virtual bool CanStepOnBeat() const { return false; }
    virtual bool IsStepEffect() const { return false; }
    bool IsBeatDriven() const { return beatMode != BeatMode::Time; }
    virtual bool IsTimeDriven() const { return beatMode != BeatMode::Beat; }

    virtual bool HasSoundOption() const { return false; }
    virtual bool UsesSound() const { return false; }
    /// Takes over the sound setting of another effect that has the option.
    virtual void CopySound(const CEffect & /*other*/) {}

    /// For kinds that name matrices: this one has left the layout, and those behind it have moved up.
    virtual void ForgetMatrix(int /*index*/, const CMatrixLayout & /*layout*/) {}
    /// For kinds that hold pictures of all matrices or name cells of them.
    virtual void FollowLayout(const LayoutChange & /*change*/) {}
    /// For kinds that paint along the cable, while they play: it may run otherwise now.
    virtual void FollowCable(const EffectArea & /*area*/) {}
    /// For kinds that hold levels of channels: fixtures have other addresses.
    virtual void MoveLevels(const std::vector<LevelMove> & /*moves*/) {}

    /// Reads the current element; what it doesn't have stays. Kinds call this first.
    virtual void Load(CProjectXml &file);
    /// Adds "VNEffect" below the current element and goes there. Kinds call this first and may leave the cursor
    /// anywhere.
    virtual void Save(CProjectXml &file) const;

    const EffectType type;
    int width = 0, height = 0, pixelCount = 0;  // of the image
    QString name;
    BeatMode beatMode = BeatMode::Time;
    QImage image;  // null until Init
    /// How it is laid over the layers below it.
    QPainter::CompositionMode blendMode = QPainter::CompositionMode_Multiply;
};

/// A new effect with the defaults of its kind; null for a number that is no kind.
std::unique_ptr<CEffect> MakeEffect(EffectType type);
/// A copy of the same kind. For null, or for one of no kind, an effect that paints nothing.
std::unique_ptr<CEffect> CloneEffect(const CEffect *source);
