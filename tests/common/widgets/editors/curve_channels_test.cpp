/*
 * Checks the table of curve channels with a group that folds, ticks and edits its channels
 * together. CTestChannels stands for the owner of the data: the table asks it for ranges and names
 * and writes through the references it returns, so the tests can read the results straight from
 * its entries. Clicks are sent as signals, without showing the table.
 */
#include "common/widgets/editors/curve_channels.h"

#include <gtest/gtest.h>

#include <QCheckBox>
#include <QSignalSpy>
#include <QTest>

namespace {

/// A dimmer, and the reds of three heads.
class CTestChannels : public ICurveChannels {
public:
    CTestChannels() {
        for (int i = 0; i < 4; ++i) {
            entries[i].channelNumber = quint8(i);
            entries[i].amplitude = 10 * i;
        }
    }
    // Channel 0 stands alone; channels 1 to 3 form group 0. Folded that makes two rows, unfolded
    // five.
    QVector<Range> Ranges() const override { return {{0, 1}, {1, 3, 0}}; }
    CurveEntry &Entry(int channel) override { return entries[channel]; }
    QString Name(int channel) const override { return QString("Channel %1").arg(channel); }
    bool &GroupTicked(int) override { return ticked; }
    bool &GroupFolded(int) override { return folded; }

    CurveEntry entries[4];
    bool ticked = false, folded = true;
};

void Toggle(QTableWidget &table, int row) {
    table.cellWidget(row, 1)->findChild<QCheckBox *>()->toggle();
    // Lets the table finish what the toggle may have put into the event queue, before anything is
    // checked.
    QCoreApplication::processEvents();
}

}  // namespace

TEST(CurveChannels, GroupsFoldAndSwitchTheirChannelsTogether) {
    CTestChannels channels;
    CCurveChannelTable table(&channels);
    table.Fill();
    EXPECT_EQ(table.rowCount(), 2);
    QSignalSpy edited(&table, &CCurveChannelTable::editedChanged);
    int switched = 0;
    // The sign tells on from off: 3 means three channels switched on, -1 one switched off.
    QObject::connect(&table, &CCurveChannelTable::channelsSwitched,
                     [&](const QVector<int> &list, bool on) { switched = on ? list.size() : -list.size(); });

    Toggle(table, 1);
    EXPECT_EQ(switched, 3);
    EXPECT_EQ(table.EditedChannels(), QVector<int>({1, 2, 3}));
    EXPECT_GE(edited.count(), 1);
    for (int i = 1; i < 4; ++i) {
        EXPECT_TRUE(channels.entries[i].active);
        // The amplitudes were 10, 20 and 30; the group gives all its channels that of the first,
        // but leaves them their numbers.
        EXPECT_EQ(channels.entries[i].amplitude, 10);
        EXPECT_EQ(channels.entries[i].channelNumber, i);
    }
    EXPECT_FALSE(channels.entries[0].active);

    emit table.cellClicked(0, 0);  // not a group
    EXPECT_EQ(table.rowCount(), 2);
    emit table.cellClicked(1, 0);
    ASSERT_EQ(table.rowCount(), 5);
    // Rows are now channel 0, the group, then channels 1 to 3, so row 3 is channel 2.
    Toggle(table, 3);
    EXPECT_EQ(switched, -1);
    EXPECT_FALSE(channels.entries[2].active);
    EXPECT_TRUE(channels.entries[3].active);
    EXPECT_FALSE(channels.ticked);
    EXPECT_FALSE(table.cellWidget(1, 1)->findChild<QCheckBox *>()->isChecked());
    EXPECT_EQ(table.currentRow(), 1) << "the group is still edited";
    table.SelectChannel(3);
    emit table.cellClicked(1, 0);
    EXPECT_EQ(table.EditedChannels(), QVector<int>({1, 2, 3})) << "its row has gone";
}
