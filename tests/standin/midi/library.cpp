// Loaded before the libraries of a started program, it gives it one MIDI controller: below its real code, it takes the
// place of the constructors of RtMidi. The folder SUITE_MIDI holds the pipe "in", in which each three bytes are a
// message from the controller, and gets a line in "out" for each message to it.

#include <fcntl.h>
#include <poll.h>
#include <rtmidi/RtMidi.h>
#include <unistd.h>

#include <QByteArray>
#include <QFile>
#include <QFileInfo>
#include <atomic>
#include <thread>

namespace {

QString PathOf(const char *file) {
    return QString::fromLocal8Bit(qgetenv("SUITE_MIDI")) + '/' + file;
}

template <class Base>
struct Port : Base {
    using Base::Base;
    RtMidi::Api getCurrentApi() override { return RtMidi::LINUX_ALSA; }
    void initialize(const std::string &) override {}
    void openVirtualPort(const std::string &) override {}
    void setClientName(const std::string &) override {}
    void setPortName(const std::string &) override {}
    unsigned getPortCount() override { return 1; }
    std::string getPortName(unsigned) override { return "Controller"; }
    void openPort(unsigned, const std::string &) override { this->connected_ = true; }
    void closePort() override { this->connected_ = false; }
};

class CInput : public Port<MidiInApi> {
public:
    CInput() : Port(100) {}
    ~CInput() override { closePort(); }
    void openPort(unsigned, const std::string &) override {
        connected_ = isRunning = true;
        reader = std::thread([this] { Read(); });
    }
    void closePort() override {
        connected_ = isRunning = false;
        if (reader.joinable()) {
            reader.join();
        }
    }

private:
    void Read() {
        const int pipe = open(QFile::encodeName(PathOf("in")), O_RDWR | O_NONBLOCK);
        while (isRunning) {
            pollfd wait{pipe, POLLIN, 0};
            std::vector<unsigned char> message(3);
            if (poll(&wait, 1, 50) > 0 && read(pipe, message.data(), message.size()) == 3) {
                const auto receive = reinterpret_cast<RtMidiIn::RtMidiCallback>(inputData_.userCallback);
                receive(0, &message, inputData_.userData);
            }
        }
        close(pipe);
    }

    std::thread reader;
    std::atomic<bool> isRunning{false};
};

struct Output : Port<MidiOutApi> {
    void sendMessage(const unsigned char *message, size_t size) override {
        QFile out(PathOf("out"));
        out.open(QFile::Append);
        out.write(QByteArray(reinterpret_cast<const char *>(message), int(size)).toHex(' ') + '\n');
    }
};

}  // namespace

RtMidiIn::RtMidiIn(RtMidi::Api, const std::string &, unsigned) {
    rtapi_ = new CInput;
}

RtMidiOut::RtMidiOut(RtMidi::Api, const std::string &) {
    rtapi_ = new Output;
}

/// In the place of QFile::exists: the sequencer is asked for before the ports.
bool Exists(const QString &path) __asm__("_ZN5QFile6existsERK7QString");
bool Exists(const QString &path) {
    return path == "/dev/snd/seq" || QFileInfo::exists(path);
}
