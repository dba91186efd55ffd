/*
 * Picks a model in the firmware dialog, types a serial number and checks the device type that
 * follows. The cases sit on both sides of the serial numbers where the type changes.
 */
#include "tarvik/windows/devices/firmware_models.h"

#include <gtest/gtest.h>
#include <QComboBox>
#include <QLineEdit>

TEST(FirmwareModels, TypeFollowsFromModelAndSerialNumber) {
    const CFirmwareUpdate::Program program = DeskFirmwareProgram();
    struct {
        // Refers into program, which therefore has to outlive the cases.
        const std::vector<FirmwareModel> &models;
        const char *model;
        const char *serial;  // null where nobody asks
        int type;
    } const cases[] = {
        {program.ftdi, "A - Marvo DMX / ZOLT4", "1499", 2},
        {program.ftdi, "A - Marvo DMX / ZOLT4", "2798", 3},
        {program.ftdi, "A - Marvo DMX / ZOLT4", "2799", 6},
        {program.ftdi, "E - VN 128", "5500", 4},
        {program.ftdi, "F - KELDA 1024 / DORNA TRIG", nullptr, 10},
        {program.usb, "B - OLSA 512 / OLSA 1024", "1000", 12},
        {program.usb, "B - OLSA 512 / OLSA 1024", "1001", 13},
        {program.usb, "B - OLSA 512 / OLSA 1024", "7400", 12},
        {program.usb, "B - OLSA 512 / OLSA 1024", "7401", 13},
        {program.usb, "F - KELDA 1024", "0500", 16},
        {program.usb, "F - KELDA 1024", "0501", 17},
        {program.usb, "E - VN 128", nullptr, 5},
        {program.usb, "E - OLSA E 1024", nullptr, 15},
    };
    for (const auto &expected : cases) {
        CFirmwareVersionDlg dialog(expected.models);
        auto *list = dialog.findChild<QComboBox *>();
        list->setCurrentIndex(list->findText(expected.model));
        auto *serial = dialog.findChild<QLineEdit *>();
        // The dialog is never shown, so isVisible() would be false in each case; isHidden() tells
        // whether the field itself was hidden.
        EXPECT_EQ(serial->isHidden(), !expected.serial) << expected.model;
        // A null serial becomes an empty text.
        serial->setText(expected.serial);
        EXPECT_EQ(dialog.GetDeviceType(), expected.type) << expected.model << ' ' << serial->text().toStdString();
    }
}
