/*
 * Holds what the preset effects share: finding the selected fixtures, creating an effect from its
 * stored kind, the common attributes, and cutting a cycle into steps. Fixtures come out in patch
 * order for each matrix, which later sets their order in the lag from fixture to fixture.
 */
#include "grelmo/effects/steps/preset_effect.h"

#include "grelmo/effects/steps/curve_effect.h"
#include "grelmo/effects/steps/pan_tilt_effect.h"
#include "grelmo/project/file/project_xml.h"
#include "grelmo/project/layout/matrix_layout.h"

PresetFixtures FixturesInSelection(const CMatrixSelection &selection, const CMatrixLayout &layout) {
    std::vector<AreaParts> partsOf(size_t(layout.matrices.Count()));
    for (const AreaParts &area : selection.areaLists) {
        for (const CMatrixArea &part : area) {
            // A selection may name matrices that the layout does not have; those parts are
            // dropped.
            if (layout.matrices.IsValid(part.matrix)) {
                partsOf[size_t(part.matrix)].push_back(part);
            }
        }
    }
    PresetFixtures fixtures(layout.matrices.Count());
    for (int index = 0; index < fixtures.size(); ++index) {
        const AreaParts &parts = partsOf[size_t(index)];
        QVector<PresetFixture> &found = fixtures[index];
        for (const PatchEntry &entry : layout.matrices.At(index)->patch) {
            // A fixture of several beams has an entry for each.
            const bool isKnown =
                !found.isEmpty() && found.last().universe == entry.universe && found.last().address == entry.address;
            if (!isKnown &&
                std::any_of(parts.begin(), parts.end(), [&](auto &part) { return part.Contains(entry.x, entry.y); })) {
                found.append({entry.universe, entry.address});
            }
        }
    }
    return fixtures;
}

std::unique_ptr<CPresetEffect> CPresetEffect::Make(PresetKind kind) {
    if (kind == PresetKind::Curve) {
        return std::make_unique<CCurveEffect>();
    }
    return kind == PresetKind::PanTilt ? std::make_unique<CPanTiltEffect>() : nullptr;
}

void CPresetEffect::Load(CProjectXml &file) {
    file.ReadInt("VNESId", id);
    file.ReadClamped("VNELen", length, 0, kLongestStepMs);
    file.ReadInt("VNEPhi", phi);
}

void CPresetEffect::Save(CProjectXml &file) const {
    if (id >= 0) {
        file.WriteInt("VNESId", id);
    }
    file.WriteInt("VNELen", length);
    file.WriteInt("VNEPhi", phi);
}

StepDivision StepDivision::Of(int lengthMs, int wanted) {
    // The limit gives every step at least one grid unit, and 0 is caught before it would divide.
    const int count = std::min(wanted, lengthMs / kStepGridMs);
    if (count <= 0) {
        return {};
    }
    // 1000 ms in 7 steps: 142 is cut to 120, and the remaining 160 ms make 4 steps one unit
    // longer, 4 * 160 + 3 * 120 = 1000. A rest below one unit is lost.
    const int stepMs = lengthMs / count / kStepGridMs * kStepGridMs;
    return {count, stepMs, (lengthMs - stepMs * count) / kStepGridMs};
}
