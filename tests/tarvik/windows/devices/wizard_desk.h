/*
 * Gives wizard and dialog tests a desk without hardware: a fake USB bus and fake MIDI ports behind
 * the real device and MIDI managers. The constructor sets up texts, skin and theme, which are
 * global, and the destructor takes back the theme and the language. Tests plug in interfaces and
 * name ports before the managers search for them.
 */
#pragma once

#include "common/base/texts.h"
#include "common/devices/device_manager.h"
#include "common/midi/midi_in_manager.h"
#include "common/midi/midi_out_manager.h"
#include "common/widgets/theme.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/skin_theme.h"
#include "tests/common/devices/fake_usb_bus.h"
#include "tests/tarvik/support/show_builder.h"

/// MIDI ports by name; those called "Busy" can't be opened.
class CFakeMidi : public MidiSystem {
public:
    QStringList Inputs(QString *) override { return inputs; }
    QStringList Outputs(QString *) override { return outputs; }
    std::unique_ptr<MidiInput> OpenInput(const QString &name, Receiver, QString *) override {
        return name == "Busy" ? nullptr : std::make_unique<MidiInput>();
    }
    std::unique_ptr<MidiOutput> OpenOutput(const QString &, QString *) override { return std::make_unique<Output>(); }

    QStringList inputs, outputs;

private:
    struct Output : MidiOutput {
        bool Send(const std::vector<unsigned char> &) override { return true; }
    };
};

/// What the wizard finds when the program starts: settings, a USB bus with interfaces, MIDI ports.
struct WizardDesk : ShowBuilder {
    WizardDesk() {
        LoadTranslations(":/Tarvik/Resources/");
        CSkinManager::Load(1);
        SetTheme(&GetSkinTheme());
    }
    ~WizardDesk() {
        SetTheme(nullptr);
        // A test may have switched the language, and the next one finds buttons by their English
        // tips.
        SetLanguage(0);
    }

    CFakeInterface &Plug(const char *serial) {
        auto device = std::make_shared<CFakeInterface>(serial);
        // Sockets are kept in the order of plugging. The interface is returned so that a test can
        // change it, for example its version.
        sockets.push_back(&bus.Plug(device));
        return *device;
    }

    // Members are built in this order and destroyed in reverse, so the bus, the choices and the
    // MIDI system exist as long as the managers that are given them.
    CFakeUsbBus bus;
    std::vector<CFakeUsbBus::Socket *> sockets;
    CDeviceManager devices{DeviceManagerOptions::ForDesk(), TestDeviceKeys(), bus, nullptr};
    CFakeMidi midi;
    MidiPortChoices inChoices, outChoices;
    CMidiInManager midiIn{inChoices, nullptr, midi};
    CMidiOutManager midiOut{outChoices, nullptr, midi};
};
