/*
 * Keeps a set of open ports in step with what the machine lists, and turns their bytes into texts.
 * Open and a repeating timer both go through Follow, which drops disconnected ports and tries the
 * ones that are present, wanted and not yet open. Each port has its own text buffer and pause
 * timer, so that texts from two ports never mix.
 */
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

// As a child of the worker the timer moves with it to another thread; without a parent it would
// stay behind.
CRS232Worker::CRS232Worker(SerialPorts &system) : system(system), watch(this) {
    connect(&watch, &QTimer::timeout, this, &CRS232Worker::Watch);
}

// Defaulted here because unique_ptr can only delete a Line where the struct is complete.
CRS232Worker::~CRS232Worker() = default;

void CRS232Worker::Open(const QVector<int> &newUnwanted, const SerialSettings &newSettings) {
    unwanted = newUnwanted;
    settings = newSettings;
    // Follow skips ports that are open, so they have to be closed first to get the new settings.
    lines.clear();
    Follow();
    watch.start(kWatchMs);
    emit done(here, OpenNumbers());
}

void CRS232Worker::Close() {
    watch.stop();
    lines.clear();
    emit done({}, {});
}

void CRS232Worker::OpenLine(int number) {
    auto port = system.Open(number, settings);
    if (!port) {
        return;
    }
    auto line = std::make_unique<Line>();
    line->number = number;
    line->port = std::move(port);
    line->pause.setSingleShot(true);
    // At 300 baud three characters take 30 * 1000 / 300 = 100 ms; at 9600 they take 3 ms and the
    // 50 ms hold.
    line->pause.setInterval(std::max(kPauseMs, kPauseBits * kSecond / settings.baud));
    // The pointer stays valid when the vector grows or shrinks, since each Line has its own heap
    // memory and takes its timer and port with it.
    connect(&line->pause, &QTimer::timeout, this, [this, own = line.get()] { emit message(own->text.TakeRest()); });
    line->port->arrived = [this, own = line.get()] { Read(*own); };
    lines.push_back(std::move(line));
}

void CRS232Worker::Read(Line &line) {
    for (const QString &text : line.text.Take(line.port->Read())) {
        emit message(text);
    }
    if (line.text.IsWaiting()) {
        // Starting again restarts a running timer, so the pause counts from the latest bytes.
        line.pause.start();
    } else {
        line.pause.stop();
    }
}

void CRS232Worker::Follow() {
    // Goes before OpenNumbers, so that a port whose device has returned is opened anew in the same
    // pass.
    EraseIf(lines, [](const auto &line) { return !line->port->IsConnected(); });
    here = system.List();
    const QVector<int> open = OpenNumbers();
    for (const int number : here) {
        if (!open.contains(number) && !unwanted.contains(number)) {
            OpenLine(number);
        }
    }
}

void CRS232Worker::Watch() {
    const auto before = std::pair(here, OpenNumbers());
    Follow();
    if (std::pair(here, OpenNumbers()) != before) {
        emit changed(here, OpenNumbers());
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
