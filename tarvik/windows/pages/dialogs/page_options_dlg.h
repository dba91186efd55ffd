#pragma once

#include <QLineEdit>

#include "common/widgets/bars/entry_dlg.h"
#include "common/widgets/dialog_copy.h"
#include "tarvik/model/forward.h"

class CPicturePathEdit;
class QCheckBox;
class QComboBox;

/// What the user sets for a page, or for the view of all effect scenes, which has no name.
struct PageOptions {
    QString *name;
    CTriggerSet &triggers;
    QString &picture;
    int &displayMode;
    bool &drawPicture;
};

/// Name, triggers and background picture of a page. Triggers are changed at once, all else when it is accepted.
class CPageOptionsDlg : public CEntryDlg {
    Q_OBJECT

public:
    CPageOptionsDlg(const PageOptions &options, QWidget *parent);

    void accept() override;

private:
    void EnablePicture(bool on);

    const PageOptions options;
    QLineEdit *nameEdit = nullptr;
    QCheckBox *pictureBox;
    QComboBox *modeBox;
    CPicturePathEdit *pathEdit;
    CFieldsCopy copy{*this};
};
