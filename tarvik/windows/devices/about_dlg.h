#pragma once

#include <QDialog>

class CDeviceManager;

/// Name and version of the program, the maker's pages and the interfaces in use.
class CAboutDlg : public QDialog {
    Q_OBJECT

public:
    explicit CAboutDlg(const CDeviceManager &devices, QWidget *parent = nullptr);
};
