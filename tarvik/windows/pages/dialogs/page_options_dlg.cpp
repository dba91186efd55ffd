/*
 * Edits the options of a page through the references in PageOptions. The fields hold their own
 * values until accept writes them back, so cancelling leaves name and picture settings as they
 * were. The triggers button is handed the trigger set itself and works outside that scheme.
 */
#include "tarvik/windows/pages/dialogs/page_options_dlg.h"

#include <QCheckBox>
#include <QComboBox>
#include <QGridLayout>
#include <QLabel>
#include <QVBoxLayout>

#include "common/base/texts.h"
#include "tarvik/widgets/picture_cache.h"
#include "tarvik/windows/option_fields.h"

namespace {

// Outlives the single dialog, so each one hands the same string to its path edit.
QString pictureFolder;

}  // namespace

CPageOptionsDlg::CPageOptionsDlg(const PageOptions &options, QWidget *parent)
    : CEntryDlg(Translate(Text::Options), parent),
      options(options),
      pictureBox(new QCheckBox(Translate(Text::Image))),
      modeBox(NewPictureModeBox(options.displayMode)),
      pathEdit(new CPicturePathEdit(options.picture, Translate(Text::Images), pictureFolder)) {
    pictureBox->setChecked(options.drawPicture);

    auto *grid = new QGridLayout;
    // Without a name, row 0 stays empty and nameEdit stays null, which accept relies on.
    if (options.name) {
        nameEdit = new QLineEdit(*options.name);
        nameEdit->selectAll();
        grid->addWidget(new QLabel(Translate(Text::Name) + " :"), 0, 0);
        grid->addWidget(nameEdit, 0, 1);
    }
    grid->addWidget(new QLabel(Translate(Text::Triggers) + " :"), 1, 0);
    grid->addWidget(NewTriggersButton(options.triggers), 1, 1);
    grid->addWidget(pictureBox, 2, 0);
    grid->addWidget(pathEdit, 2, 1);
    grid->addWidget(modeBox, 3, 1);
    Content().addLayout(grid);
    Content().addStretch();

    connect(pictureBox, &QCheckBox::toggled, this, &CPageOptionsDlg::EnablePicture);
    // The box was set before the connection existed, so the first state has to be applied by hand.
    EnablePicture(options.drawPicture);
}

void CPageOptionsDlg::EnablePicture(bool on) {
    pathEdit->setEnabled(on);
    modeBox->setEnabled(on);
}

void CPageOptionsDlg::accept() {
    if (nameEdit) {
        *options.name = nameEdit->text();
    }
    options.picture = pathEdit->Path();
    options.displayMode = modeBox->currentIndex();
    options.drawPicture = pictureBox->isChecked();  // also while the disk with the picture is away
    // Comes after the new path is stored, so it applies to the picture just chosen and not to the
    // previous one.
    ForgetPicture(options.picture);
    CEntryDlg::accept();
}
