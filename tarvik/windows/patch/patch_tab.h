#pragma once

#include <QWidget>

#include "common/base/texts.h"
#include "tarvik/document/patching/patch_selection.h"
#include "tarvik/windows/patch/patch_commands.h"

class CDipSwitchCtrl;
class CEditedProfile;
class CPatchWnd;
class QComboBox;
class QLabel;
class QPushButton;
class QSpinBox;
class QTabBar;

/// The page on which fixtures are patched: the profile, the place and the number at the left, the universes and what
/// can be done to their fixtures at the right.
class CPatchTab : public QWidget {
    Q_OBJECT

public:
    CPatchTab(CPatchCopy &patch, CEditedProfile &edited, QWidget *parent = nullptr);

    /// The user is back from the editor: profiles and their files may have changed.
    void Resume();
    /// The editor has saved its profile: offers it to the fixtures that come from that file.
    void AskUpdateProfiles();
    /// What is being moved goes back.
    void DropGesture();
    void Retranslate();

signals:
    void editorWanted(const CFixtureProfileData &profile);  // of a fixture

private:
    enum Action {
        kCopy,
        kPaste,
        kRename,
        kRemove,
        kImport,
        kUpdate,
        kEditMatrix,
        kInvertPan,
        kInvertTilt,
        kActionCount
    };

    QLayout *NewForm();
    QWidget *NewToolBar();
    void ConnectControls();
    void ShowMenu(const QPoint &onScreen);

    int ChosenPosition() const;  // -1 when no channel is free
    void OnPatch();
    void OnUniverseChanged(int universe);
    void Refresh(bool selectFirst = false);
    void UpdateRanges();
    void UpdateActions();

    CPatchCopy &patch;
    CPatchSelection selection{patch};
    CProfileChooser *chooser;
    CPatchCommands commands;

    QComboBox *universeList, *channelList;
    QSpinBox *offsetBox, *countBox;
    QPushButton *matrixButton, *patchButton;
    std::vector<std::pair<QLabel *, Text>> labels;
    std::array<QAction *, kActionCount> actions{};
    CDipSwitchCtrl *dipSwitch;
    QTabBar *universeTabs;
    CPatchWnd *view;
};
