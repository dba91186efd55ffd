#pragma once

#include <QWidget>

#include "common/widgets/working_copy.h"
#include "common/windows/profiles/profile_files.h"
#include "common/windows/profiles/profile_host.h"

class C2DTab;
class C3DTab;
class CChannelsPanel;
class CEditedProfile;
class CSymbolTabs;
class QComboBox;
class QLineEdit;
class QPushButton;

/// The desk's profile editor, a page of the dialog for adding fixtures. Every control writes what the user changed
/// into the edited profile at once, and nothing else; the first change makes a profile when none is open.
class CProfileTab : public QWidget, private CProfileHost {
    Q_OBJECT

public:
    CProfileTab(CEditedProfile &edited, QWidget *parent);

    const CProfile &Profile() const override;
    /// Whether the profile may be left. Asks about changes that aren't saved.
    bool MaybeSave();
    /// Makes the profile ready to be patched.
    void CommitEdits();

signals:
    void saved();

private:
    CProfile &ForChange() override;
    void ChannelsChanged(int beams) override;
    ChannelsLook GetChannelsLook() const override;
    CProfileChannelCtrl *NewChannelCtrl(CProfileChannelsWnd &strip) override;

    QWidget *NewToolBar();
    QLayout *NewForm();
    void ShowProfile();

    void New();
    void Open();
    void Import();
    bool Save();

    void SetBeamCount(int count);
    void AssignBeams();

    CEditedProfile &edited;
    const CProfile blank;  // what is shown while none is open
    CProfileFiles files;

    QLineEdit *nameEdit, *countField;
    QComboBox *beamsList;
    QPushButton *assignButton;
    CSymbolTabs *symbols;
    C2DTab *tab2D;
    C3DTab *tab3D;
    CChannelsPanel *channels;
    CWorkingCopy copy{*this, [this] { return files.modified && Profile().GetChannelCount() > 0; },
                      [this] { return Save(); }, [this] { files.modified = false; }};
};
