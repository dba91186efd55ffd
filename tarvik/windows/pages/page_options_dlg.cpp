/*
 * Edits the name, triggers and background picture of a page or of something else with the same
 * options. The constructor fills the widgets from the options it gets. Triggers are edited at once
 * in a dialogue of their own, while the other values are written back in accept, so cancelling
 * leaves those as they were.
 */
#include "tarvik/windows/pages/page_options_dlg.h"

#include <QCheckBox>
#include <QComboBox>
#include <QGridLayout>
#include <QImageReader>
#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>

#include "common/base/texts.h"
#include "common/triggers/trigger_set.h"
#include "common/widgets/modal_boxes.h"
#include "tarvik/widgets/picture_cache.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/main_wnd.h"

CPageOptionsDlg::CPageOptionsDlg(const PageOptions &options, QWidget *parent)
    : CEntryDlg(Translate(Text::Options), parent),
      options(options),
      triggersButton(new QPushButton(options.triggers.GetText())),
      browseButton(new QPushButton(QStringLiteral("..."))),
      pictureBox(new QCheckBox(Translate(Text::Image))),
      modeBox(new QComboBox),
      pathEdit(new QLineEdit(options.picture)) {
    // The position in the box is the stored display mode: 0 stretches, 1 keeps the proportions, 2
    // centres. CPageWnd draws by the same numbers, so new modes belong at the end.
    for (const auto &[text, icon] : {std::pair(Text::Stretch, Icon16::Stretch), std::pair(Text::Adjust, Icon16::Adjust),
                                     std::pair(Text::Center, Icon16::Center)}) {
        modeBox->addItem(CSkinManager::Picture(icon), Translate(text));
    }
    modeBox->setCurrentIndex(options.displayMode);
    modeBox->setFixedHeight(22);
    browseButton->setFixedSize(26, 22);
    // In a dialog Qt makes push buttons auto-default, and Enter could press this one instead of
    // accepting.
    browseButton->setAutoDefault(false);
    triggersButton->setAutoDefault(false);
    pathEdit->setMinimumWidth(220);
    pictureBox->setChecked(options.drawPicture);

    auto *grid = new QGridLayout;
    // Where no name is given there is no name row, and accept finds no field to read.
    if (options.name) {
        nameEdit = new QLineEdit(*options.name);
        grid->addWidget(new QLabel(Translate(Text::Name) + " :"), 0, 0);
        grid->addWidget(nameEdit, 0, 1);
    }
    grid->addWidget(new QLabel(Translate(Text::Triggers) + " :"), 1, 0);
    grid->addWidget(triggersButton, 1, 1);
    auto *path = new QHBoxLayout;
    path->setSpacing(0);
    path->addWidget(browseButton);
    path->addWidget(pathEdit);
    grid->addWidget(pictureBox, 2, 0);
    grid->addLayout(path, 2, 1);
    grid->addWidget(modeBox, 3, 1);
    Content().addLayout(grid);
    Content().addStretch();

    connect(triggersButton, &QPushButton::pressed, this, &CPageOptionsDlg::EditTriggers);
    connect(browseButton, &QPushButton::pressed, this, &CPageOptionsDlg::Browse);
    connect(pictureBox, &QCheckBox::toggled, this, &CPageOptionsDlg::EnablePicture);
    // The box was ticked before the connection was made, so the signal hasn't told the fields yet.
    EnablePicture(options.drawPicture);
}

void CPageOptionsDlg::EditTriggers() {
    // The new triggers are in the options as soon as their dialogue is accepted; the button merely
    // shows them.
    if (GetMainWnd().Triggers().EditTrigger(options.triggers, this)) {
        triggersButton->setText(options.triggers.GetText());
    }
}

void CPageOptionsDlg::Browse() {
    // Static, so it lasts beyond this dialogue and is shared by all of them.
    static QString folder;
    const QString path =
        AskOpenFile(this, QStringLiteral("Images"), folder, QStringLiteral("Images (*.jpg *.bmp *.png)"));
    if (!path.isEmpty()) {
        pathEdit->setText(path);
    }
}

void CPageOptionsDlg::EnablePicture(bool on) {
    browseButton->setEnabled(on);
    pathEdit->setEnabled(on);
    modeBox->setEnabled(on);
}

void CPageOptionsDlg::accept() {
    // The name is written through the pointer, which is there whenever the field is.
    if (nameEdit) {
        *options.name = nameEdit->text();
    }
    options.picture = pathEdit->text();
    options.displayMode = modeBox->currentIndex();
    // A ticked box counts only with a file that Qt can read as an image. With a mistyped path the
    // picture is switched off, but the path is kept for the next time.
    options.drawPicture = pictureBox->isChecked() && QImageReader(options.picture).canRead();
    // Any picture held under this path is dropped, so that a file changed on disk under the same
    // name is read again.
    ForgetPicture(options.picture);
    CEntryDlg::accept();
}
