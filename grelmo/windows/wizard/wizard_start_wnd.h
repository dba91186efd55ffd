#pragma once

#include <QTimer>
#include <QWidget>

class CInterfaceCombo;
class QComboBox;
class QGridLayout;
class QPushButton;

/// The wizard's first page: where to search for interfaces, the language, and the project to open. Every choice goes
/// into the settings at once.
class CWizardStartWnd : public QWidget {
public:
    explicit CWizardStartWnd(QWidget *parent = nullptr);

protected:
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    QPushButton *NewChoice(const char *name, bool &isOn);
    void AddInterfaceRows(QGridLayout *grid);
    void AddLanguageAndProject(QGridLayout *grid);
    void ShowInterface();
    void RefreshChoices();
    void AddUnicastIp();
    void RemoveUnicastIp();
    void FillProjects();
    void BrowseFile();

    QPushButton *usb, *ethernet, *unicast;
    CInterfaceCombo *interfaces;
    QString awaited;  ///< the address that the user has chosen, now or last time
    QTimer arrival;
    QWidget *unicastList;
    QComboBox *addresses;
    QComboBox *projects;
};
