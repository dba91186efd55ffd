/*
 * Edits the beat and filter settings of a media block directly and emits changed() after each
 * step, so that listeners can follow along. The block is held by reference and has to outlive the
 * dialog. The old settings are copied when the dialog is built, and Cancel writes them back.
 */
#include "grelmo/windows/timeline/bpm_dlg.h"

#include "common/widgets/form.h"
#include "common/windows/timeline/editing/filter_fields.h"
#include "grelmo/widgets/entries/number_entries.h"
#include "grelmo/widgets/skin_manager.h"

namespace {

CFilterFields::NumberField NewFrequencyField(QWidget *parent) {
    auto *field = new CSpinButtonCtrl(0, kHighestFilter, false, parent);
    return {field, field->Box()};
}

CFilterFields::Look FieldsLook() {
    return {true,
            {CSkinManager::Picture(Icon48::HighPass), CSkinManager::Picture(Icon48::BandPass),
             CSkinManager::Picture(Icon48::LowPass)},
            NewFrequencyField};
}

}  // namespace

CBpmDlg::CBpmDlg(TimeMedia &media, QWidget *parent) : CEntryDlg(Translate(Text::Bpm), parent) {
    QCheckBox *const beats = Form::CheckBox(Text::Bpm, media.beats);
    QCheckBox *const filter = Form::CheckBox(Text::Filter, media.filter);
    auto *group = new QGroupBox(this);
    auto *fields = new CFilterFields(media, FieldsLook(), group);
    fields->setEnabled(media.filter);
    Form::Stack(group, {fields});
    Content().addLayout(Form::Row({beats, nullptr, filter, nullptr}));
    Content().addWidget(group, 1);

    connect(beats, &QCheckBox::toggled, this, [this, &media](bool on) {
        media.beats = on;
        emit changed();
    });
    connect(filter, &QCheckBox::toggled, this, [this, &media, fields](bool on) {
        media.filter = on;
        fields->setEnabled(on);
        // Switching the filter on starts from reset frequencies and stores them at once. Switching
        // it off changes only the flag and leaves the stored band alone.
        if (on) {
            fields->ResetFrequencies();
            fields->Filter().StoreIn(media);
        }
        emit changed();
    });
    connect(fields, &CFilterFields::changed, this, [this, &media, fields] {
        fields->Filter().StoreIn(media);
        emit changed();
    });
    // The file's length may have been read meanwhile, and stays.
    connect(this, &QDialog::rejected, this, [this, &media, before = media] {
        std::tie(media.beats, media.filter, media.filterWidth, media.filterShift) =
            std::tie(before.beats, before.filter, before.filterWidth, before.filterShift);
        // Listeners have already acted on the changes, so they are told about the return to the
        // old values too.
        emit changed();
    });
}
