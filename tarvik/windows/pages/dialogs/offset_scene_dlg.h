#pragma once

#include <array>

#include "common/widgets/bars/entry_dlg.h"
#include "tarvik/model/scenes/scene_levels.h"

class QComboBox;

/// Two DMX ranges: whose levels a copy of a scene takes, and to which channels they go. Proposes the fixtures of the
/// scene and those that are selected. Both ranges are whole once it is accepted.
class COffsetSceneDlg : public CEntryDlg {
    Q_OBJECT

public:
    COffsetSceneDlg(const CScene &scene, QWidget *parent);

    const CScene &Scene() const { return scene; }
    ChannelRange Source() const { return Range(source); }
    ChannelRange Target() const { return Range(target); }

    void FillTarget();  // with the selected fixtures
    void accept() override;

private:
    enum Field { StartUniverse, StartAddress, EndUniverse, EndAddress };
    using Lists = std::array<QComboBox *, 4>;

    Lists AddRange(const QString &title);
    void FillSource();
    static void Show(const Lists &lists, const QVector<const CFixture *> &fixtures);
    static ChannelRange Range(const Lists &lists);
    static bool IsValid(const Lists &lists);

    const CScene &scene;
    Lists source, target;
};
