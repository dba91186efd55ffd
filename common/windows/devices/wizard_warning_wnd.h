#pragma once

#include <QWidget>

class CInterfaceCombo;
class QLabel;

/// The wizard's page for a search that found nothing: what to check, and another network interface to search through.
class CWizardWarningWnd : public QWidget {
    Q_OBJECT

public:
    /// The address is the setting that the choice is written to.
    CWizardWarningWnd(const QPixmap &picture, QString &address, QWidget *parent = nullptr);

    /// What was searched for.
    void SetVisibleTexts(bool usbMissing, bool ethernetMissing);
    void FillNetworkCombo();

signals:
    void openAgain();  ///< the user chose another network interface

private:
    void Retranslate();

    QString &address;
    QLabel *usbText, *ethernetText, *searchText;
    QLabel *interfaceLabel;
    CInterfaceCombo *interfaces;
};
