#pragma once

#include "grelmo/effects/gl/3d_view_effect.h"
#include "grelmo/effects/objects/sequence.h"

/// The numbers that project files store; any other draws nothing.
enum class ObjectKind { Cube, Sphere, Pyramid };

/// A grid of like solids in one flat colour, which all go through the same key frames. A new one has none.
class C3DObjectEffect : public C3DViewEffect {
public:
    static constexpr int kMostRepeats = 10;

    C3DObjectEffect() : C3DViewEffect(EffectType::Object3D) {}

    EffectIcon Icon() const override;
    void InitName() override;
    void Init(const EffectArea &area) override;
    void Rewind() override { sequence.Start(); }
    void Stop() override { sequence.StopCurrent(); }
    void Load(CProjectXml &file) override;
    void Save(CProjectXml &file) const override;

    ObjectKind objectKind = ObjectKind::Cube;
    int repeatX = 1, repeatY = 1;
    CSequence sequence;

private:
    void Advance(int elapsedMs) override { sequence.Update(elapsedMs); }
    void Order(CGlMailbox &mailbox, const QSize &size) const override;
};
