#pragma once

#include <QObject>
#include <array>
#include <map>

#include "common/midi/midi_port_list.h"

/// Frames per second by the number that the settings store.
constexpr int TimeCodeRate(int code) {
    return code == 0 ? 24 : code == 1 ? 25 : 30;
}

/// The MIDI outputs of the machine. Every message goes to all open ones, and one that opens is told how the notes and
/// controls stand: a controller that was pulled out comes back dark.
class CMidiOutManager : public QObject {
    Q_OBJECT

public:
    /// `choices` belongs to the settings; new ports are added to it.
    explicit CMidiOutManager(MidiPortChoices &choices, QObject *parent = nullptr, MidiSystem &midi = SystemMidi());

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
    void SetDeviceOpen(int index, bool open) { ports.SetOpen(index, open); }

    /// Channels count from 0; velocity 0 ends the note. Values out of range are limited. An answer is for controllers
    /// alone: another program would take it for a press.
    void SendNote(int channel, int note, int velocity, bool isAnswer = false);
    void SendControl(int channel, int control, int value, bool isAnswer = false);
    void SendProgram(int channel, int program, bool isAnswer = false);
    /// It stands there already, which only those that open later have to hear.
    void KeepControl(int channel, int control, int value);

    /// 0 is 24 frames per second, 1 is 25, any other 30.
    void SetTimeCodeRate(int code) { rateCode = code; }
    /// To be called once per frame while the time runs. A call sends half of a time code message, which takes two
    /// frames.
    void SendTimeCode(int positionMs);
    /// The time stands still: the message that is half sent isn't finished when it runs again.
    void BreakOffTimeCode() { isSecondHalf = false; }

signals:
    /// To all outputs, or to one that opens. An answer doesn't go through the system's loop.
    void sent(const std::vector<unsigned char> &message, bool isForAll, bool isAnswer);

private:
    using Message = std::vector<unsigned char>;

    std::unique_ptr<MidiOutput> OpenPort(MidiSystem &midi, const QString &name, QString *error);
    void Send(const Message &message, bool isAnswer = false);
    void Show(const Message &message, bool isAnswer);

    std::map<std::pair<unsigned char, unsigned char>, unsigned char> shown;  // values by status and number
    MidiPortList<MidiOutput> ports;
    int rateCode = 1;
    bool isSecondHalf = false;
    std::array<int, 8> pieces = {};  ///< all of one time
};
