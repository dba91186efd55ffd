/*
 * Moves a curve's settings between the entry and the attributes of the current element. Read
 * leaves all samples 0, so they must be generated again afterwards.
 */
#include "common/effects/curve_entry.h"

#include <cmath>

#include "common/files/vn_file.h"

void CurveEntry::Read(CVNFile &file, const CurveEntry *previous) {
    *this = {};
    // The reset above comes first, so `previous` must not point to this entry, or its values would
    // be lost. Attributes found below override those taken over here.
    if (previous) {
        ratio = previous->ratio;
        active = previous->active;
        channelType = previous->channelType;
        channelNumber = previous->channelNumber;
    }
    file.ReadInt("VNEType", shape);
    file.ReadInt("VNEPhi", phi);
    file.ReadInt("VNEOffset2", spread);
    file.ReadInt("VNEDirection", direction);
    file.ReadInt("VNEAmpli", amplitude);
    file.ReadInt("VNEPHase", phase);
    file.ReadInt("VNEOffset", offset);
    file.ReadInt("VNEFade", fade);
    int hundredths = 0;
    if (file.ReadInt("VNERatio", hundredths)) {
        ratio = float(hundredths) / 100;
    }
    file.ReadBool("VNEFine", fine);
    file.ReadBool("VNEActivChan", active);
    file.ReadInt("VNEChanType", channelType);
    file.ReadByte("VNEChanNum", channelNumber);
}

void CurveEntry::Write(CVNFile &file, bool withDirection) const {
    file.WriteInt("VNEType", shape);
    file.WriteInt("VNEPhi", phi);
    file.WriteInt("VNEOffset2", spread);
    // An element written without it reads back as direction 0.
    if (withDirection) {
        file.WriteInt("VNEDirection", direction);
    }
    file.WriteInt("VNEAmpli", amplitude);
    file.WriteInt("VNEPHase", phase);
    file.WriteInt("VNEOffset", offset);
    file.WriteInt("VNEFade", fade);
    // Rounds to the nearest hundredth: 5.127 is stored as 513 and comes back as 5.13.
    file.WriteInt("VNERatio", int(std::lround(ratio * 100)));
    file.WriteBool("VNEFine", fine);
    file.WriteBool("VNEActivChan", active);
    file.WriteInt("VNEChanType", channelType);
    file.WriteByte("VNEChanNum", channelNumber);
}
