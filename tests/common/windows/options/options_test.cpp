/*
 * Checks the options frame and two device boxes through their visible controls. The frame tests
 * let three pages log their calls; the port tests build a device record, hand it to CPortBox and
 * compare a port's row as one short text; the timing test reads the four lists of CTimingBox. The
 * port box keeps edits to itself: they come out of Ports(), while the record stays as it was.
 */
#include <QSpinBox>
#include <QTest>

#include "common/devices/models/device_catalogue.h"
#include "common/windows/options/devices/port_box.h"
#include "common/windows/options/devices/timing_box.h"
#include "common/windows/options/option_page.h"
#include "common/windows/options/options_frame.h"
#include "tests/common/support/form_user.h"

namespace {

struct Frame : testing::Test {
    struct Page : COptionPage {
        Page(QString &told, char letter) : log(told), name(letter) { log += QString("new ") + name + ';'; }
        void Apply() override { log += QString("apply ") + name + ';'; }
        void Refresh() override { log += QString("show ") + name + ';'; }
        QString &log;
        const char name;
    };

    Frame() {
        for (const char name : {'a', 'b', 'c'}) {
            frame.AddPage({}, "", [this, name] { return new Page(log, name); });
        }
        frame.ShowPage(2);
        frame.show();
    }

    // Declared before the frame and so destroyed after it: the pages hold a reference to this
    // string.
    QString log;
    COptionsFrame frame;
};

// Gives the ports distinct values, universe 1 with 100 channels, universe 2 with 101 and so on, so
// that a mixed-up port shows in a comparison. ApplyPortConfig runs last: the loop has made each
// port an output, and the port code still has to turn some into inputs.
DeviceRef Interface(int portCode, int portCount = 2) {
    auto record = std::make_shared<CDeviceRecord>(kUsbDevice);
    record->portCode = quint8(portCode);
    record->portCount = portCount;
    for (int i = 0; i < portCount; ++i) {
        DevicePort &port = record->ports[size_t(i)];
        port.mode = kPortOutput;
        port.universe = i + 1;
        port.channelCount = 100 + i;
    }
    ApplyPortConfig(*record);
    return record;
}

/// Mode, universe and channels of a port; what can't be changed stands in brackets.
QString Shown(CPortBox &box, const QString &port) {
    const auto word = [](const QWidget &control, const QString &text) {
        return control.isEnabled() ? text : '(' + text + ')';
    };
    // The universe is compared by its place in the list; -1 means that nothing is selected.
    const auto &mode = Beside<QComboBox>(box, "DMX " + port), &universe = Called<QComboBox>(box, "universe " + port);
    const auto &channels = Beside<QSpinBox>(box, "DMX " + port);
    return word(mode, mode.currentText()) + ' ' + word(universe, QString::number(universe.currentIndex())) + ' ' +
           word(channels, channels.text());
}

}  // namespace

TEST_F(Frame, BuildsAPageWhenItIsFirstShownAndAppliesInTheOrderOfTheRows) {
    frame.ShowPage(0);
    frame.ShowPage(2);
    EXPECT_EQ(std::exchange(log, {}), "new c;show c;new a;show a;show c;");
    frame.Apply();
    EXPECT_EQ(std::exchange(log, {}), "apply c;");
    frame.ApplyAll();
    EXPECT_EQ(log, "apply a;apply c;");
}

TEST_F(Frame, CannotBeLeftWhileAPageLocksIt) {
    emit frame.BuiltPage(2)->lockDialog(true);
    QTest::keyClick(&frame, Qt::Key_Escape);
    QTest::keyClick(&frame, Qt::Key_Return);
    frame.close();
    EXPECT_TRUE(frame.isVisible());

    emit frame.BuiltPage(2)->lockDialog(false);
    QTest::keyClick(&frame, Qt::Key_Enter);
    EXPECT_TRUE(frame.isVisible());
    QTest::keyClick(&frame, Qt::Key_Return);
    EXPECT_EQ(frame.result(), QDialog::Accepted);
}

