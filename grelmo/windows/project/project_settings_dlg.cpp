/*
 * Builds a form of two check boxes and a pair of radio buttons. The answers are read straight from
 * the widgets, so they follow the form as long as the dialog exists.
 */
#include "grelmo/windows/project/project_settings_dlg.h"

#include <QCheckBox>
#include <QGroupBox>
#include <QRadioButton>

#include "common/widgets/form.h"

namespace {

constexpr int kWidth = 300;

}  // namespace

CProjectSettingsDlg::CProjectSettingsDlg(bool offersDvi, QWidget *parent)
    : CEntryDlg(Translate(Text::New), parent),
      scenes(Form::CheckBox(Text::Scenes)),
      transitions(Form::CheckBox(Text::Transitions)),
      dmx(Form::Radio("DMX")) {
    setMinimumWidth(kWidth);
    // Set even if the output group is hidden below, so that HasDmxOutput() is true when there was
    // no choice.
    dmx->setChecked(true);
    QGroupBox *output = Form::Group(Text::Output, Form::Row({dmx, Form::Radio("DVI")}));
    Content().addWidget(Form::Group(Text::Keep, Form::Row({scenes, transitions})));
    Content().addWidget(output);
    output->setVisible(offersDvi);
}

bool CProjectSettingsDlg::KeepsScenes() const {
    return scenes->isChecked();
}

bool CProjectSettingsDlg::KeepsTransitions() const {
    return transitions->isChecked();
}

bool CProjectSettingsDlg::HasDmxOutput() const {
    return dmx->isChecked();
}
