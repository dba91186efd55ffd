#pragma once

#include <QtCore/QString>
#include <QtCore/QVector>
#include <functional>
#include <optional>

#include "tarvik/model/forward.h"

/// How one change of the selected fixtures reaches every place that it may have to go to.
struct SelectionEdit {
    QVector<CFixture *> fixtures;                        // CSelection::Fixtures, or some of them
    std::function<void(CFixture &, EditLayer)> toLayer;  // the mask, the edited scene or the live levels
    std::function<void(CEffectScene &, CFixture &)> toEffectScene;
    std::function<void(CStepRenderer &, CScene &)> toStep;  // once for each selected step of the edited scene; or empty
    int undoKind = 0;                                       // UndoKind
    QString undoName;
    bool refreshesOutput = true;  // else the next tick shows it
};

/// What the preset controls show of the edit. The numbers are those that they know.
enum class EditState { Recording = 0, Refused = 1, Live = 3 };

/// Decides where a level that was set by hand goes: into the mask that is being edited, into the scene that is being
/// edited (and recorded), or into the live levels.
class CEditLevels {
public:
    explicit CEditLevels(CShow &show) : show(show) {}
    Q_DISABLE_COPY(CEditLevels)

    EditLayer Target() const;
    bool CanRecordIntoScene() const;  // the edited scene takes what is set, since it doesn't play
    bool TakesSteps() const;          // and its selected steps do

    /// The whole way of an edit of the selected fixtures. Nothing happens while another edit runs (CShow::editBusy).
    void Apply(const SelectionEdit &edit);
    /// All edits of one deed are one undo entry, with the kind and the name of the first.
    void AsOneDeed(const std::function<void()> &edits);
    /// In the selected steps, if they take what is set. After the last one: StepsChanged.
    void SetStepLevel(CFixture &fixture, int offset, quint8 level);
    /// After the steps were changed in another way; nothing happens unless they take what is set.
    void StepsChanged(int undoKind, const QString &undoName);

    void SetChannelLevel(int universe, int address, quint8 level);
    void SetFixtureChannelLevel(CFixture &fixture, const CProfileChannel &channel, quint8 level, quint8 fine);

    // One channel joins the present edit or leaves it. After the last one: FinishRecording.
    void RecordFixtureChannel(CFixture &fixture, int offset, quint8 level);
    void ReleaseFixtureChannel(CFixture &fixture, int offset);
    void ReleaseChannel(int universe, int address);
    void ReleaseFixtureChannelPair(CFixture &fixture, int index);  // with its fine channel
    void FinishRecording(const QString &undoName = QStringLiteral("Release Channel(s)"));

    void ReleaseChannelOfSelection(const CProfileChannel &channel);
    void ReleaseSameChannels(const CProfileChannel &like, bool matchOrdinal);

    // Plain writes, which mark the channel in the layer. Channels that don't exist are left out.
    void SetLevel(EditLayer layer, int universe, int address, quint8 level);
    void SetSceneEditLevel(int universe, int address, quint8 level) {
        SetLevel(EditLayer::Scene, universe, address, level);
    }
    void SetLiveLevel(int universe, int address, quint8 level) { SetLevel(EditLayer::Live, universe, address, level); }
    void ReleaseLiveLevel(int universe, int address);

    void ReloadEditLevels(bool full);  // the edit layer from the edited scene
    void UpdateEditLevels(bool full);  // the same, unless an edit runs
    void LoadEffectSceneLevels();      // the stored levels of an edited effect scene
    EditState GetEditState() const;
    void RefreshChannelStates();

private:
    struct Deed {
        int undoKind = 0;  // 0 until something was edited
        QString undoName;
    };

    void EditSteps(const std::function<void(CStepRenderer &, CScene &)> &change, int undoKind, const QString &undoName);
    void FinishLevelEdit();
    void Release(int universe, int address, const std::function<void(CScene &, CEffectScene *)> &fromScene);

    CShow &show;
    std::optional<Deed> deed;  // while AsOneDeed runs
};
