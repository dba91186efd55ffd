#pragma once

#include <QtCore/QSet>
#include <QtCore/QString>

#include "tarvik/model/forward.h"

struct FixtureSetup;

/// Fixtures and matrices, and the tables that say which of them owns a DMX channel. After a change: CShow::UpdatePatch.
class CPatch {
public:
    explicit CPatch(CShow &show) : show(show) {}
    Q_DISABLE_COPY(CPatch)

    // Both lie alike in all groups at first.
    CFixture &AddFixture(const FixtureSetup &setup, const GroupLayout &layout);
    CMatrix &AddMatrix(CFixtureProfileData *profile, int id, int columns, int rows, const GroupLayout &layout);
    int NextFreeMatrixId() const;
    void RemoveMatrix(CMatrix &matrix);

    void SetInversion(CFixture &fixture, bool pan, bool tilt);
    /// With as many channels as the former one; the show owns it.
    void ChangeProfile(CFixture &fixture, CFixtureProfileData &profile);

    /// False while one of them plays or an effect is edited.
    bool CanChangeFixtures(const QVector<CFixture *> &fixtures) const;
    /// Deletes the fixtures. `fromMatrices`: cells leave their matrix; `unlinkEffects`: effects in scenes let them go.
    void DeleteFixtures(const QVector<CFixture *> &fixtures, bool fromMatrices, bool unlinkEffects);

    /// The record that stands for one DMX channel; made on demand, null for a channel that doesn't exist.
    CFixture *GetChannelFixture(int universe, int address);
    /// The fixture that is patched on the channel, else that record.
    CFixture *GetOwner(int universe, int address);
    int GetUniverseEnd(int universe) const;  // first address after the patched fixtures
    bool IsAddressFree(int universe, int address) const;
    /// Scenes, masks, faders, triggers and levels set by hand follow fixtures that moved.
    void RepatchScenes(const std::vector<ChannelMove> &moves);
    /// Scenes that hold levels of single channels give them to these fixtures, which are new there.
    void AbsorbChannelLevels(const QVector<CFixture *> &fixtures);

    void UpdateUsedUniverses();
    void InitSaDimmerMarks();
    void ChooseSaDimmerMarks(const Layer &marks);  // the user's own; they stay when the patch changes
    void BuildAddressTables();
    QString NewProfileName() const;

private:
    void ForgetOutsidePages(const QSet<const CFixture *> &leaving);  // what the clipboard and effects remember of them

    CShow &show;
};
