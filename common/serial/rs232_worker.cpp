#include "common/serial/rs232_worker.h"

namespace {

constexpr int kReadMs = 100;
constexpr int kReadBytes = 256;

}  // namespace

CRS232Worker::CRS232Worker(SerialPorts &system) : system(system), timer(this) {
    connect(&timer, &QTimer::timeout, this, &CRS232Worker::Read);
}

void CRS232Worker::Open(const QVector<int> &numbers, const SerialSettings &settings) {
    Close();
    QVector<int> open;
    for (const int number : numbers) {
        if (auto port = system.Open(number, settings)) {
            ports.push_back(std::move(port));
            open << number;
        }
    }
    if (!ports.empty()) {
        timer.start(kReadMs);
    }
    emit opened(open);
}

void CRS232Worker::Close() {
    timer.stop();
    ports.clear();
}

void CRS232Worker::Write(const QByteArray &block) {
    for (const auto &port : ports) {
        port->Write(block);
    }
}

void CRS232Worker::Read() {
    char buffer[kReadBytes];
    for (const auto &port : ports) {
        const int size = port->Read(buffer, kReadBytes);
        if (size > 0) {
            emit message(QString::fromUtf8(buffer, int(qstrnlen(buffer, uint(size)))));
        }
    }
}
