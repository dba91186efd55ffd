/*
 * Fills the labels and buttons of the help dialog: one fixed page for MIDI, and five for sound,
 * where ShowPage picks text and picture by the page and hides the button that would lead out of
 * the range.
 */
#include "tarvik/windows/live/input_help_dlgs.h"

#include <QLabel>
#include <QPushButton>

#include "common/base/nth.h"
#include "common/base/texts.h"

namespace {

constexpr int kSoundPages = 5;

QPixmap HelpPicture(const QString &name) {
    return QPixmap(":/Tarvik/Images/Help/" + name + ".png");
}

}  // namespace

CMidiHelpDlg::CMidiHelpDlg(QWidget *parent) : CHelpDlg(420, 320, 80, 1, parent) {
    textLabel->setText(TranslateHelp(Help::MidiPorts));
    pictureLabel->setPixmap(HelpPicture(QStringLiteral("Midi/WinHelp1")));
    previousButton->hide();
    nextButton->hide();
}

CSoundHelpDlg::CSoundHelpDlg(QWidget *parent) : CHelpDlg(435, 600, 60, kSoundPages, parent) {
    ShowPage();
}

void CSoundHelpDlg::ShowPage() {
    textLabel->setText(TranslateHelp(Nth(Help::SoundInput, Page())));
    // Pages count from 0 and pictures from 1, so page 4, the last, shows WinHelp5.
    pictureLabel->setPixmap(HelpPicture(QStringLiteral("Sound/WinHelp%1").arg(Page() + 1)));
    previousButton->setVisible(Page() > 0);
    nextButton->setVisible(Page() < kSoundPages - 1);
}
