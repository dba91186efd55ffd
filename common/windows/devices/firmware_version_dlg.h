#pragma once

#include <QDialog>
#include <vector>

class QComboBox;
class QLabel;
class QLineEdit;

/// Models that share a letter on their case. Where the firmware changed with the years, the serial number decides.
struct FirmwareModel {
    struct Since {
        int serialNumber;
        int typeCode;
    };
    char letter;
    QStringList names;
    std::vector<Since> types;  ///< by serial number, the first one from 0 on
};

/// Asks which model an interface is that can't tell it by itself any more, before it gets a new firmware.
class CFirmwareVersionDlg : public QDialog {
    Q_OBJECT

public:
    explicit CFirmwareVersionDlg(const std::vector<FirmwareModel> &models, QWidget *parent = nullptr);

    int GetDeviceType() const;  ///< the type code; 0 for none

private:
    void Update();

    const std::vector<FirmwareModel> models;
    QComboBox *modelList;
    QLabel *serialLabel;
    QLineEdit *serialEdit;
};
