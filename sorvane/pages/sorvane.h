#pragma once

#include <QPointer>
#include <QWidget>

#include "common/base/tick_timer.h"
#include "common/files/settings_keeper.h"
#include "sorvane/link/remote.h"

class QStackedWidget;

namespace sorvane {

class CChannelsTab;
class CColorPickerTab;
class CEditorTab;
class CMenuBar;
class CMessageWnd;
class CParamsTab;
class CScenesTab;

/// The window of the remote controller: one page at a time above the menu. Reads the settings when it is made, and
/// writes them soon after each change.
class Sorvane : public QWidget {
    Q_OBJECT

public:
    /// Its size follows from the height that the screen has for windows.
    Sorvane(const QString &settingsPath, int availableHeight);
    ~Sorvane() override;

    /// Looks for peers, and lets time run.
    void Start();

    CRemote remote;

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void closeEvent(QCloseEvent *event) override;

private:
    void BuildPages();
    void BuildEditors();
    void OnMenuChanged(int menu);
    void OpenMenuPage();
    /// The one that is open, if it holds anything that isn't kept yet.
    CEditorTab *ChangedEditor() const;
    /// Leaves at once, unless an editor with changes is open: then after an answer.
    void AskToKeep(const std::function<void()> &leave);
    void ShowMenuPage();
    void ShowPage(QWidget *page);
    void ConfirmExit();
    void WarnOfRefusal();

    const QString settingsPath;
    CSettingsKeeper keeper;
    CMessageWnd *messages = nullptr;
    std::unique_ptr<QStackedWidget> pages;  ///< they must go before `remote`
    CScenesTab *scenes = nullptr;
    CColorPickerTab *colors = nullptr;
    CChannelsTab *channels = nullptr;
    QWidget *timeLine = nullptr, *device = nullptr;
    CParamsTab *params = nullptr;
    CMenuBar *menuBar = nullptr;
    QPointer<QWidget> refusal;
    int currentArea = 0;  ///< goes along from the scenes to the colours and back
    CTickTimer timer{[this](int elapsedMs) { remote.Advance(elapsedMs); }, CTickClock(CTickClock::NowWithSleep)};
};

}  // namespace sorvane
