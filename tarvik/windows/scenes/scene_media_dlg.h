#pragma once

#include "common/widgets/bars/entry_dlg.h"
#include "common/widgets/dialog_copy.h"
#include "tarvik/model/forward.h"

class CButtonSizeBox;
class CPicturePathEdit;
class QCheckBox;

/// The sound that a scene plays and the look of its button. Ok writes them into the scene.
class CSceneMediaDlg : public CEntryDlg {
public:
    CSceneMediaDlg(CScene &scene, QWidget *parent);

    void accept() override;

private:
    CScene &scene;
    QCheckBox *playSound, *displayInfo, *defaultPicture;
    CPicturePathEdit *sound, *picture;
    CButtonSizeBox *buttonSize;
    CFieldsCopy copy{*this};
};
