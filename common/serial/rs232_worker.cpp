#include "common/serial/rs232_worker.h"

#include <algorithm>

#include "common/base/erase_if.h"
#include "common/serial/serial_text.h"

namespace {

constexpr int kWatchMs = 500;
constexpr int kPauseMs = 50;                        // adapters hand on what they get in portions
constexpr int kPauseBits = 3 * 10, kSecond = 1000;  // on slow lines it is three characters long

}  // namespace

struct CRS232Worker::Line {
    int number;
    std::unique_ptr<SerialPort> port;
    CSerialText text;
    QTimer pause;
};

CRS232Worker::CRS232Worker(SerialPorts &system) : system(system), watch(this) {
    connect(&watch, &QTimer::timeout, this, &CRS232Worker::Watch);
}

CRS232Worker::~CRS232Worker() = default;

void CRS232Worker::Open(const QVector<int> &numbers, const SerialSettings &newSettings) {
    const QVector<int> worked = OpenNumbers() + lost;
    settings = newSettings;
    lines.clear();
    lost.clear();
    for (const int number : numbers) {
        if (!OpenLine(number) && worked.contains(number)) {
            lost += number;
        }
    }
    if (lines.empty() && lost.isEmpty()) {
        watch.stop();
    } else {
        watch.start(kWatchMs);
    }
    emit opened(OpenNumbers(), lost);
}

bool CRS232Worker::OpenLine(int number) {
    auto port = system.Open(number, settings);
    if (!port) {
        return false;
    }
    auto line = std::make_unique<Line>();
    line->number = number;
    line->port = std::move(port);
    line->pause.setSingleShot(true);
    line->pause.setInterval(std::max(kPauseMs, kPauseBits * kSecond / settings.baud));
    connect(&line->pause, &QTimer::timeout, this, [this, own = line.get()] { emit message(own->text.TakeRest()); });
    line->port->arrived = [this, own = line.get()] { Read(*own); };
    lines.push_back(std::move(line));
    return true;
}

void CRS232Worker::Read(Line &line) {
    for (const QString &text : line.text.Take(line.port->Read())) {
        emit message(text);
    }
    if (line.text.IsWaiting()) {
        line.pause.start();
    } else {
        line.pause.stop();
    }
}

void CRS232Worker::Watch() {
    const QVector<int> before = OpenNumbers();
    EraseIf(lines, [](const auto &line) { return !line->port->IsConnected(); });
    const QVector<int> now = OpenNumbers();
    for (const int number : before) {
        if (!now.contains(number)) {
            lost += number;
        }
    }
    EraseIf(lost, [this](int number) { return OpenLine(number); });
    if (OpenNumbers() != before) {
        emit changed(OpenNumbers(), lost);
    }
}

void CRS232Worker::Write(const QByteArray &block) {
    for (const auto &line : lines) {
        line->port->Write(block);
    }
}

QVector<int> CRS232Worker::OpenNumbers() const {
    QVector<int> numbers;
    for (const auto &line : lines) {
        numbers += line->number;
    }
    return numbers;
}
