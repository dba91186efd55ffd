#pragma once

#include <QAudioDeviceInfo>
#include <QTimer>
#include <optional>

#include "grelmo/widgets/dock_widget.h"
#include "grelmo/windows/mapper_window.h"
#include "grelmo/windows/time_line_face.h"
#include "grelmo/windows/timeline/time_line_tab.h"

class CTabsWnd;
class QStackedWidget;

/// The time lines of the project, a tab for each in the order of their records. All of them can play; keys, triggers
/// and remote controls reach the one that is shown. They are written back into the project before it is saved.
class CDockTimeLineWnd : public OLDockWidget, public CMapperWindow, public TimeLineFace, public OpenTimeLines {
    Q_OBJECT

public:
    explicit CDockTimeLineWnd(QWidget *parent);
    ~CDockTimeLineWnd() override;

    /// Null while no project is loaded.
    CTimeLineTab *CurrentTab() const;
    /// Null for a number that is no tab.
    CTimeLineTab *Tab(int index) const;
    CTabsWnd &TabBar() const { return *tabBar; }
    void SelectTab(int index);

    bool IsPlaying() const override { return !playing.empty(); }
    bool Holds(PlayItemId item) const override;
    void StopAll();
    /// For time code: the position of the one that has been playing longest, while it runs.
    std::optional<int> LeadingPosition() const;

    void OnTimeCode(int ms) override;
    void OnRemoteCommand(const SpTimeLine &command) override;
    SpTimeLine RemoteState() const override;
    QString UsesOf(const CMatrixScene &scene) override;
    QString UsesOf(const CTransition &transition) override;
    std::vector<Marker> Markers() override;

    void ProjectClosing() override;
    void ProjectLoaded(bool isNew) override;
    void ProjectEdited() override;
    void StoreView() override;
    void LanguageChanged() override;
    void OptionsChanged() override;
    void BoxOpening() override;
    void BoxClosed() override;
    void AdvanceTime(int elapsedMs) override;
    void ProcessTrigger(const TriggerEvent &event) override;
    void SceneState(CMatrixScene &scene, bool on) override;
    void SceneGone(CMatrixScene &scene) override;
    void TransitionGone(CTransition &transition) override;
    void ForEachSelection(const std::function<void(CMatrixSelection &)> &act) override;

signals:
    void importWanted();

private:
    template <class Act>
    void ForEachTab(Act act) const;
    CTimeLinePane *ActivePane() const;
    void AppendTab();
    void TakeAudioOutput();
    void OnStateChanged(CTimeLineTab &tab);
    void OnTabAdded();
    void OnTabClosed(int index);
    void OnTabDropped(int from, int to);
    void OnTabDoubleClicked(int index);

    QStackedWidget *pages;
    CTabsWnd *tabBar;
    std::vector<std::unique_ptr<CTimeLineTab>> tabs;
    std::vector<CTimeLineTab *> playing;  // in the order in which they were started
    QTimer looksTimer;
    bool wasLocked = false;  // by the user lock
    QString audioName;       // of the settings, when `audioOutput` was looked for
    QAudioDeviceInfo audioOutput;
};
