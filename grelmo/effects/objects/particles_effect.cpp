/*
 * Simulates sprites thrown from an emitter. Rewind gives the flights and the sprites the same
 * length, so that one index finds a particle's motion in the one and its look in the other.
 * Advance ages and moves the particles, takes their colours from the ramp and has Spawn throw
 * those whose life is over; Order then posts the look. The ramp is derived from the colours, so it
 * must be rebuilt when they change, as Load does.
 */
#include "grelmo/effects/objects/particles_effect.h"

#include <QtCore/QtMath>

#include "grelmo/project/file/project_xml.h"

namespace {

// However long the pause between two calls, the particles move on by no more than this.
constexpr float kLongestStep = 0.03333f;  // seconds
/// A fire burns this many times the zoom below the emitter: just outside the picture.
constexpr float kFireDepth = 1.1f;

/// In the order of ParticleType.
constexpr const char *kNames[] = {"Random", "Beam", "Spiral", "Fire"};

/// The settings that files hold as whole numbers, with the ranges of the editor.
struct Attribute {
    const char *name;
    float ParticleSettings::*value;
    int lowest, highest;
};
// Load and Save both walk this table, so a setting keeps one name for reading and writing. The
// ranges apply only on loading.
constexpr Attribute kAttributes[] = {
    {"VNEZoom", &ParticleSettings::zoom, CParticlesEffect::kLeastZoom, CParticlesEffect::kMostZoom},
    {"VNESize", &ParticleSettings::particleSize, 1, 100},
    {"VNESpeed", &ParticleSettings::particleSpeed, 10, 100},
    {"VNERot", &ParticleSettings::particleRotation, -720, 720},
    {"VNEDuration", &ParticleSettings::lifeTime, 1, 10},
    {"VNEParam1", &ParticleSettings::opening, 0, 100},
    {"VNEParam2", &ParticleSettings::heading, 0, 100},
    {"VNEGravity", &ParticleSettings::gravity, 0, 100},
};

}  // namespace

QString ParticleSettings::SpritePath(int number) {
    return QStringLiteral(":/Grelmo/Images/Common/Particles/P%1.png").arg(number);
}

CParticlesEffect::CParticlesEffect() : C3DViewEffect(EffectType::Particles) {
    BuildColorRamp();
}

// Flights, sprites and the spiral's phase are left out: a copy has no particles until Init or
// Rewind.
CParticlesEffect::CParticlesEffect(const CParticlesEffect &other)
    : C3DViewEffect(other), ParticleSettings(other), ramp(other.ramp) {}

void CParticlesEffect::InitName() {
    if (name.isEmpty()) {
        // As size_t a negative type becomes huge, so one comparison catches both ends.
        name = QLatin1String(size_t(particleType) < std::size(kNames) ? kNames[size_t(particleType)] : "Particles");
    }
}

void CParticlesEffect::Init(const EffectArea &area) {
    C3DViewEffect::Init(area);
    Rewind();
}

void CParticlesEffect::Rewind() {
    flights.resize(size_t(std::clamp(count, 0, kMost)));
    look.sprites.resize(flights.size());
    for (size_t i = 0; i < flights.size(); ++i) {
        Spawn(i);
        // Spawn sets the age to 0; random ages spread out the first renewals.
        flights[i].age = random.Between(0, flights[i].life);
    }
}

void CParticlesEffect::BuildColorRamp() {
    const int used = std::min(colorCount, kEffectColorCount);
    if (used <= 0) {
        return;
    }
    ramp.Clear();
    for (int i = 0; i < used - 1; ++i) {
        // The divisor is the number of colours: six put the first five stops at 0 to 4/6 and the
        // last at 1. A single colour skips the loop, and its one stop serves every position.
        ramp.AddStop(float(i) / float(used), VectorOf(colors[size_t(i)]));
    }
    ramp.AddStop(1, VectorOf(colors[size_t(used - 1)]));
}

void CParticlesEffect::SetEmitterFromView(const QPoint &point, const QSize &view) {
    if (view.isEmpty()) {
        return;
    }
    const QSizeF extent = FlatExtent(view, zoom);
    // The middle of the view becomes 0 and its edges plus or minus the extent. Pixel rows count
    // downwards, hence the reversed sign for y.
    emitter = QVector3D(QPointF((2.0 * point.x() / view.width() - 1) * extent.width(),
                                (1 - 2.0 * point.y() / view.height()) * extent.height()));
}

