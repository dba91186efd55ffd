#include "common/serial/rs232_manager.h"

#include <QDebug>
#include <algorithm>

#include "common/serial/rs232_worker.h"

namespace {

constexpr int kStopMs = 5000;

}  // namespace

CRS232Manager::CRS232Manager(QObject *parent, SerialPorts &system) : QObject(parent), system(system) {
    qRegisterMetaType<QVector<int>>();
}

CRS232Manager::~CRS232Manager() {
    if (!thread) {
        return;
    }
    Stop();
    thread->quit();
    if (thread->wait(kStopMs)) {
        delete thread;
    } else {
        qWarning("RS232 thread deadlock detected!!!");  // a device holds it; it ends with the program
    }
}

void CRS232Manager::ScanPorts() {
    for (const int number : system.List()) {
        const bool isKnown =
            std::any_of(ports.begin(), ports.end(), [number](const Rs232Port &port) { return port.number == number; });
        if (!isKnown) {
            ports.append(Rs232Port{number});
        }
    }
}

void CRS232Manager::Start() {
    QVector<int> numbers;
    for (const Rs232Port &port : ports) {
        if (port.enabled) {
            numbers << port.number;
        }
    }
    if (!thread) {
        if (numbers.isEmpty()) {
            return emit portsChanged();
        }
        thread = new QThread;
        worker = new CRS232Worker(system);
        worker->moveToThread(thread);
        connect(thread, &QThread::finished, worker, &QObject::deleteLater);
        connect(worker, &CRS232Worker::message, this, &CRS232Manager::message);
        connect(worker, &CRS232Worker::opened, this, &CRS232Manager::OnOpened);
        connect(worker, &CRS232Worker::changed, this, &CRS232Manager::OnChanged);
        thread->start();
    }
    starts++;
    QMetaObject::invokeMethod(worker, [to = worker, numbers, with = settings] { to->Open(numbers, with); });
}

void CRS232Manager::OnOpened(const QVector<int> &numbers, const QVector<int> &lost) {
    starts--;
    OnChanged(numbers, lost);
}

void CRS232Manager::OnChanged(const QVector<int> &numbers, const QVector<int> &lost) {
    if (starts > 0) {
        return;  // a later start or stop has overtaken this one
    }
    for (Rs232Port &port : ports) {
        port.open = numbers.contains(port.number);
        port.lost = lost.contains(port.number);
    }
    emit portsChanged();
}

void CRS232Manager::Stop(bool clearList) {
    for (Rs232Port &port : ports) {
        port.open = port.lost = false;
    }
    if (clearList) {
        ports.clear();
    }
    if (worker) {
        starts++;
        QMetaObject::invokeMethod(worker, [to = worker] { to->Open({}, {}); });
    }
}

void CRS232Manager::Write(const QByteArray &block) {
    if (worker) {
        QMetaObject::invokeMethod(worker, [to = worker, block] { to->Write(block); });
    }
}

bool CRS232Manager::IsOpen() const {
    return std::any_of(ports.begin(), ports.end(), [](const Rs232Port &port) { return port.open; });
}

bool CRS232Manager::HasLost() const {
    return std::any_of(ports.begin(), ports.end(), [](const Rs232Port &port) { return port.lost; });
}
