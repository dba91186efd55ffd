/*
 * Describes a movement by control points and reads and writes it with the project. Only the
 * description is stored, not the path: CEffectRuntime walks the path and applies start and
 * direction there. A new effect has four corners, 16384 to each side of the middle at 32767.
 */
#include "grelmo/effects/steps/pan_tilt_effect.h"

#include "common/effects/arc_path.h"
#include "grelmo/project/file/project_xml.h"

namespace {

constexpr int kIcon = 143;
constexpr int kMostControls = 1000;
constexpr int kMostPointsPerControl = 10;

}  // namespace

CPanTiltEffect::CPanTiltEffect() : CPresetEffect(PresetKind::PanTilt) {
    shape.controls = {{49151, 32767}, {32767, 49151}, {16383, 32767}, {32767, 16383}};
    shape.pointsPerControl = 4;
}

EffectIcon CPanTiltEffect::Icon() const {
    return {QStringLiteral("Icons_32x32.png"), kIcon};
}

void CPanTiltEffect::Load(CProjectXml &file) {
    CPresetEffect::Load(file);
    file.ReadInt("VNEShapeType", shape.type);
    // Taken without limits, since CEffectRuntime::Generate wraps it into the path.
    file.ReadInt("VNEStart", start);
    file.ReadClamped("VNENbControls", shape.controlCount, 0, kMostControls);
    file.ReadClamped("VNENbPtsPerCtrl", shape.pointsPerControl, 1, kMostPointsPerControl);
    file.ReadBool("VNESens", backwards);
    // The default diamond has to go, or the loaded points would be added to it.
    shape.controls.clear();
    file.ForEachIn("VNEParams", "VNEPanTiltPos", [&] {
        QPoint point;
        file.ReadClamped("VNEPosX", point.rx(), 0, kPanTiltSide);
        file.ReadClamped("VNEPosY", point.ry(), 0, kPanTiltSide);
        if (shape.controls.size() < kMostControls) {
            shape.controls.append(point);
            // The points that were really read overrule the stored count, so the count has to be
            // read before the list. It stands only when the list is empty.
            shape.controlCount = shape.controls.size();
        }
    });
}

void CPanTiltEffect::Save(CProjectXml &file) const {
    CPresetEffect::Save(file);
    file.WriteInt("VNEShapeType", shape.type);
    file.WriteInt("VNEStart", start);
    file.WriteInt("VNENbControls", shape.controlCount);
    file.WriteInt("VNENbPtsPerCtrl", shape.pointsPerControl);
    file.WriteBool("VNESens", backwards);
    file.WriteEffectList("VNEParams", "VNEPanTiltPos", shape.controls.size(), [&](int index) {
        file.WriteInt("VNEPosX", shape.controls[index].x());
        file.WriteInt("VNEPosY", shape.controls[index].y());
    });
}
