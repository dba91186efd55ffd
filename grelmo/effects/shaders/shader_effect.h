#pragma once

#include "grelmo/effects/gl/3d_view_effect.h"
#include "grelmo/effects/shaders/shader_plan.h"
#include "grelmo/effects/shaders/shader_table.h"

/// One of the built-in shaders. Those that answer to sound get made-up levels while they hear none.
class CShaderEffect : public C3DViewEffect {
public:
    CShaderEffect() : C3DViewEffect(EffectType::Shader) {}

    static EffectIcon ShaderIcon(int number);

    EffectIcon Icon() const override { return ShaderIcon(shaderNumber); }
    void InitName() override { name = QStringLiteral("Effect"); }
    void Init(const EffectArea &area) override;
    bool HasSoundOption() const override { return true; }
    bool UsesSound() const override { return sound; }
    void CopySound(const CEffect &other) override { SetSound(other.UsesSound()); }
    void Load(CProjectXml &file) override;
    void Save(CProjectXml &file) const override;

    /// Switching it on asks the mapper to listen.
    void SetSound(bool on);
    bool IsSoundShader() const { return GetShaderTraits(shaderNumber).usesSound; }
    /// What the shader is given at this moment.
    CShaderPlan::Order Inputs() const;

    int shaderNumber = kDefaultShader;
    int size = 50;   ///< percent
    int speed = 50;  ///< at 20 the shader's time runs with the clock
    QColor color1 = Qt::white;
    QColor color2 = Qt::black;

private:
    void Advance(int elapsedMs) override;
    void Order(CGlMailbox &mailbox, const QSize &pictureSize) const override;

    bool sound = false;
    double time = 0;
};
