#pragma once

#include "common/widgets/bars/entry_dlg.h"
#include "common/widgets/working_copy.h"
#include "common/windows/profiles/profile_files.h"
#include "common/windows/profiles/profile_host.h"

class CBeamsView;
class CChannelsPanel;
class QComboBox;
class QLineEdit;
class QRadioButton;

/// Where the user builds a fixture profile: a standard one with a number of beams, or a matrix of RGB cells.
class CEditProfileDlg : public CEntryDlg, private CProfileHost {
public:
    /// Waits for the user. Gives the file of the profile that he confirmed; empty when there is none.
    static QString Run(QWidget *parent);

    explicit CEditProfileDlg(QWidget *parent = nullptr);

    const CProfile &Profile() const override { return profile; }
    /// Saves first; the dialog stays open when that fails or is cancelled.
    void accept() override;

private:
    CProfile &ForChange() override;
    void ChannelsChanged(int beams) override;
    ChannelsLook GetChannelsLook() const override;
    CProfileChannelCtrl *NewChannelCtrl(CProfileChannelsWnd &strip) override;

    QLayout *NewForm();
    QWidget *NewToolBar();

    void New(bool matrix);
    void Open();
    bool Save();
    bool MaybeSave();
    bool IsChanged() const { return files.modified && profile.GetChannelCount() > 0; }
    bool Keep();
    void ShowProfile();
    void ShowKind();

    void SetBeamCount(int count);
    void SetMatrixSize(int columns, int rows);

    CProfile profile;
    CProfileFiles files;
    bool hasFile = false;  // the profile was read from a file, or written to one

    QLineEdit *nameEdit, *countField;
    QRadioButton *standardRadio, *matrixRadio;
    QComboBox *beamsList, *columnsList, *rowsList;
    CBeamsView *beamsView;
    CChannelsPanel *channels;
    CWorkingCopy copy{*this, [this] { return IsChanged(); }, [this] { return Keep(); }};
};