TEST(PortBox, OffersWhatTheInterfaceLeavesToChoose) {
    // Each row gives a port code and what ports A and B then show. With 34, A is a fixed input
    // with its own 100 channels and B a fixed output, which shows 512 and not the 101 of its
    // record.
    const struct {
        int code;
        const char *a, *b;
        bool canMerge;
    } cases[] = {
        {16, "(Out) 1 (512)", "() (-1) (512)", false}, {17, "Out 1 (512)", "() (-1) (512)", false},
        {32, "(Out) 1 (512)", "(Out) 2 (512)", false}, {33, "Out 1 (512)", "Out 2 (512)", true},
        {34, "(In) 1 100", "(Out) 2 (512)", false},    {35, "(Out) 1 (512)", "(In) 2 101", true},
        {36, "(In) 1 100", "(In) 2 101", false},       {0, "() (-1) (512)", "() (-1) (512)", false},
    };
    CPortBox box(4, 8, true);
    box.show();
    for (const auto &one : cases) {
        SCOPED_TRACE(one.code);
        // Three ports in a box with a row D: that row has to stay blank until an interface with a
        // fourth port comes.
        box.ShowPorts(Interface(one.code, 3));
        EXPECT_EQ(Shown(box, "A"), one.a);
        EXPECT_EQ(Shown(box, "B"), one.b);
        EXPECT_EQ(Control<QCheckBox>(box).isEnabled(), one.canMerge);
        EXPECT_EQ(Shown(box, "D"), "() (-1) (512)");
    }
    box.ShowPorts(Interface(33, 4));
    EXPECT_EQ(Shown(box, "D"), "Out 4 (512)");
}

TEST(PortBox, MergingFixesBothPortsAndAnOutputKeepsItsInputCount) {
    CPortBox box(2, 8, true);
    box.show();
    const DeviceRef record = Interface(33);
    box.ShowPorts(record);
    Choose(Beside<QComboBox>(box, "DMX A"), "In");
    Control<QCheckBox>(box).click();
    EXPECT_EQ(Shown(box, "A"), "(Out) 1 (512)");
    EXPECT_EQ(Shown(box, "B"), "(In) 2 101");
    Beside<QSpinBox>(box, "DMX B").setValue(24);

    const std::vector<DevicePort> ports = box.Ports();
    EXPECT_TRUE(box.IsMerged());
    // As an output A shows 512, yet its input count of 100 is still handed back.
    EXPECT_EQ(int(ports[0].channelCount), 100);
    EXPECT_EQ(int(ports[1].channelCount), 24);
    EXPECT_EQ(int(record->ports[1].channelCount), 101) << "the record waits for the interface";
}

TEST(PortBox, ASecondPortThatOnlyRepeatsFollowsTheFirst) {
    CPortBox box(2, 8, true);
    box.show();
    const DeviceRef record = Interface(33);
    record->mergeOnly = true;
    box.ShowPorts(record);
    auto &universeA = Called<QComboBox>(box, "universe A");
    Choose(universeA, universeA.itemText(5));
    // B is an output here, so its universe is locked to the 5 just chosen for A; as an input it
    // falls to entry 0.
    EXPECT_EQ(Shown(box, "B"), "Out (5) (512)");
    Choose(Beside<QComboBox>(box, "DMX B"), "In");
    EXPECT_EQ(Shown(box, "B"), "In (0) 101");
    Control<QCheckBox>(box).click();
    Control<QCheckBox>(box).click();
    // Two clicks bring the check box back to its former state, and universe 5 survives them.
    EXPECT_EQ(Shown(box, "A"), "(Out) 5 (512)");
}

TEST(TimingBox, ShowsCodesAsTimesAndSendsNothingThatItCannotShow) {
    CTimingBox box;
    box.show();
    // Takes a getter of QComboBox; QVariant turns its int or QString into text, so counts and
    // current texts go through the same code.
    const auto lists = [&box](auto property) {
        QStringList shown;
        for (int i = 0; i < 4; ++i) {
            shown += QVariant((Control<QComboBox>(box, i).*property)()).toString();
        }
        return shown.join(", ");
    };
    EXPECT_EQ(lists(&QComboBox::count), "179, 171, 58, 3");
    box.ShowTiming(DmxTiming{11, 255, 10, 2});
    EXPECT_EQ(lists(&QComboBox::currentText), "97 us, 246 us, 45 ms, 2");
    EXPECT_EQ(box.Timing()->breakCode, 10);

    box.ShowTiming(DmxTiming{0, 85, 8, 0});  // 41 ms
    // The period list has no entry for 41 ms, so there is no timing to send until a listed period
    // is chosen. The other three values can be shown, as choosing the period alone is enough.
    EXPECT_FALSE(box.Timing());
    EXPECT_FALSE(box.applyButton->isEnabled());
    Choose(Visible<QComboBox>(box, [](const QComboBox &list) { return list.findText("535 ms") >= 0; }), "535 ms");
    EXPECT_EQ(box.Timing()->periodCode, 255);
    EXPECT_TRUE(box.applyButton->isEnabled());
}
