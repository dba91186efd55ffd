/*
 * Leads through the start, devices and warning pages, one visible at a time, and runs the search
 * between them. SetPages has to come before Start, which already needs the pages. The next button,
 * the Return key and the countdown all end in GoNext, which starts the search or finishes. The
 * result comes back through the devices page's opened signal to OnSearched, which shows the
 * devices, finishes, or turns to the warning page and has the search repeated after a pause.
 * Finish ends the wizard with ok, closeEvent with cancel.
 */
#include "common/windows/devices/wizard_frame.h"

#include <QBoxLayout>
#include <QCheckBox>
#include <QKeyEvent>
#include <QLabel>
#include <QPushButton>
#include <QScreen>

#include "common/base/texts.h"
#include "common/widgets/countdown.h"
#include "common/widgets/program/end_signals.h"
#include "common/widgets/theme_icon.h"
#include "common/windows/devices/wizard_devices_page.h"
#include "common/windows/devices/wizard_warning_wnd.h"

namespace {

constexpr int kButtonSize = 52;
constexpr int kSearchPauseMs = 2000;

}  // namespace

CWizardFrame::CWizardFrame(const Look &look, const WizardSettings &wizardSettings, QWidget *parent)
    : QDialog(parent, Qt::Tool | Qt::WindowStaysOnTopHint | Qt::CustomizeWindowHint),
      settings(wizardSettings),
      pages(new QWidget),
      countdown(new CCountdown),
      hideBox(new QCheckBox),
      versionLabel(
          new QLabel(QStringLiteral("<b>%1</b><br>Version %2").arg(look.programName.toHtmlEscaped(), look.version))),
      helpButton(NewButton(look.help, &CWizardFrame::OpenManual)),
      previousButton(NewButton(look.previous, &CWizardFrame::GoPrevious)),
      nextButton(NewButton(look.next, &CWizardFrame::GoNext)),
      closeButton(NewButton(look.close, &CWizardFrame::TryToClose)) {
    setWindowTitle(look.programName);
    setAutoFillBackground(true);
    QPalette colors = palette();
    colors.setColor(QPalette::Window, look.background);
    setPalette(colors);
    // With a style sheet the texts don't follow the palette.
    setStyleSheet(QStringLiteral("QComboBox { combobox-popup: 0; } QLabel, QCheckBox, QGroupBox { color: %1; }")
                      .arg(look.text.name()));
    setFixedSize(look.size);
    versionLabel->setAlignment(Qt::AlignCenter);

    auto *hideColumn = new QVBoxLayout;
    hideColumn->addStretch();
    hideColumn->addWidget(countdown);
    hideColumn->addWidget(hideBox);
    auto *versionColumn = new QVBoxLayout;
    versionColumn->addStretch();
    versionColumn->addWidget(versionLabel);
    auto *bar = new QHBoxLayout;
    bar->setContentsMargins(10, 10, 10, 10);
    bar->setSpacing(10);
    bar->addLayout(hideColumn);
    bar->addStretch();
    bar->addLayout(versionColumn);
    bar->addStretch();
    const std::pair<QPushButton *, Text> kButtons[] = {{helpButton, Text::Help},
                                                       {previousButton, Text::Previous},
                                                       {nextButton, Text::Next},
                                                       {closeButton, Text::Close}};
    for (const auto &[button, tip] : kButtons) {
        OfferTip(button, tip);
        bar->addWidget(button);
    }
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(0);
    column->addWidget(pages);
    column->addStretch();
    column->addLayout(bar);
    Retranslate();
    connect(&Theme(), &CTheme::changed, this, &CWizardFrame::Retranslate);
    connect(countdown, &CCountdown::over, this, &CWizardFrame::GoNext);
}

