/*
 * Keeps the list of interfaces in use and gives each adopted one a worker. A search reports from
 * its own thread; its finds are queued to the manager's thread, where OnFound takes over lost
 * records, adopts the new one and emits the signals. Worker events come back by the same queue, so
 * the workers and the search are only touched on the manager's thread, while the list has a lock
 * for readers elsewhere. Closing has two steps: a record leaves the list at once, but its worker
 * stays until it reports its end, and a requested search waits for that.
 */
#include "common/devices/device_manager.h"

#include <QCoreApplication>
#include <algorithm>

#include "common/devices/device_search.h"
#include "common/devices/device_worker.h"
#include "common/devices/transport/device_network.h"

namespace {

// Orders by letter first, then by number. A record without a serial number has an empty prefix and
// -1 by default, so it comes before all named ones.
bool SortsBefore(const CDeviceRecord &a, const CDeviceRecord &b) {
    if (a.serialPrefix != b.serialPrefix) {
        return a.serialPrefix < b.serialPrefix;
    }
    return a.serialNumber < b.serialNumber;
}

}  // namespace

CDeviceManager::CDeviceManager(const DeviceManagerOptions &managerOptions, const DeviceKeys &deviceKeys, UsbBus &usbBus,
                               FtdiDriver *ftdiDriver, QObject *parent)
    : QObject(parent),
      options(managerOptions),
      keys(deviceKeys),
      usb(usbBus),
      ftdi(ftdiDriver),
      network(std::make_unique<CDeviceNetwork>(keys)) {
    // Qt needs these types registered to carry them as signal arguments through queued
    // connections.
    qRegisterMetaType<Connection>();
    qRegisterMetaType<DeviceRef>();
    qRegisterMetaType<DeviceFinding>();
}

CDeviceManager::~CDeviceManager() {
    // The search goes first: its destructor joins its thread, which uses the network and the lock,
    // and after that no new find can be posted.
    search.reset();
    for (const std::unique_ptr<CDeviceWorker> &worker : workers) {
        worker->Finish();  // all at once: each takes its time to say goodbye
    }
    workers.clear();
    QCoreApplication::removePostedEvents(this);  // they may hold links that need the network
}

// Network

bool CDeviceManager::OpenNetworkSocket(const QString &localAddress, quint16 localPort, quint16 devicePort) {
    return network->Open(localAddress, localPort, devicePort);
}

void CDeviceManager::CloseNetworkSocket() {
    network->Close();
}

bool CDeviceManager::IsNetworkSocketOpen() const {
    return network->IsOpen();
}

QString CDeviceManager::LocalAddress() const {
    return network->LocalAddress();
}

std::shared_ptr<void> CDeviceManager::HoldCalls() const {
    return network->HoldCalls();
}

// Search

void CDeviceManager::StartSearch(const DeviceSearchPlan &plan) {
    // Also true while an earlier plan still waits for closing interfaces; the new plan is then
    // dropped, not queued.
    if (IsSearching()) {
        return;
    }
    nextSearch = plan;
    BeginSearch();
}

// Called for a new plan and again whenever a worker has ended. A worker whose record is no longer
// listed is still closing its interface, so the plan stays in nextSearch until the last of these
// is gone.
void CDeviceManager::BeginSearch() {
    const QList<DeviceRef> known = OpenList();
    const bool areAllFree = std::all_of(workers.begin(), workers.end(),
                                        [&known](const auto &worker) { return known.contains(worker->Record()); });
    if (!nextSearch || !areAllFree) {
        return;
    }
    // Taken out of nextSearch, so that the next worker to end doesn't start the same plan again.
    const DeviceSearchPlan plan = *std::exchange(nextSearch, std::nullopt);
    searchFound = false;
    // Both callbacks run on the search's thread and only post. The find is copied, which keeps
    // record and link alive on the way. As the end is posted last, each OnFound runs before
    // OnSearchEnded.
    const auto onFound = [this](const CDeviceSearch::Found &found) {
        QMetaObject::invokeMethod(
            this, [this, found] { OnFound(found.record, found.link, found.position, found.finding); },
            Qt::QueuedConnection);
    };
    const auto onEnded = [this] {
        QMetaObject::invokeMethod(this, &CDeviceManager::OnSearchEnded, Qt::QueuedConnection);
    };
    search = std::make_unique<CDeviceSearch>(
        CDeviceSearch::Ground{options, keys, usb, ftdi, *network, openLock, sights, known}, plan, onFound, onEnded);
}

