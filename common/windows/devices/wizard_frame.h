#pragma once

#include <QDialog>
#include <QPixmap>
#include <QTimer>
#include <optional>

class CCountdown;
class CDeviceScan;
class CWizardDevicesPage;
class CWizardWarningWnd;
class QCheckBox;
class QLabel;
class QPushButton;

inline constexpr int kWizardPageHeight = 422;

/// What the wizard shows and searches for, as the program's settings keep it.
struct WizardSettings {
    bool &showStartPage, &showDevicesPage;
    bool &useUsb, &useEthernet;
};

/// The dialog in which the user chooses the interfaces when a program starts: a page of choices, the search with the
/// table of what it found, and a page for when it found nothing. Each program brings its own pages.
///
/// The search runs beside the dialog. Meanwhile Previous cancels it, and nothing else leaves the page. While nobody
/// answers, each page goes on by itself; the one for when nothing was found goes on searching, too.
class CWizardFrame : public QDialog {
    Q_OBJECT

public:
    struct Look {
        QSize size;
        QColor background, text;
        QString programName, version;
        QPixmap previous, next, help, close;  ///< 52 x 52
    };

    /// Shows the dialog if one of its pages is wanted, and searches at once if the first one isn't.
    void Start();
    void CenterOnScreen();  ///< and shows it
    /// What Next on the first page does. Call it at once when the first page isn't wanted.
    void StartSearch();

    bool InterfacesOpened() const;  ///< the search found some
    CDeviceScan &Scan();

signals:
    // Delete the dialog later, not in the slot.
    void ok();      ///< the program goes on with the interfaces that are open
    void cancel();  ///< the program ends

protected:
    CWizardFrame(const Look &look, const WizardSettings &settings, QWidget *parent);
    /// At the end of the constructor.
    void SetPages(QWidget *start, CWizardDevicesPage *devices, CWizardWarningWnd *warning);

    virtual void OpenManual() = 0;

    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void closeEvent(QCloseEvent *event) override;

private:
    enum Page { StartPage, DevicesPage, WarningPage };

    QPushButton *NewButton(const QPixmap &picture, void (CWizardFrame::*action)());
    void ShowPage(Page newPage);
    void ShowBar(bool isComplete);
    void OnSearched(bool found);
    void GoNext();
    void GoPrevious();
    void TryToClose();
    void SearchAgain();
    void Finish();
    bool IsBusy() const { return isSearching || isLocked; }
    void Retranslate();

    const WizardSettings settings;
    Page page = StartPage;
    bool isSearching = false;
    bool isLocked = false;  // the program starts or ends, or an interface gets new firmware: nobody leaves any more
    QTimer nextSearch;      // after one that found nothing
    std::optional<QPoint> grip;  // where the mouse holds the window
    QWidget *startPage = nullptr;
    CWizardDevicesPage *devicesPage = nullptr;
    CWizardWarningWnd *warningPage = nullptr;
    QWidget *pages;
    CCountdown *countdown;
    QCheckBox *hideBox;
    QLabel *versionLabel;
    QPushButton *helpButton, *previousButton, *nextButton, *closeButton;
};
