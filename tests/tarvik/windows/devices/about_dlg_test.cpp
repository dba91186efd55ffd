/*
 * Fills a device list and reads the about dialog's labels to see which interfaces it names and
 * under which number.
 */
#include "common/windows/shell/about_dlg.h"

#include <gtest/gtest.h>
#include <QLabel>

#include "tarvik/model/settings/branding.h"
#include "tests/tarvik/windows/devices/wizard_desk.h"

namespace {

QString AllTexts(const QDialog &dialog) {
    QString texts;
    for (const QLabel *label : dialog.findChildren<QLabel *>()) {
        // The line break after each label lets a test check that two lines follow each other
        // directly.
        texts += label->text() + '\n';
    }
    return texts;
}

}  // namespace

TEST(AboutDialog, ListsInterfacesByTheirPlace) {
    WizardDesk desk;
    EXPECT_TRUE(AllTexts(CAboutDlg(GetBranding(), desk.devices)).contains(Translate(Text::NoConnectedDevice)));
    for (int i = 0; i < 3; ++i) {
        auto record = std::make_shared<CDeviceRecord>(kUsbDevice);
        record->serialNumber = i;
        record->modelName = QString("Model %1").arg(i);
        record->state = i == 0 ? 0 : -1;
        // Device 1 has state -1 but isn't lost, so it gets no line. Device 2 is lost and keeps the
        // number of its place, 2 + 1 = 3.
        record->lost = i == 2;
        desk.devices.InsertOpenDevice(record);
    }
    const QString texts = AllTexts(CAboutDlg(GetBranding(), desk.devices));
    EXPECT_TRUE(texts.contains("\n- Device #1 : Model 0\n- Device #3 : " + Translate(Text::NotResponding) + '\n'))
        << texts.toStdString();
}
