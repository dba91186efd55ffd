/*
 * Puts the options dialog on a desk of managers that run on fakes for MIDI, serial ports and the
 * USB bus, and stands in for the main window itself. A test calls Open with a row, works the
 * controls of the returned dialog and reads what the message boxes say through NextBox. Calls that
 * reach the main window end up in counters and in artNet. Members that refer to others are
 * declared below them, because C++ builds members in order of declaration and destroys them in
 * reverse.
 */
#pragma once

#include <QTabWidget>
#include <QTest>

#include "common/midi/midi_in_manager.h"
#include "common/midi/midi_out_manager.h"
#include "common/network/artnet_manager.h"
#include "common/serial/rs232_manager.h"
#include "tarvik/engine/dmx_thread.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/skin_theme.h"
#include "tarvik/windows/options/options_dlg.h"
#include "tests/common/support/fake_midi.h"
#include "tests/common/support/form_user.h"
#include "tests/common/support/no_usb_bus.h"
#include "tests/tarvik/shell/box_answers.h"
#include "tests/tarvik/support/show_builder.h"

/// What lies around the options dialog: real managers without hardware, and a main window that only takes notes.
class OptionsDesk : public testing::Test, public CMainWnd, DeviceLinks {
protected:
    /// Two ports, of which the second can't be opened, and neither with four data bits.
    struct TwoSerialPorts : SerialPorts {
        struct Port : SerialPort {
            QByteArray Read() override { return {}; }
            void Write(const QByteArray &) override {}
            bool IsConnected() const override { return true; }
        };
        QVector<int> List() override { return {101, 2}; }
        std::unique_ptr<SerialPort> Open(int number, const SerialSettings &settings) override {
            openings++;
            return number == 101 && settings.dataBits > 4 ? std::make_unique<Port>() : nullptr;
        }
        // Counts failed attempts too. It is atomic so that openings made on another thread can be
        // counted and read without a race.
        std::atomic<int> openings = 0;
    };

    OptionsDesk() {
        LoadTranslations(":/Tarvik/Resources/");
        CSkinManager::Load(1);
        SetTheme(&GetSkinTheme());
    }
    ~OptionsDesk() override {
        // Destroyed by hand, so that it doesn't live to see the theme pointer become null.
        dialog.reset();
        SetTheme(nullptr);
        SetLanguage(0);
    }

    QWidget &Open(COptionsDlg::Row row) {
        // The new dialog is built before the assignment destroys the old one, so for a moment both
        // exist if a test opens twice.
        dialog = std::make_unique<COptionsDlg>(DeskEngine{devices, thread, midiIn, midiOut, serial}, row);
        dialog->show();
        return *dialog;
    }
    void ShowTab(int tab) { Control<QTabWidget>(*dialog).setCurrentIndex(tab); }
    /// What the next box says.
    QString NextBox() {
        QStringList said;
        // Soon asks repeatedly, so the texts are added up; after 30 seconds without one the test
        // fails and the result is empty.
        EXPECT_TRUE(Soon([&] { return !(said += boxes.Said()).isEmpty(); }));
        return said.join(" | ");
    }
    static bool Soon(const std::function<bool()> &isSo) { return QTest::qWaitFor(isSo, 30000); }

    static DeviceManagerOptions ManagerOptions() {
        DeviceManagerOptions options = DeviceManagerOptions::ForDesk();
        options.reopenMs = 200;
        return options;
    }

    ShowBuilder desk;
    COptionsStore &options = desk.options;
    struct : DmxInputSink {
        void UniverseChanged(int) override {}
        void Buttons(const quint8 *, bool) override {}
        void Text(const QString &) override {}
    } silence;
    NoBus bus;
    CDeviceManager devices{ManagerOptions(), TestDeviceKeys(), bus, nullptr};
    CDmxThread thread{devices, 4, silence};
    FakeMidi midi;
    MidiPortChoices inChoices, outChoices;
    CMidiInManager midiIn{inChoices, nullptr, midi};
    CMidiOutManager midiOut{outChoices, nullptr, midi};
    TwoSerialPorts serialPorts;
    CRS232Manager serial{nullptr, serialPorts};
    std::unique_ptr<CArtNetManager> artNet;
    int polls = 0, portChanges = 0;
    CBoxAnswers boxes;
    std::unique_ptr<COptionsDlg> dialog;

private:
    DeviceLinks &Links() override { return *this; }
    CArtNetManager *ArtNet() const override { return artNet.get(); }
    void StartArtNet(bool poll) override {
        if (!artNet) {
            artNet = std::make_unique<CArtNetManager>(4, [] { return ArtNetInputInfo(); });
        }
        polls += poll;
    }
    void PortsChanged(const CDeviceRecord &) override { portChanges++; }

    // Being last, it is built when the other members exist and goes before they do.
    CPublishedMainWnd published{*this};
};
