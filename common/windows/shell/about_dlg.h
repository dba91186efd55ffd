#pragma once

#include <QDialog>

class CDeviceManager;
struct Branding;

/// Name and version of the program, the maker's pages and the interfaces in use.
class CAboutDlg : public QDialog {
    Q_OBJECT

public:
    CAboutDlg(const Branding &branding, const CDeviceManager &devices, QWidget *parent = nullptr);
};
