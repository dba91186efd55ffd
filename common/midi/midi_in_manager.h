#pragma once

#include <QObject>

#include "common/midi/midi_decoder.h"
#include "common/midi/midi_port_list.h"

/// The MIDI inputs of the machine: opens the wanted ones and reports what they send, on the owner's thread.
class CMidiInManager : public QObject {
    Q_OBJECT

public:
    /// `choices` belongs to the settings; new ports are added to it.
    explicit CMidiInManager(MidiPortChoices &choices, QObject *parent = nullptr, MidiSystem &midi = SystemMidi());
    ~CMidiInManager() override;

    /// False when the MIDI system reports an error, which is put into `error` for the user to read.
    /// A machine without MIDI has no ports, and that is no error.
    bool OpenDevices(QString *error = nullptr) { return ports.OpenAll(error); }
    void CloseDevices() { ports.CloseAll(); }
    bool RefreshDevices(QString *error = nullptr) { return ports.OpenAll(error); }

    int GetNbDevices() const { return ports.Count(); }
    /// How many the MIDI system has now; another number than `GetNbDevices` means that a refresh is due.
    int GetPortCount() const { return ports.CountNow(); }
    QString GetDeviceName(int index) const { return ports.NameOf(index); }
    bool IsDeviceOpen(int index) const { return ports.IsOpen(index); }
    /// Keeps the wish in the choices, whether or not the port can be opened.
    void SetDeviceOpen(int index, bool open) { ports.SetOpen(index, open); }

signals:
    void noteOn(uchar channel, uchar note, uchar vel);
    void noteOff(uchar channel, uchar note, uchar vel);
    void polyKeyPress(uchar channel, uchar note, uchar val);
    void controlChange(uchar channel, uchar ctl, uchar val);
    void programChange(uchar channel, uchar val);
    void channelKeyPress(uchar channel, uchar val);
    void pitchWheel(uchar channel, int val);
    void midiTimeCode(int nHour, int nMin, int nSec, int nMSec);
    void timeClock();  ///< a beat of the sender's clock

private:
    MidiSystem::Receiver Receiver();
    void Report(const MidiEvent &event);

    MidiPortList<MidiInput> ports;
};
