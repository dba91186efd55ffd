#pragma once

#include "common/effects/curve_entry.h"
#include "grelmo/effects/steps/preset_effect.h"

struct ProfileTables;

/// Lets channels of the fixtures follow periodic curves.
class CCurveEffect : public CPresetEffect {
public:
    CCurveEffect() : CPresetEffect(PresetKind::Curve) {}

    std::unique_ptr<CPresetEffect> Clone() const override { return std::make_unique<CCurveEffect>(*this); }
    EffectIcon Icon() const override;
    QString Name() const override { return QStringLiteral("Curve"); }
    void Load(CProjectXml &file) override;
    void Save(CProjectXml &file) const override;

    bool HasActiveEntry() const;
    /// Replaces the entries by one for each channel: all reds, all greens, all blues, the whites; pans, tilts; the
    /// rest in their order.
    void BuildFromProfile(const ProfileTables &profile);

    QVector<CurveEntry> entries;
    int intensity = 100;  ///< percent

    // What BuildFromProfile offers. Channels that show pixels are of no use.
    bool withColors = false;
    bool withDimmers = false;

    // Of the editor; not saved.
    QVector<int> selectedEntries{0};
    std::array<bool, 6> groupTicked{};
    std::array<bool, 6> groupFolded{true, true, true, true, true, true};
};