void CDeviceManager::CancelSearch() {
    // The waiting plan must go before the posted calls are run below: an OnEnded among them calls
    // BeginSearch and would start it after all. Running them here also means that deviceFound may
    // be emitted before this returns, and that no late OnSearchEnded can end a search started
    // afterwards.
    nextSearch.reset();
    search.reset();
    // What it found last is still on its way. Dropped, that interface would stay dark: later searches leave those alone
    // that were looked at.
    QCoreApplication::sendPostedEvents(this, QEvent::MetaCall);
}

void CDeviceManager::OnFound(const DeviceRef &record, const std::shared_ptr<CDeviceLink> &link, int position,
                             DeviceFinding finding) {
    // An interface that was left alone counts as found, too; an unknown one or a reached USB limit
    // doesn't.
    searchFound = searchFound || record || finding == DeviceFinding::Unwanted;
    if (record) {
        // Has to come before Adopt: once listed, the new record would match its own serial in
        // TakeOver and be closed.
        TakeOver(record, *link);
        Adopt(record, link);
    }
    emit deviceFound(record, position, finding);
    if (record) {
        TellListChanged();  // now that it has its universes
    }
}

/// One that was lost may come another way: by USB, as its network is gone. It is still the same to the user. One that
/// was silent has a row without a name, which ends when it answers or was plugged in anew.
void CDeviceManager::TakeOver(const DeviceRef &record, const CDeviceLink &link) {
    if (!record->HasSerial()) {
        return;
    }
    // OpenList returns a copy, so CloseDevice may change the list during the loop.
    for (const DeviceRef &lost : OpenList()) {
        if (lost->fullSerial == record->fullSerial) {
            // With its old universes the record counts as assigned, and AssignUniverses leaves it
            // where the user had it.
            record->ports = lost->ports;
            record->merge = lost->merge;
            CloseDevice(lost);
        } else if (lost->fullSerial.isEmpty() && !lost->IsNetwork()) {
            // This runs later on the silent one's thread, so the place is copied now. The silent
            // one goes if the new one sits in its place or if it was unplugged; otherwise it is
            // another interface and stays.
            Tell(lost, [place = link.Place()](CDeviceLink &silent) {  // after a firmware update that is running
                const bool isOver = silent.Place() == place || !silent.IsStillThere();
                if (isOver) {
                    silent.Leave();
                }
                return isOver;
            });
        }
    }
}

void CDeviceManager::OnSearchEnded() {
    if (search) {  // else it was cancelled
        // Reset before the signal, so that a receiver may start the next search at once.
        search.reset();
        emit searchFinished(searchFound);
    }
}

// Interfaces and their workers

void CDeviceManager::Adopt(const DeviceRef &record, const std::shared_ptr<CDeviceLink> &link) {
    // Brings each event to the manager's thread, where the fields that aren't Shared, such as the
    // address, may be written. The captured record stays alive until the call has run.
    const auto later = [this](auto action) { QMetaObject::invokeMethod(this, action, Qt::QueuedConnection); };
    CDeviceWorker::Events events;
    events.stateChanged = [this, later] { later([this] { TellListChanged(); }); };
    events.identityChanged = [this, later, record](const DeviceFacts &facts) {
        later([this, record, facts] { OnIdentityChanged(record, facts); });
    };
    events.moved = [this, later, record](const QHostAddress &address) {
        later([this, record, address] {
            record->address = address;
            TellListChanged();
        });
    };
    events.leaving = [this, later, record] { later([this, record] { CloseDevice(record); }); };
    // The worker is deleted by a later call on this thread, not inside its own callback.
    events.ended = [this, later](CDeviceWorker *worker) { later([this, worker] { OnEnded(worker); }); };
    workers.push_back(std::make_unique<CDeviceWorker>(record, link, options, openLock, events));
    InsertOpenDevice(record);
}

// The pointer is only compared, never followed. This may have been the last one that a waiting
// search needed gone.
void CDeviceManager::OnEnded(CDeviceWorker *worker) {
    workers.erase(std::remove_if(workers.begin(), workers.end(),
                                 [&](const std::unique_ptr<CDeviceWorker> &entry) { return entry.get() == worker; }),
                  workers.end());
    BeginSearch();
}

