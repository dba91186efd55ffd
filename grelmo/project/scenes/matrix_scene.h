#pragma once

#include <memory>
#include <vector>

#include "common/base/button_look.h"
#include "common/triggers/trigger_set.h"
#include "grelmo/effects/effect.h"

/// By the numbers that files store.
enum class SceneType { Scene = 0, ColorControl = 2 };

/// The layers of a scene, the lowest first. An entry may be null: a layer that has no effect yet. Copies are deep.
class EffectLayers : public std::vector<std::unique_ptr<CEffect>> {
public:
    EffectLayers() = default;
    EffectLayers(const EffectLayers &other);
    EffectLayers(EffectLayers &&) = default;
    EffectLayers &operator=(const EffectLayers &other) { return *this = EffectLayers(other); }
    EffectLayers &operator=(EffectLayers &&) = default;

    CEffect *First() const { return empty() ? nullptr : front().get(); }
};

/// A stack of effects that plays on a selection, with levels for the channels that carry no pixel, and its button.
/// What plays are copies of the layers, so a scene can be edited meanwhile; intensity and levels act at once. An editor
/// works on a plain copy and assigns it back.
class CMatrixScene {
public:
    explicit CMatrixScene(const QString &name = {});
    /// "Blackout", in the first cell of the panel.
    static std::unique_ptr<CMatrixScene> MakeBlackOut();
    /// The scene behind a colour control of the panel: one layer, white.
    static std::unique_ptr<CMatrixScene> MakeColorControl();
    /// A plain scene with the same layers and look, without a place for its button.
    std::unique_ptr<CMatrixScene> Duplicate() const;

    bool IsColorControl() const { return type == SceneType::ColorControl; }
    bool HasStepEffect() const;
    /// Some layer follows beats or sound.
    bool UsesSound() const;

    /// Also makes it a black-out scene.
    void AddBlackOutLayer();
    /// The matrix has left the layout; those behind it have moved up.
    void ForgetMatrix(int index, const CMatrixLayout &layout);
    void FollowLayout(const LayoutChange &change);

    /// Where the preview is kept, relative to the program's folder; index is the scene's place in the project.
    QString PreviewPath(int index, const QString &projectName) const;
    /// Without a file, the first layer's icon.
    void LoadPreview(int index, const QString &projectName);
    void SetPreviewFromFirstLayer();
    /// What belongs into that file; null for nothing.
    QImage PreviewToSave() const { return blackOut ? QImage() : preview.image; }

    static constexpr const char *kPreviewFolder = "Projects/Previews";

    QString name;
    SceneType type = SceneType::Scene;
    bool blackOut = false;
    int intensity = 100;  // percent
    EffectLayers layers;
    /// For each matrix, what every fixture of it gets: a byte for each channel of the profile. Nothing is said about a
    /// matrix without any; see StaticLevelsOf.
    std::vector<QByteArray> staticLevels;

    ButtonLook look;
    EffectIcon preview;
    CTriggerSet triggers;
};
