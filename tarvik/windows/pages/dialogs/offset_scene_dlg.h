#pragma once

#include <array>

#include "common/widgets/bars/entry_dlg.h"
#include "tarvik/model/scenes/scene_levels.h"

class QComboBox;
class QLabel;

/// Whose levels a copy of a scene takes, and to which channels they go. Proposes the fixtures of the scene and those
/// that are selected, wherever they lie; the user may give DMX ranges instead. Both are whole once it is accepted.
class COffsetSceneDlg : public CEntryDlg {
    Q_OBJECT

public:
    COffsetSceneDlg(const CScene &scene, QWidget *parent);

    const CScene &Scene() const { return scene; }
    ChannelRanges Source() const { return source.Ranges(); }
    ChannelRanges Target() const { return target.Ranges(); }

    void FillTarget();  // with the selected fixtures
    void accept() override;

private:
    enum Field { StartUniverse, StartAddress, EndUniverse, EndAddress };
    struct Side {
        std::array<QComboBox *, 4> lists;
        QLabel *fixtureCount = nullptr;  // of those that are selected
        ChannelRanges fixtures;          // in the order of their channels
        ChannelRange shown;              // from the first to the last of them

        ChannelRange Range() const;
        bool IsOfFixtures() const { return !fixtures.empty() && Range() == shown; }
        ChannelRanges Ranges() const { return IsOfFixtures() ? fixtures : ChannelRanges{Range()}; }
        bool IsValid() const;
    };

    void AddSide(Side &side, const QString &title);
    static void Show(Side &side, const QVector<const CFixture *> &fixtures);
    static void ShowCount(const Side &side);

    const CScene &scene;
    Side source, target;
};