void CDeviceManager::OnIdentityChanged(const DeviceRef &record, const DeviceFacts &facts) {
    // The port modes in use are put back after the model is identified anew, so that changed facts
    // don't undo what was chosen for the ports.
    const std::array<DevicePort, 4> ports = record->ports;
    IdentifyModel(*record, facts, options);
    for (size_t i = 0; i < ports.size(); ++i) {
        record->ports[i].mode = ports[i].mode;
    }
}

// Also finds a worker that is still closing. Null for a record that has none, such as a virtual
// one.
CDeviceWorker *CDeviceManager::WorkerOf(const DeviceRef &record) const {
    for (const std::unique_ptr<CDeviceWorker> &worker : workers) {
        if (worker->Record() == record) {
            return worker.get();
        }
    }
    return nullptr;
}

// Work goes to the worker's thread, and what it returns comes back here through the event queue.
void CDeviceManager::Post(const DeviceRef &record, const QObject *context, DeviceWork work) {
    const QPointer<const QObject> guard(context);
    const auto onWorker = [this, guard, work](CDeviceLink *link) {
        const std::function<void()> then = work(link);
        QMetaObject::invokeMethod(
            this,
            [guard, then] {
                // Checked only here, right before the call, as the context may have been deleted
                // while the work ran.
                if (guard) {
                    then();
                }
            },
            Qt::QueuedConnection);
    };
    if (CDeviceWorker *worker = WorkerOf(record)) {
        worker->Post(onWorker);
    } else {
        // Without a worker the work gets no link and runs at once, but its result is still queued,
        // so the caller never gets it before Post returns.
        onWorker(nullptr);
    }
}

void CDeviceManager::CloseDevice(const DeviceRef &record) {
    {
        // The lock must be released before TellListChanged, which takes it again through OpenList
        // and would block forever.
        const std::lock_guard<std::mutex> guard(listLock);
        openList.removeOne(record);
    }
    if (CDeviceWorker *worker = WorkerOf(record)) {
        worker->Finish();
    }
    TellListChanged();
}

void CDeviceManager::ClearDeviceLists() {
    // Cancelling delivers the last finds, which may add interfaces. Done first, these are closed
    // below as well.
    CancelSearch();
    for (const DeviceRef &record : OpenList()) {
        CloseDevice(record);
    }
}

void CDeviceManager::TellListChanged() {
    ReportErrors(false);
    emit listChanged();
}

// Index 0 is USB, 1 network. When a second USB interface fails after a first, failed[0] was true
// already and nothing is sent; once both are back or closed, it turns false and that is sent.
void CDeviceManager::ReportErrors(bool always) {
    bool failed[2] = {};
    for (const DeviceRef &record : OpenList()) {
        if (!record->IsOpen()) {
            failed[record->IsNetwork()] = true;
        }
    }
    for (int type = 0; type < 2; ++type) {
        if (always || failed[type] != wasFailed[type]) {
            emit error(type ? Connection::Network : Connection::Usb, failed[type]);
        }
        wasFailed[type] = failed[type];
    }
}

// The list

QList<DeviceRef> CDeviceManager::OpenList() const {
    // The copy is the caller's own, but its records are the shared ones and go on changing.
    const std::lock_guard<std::mutex> guard(listLock);
    return openList;
}

// Relies on a sorted list: 5 goes between 3 and 7. Equal ones go behind those already there.
void CDeviceManager::InsertOpenDevice(const DeviceRef &record) {
    const std::lock_guard<std::mutex> guard(listLock);
    const auto at = std::find_if(openList.begin(), openList.end(),
                                 [&](const DeviceRef &listed) { return SortsBefore(*record, *listed); });
    openList.insert(at, record);
}

void CDeviceManager::SortDevices() {
    const std::lock_guard<std::mutex> guard(listLock);
    std::stable_sort(openList.begin(), openList.end(),
                     [](const DeviceRef &a, const DeviceRef &b) { return SortsBefore(*a, *b); });
}

// Counts the ports of closed and silent interfaces as well.
int CDeviceManager::GetNbUniverses() const {
    int count = 0;
    for (const DeviceRef &record : OpenList()) {
        count += record->portCount;
    }
    return count;
}