// Runs while the constructor is still initialising members, so it may rely on the QDialog part
// alone. The buttons take no focus and are no default buttons, so that the Return key reaches
// keyPressEvent instead of pressing one of them.
QPushButton *CWizardFrame::NewButton(const QPixmap &picture, void (CWizardFrame::*action)()) {
    auto *button = new QPushButton(this);
    button->setIcon(picture);
    button->setIconSize({kButtonSize, kButtonSize});
    button->setFixedSize(kButtonSize, kButtonSize);
    button->setFlat(true);
    button->setAutoDefault(false);
    button->setFocusPolicy(Qt::NoFocus);
    connect(button, &QPushButton::pressed, this, [this, button, action] {
        button->setDown(false);  // it may be hidden now, and would show pressed when it is back
        (this->*action)();
    });
    return button;
}

// To be called once, as it gives pages its layout and makes the connections. Hidden widgets take
// no room in a layout, so the visible page gets the whole row.
void CWizardFrame::SetPages(QWidget *start, CWizardDevicesPage *devices, CWizardWarningWnd *warning) {
    startPage = start;
    devicesPage = devices;
    warningPage = warning;
    auto *row = new QHBoxLayout(pages);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(0);
    for (QWidget *one : std::initializer_list<QWidget *>{start, devices, warning}) {
        row->addWidget(one);
    }
    connect(devices, &CWizardDevicesPage::opened, this, &CWizardFrame::OnSearched);
    connect(devices, &CWizardDevicesPage::lockWizard, this, [this] {
        isLocked = true;
        // Otherwise the countdown could move the wizard on in the middle of the firmware update.
        countdown->Stop();
    });
    // Each search that finds nothing starts the timer again in OnSearched, so the pause counts
    // from the end of a search and not from its beginning.
    nextSearch.setSingleShot(true);
    connect(&nextSearch, &QTimer::timeout, devices, &CWizardDevicesPage::SearchAgain);
    connect(devices, &CWizardDevicesPage::programMustEnd, this, &CWizardFrame::cancel);
    connect(warning, &CWizardWarningWnd::openAgain, this, &CWizardFrame::SearchAgain);
    ShowPage(settings.showStartPage ? StartPage : DevicesPage);
    setFocus();
}

void CWizardFrame::Retranslate() {
    hideBox->setText(Translate(Text::DontShowNextTime));
}

bool CWizardFrame::InterfacesOpened() const {
    return devicesPage->InterfacesOpened();
}

CDeviceScan &CWizardFrame::Scan() {
    return devicesPage->Scan();
}

// With the start page the search waits for GoNext. With only the devices page the window appears
// and the search starts at once; with neither it runs without a window.
void CWizardFrame::Start() {
    if (settings.showStartPage || settings.showDevicesPage) {
        CenterOnScreen();
    }
    if (!settings.showStartPage) {
        StartSearch();
    }
}

void CWizardFrame::CenterOnScreen() {
    QRect place(QPoint(), size());
    place.moveCenter(screen()->availableGeometry().center());
    setGeometry(place);
    show();
    // ShowBar starts the countdown only in a visible window, which this wasn't yet in SetPages.
    countdown->Start();
}

void CWizardFrame::ShowPage(Page newPage) {
    page = newPage;
    if (page == DevicesPage) {
        devicesPage->FillNetworkCombos();
    } else if (page == WarningPage) {
        warningPage->SetVisibleTexts(settings.useUsb, settings.useEthernet);
        warningPage->FillNetworkCombo();
    }
    const bool isShown = page == StartPage ? settings.showStartPage : settings.showDevicesPage;
    // The warning page has no setting of its own, so the box keeps its tick there.
    if (page != WarningPage) {
        hideBox->setChecked(!isShown);
    }
    startPage->setVisible(page == StartPage);
    devicesPage->setVisible(page == DevicesPage);
    warningPage->setVisible(page == WarningPage);
    ShowBar(true);
}

// An incomplete bar belongs to a running search: it leaves the way back, except on the start page,
// and stops the countdown.
void CWizardFrame::ShowBar(bool isComplete) {
    helpButton->setVisible(page == WarningPage);
    hideBox->setVisible(isComplete && page != WarningPage);
    versionLabel->setVisible(isComplete && page != WarningPage);
    previousButton->setVisible(page != StartPage);
    nextButton->setVisible(isComplete);
    closeButton->setVisible(isComplete);
    if (isComplete && isVisible()) {
        countdown->Start();
    } else {
        countdown->Stop();
    }
}

