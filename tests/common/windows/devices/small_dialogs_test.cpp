/*
 * Sends real key and mouse events to two small device windows and checks the address chosen, the
 * result of each way out, and that one of them ignores its user's attempts to close it.
 */
#include <gtest/gtest.h>
#include <QComboBox>
#include <QLabel>
#include <QPushButton>
#include <QTest>

#include "common/network/network_addresses.h"
#include "common/widgets/bars/dialog_buttons.h"
#include "common/windows/devices/firmware_wnd.h"
#include "common/windows/devices/get_ni_dlg.h"

TEST(NetworkInterfaceDialog, GivesTheChosenAddress) {
    CGetNiDlg dialog("Devices");
    dialog.show();
    const QVector<NetworkInterface> interfaces = ListNetworkInterfaces();
    auto *list = dialog.findChild<QComboBox *>();
    ASSERT_EQ(list->count(), interfaces.size());
    EXPECT_EQ(dialog.GetAddress(), interfaces.first().address);
    // End goes to the last entry, so the loopback address has to be listed last.
    QTest::keyClick(list, Qt::Key_End);
    EXPECT_EQ(dialog.GetAddress(), "127.0.0.1");
    QTest::mouseClick(dialog.findChild<CCustomButtonBox *>()->okButton, Qt::LeftButton);
    EXPECT_EQ(dialog.result(), QDialog::Accepted);

    dialog.show();
    // The keys go to the combo box, which has to let Escape and Return through to the dialog.
    QTest::keyClick(list, Qt::Key_Escape);
    EXPECT_EQ(dialog.result(), QDialog::Rejected);
    dialog.show();
    QTest::keyClick(list, Qt::Key_Return);
    EXPECT_EQ(dialog.result(), QDialog::Accepted);
}

TEST(FirmwareWindow, StaysUntilItsOwnerClosesIt) {
    CFirmwareWnd window;
    window.show();
    QTest::keyClick(&window, Qt::Key_Escape);
    window.close();
    EXPECT_TRUE(window.isVisible());
    window.SetMessage("missing.gif", "Unplug USB cable ( 60 s )");
    EXPECT_EQ(window.size(), QSize(280, 200));
    EXPECT_TRUE(window.findChild<QLabel *>()->font().bold());
    window.SetFinished();
    EXPECT_EQ(window.size(), QSize(280, 100));
    EXPECT_FALSE(window.findChild<QLabel *>()->font().bold());
}
