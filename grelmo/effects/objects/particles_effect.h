#pragma once

#include "grelmo/effects/effect_colors.h"
#include "grelmo/effects/effect_random.h"
#include "grelmo/effects/gl/3d_view_effect.h"
#include "grelmo/effects/objects/2d_particles.h"
#include "grelmo/effects/objects/color_ramp.h"

/// The numbers that project files store; any other bursts like a sphere.
enum class ParticleType { Random, Beam, Spiral, Fire };

/// What the user chooses of particles. Lengths are view units, times seconds.
struct ParticleSettings {
    /// The built-in sprites count from 1 to 30.
    static QString SpritePath(int number);

    ParticleType particleType = ParticleType::Random;
    int count = 1000;
    float zoom = 30;  ///< half of the picture's shorter side
    float particleSize = 5;
    float particleSpeed = 50;
    float particleRotation = 0;  ///< degrees in a life
    float lifeTime = 5;          ///< the longest
    float opening = 0;           ///< of the fan, percent of a half turn
    float heading = 0;           ///< of the fan, percent of a turn anticlockwise from up; of a spiral how fast it turns
    float gravity = 10;          ///< downwards
    QVector3D emitter;
    QString spriteFile = SpritePath(1);
    int colorCount = 6;
    EffectColors colors = DefaultEffectColors();
};

/// Sprites that fly from one point, shrink and go through the colours, and are thrown again when their life ends.
class CParticlesEffect : public C3DViewEffect, public ParticleSettings {
public:
    static constexpr int kFewest = 100, kMost = 1000;
    static constexpr int kLeastZoom = 10, kMostZoom = 200;

    CParticlesEffect();
    CParticlesEffect(const CParticlesEffect &other);

    /// Reads the sprite.
    EffectIcon Icon() const override { return EffectIcon(QImage(spriteFile)); }
    void InitName() override;
    void Init(const EffectArea &area) override;
    /// Throws all particles anew, each at some age. After a change of `count`.
    void Rewind() override;
    void Load(CProjectXml &file) override;
    void Save(CProjectXml &file) const override;

    /// After a change of the colours. Without any the old ones stay.
    void BuildColorRamp();
    /// Puts the emitter under a point of a preview.
    void SetEmitterFromView(const QPoint &point, const QSize &view);

    const std::vector<Sprite> &Sprites() const { return look.sprites; }
    /// Makes what follows repeatable.
    void Seed(unsigned seed) { random.Seed(seed); }

private:
    struct Flight {
        QVector3D velocity;
        float age = 0;
        float life = 0;
    };

    void Advance(int elapsedMs) override;
    void Order(CGlMailbox &mailbox, const QSize &size) const override;
    /// At the age of 0.
    void Spawn(size_t index);
    /// Where a new particle flies, and where it starts as seen from the emitter.
    std::pair<QVector3D, QVector3D> Throw();
    float FanAngle();

    CColorRamp ramp;
    CEffectRandom random;
    float spiralPhase = 0;  ///< percent of a turn
    std::vector<Flight> flights;
    C2DParticles::Order look;  ///< a sprite for each flight
};
