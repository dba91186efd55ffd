/*
 * Gives a built-in shader its inputs and keeps its settings. Advance moves the shader's time on,
 * and Order posts the values from Inputs to the mailbox for the shader plan to draw. With sound
 * switched on, the levels come from the mapper's state as long as they are valid; otherwise they
 * are made up from the time.
 */
#include "grelmo/effects/shaders/shader_effect.h"

#include <QtCore/QTime>
#include <cmath>

#include "grelmo/effects/effect_colors.h"
#include "grelmo/project/access.h"
#include "grelmo/project/file/project_xml.h"
#include "grelmo/project/mapper.h"

namespace {

// At speed 20, 1000 ms add 1000 * 0.00005 * 20 = 1, so the time then counts seconds.
constexpr double kTimePerMsAndSpeed = 0.00005;
/// Shaders count in floats, which would make them stutter after some days. At the usual speed this is seven hours, and
/// a whole number of periods for most of what swings.
constexpr double kLongestTime = 20000 * M_PI;

// Packs the peak and nine bars into twelve components, each capped at 1; the last two stay 0.
std::array<QVector4D, 3> HeardSpectra(const SoundLevels &sound) {
    const auto bar = [&sound](size_t index) { return std::min(sound.bars[index], 1.0f); };
    return {{{std::min(sound.peak, 1.0f), bar(0), bar(1), bar(2)},
             {bar(3), bar(4), bar(5), bar(6)},
             {bar(7), bar(8), 0, 0}}};
}

std::array<QVector4D, 3> MadeUpSpectra(double time) {
    // The absolute sine stays within 0 and 1, and the shifts keep the levels apart: at time 0 they
    // are about 0, 0.5, 0.86 and 1.
    const auto wave = [time](double halfTurns) { return float(std::abs(std::sin(time + halfTurns * M_PI))); };
    const QVector4D levels(wave(0), wave(0.165), wave(0.33), wave(0.5));
    return {levels, levels, levels};
}

}  // namespace

EffectIcon CShaderEffect::ShaderIcon(int number) {
    return IsShader(number) ? EffectIcon(QStringLiteral("ShaderEffects.png"), number - 1) : EffectIcon();
}

void CShaderEffect::Init(const EffectArea &area) {
    C3DViewEffect::Init(area);
    // Load sets `sound` without telling the mapper, so the request is made here.
    SetSound(sound);
    time = 0;
}

void CShaderEffect::SetSound(bool on) {
    sound = on;
    if (on) {
        GetMapper().NeedSound();
    }
}

void CShaderEffect::Advance(int elapsedMs) {
    time = std::fmod(time + elapsedMs * kTimePerMsAndSpeed * speed, kLongestTime);
}

CShaderPlan::Order CShaderEffect::Inputs() const {
    // Falls back for this order only; `shaderNumber` itself stays as it is.
    const int number = IsShader(shaderNumber) ? shaderNumber : kDefaultShader;
    const SoundLevels &heard = GetMapper().state.sound;
    const bool showsClock = GetShaderTraits(number).isClock && !sound;
    // The clock gets whole seconds since midnight, 3600 at one o'clock at night. With sound on it
    // runs on the effect's time like the others.
    return {number,
            CShaderPlan::FileOf(number),
            showsClock ? float(QTime::currentTime().msecsSinceStartOfDay() / 1000) : float(time),
            float(size) / 100,
            VectorOf(color1),
            VectorOf(color2),
            sound && heard.valid ? HeardSpectra(heard) : MadeUpSpectra(time)};
}

void CShaderEffect::Order(CGlMailbox &mailbox, const QSize &pictureSize) const {
    mailbox.Post<CShaderPlan>(pictureSize, Inputs());
}

void CShaderEffect::Load(CProjectXml &file) {
    C3DViewEffect::Load(file);
    // An unknown number is replaced for good: the next Save writes the default.
    if (file.ReadInt("VNEType", shaderNumber) && !IsShader(shaderNumber)) {
        shaderNumber = kDefaultShader;
    }
    file.ReadClamped("VNESize", size, 0, 100);
    file.ReadClamped("VNESpeed", speed, 0, 100);
    file.ReadColor("VNEColor", color1);
    file.ReadColor("VNEColor2", color2);
    file.ReadBool("VNESound", sound);
}

void CShaderEffect::Save(CProjectXml &file) const {
    C3DViewEffect::Save(file);
    file.WriteInt("VNEType", shaderNumber);
    file.WriteInt("VNESize", size);
    file.WriteInt("VNESpeed", speed);
    file.WriteColor("VNEColor", color1);
    file.WriteColor("VNEColor2", color2);
    file.WriteBool("VNESound", sound);
}
