#pragma once

#include "common/widgets/bars/entry_dlg.h"
#include "common/widgets/dialog_copy.h"
#include "tarvik/model/fixtures/custom_channel.h"

class CColorLabel;
class CSceneTargetsWnd;
class QButtonGroup;
class QCheckBox;
class QComboBox;
class QGroupBox;
class QLabel;
class QLineEdit;
class QSpinBox;

/// Makes or changes a custom channel: its look and range, and the DMX channels or the scenes that it drives.
class CAddChannelDlg : public CEntryDlg {
    Q_OBJECT

public:
    /// Works on a copy; without a channel, on a new one.
    CAddChannelDlg(const CCustomChannel *channel, QWidget *parent);

    /// What the dialog shows.
    CCustomChannel GetChannel();

    /// Stays open where channels can't be read.
    void accept() override;

private:
    QLayout *NewLookGrid();
    QLayout *NewTypeGrid();
    QLayout *NewChannelsGrid();
    void OnTypeChosen(int type);
    void ShowType();
    void ResetRange();
    int HighestLevel() const;
    void SetPicture(const QString &path);
    void BrowsePicture();
    bool CanReadChannels();  ///< or says what it can't read
    void StoreChannels();
    void ShowChannels(int universe);
    void ShowHelp();

    CCustomChannel edited;
    int shownUniverse = 0;
    QLabel *picture;
    QLineEdit *nameEdit, *channelsEdit;
    CColorLabel *swatch;
    QSpinBox *minimumBox, *maximumBox;
    QCheckBox *noOverDimming;
    CSceneTargetsWnd *scenes;
    QGroupBox *channelsGroup = nullptr, *scenesGroup = nullptr;
    CFieldsCopy copy{*this};
};