void CWizardFrame::StartSearch() {
    // Set before OpenDevices, which may ask for a network address; that dialog handles events
    // while this call is still waiting.
    isSearching = true;
    ShowBar(false);
    devicesPage->OpenDevices();
}

// With a find, the devices page is shown if the settings want it, else the wizard finishes.
// Without one it finishes too if no page is to be shown or neither USB nor Ethernet is in use;
// otherwise the search is repeated until something turns up or the user moves on.
void CWizardFrame::OnSearched(bool found) {
    isSearching = false;
    const bool isAsked = settings.showStartPage || settings.showDevicesPage;
    if (found && settings.showDevicesPage) {
        ShowPage(DevicesPage);
    } else if (found || !isAsked || (!settings.useUsb && !settings.useEthernet)) {
        Finish();
    } else {
        nextSearch.start(kSearchPauseMs);
        // Repeated searches end here while the warning page is up. Showing it again would refill
        // its list and restart the countdown each time.
        if (page != WarningPage) {
            ShowPage(WarningPage);
        }
    }
}

void CWizardFrame::GoNext() {
    if (IsBusy()) {
        return;
    }
    if (page == StartPage) {
        // Read before ShowPage, which sets the same box for the devices page. If no way of
        // searching is chosen, the wizard finishes from here.
        settings.showStartPage = !hideBox->isChecked();
        if (settings.useUsb || settings.useEthernet) {
            ShowPage(DevicesPage);
            StartSearch();
            return;
        }
    } else if (page == DevicesPage && settings.showDevicesPage) {
        devicesPage->Apply();
        settings.showDevicesPage = !hideBox->isChecked();
    }
    // Also reached from the warning page, where going on means doing without a find.
    Finish();
}

void CWizardFrame::GoPrevious() {
    if (isLocked || page == StartPage) {
        return;
    }
    isSearching = false;
    // A waiting timer would otherwise start a search behind the start page.
    nextSearch.stop();
    devicesPage->Reset();
    ShowPage(StartPage);
}

// NewButton takes a method that returns nothing, while close returns a bool.
void CWizardFrame::TryToClose() {
    close();
}

// Going back closes what is open, and going on from the start page searches afresh. The setting
// survives this: with showStartPage false, ShowPage ticks the box, and GoNext reads false from it
// again.
void CWizardFrame::SearchAgain() {
    GoPrevious();
    GoNext();
}

void CWizardFrame::Finish() {
    isLocked = true;
    nextSearch.stop();
    countdown->Stop();
    // Comes before ok, so that interfaces found by a search broken off here have been through
    // AfterScan when the program goes on.
    devicesPage->EndSearch();
    accept();
    emit ok();
}

void CWizardFrame::mousePressEvent(QMouseEvent *event) {
    // The distance from the window's corner to the pointer, which dragging keeps. With the window
    // at x 100 and a press at 130 it is 30, so a pointer at 180 moves the window to 150.
    grip = event->globalPos() - pos();
}

void CWizardFrame::mouseMoveEvent(QMouseEvent *event) {
    if (grip) {
        move(event->globalPos() - *grip);
    }
}

void CWizardFrame::mouseReleaseEvent(QMouseEvent *) {
    grip.reset();
}

// QDialog's own handling isn't called: it would reject the dialog on Escape, past closeEvent and
// its cancel signal.
void CWizardFrame::keyPressEvent(QKeyEvent *event) {
    if (event->key() == Qt::Key_Return) {
        GoNext();
    } else if (event->key() == Qt::Key_Escape) {
        close();
    }
}

void CWizardFrame::closeEvent(QCloseEvent *event) {
    // When the program is told to end, a running search is dropped first, so that it doesn't hold
    // up the closing.
    if (isSearching && IsToldToEnd()) {
        GoPrevious();
    }
    if (IsBusy()) {
        event->ignore();
        return;
    }
    event->accept();
    isLocked = true;
    emit cancel();
}
