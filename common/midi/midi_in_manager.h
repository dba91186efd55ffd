#pragma once

#include <QElapsedTimer>
#include <QObject>
#include <map>

#include "common/midi/echoes.h"
#include "common/midi/midi_port_list.h"

/// The MIDI inputs of the machine: opens the wanted ones and reports what they send, on the owner's thread. A port that
/// closes, also since its plug was pulled, lets go of the keys and buttons that were held on it.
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
    /// To be called now and then: closes what was unplugged, and opens what has come or returned.
    void FollowPlugs() { ports.Follow(nullptr); }
    /// A port that is wanted is gone or doesn't open.
    bool HasFailed() const { return ports.HasFailed(); }

    int GetNbDevices() const { return ports.Count(); }
    QString GetDeviceName(int index) const { return ports.NameOf(index); }
    bool IsDeviceHere(int index) const { return ports.IsHere(index); }
    bool IsDeviceOpen(int index) const { return ports.IsOpen(index); }
    bool IsDeviceWanted(int index) const { return ports.IsWanted(index); }
    /// Keeps the wish in the choices, whether or not the port can be opened.
    void SetDeviceOpen(int index, bool open) { ports.SetOpen(index, open); }

    /// What the program sends to all outputs, or to one that has just opened. When it comes back at once, no hand did
    /// it, and nothing is reported.
    void Expect(const std::vector<unsigned char> &message, bool isForAll, bool isAnswer);

    /// What it reports now was held on a port that has closed: no hand has let go of it.
    bool IsPortClosed() const { return isPortClosed; }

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
    std::unique_ptr<MidiInput> OpenPort(MidiSystem &midi, const QString &name, QString *error);
    void Report(const MidiEvent &event);

    std::map<QString, CEchoes> echoes;  // by input
    QElapsedTimer clock;
    bool isPortClosed = false;
    MidiPortList<MidiInput> ports;
};
