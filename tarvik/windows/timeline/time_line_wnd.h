#pragma once

#include <optional>

#include "common/windows/timeline/time_line_pane.h"
#include "tarvik/windows/time_line_window.h"
#include "tarvik/windows/timeline/desk_time_line_host.h"
#include "tarvik/windows/timeline/marker_links.h"
#include "tarvik/windows/timeline/scene_blocks.h"
#include "tarvik/windows/timeline/time_line_skin.h"

class CVNTabsWnd;

/// The time lines of the show: a tab for each, and one pane that shows and plays the current one. What the pane holds
/// is written back into the show when the tab is left, and before the show is saved.
class CTimeLineWnd : public QWidget, public CTimeLineWindow {
    Q_OBJECT

public:
    explicit CTimeLineWnd(QWidget *mainWindow = nullptr);

    CTimeLinePane &Pane() { return pane; }
    void AddTimeLine();

    bool IsPlaying() const override { return pane.parts.transport.IsPlaying(); }
    void StopPlaying() override { pane.parts.transport.StopPlaying(); }
    void Pause(bool pause) override;
    void GoTo(int ms) override;
    void GoToMarker(CTimeMarker &marker) override;
    void AdvanceTime(int ms, bool isTimeCode) override { pane.parts.transport.AdvanceTime(ms, isTimeCode); }
    void OnRemoteCommand(const SpTimeLine &command) override { pane.outside.OnRemoteCommand(command); }

    QStringList SceneLineNames() const override;
    void AddSceneBlock(CPage &page, CScene &scene, int sceneLine) override;
    QString UsesOf(const QVector<CScene *> &scenes) override;
    QVector<CTimeMarker *> Markers() const override;
    void TriggersEdited(const CTriggerSet &triggers) override;

    void SetVolume(int percent) override { pane.parts.media.SetVolume(percent); }
    void SetAudioDevice(const QAudioDeviceInfo &device) override { pane.parts.media.SetAudioDevice(device); }
    void SetLock(bool release) override;

    // What the desk tells
    void ShowClosing() override;
    void ShowLoaded() override;
    void StoreView() override;
    void LanguageChanged() override { pane.Retranslate(); }
    void OptionsChanged() override;
    void FireTrigger(const TriggerEvent &event) override;
    void SceneStarted(CPage &page, CScene &scene) override;
    void SceneEnding(CPage &page, CScene &scene) override;
    void EditModeChanged(bool on) override;
    void SceneRenamed(CScene &scene) override;
    void SceneGone(CScene &scene) override;
    QString WhyNotEdited(const CScene &scene) const override;

signals:
    /// The receiver imports within the call.
    void importWanted(const QString &path, bool append);

private:
    void LoadTimeLine(int index);
    void StoreTimeLine();
    bool MayLeaveTimeLine();
    std::optional<bool> AskToAppend();
    void Import();
    void FollowScene(const CScene &scene, CScene *now);
    QVector<CTimeLine *> SceneLines() const;

    void OnStateChanged();
    void OnTabAdded();
    void OnTabChanged(int tab);
    void OnTabClosed(int tab);
    void OnTabDropped(int from, int to);
    void OnTabDoubleClicked(int tab);

    CDeskTimeLineHost host;
    CSceneBlocks blocks;
    CTimeLineSkin skin;
    CTimeLinePane pane{host, blocks, skin, this};
    CMarkerLinks markerLinks{pane.parts};
    CVNTabsWnd *tabs;
    bool isLoaded = false;    // the pane holds the current time line of the show
    bool wasLocked = false;   // by the user lock
    bool haltsLight = false;  // by a trigger button
    QString importFolder = QStringLiteral("Projects");
};
