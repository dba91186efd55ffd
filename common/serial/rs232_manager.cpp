/*
 * Keeps the list of serial ports for its owner, while a CRS232Worker in a thread of its own does
 * the work on the devices. Requests go to the worker as queued calls with copies of their data,
 * and its signals come back the same way, so the list is only touched in the manager's thread.
 * `starts` counts the requests to open or close that the worker hasn't answered yet; reports are
 * ignored until it is back at 0.
 */
#include "common/serial/rs232_manager.h"

#include <QDebug>
#include <algorithm>

#include "common/serial/rs232_worker.h"

namespace {

constexpr int kStopMs = 5000;

}  // namespace

CRS232Manager::CRS232Manager(QObject *parent, SerialPorts &system) : QObject(parent), system(system) {
    // Queued signals have to copy their arguments, which needs the type to be registered.
    qRegisterMetaType<QVector<int>>();
}

CRS232Manager::~CRS232Manager() {
    if (!thread) {
        return;
    }
    Stop();
    thread->quit();
    // A QThread must not be destroyed while it runs. So it has no parent that would delete it, and
    // after a timeout it is left alone.
    if (thread->wait(kStopMs)) {
        delete thread;
    } else {
        qWarning("RS232 thread deadlock detected!!!");  // a device holds it; it ends with the program
    }
}

void CRS232Manager::Start() {
    QVector<int> unwanted;
    for (const Rs232Port &port : ports) {
        if (!port.enabled) {
            unwanted << port.number;
        }
    }
    // Later starts use the same thread and worker again; only the first one connects the signals.
    if (!thread) {
        thread = new QThread;
        worker = new CRS232Worker(system);
        worker->moveToThread(thread);
        connect(thread, &QThread::finished, worker, &QObject::deleteLater);
        connect(worker, &CRS232Worker::message, this, &CRS232Manager::message);
        connect(worker, &CRS232Worker::done, this, &CRS232Manager::OnDone);
        connect(worker, &CRS232Worker::changed, this, &CRS232Manager::OnChanged);
        thread->start();
    }
    starts++;
    QMetaObject::invokeMethod(worker, [to = worker, unwanted, with = settings] { to->Open(unwanted, with); });
}

// Start followed at once by Stop makes `starts` 2. The first answer lowers it to 1 and is ignored,
// the second lowers it to 0 and counts. Close must therefore answer too.
void CRS232Manager::OnDone(const QVector<int> &here, const QVector<int> &open) {
    starts--;
    OnChanged(here, open);
}

void CRS232Manager::OnChanged(const QVector<int> &here, const QVector<int> &open) {
    if (starts > 0) {
        return;  // a later start or stop has overtaken this one
    }
    // New ports join the list first, so that the loop below sets their state as well.
    for (const int number : here) {
        Add(number, here);
    }
    for (Rs232Port &port : ports) {
        port.open = open.contains(port.number);
        port.hasWorked |= port.open;
        // Many computers list sockets that they don't have, but no adapters.
        const bool shouldWork = port.hasWorked || (here.contains(port.number) && SerialPortFamily(port.number) > 0);
        port.lost = port.enabled && !port.open && shouldWork;
    }
    emit portsChanged();
}

/// An adapter that returns at once may get a new number, since its old one is still in use.
void CRS232Manager::Add(int number, const QVector<int> &here) {
    const auto find = [this](auto matches) { return std::find_if(ports.begin(), ports.end(), matches); };
    if (find([number](const Rs232Port &port) { return port.number == number; }) != ports.end()) {
        return;
    }
    const auto gone = find([&](const Rs232Port &port) {
        return port.enabled && port.hasWorked && !here.contains(port.number) &&
               SerialPortFamily(port.number) == SerialPortFamily(number);
    });
    if (gone == ports.end()) {
        ports.append(Rs232Port{number});
    } else {
        // The entry keeps its switch and its history: an adapter that went as 3 and returns as 4
        // stays one entry.
        gone->number = number;
    }
}

void CRS232Manager::Stop(bool clearList) {
    for (Rs232Port &port : ports) {
        // Forgetting `hasWorked` keeps a port that was closed on purpose from being reported as
        // lost.
        port.open = port.lost = port.hasWorked = false;
    }
    if (clearList) {
        ports.clear();
    }
    if (worker) {
        starts++;
        QMetaObject::invokeMethod(worker, [to = worker] { to->Close(); });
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

// Names without a port number are skipped. Start reads these switches, so they have to be in place
// before it.
void CRS232Manager::Take(const std::vector<NamedSwitch> &switches) {
    for (const NamedSwitch &port : switches) {
        if (const int number = SerialPortNumber(port.name)) {
            ports.append(Rs232Port{number, port.on});
        }
    }
}

// Only ports that are switched off are returned.
std::vector<NamedSwitch> CRS232Manager::Switches() const {
    std::vector<NamedSwitch> switches;
    for (const Rs232Port &port : ports) {
        if (!port.enabled) {
            switches.push_back({SerialDeviceName(port.number), false});
        }
    }
    return switches;
}
