/*
 * Stores the path that moving heads follow: a shape type, control points, and the timing and
 * offsets between fixtures. WriteXml puts the settings on the effect's element and the points
 * below it. ReadXml takes them in the same order and appends the points, so it expects a shape
 * without any.
 */
#include "tarvik/effects/kinds/pan_tilt_effect.h"

#include "common/effects/arc_path.h"
#include "common/files/attributes.h"
#include "tarvik/document/effects_file.h"

CPanTiltEffect::CPanTiltEffect() : CEffect(EffectType::PanTilt) {}

QString CPanTiltEffect::Name() const {
    return GetPanTiltShapeName(shape.type);
}

void CPanTiltEffect::ReadXml(CEffectsFile &file) {
    CEffect::ReadXml(file);
    // Without VNEShapeType the shape is of type 0, whatever it was before.
    shape.type = 0;
    file.ReadInt("VNEShapeType", shape.type);
    file.ReadInt("VNEStart", start);
    file.ReadInt("VNENbControls", shape.controlCount);
    file.ReadInt("VNENbPtsPerCtrl", shape.pointsPerControl);
    AttributeReader{file}("VNEFade", pointTime, 0, kLargestNumber);
    AttributeReader{file}("VNEOffsetX", panOffset);
    AttributeReader{file}("VNEOffsetY", tiltOffset);
    file.ReadInt("VNEOffsetRef", offsetReference);
    file.ReadBool("VNESens", backwards);
    if (!file.SelectElement("VNEParams")) {
        return;
    }
    int pan = 0, tilt = 0;  // what a point leaves out repeats the point before it
    for (int i = 0; file.SelectElement("VNEPanTiltPos", i); ++i) {
        file.ReadInt("VNEPosX", pan);
        file.ReadInt("VNEPosY", tilt);
        // The limits apply to the stored point alone. pan and tilt keep the values as read, and a
        // following point that leaves one out repeats it and is limited in the same way.
        shape.controls.append({qBound(0, pan, kPanTiltSide), qBound(0, tilt, kPanTiltSide)});
        file.SelectElement("..");
    }
    file.SelectElement("..");
    // Points that were found outrank VNENbControls: with 8 there and 5 points below, the count
    // becomes 5. If there are none, the number from the file stays.
    if (!shape.controls.isEmpty()) {
        shape.controlCount = shape.controls.size();
    }
}

void CPanTiltEffect::WriteXml(CEffectsFile &file) const {
    CEffect::WriteXml(file);
    file.WriteInt("VNEShapeType", shape.type);
    file.WriteInt("VNEStart", start);
    file.WriteInt("VNENbControls", shape.controlCount);
    file.WriteInt("VNENbPtsPerCtrl", shape.pointsPerControl);
    file.WriteInt("VNEFade", pointTime);
    file.WriteInt("VNEOffsetX", panOffset);
    file.WriteInt("VNEOffsetY", tiltOffset);
    file.WriteInt("VNEOffsetRef", offsetReference);
    file.WriteBool("VNESens", backwards);
    file.AddEffectElement("VNEParams", shape.controlCount);
    for (const QPoint &point : shape.controls) {
        file.AddEffectParam("VNEPanTiltPos");
        file.WriteInt("VNEPosX", point.x());
        file.WriteInt("VNEPosY", point.y());
    }
    file.SelectEffect();
}
