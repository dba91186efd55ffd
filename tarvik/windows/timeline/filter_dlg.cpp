/*
 * Shows a check box and the filter's fields, filled from a media block, and writes them back when
 * StoreIn is called. Until then the media stays as it was, so a cancelled dialog needs no undoing.
 */
#include "tarvik/windows/timeline/filter_dlg.h"

#include "common/widgets/form.h"
#include "common/widgets/numbers/number_box.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

CFilterFields::NumberField NewFrequencyField(QWidget *parent) {
    auto *box = new CNumberBox(parent);
    return {box, box};
}

CFilterFields::Look FieldsLook() {
    return {false,
            {CSkinManager::Picture(Icon48::HighPass), CSkinManager::Picture(Icon48::BandPass),
             CSkinManager::Picture(Icon48::LowPass)},
            NewFrequencyField};
}

}  // namespace

CFilterDlg::CFilterDlg(const TimeMedia &media, QWidget *parent)
    : CEntryDlg(Translate(Text::Filter), parent),
      apply(Form::CheckBox(Text::Apply, media.filter)),
      fields(new CFilterFields(media, FieldsLook(), this)) {
    Content().addWidget(apply);
    Content().addWidget(fields);
    Content().addStretch();
    // `toggled` comes on a change, so the first state has to be set here.
    fields->setEnabled(media.filter);
    connect(apply, &QCheckBox::toggled, fields, &QWidget::setEnabled);
}

void CFilterDlg::StoreIn(TimeMedia &media) const {
    media.filter = apply->isChecked();
    // Stored even when the filter is off, so the values aren't lost.
    fields->Filter().StoreIn(media);
}
