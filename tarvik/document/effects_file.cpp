/*
 * Writes effects as nested elements: lists go under the remembered effect and entries under the
 * remembered list, so the outer one must be set first.
 */
#include "tarvik/document/effects_file.h"

#include "tarvik/effects/effect.h"

CEffectsFile::CEffectsFile() : CVNFile(QStringLiteral("2.0")) {}

void CEffectsFile::AddEffect(EffectType type) {
    effect = AddElement("VNEffect");
    WriteInt("VNEType", int(type));
}

void CEffectsFile::AddEffectElement(std::string_view name, int count) {
    list = AddElement(effect, name);
    WriteInt("VNENumber", count);
}

void CEffectsFile::AddEffectParam(std::string_view name) {
    AddElement(list, name);
}
