/*
 * Tests the device table against records built by hand. Fill shows one record in row 0, and Choose
 * edits a cell with the mouse and the combo box that opens, so a choice travels through the
 * delegate and the table into the shared record. The tests then check both sides, the text of the
 * cell and the fields of the record. They cover which port codes allow a choice, ports that follow
 * the first one, and a lost device that asks for an update.
 */
#include "common/windows/devices/device_table.h"

#include <gtest/gtest.h>
#include <QAbstractItemView>
#include <QComboBox>
#include <QTest>

#include "common/devices/models/device_catalogue.h"

namespace {

// Zero-based columns, which have to follow the order of columns in CDeviceTable.
constexpr int kUpdate = 5, kModeA = 6, kUniverseA = 7, kModeB = 8, kUniverseB = 9;

DeviceRef NewRecord(int portCode, int modeA, int modeB) {
    auto record = std::make_shared<CDeviceRecord>(kUsbDevice);
    record->modelName = "OLSA 1024";
    record->serialText = "A00001";
    record->portCode = quint8(portCode);
    // In these tests, codes from 32 up stand for devices with two ports.
    record->portCount = portCode >= 32 ? 2 : 1;
    for (const int port : {0, 1}) {
        record->ports[size_t(port)].mode = port == 0 ? modeA : modeB;
        // The ports start on different universes, 0 and 1, so a mix-up between them shows.
        record->ports[size_t(port)].universe = port;
    }
    return record;
}

class DeviceTable : public testing::Test {
protected:
    void Fill(const DeviceRef &record) {
        // The table gets the same shared record that the test holds, so its edits can be read
        // there afterwards.
        table.Fill({record}, [](const QString &) { return true; });
        table.resize(700, 200);
        table.show();
    }
    std::string Text(int column) const { return table.item(0, column)->text().toStdString(); }
    /// With the mouse and the keyboard, as the user does. False when the cell can't be edited.
    bool Choose(int column, int entry) {
        QTest::mouseClick(table.viewport(), Qt::LeftButton, {}, table.visualItemRect(table.item(0, column)).center());
        QTest::mouseDClick(table.viewport(), Qt::LeftButton, {}, table.visualItemRect(table.item(0, column)).center());
        QTest::mouseRelease(table.viewport(), Qt::LeftButton);
        auto *editor = table.findChild<QComboBox *>();
        // No combo box means that the cell refused the edit, which some tests expect.
        if (!editor) {
            return false;
        }
        EXPECT_TRUE(QTest::qWaitFor([editor] { return editor->view()->isVisible(); }));
        // Starts from the first entry, so that the entry number counts from the top whatever was
        // chosen before.
        QTest::keyClick(editor->view(), Qt::Key_Home);
        for (int i = 0; i < entry; ++i) {
            QTest::keyClick(editor->view(), Qt::Key_Down);
        }
        QTest::keyClick(editor->view(), Qt::Key_Return);
        // The editor disappears when the choice is done; callers look at the record after that.
        return QTest::qWaitFor([this] { return !table.findChild<QComboBox *>(); });
    }

    CDeviceTable table{128, [](int) { return QIcon(); }};
};

}  // namespace

TEST_F(DeviceTable, OffersWhatThePortsCanDo) {
    struct {
        int code, modeA, modeB;
        const char *textA, *textB;
        bool canChooseA, canChooseB;
    } const cases[] = {
        {16, 2, 0, "Out", "...", false, false}, {17, 1, 0, "In", "...", true, false},
        {32, 2, 2, "Out", "Out", false, false}, {33, 2, 1, "Out", "In", true, true},
        {34, 1, 2, "In", "Out", false, false},  {36, 1, 1, "In", "In", false, false},
        {99, 2, 2, "...", "...", false, false},
    };
    for (const auto &expected : cases) {
        Fill(NewRecord(expected.code, expected.modeA, expected.modeB));
        EXPECT_EQ(Text(kModeA), expected.textA) << expected.code;
        EXPECT_EQ(Text(kModeB), expected.textB) << expected.code;
        EXPECT_EQ(bool(table.item(0, kModeA)->flags() & Qt::ItemIsEditable), expected.canChooseA) << expected.code;
        EXPECT_EQ(bool(table.item(0, kModeB)->flags() & Qt::ItemIsEditable), expected.canChooseB) << expected.code;
    }
}

TEST_F(DeviceTable, WritesChoicesIntoTheRecord) {
    const DeviceRef record = NewRecord(33, 2, 2);
    Fill(record);
    // Entry 0 of the mode list is "In", although the stored value is kPortInput and not the entry
    // number.
    EXPECT_TRUE(Choose(kModeA, 0));
    EXPECT_EQ(record->ports[0].mode, kPortInput);
    EXPECT_EQ(Text(kModeA), "In");
    EXPECT_TRUE(Choose(kUniverseB, 6));
    // Universe entries are zero-based like the record, so entry 6 is stored as 6, and the first
    // port must keep its 0.
    EXPECT_EQ(record->ports[1].universe, 6);
    EXPECT_EQ(record->ports[0].universe, 0);
}

TEST_F(DeviceTable, APortThatOnlyRepeatsFollows) {
    const DeviceRef record = NewRecord(33, 2, 2);
    record->mergeOnly = true;
    Fill(record);
    // Neither cell may open: the mode of the first port and the universe of the second are both
    // locked while the second port repeats.
    EXPECT_FALSE(Choose(kModeA, 0) || Choose(kUniverseB, 3));
    EXPECT_TRUE(Choose(kUniverseA, 4));
    // The choice for the first port is copied to the second. The record holds 4 and the cell ends
    // in 5, because the text counts from one.
    EXPECT_EQ(record->ports[1].universe, 4);
    EXPECT_TRUE(table.item(0, kUniverseB)->text().endsWith(" 5"));
    EXPECT_TRUE(Choose(kModeB, 0));
    // Giving the second port a mode of its own takes it off the universe it followed, from 4 back
    // to 0.
    EXPECT_EQ(record->ports[1].universe, 0);
}

TEST_F(DeviceTable, ALostInterfaceCanBeUpdated) {
    const DeviceRef record = NewRecord(33, 2, 2);
    record->lost = true;
    Fill(record);
    EXPECT_NE(Text(kUpdate), " - ");
    EXPECT_EQ(Text(3), "...");
    int wanted = 0;
    QObject::connect(&table, &CDeviceTable::updateWanted, [&wanted] { wanted++; });
    // Both cells get a click, but one signal is expected in all, so a click on the mode must not
    // ask for the update as well.
    for (const int column : {kModeA, kUpdate}) {
        QTest::mouseClick(table.viewport(), Qt::LeftButton, {}, table.visualItemRect(table.item(0, column)).center());
    }
    EXPECT_EQ(wanted, 1);
}