void CDeviceManager::AssignUniverses(int universeCount) {
    // At least one entry, so that the search for the least used universe finds one even for a
    // count of 0.
    std::vector<int> uses(size_t(qMax(1, universeCount))), missed;
    QList<DeviceRef> records = OpenList();
    // Those that another program plays are mostly left to it, and silent ones may never play. They get what remains.
    const auto turn = [](const DeviceRef &record) { return record->fullSerial.isEmpty() ? 2 : int(record->wasTaken); };
    std::stable_sort(records.begin(), records.end(),
                     [&turn](const DeviceRef &a, const DeviceRef &b) { return turn(a) < turn(b); });
    const auto forEachPort = [&records](const auto &action) {
        for (const DeviceRef &record : records) {
            std::for_each_n(record->ports.begin(), int(record->portCount),
                            [&](DevicePort &port) { action(port, *record); });
        }
    };
    // First pass: counts the working ports of each universe and notes the universes of missing or
    // late ones. A port beyond the count is ignored here and keeps its universe, as the second
    // pass only touches negative ones.
    forEachPort([&](const DevicePort &port, const CDeviceRecord &record) {
        if (port.universe < 0 || port.universe >= int(uses.size())) {
            return;
        }
        // Closed here but played by another program, so its universe isn't dark.
        const bool isOfOthers = record.wasTaken && !record.TakesLevels();
        if ((record.IsOpen() && !record.isLate) || isOfOthers) {
            uses[size_t(port.universe)]++;
        } else {
            missed.push_back(port.universe);
        }
    });
    // Second pass, with 4 universes, working ports on 0 and 1 and a missing one on 2: the first
    // new port gets 2, the next gets 3 as the least used, and a third gets 0, the lowest of
    // equals.
    forEachPort([&](DevicePort &port, const CDeviceRecord &) {
        if (port.universe < 0) {
            // A new one may replace one that has failed.
            const auto dark = std::find_if(missed.begin(), missed.end(), [&](int it) { return uses[size_t(it)] == 0; });
            const auto next = std::min_element(uses.begin(), uses.end());
            port.universe = dark != missed.end() ? *dark : int(next - uses.begin());
            uses[size_t(port.universe)]++;
        }
    });
}

// Ports

void CDeviceManager::SetSaMode(const DeviceRef &record, bool readPortCode) {
    // Done on this thread before the work is posted, so that the modes are set by the time they
    // are sent.
    if (readPortCode) {
        ApplyPortConfig(*record);
    }
    Tell(record, [](CDeviceLink &link) { return SendPortMode(link); });
}

void CDeviceManager::SwitchSaMode(bool readPortCode) {
    for (const DeviceRef &record : OpenList()) {
        if (record->IsOpen()) {
            SetSaMode(record, readPortCode);
        }
    }
}

void CDeviceManager::SetInputStream(const DeviceRef &record, bool on) {
    // Without a worker the call has no effect, and nothing is remembered for later.
    if (CDeviceWorker *worker = WorkerOf(record)) {
        worker->SetInputStream(on);
    }
}

void CDeviceManager::FlushDevice(const DeviceRef &record) {
    Tell(record, [](CDeviceLink &link) { return link.Flush(); });
}

DeviceRef CDeviceManager::AddVirtualDevice(int firstUniverse, int universeCount, const QString &modelName) const {
    static constexpr const char *kModels[] = {"OLSA E 1024", "OLSA E PRO", "KELDA-E 512", "KELDA-E 1024",
                                              "KELDA-E 2048"};
    if (std::none_of(std::begin(kModels), std::end(kModels),
                     [&](const char *model) { return modelName == QLatin1String(model); })) {
        return nullptr;
    }

    // The model is identified from made-up facts in the same way as from those a real interface
    // tells.
    DeviceFacts facts;
    facts.modelName = modelName;
    facts.version = {2, 5, 2, 3};
    facts.serial = QStringLiteral("C22A00E00000");
    if (const DefaultDmxConfig *config = DefaultConfigOf(modelName)) {
        facts.portCode = config->portCode;
        facts.channelCode = config->channelCode;
        facts.optionCode = config->optionCode;
    }
    auto record = std::make_shared<CDeviceRecord>(kWiredDevice);
    record->isVirtual = true;
    // Keeps it from counting as open or taking levels. The key slot is set too, as the constructor
    // gives network kinds slot 1.
    record->state = -1;
    record->keySlot = 0;
    record->saConfig.ioMode = 1;
    if (!IdentifyModel(*record, facts, options)) {
        return nullptr;
    }
    // Needs the port count that IdentifyModel has set. The ports are moved down to fit: with 4
    // universes and 2 ports, a first universe of 3 becomes 2, and the ports get 2 and 3.
    const int first = qMin(firstUniverse, universeCount - record->portCount);
    for (int i = 0; i < record->portCount; ++i) {
        record->ports[size_t(i)].saUniverse = first + i;
    }
    return record;
}