float CParticlesEffect::FanAngle() {
    float percent = heading;
    if (particleType == ParticleType::Spiral) {
        percent = -spiralPhase;
        // With heading 10 and 1000 flights each throw adds 0.1 percent, so 1000 throws make a
        // turn. The flights are not empty here, since Spawn is called only for an existing one.
        spiralPhase += 10 * std::max(heading, 1.0f) / float(flights.size());
        spiralPhase = spiralPhase > 100 ? 0 : spiralPhase;
    }
    const float halfFan = opening / 100 * 90;
    // The fan is centred on 90 degrees, which is up. Heading 25 and opening 50 give 90 + (45 to
    // 135), an angle from 135 to 225 degrees.
    return qDegreesToRadians(percent / 100 * 360 + random.Between(90 - halfFan, 90 + halfFan));
}

std::pair<QVector3D, QVector3D> CParticlesEffect::Throw() {
    if (particleType == ParticleType::Random) {
        const QVector3D direction =
            QVector3D{random.Between(-1, 1), random.Between(-1, 1), random.Between(-1, 1)}.normalized();
        return {direction, direction};
    }
    const float angle = FanAngle();
    const QVector3D flat(std::cos(angle), std::sin(angle), 0);
    if (particleType == ParticleType::Beam || particleType == ParticleType::Spiral) {
        return {flat, flat};
    }
    if (particleType == ParticleType::Fire) {
        return {flat, flat + QVector3D(random.Between(-zoom, zoom), -kFireDepth * zoom, 0)};
    }
    const float polar = random.Between(0, float(M_PI));
    // `flat` has length 1, so tilting it out of the plane by the polar angle keeps that length.
    const QVector3D direction = flat * std::sin(polar) + QVector3D(0, 0, std::cos(polar));
    return {direction, direction * random.Unit()};
}

void CParticlesEffect::Spawn(size_t index) {
    const auto [direction, start] = Throw();
    look.sprites[index].position = emitter + start;
    flights[index] = {direction * random.Between(particleSpeed / 2, particleSpeed), 0,
                      random.Between(lifeTime / 2, lifeTime)};
}

void CParticlesEffect::Advance(int elapsedMs) {
    const float seconds = std::min(float(elapsedMs) / 1000, kLongestStep);
    for (size_t i = 0; i < flights.size(); ++i) {
        Flight &flight = flights[i];
        Sprite &sprite = look.sprites[i];
        flight.age += seconds;
        if (flight.age >= flight.life) {
            Spawn(i);
            // Spawn sets only the position of the sprite; its colour, angle and size follow in the
            // next step.
            continue;
        }
        flight.velocity[1] -= seconds * gravity;
        sprite.position += seconds * flight.velocity;
        const float lived = flight.age / flight.life;
        sprite.color = ramp.ColorAt(lived);
        sprite.angle = lived * particleRotation;
        sprite.size = (1 - lived) * particleSize;
    }
    look.file = spriteFile;
    look.zoom = zoom;
}

void CParticlesEffect::Order(CGlMailbox &mailbox, const QSize &size) const {
    mailbox.Post<C2DParticles>(size, look);
}

void CParticlesEffect::Load(CProjectXml &file) {
    C3DViewEffect::Load(file);
    // The whole int range is let through, so an unknown type survives loading and saving and
    // reaches the last branch of Throw.
    file.ReadClamped("VNEType", particleType, INT_MIN, INT_MAX);
    spriteFile = SpritePath(1);
    file.ReadMediaPath("VNEFile", spriteFile);
    file.ReadClamped("VNENum", count, kFewest, kMost);
    for (const Attribute &attribute : kAttributes) {
        file.ReadClamped(attribute.name, this->*attribute.value, attribute.lowest, attribute.highest);
    }
    QVector3D place;
    // The emitter moves only if both coordinates can be read; its z is then 0.
    if (file.ReadHundredths("VNPosX", place[0]) && file.ReadHundredths("VNPosY", place[1])) {
        emitter = place;
    }
    colorCount = LoadEffectColors(file, colors);
    BuildColorRamp();
}

void CParticlesEffect::Save(CProjectXml &file) const {
    C3DViewEffect::Save(file);
    file.WriteInt("VNEType", int(particleType));
    file.WriteString("VNEFile", spriteFile);
    file.WriteInt("VNENum", count);
    for (const Attribute &attribute : kAttributes) {
        file.WriteInt(attribute.name, TruncateScaled(this->*attribute.value, 1));
    }
    file.WriteHundredths("VNPosX", emitter.x());
    file.WriteHundredths("VNPosY", emitter.y());
    SaveEffectColors(file, colors, colorCount);
}
