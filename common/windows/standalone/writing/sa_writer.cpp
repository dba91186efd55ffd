#include "common/windows/standalone/writing/sa_writer.h"
#include "common/base/universe.h"

#include <QDir>
#include <QLocale>
#include <QRandomGenerator>
#include <QTemporaryDir>

#include "common/base/erase_if.h"
#include "common/base/texts.h"
#include "common/devices/models/device_catalogue.h"
#include "common/devices/standalone/sa_transfer.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/standalone/sa_session.h"
#include "common/windows/standalone/writing/sa_file_stream.h"
#include "common/windows/standalone/writing/sa_progress_dlg.h"
#include "common/windows/standalone/writing/write_memory_dlg.h"

namespace {

constexpr int kNameLetters = 10;
constexpr int kCardPacketBytes = 512;
constexpr std::array<quint8, kUniverseChannels> kBlack = {};

/// Empty for an interface that isn't there.
using Outcome = std::optional<SaResult>;

struct MemoryOutcome {
    Outcome result;
    bool hasClock = true;
};

const quint8 *LevelsOf(const SaLevelSource &source, int universe) {
    const quint8 *levels = source.LevelsOf(universe);
    return levels ? levels : kBlack.data();
}

QString StepText(const QString &sceneLine, int step) {
    return sceneLine + "\n- " + Translate(Text::Step) + " #" + QString::number(step + 1);
}

/// Why nothing can be written into an interface; empty when it can.
QString RefusalOf(const CDeviceRecord &device) {
    if (!CanWriteSaMemory(device)) {
        return Translate(Text::FirmwareFirst);
    }
    return device.saConfig.channelCounts[0] <= 0 ? Translate(Text::NoOutputChannels) : QString();
}

/// "3, 9 - 15"
QString RangesText(const std::vector<int> &numbers) {
    QStringList ranges;
    for (size_t i = 0, first = 0; i < numbers.size(); ++i) {
        if (i + 1 == numbers.size() || numbers[i + 1] != numbers[i] + 1) {
            const QString start = QString::number(numbers[first]), end = QString::number(numbers[i]);
            ranges += first == i ? end : start + " - " + end;
            first = i + 1;
        }
    }
    return ranges.join(QStringLiteral(", "));
}

/// A clock that was never set, or has lost its time, gets the computer's.
bool MakeSureOfClock(CDeviceLink &link, const SaModel &model) {
    const QDate kFactoryDate(2018, 1, 1);
    const std::optional<SaClock> clock = ReadSaDateTime(link, model);
    if (!clock || (clock->date.isValid() && clock->time.isValid() && clock->date != kFactoryDate)) {
        return true;
    }
    const QDateTime now = QDateTime::currentDateTime();
    return WriteSaDateTime(link, model, {now.date(), now.time()});
}

void WriteLevels(CSaImageWriter &image, const SaPlan &plan, const SaLevelSource::Times &times,
                 const SaLevelSource &source) {
    for (int i = 0; i < plan.image.universeCount; ++i) {
        image.WriteUniverse(LevelsOf(source, plan.image.firstUniverse + i));
    }
    if (!plan.HasFrames()) {
        image.WriteStep(times.fadeMs / kSaTickMs, times.waitMs / kSaTickMs,
                        {LevelsOf(source, plan.universes[0]), LevelsOf(source, plan.universes[1])});
    }
}

}  // namespace

CSaWriter::CSaWriter(CSaSession &written, QWidget *owner)
    : QObject(owner), session(written), window(owner), progress(new CSaProgressDlg(owner)), renderer(written.host) {
    connect(progress, &CSaProgressDlg::cancelled, this, &CSaWriter::Cancel);
}

CSaWriter::~CSaWriter() = default;

// The frame of all operations

void CSaWriter::Begin(const QString &title, const QString &text) {
    session.scenes.Reload();
    isBusy = true;
    isCancelled = false;
    problems.clear();
    written.clear();
    slaveCount = 0;
    progress->SetProgress(text);
    progress->Begin(title);
}

void CSaWriter::Next() {
    progress->SetCancellable(false);
    if (!tasks.empty()) {
        const Task task = std::move(tasks.front());
        tasks.pop_front();
        task();
        return;
    }
    isBusy = false;
    scratch.reset();
    chosen.clear();
    if (isCancelled) {
        problems += Translate(Text::WritingCancelled);
    }
    problems.removeDuplicates();
    const QString success = Translate(Text::ShowWritten) + '\n' + written.join('\n');
    progress->End(problems.isEmpty() || written.isEmpty() ? problems : QStringList(success) + problems);
    if (problems.isEmpty() && !written.isEmpty()) {
        PostInformation(progress->windowTitle(), success);
    }
    emit session.changed();
    emit finished(problems.isEmpty() && !isCancelled);
}

// Only while levels are rendered: an interface that is half written would be worse than one that is waited for.
void CSaWriter::Cancel() {
    progress->SetCancellable(false);
    renderer.Stop();
    tasks.clear();
    isCancelled = true;
    stream ? stream->Abort() : Next();
}

void CSaWriter::Tell(const DeviceRef &device, const QString &problem) {
    problems += Named(device, problem);
}

/// As the list shows it; 0 for none.
int CSaWriter::NumberOf(const DeviceRef &device) const {
    return session.devices.List().indexOf(device) + 1;
}

QString CSaWriter::Named(const DeviceRef &device, const QString &text) const {
    const int number = NumberOf(device);
    return number > 0 ? QString(Translate(Text::Device) + " #" + QString::number(number) + " : " + text) : text;
}

/// Tells of those that are listed but not there.
QList<DeviceRef> CSaWriter::OpenDevices() {
    QList<DeviceRef> open;
    for (const DeviceRef &device : session.devices.List()) {
        if (device->IsOpen()) {
            open += device;
        } else {
            Tell(device, Translate(device->lost ? Text::NotResponding : Text::Disconnected));
        }
    }
    if (session.devices.List().isEmpty()) {
        problems += Translate(Text::NoConnectedDevice);
    }
    return open;
}

/// Null, with the reason told, when nothing can be written.
CSaWriter::Plan CSaWriter::MakePlan(const DeviceRef &device, SaTarget target) {
    const auto plan = std::make_shared<SaPlan>(PlanSaShow(session, device, target));
    if (!plan->refusal.isEmpty()) {
        Tell(device, plan->refusal);
        return nullptr;
    }
    return plan;
}

void CSaWriter::Complete(const DeviceRef &device, SaPlan &plan, int index, int count) {
    SaOptions &options = plan.show.options;
    options.deviceIndex = index;
    options.deviceCount = count;
    options.slaveNumber = options.slave ? ++slaveCount : 0;
    session.host.CompleteShow(device, plan.universes, plan.show);
}

void CSaWriter::Render(const Plan &plan, CSaRenderer::Receiver receiver) {
    receiver.take = [this, plan, take = receiver.take, done = qint64(0), total = plan->StepCount()](
                        size_t scene, int step, const auto &times, const auto &source) mutable {
        take(scene, step, times, source);
        const QString line = Translate(Text::WritingScene).arg(plan->scenes[scene].name);
        progress->SetProgress(StepText(line, step), ++done, total);
    };
    progress->SetCancellable(true);
    renderer.Start(plan, std::move(receiver));
}

// The memory of the interfaces

/// False, and the user knows why, when no interface that is there can be written.
bool CSaWriter::CheckDevices() {
    const QList<DeviceRef> &all = session.devices.List();
    QStringList refusals;
    for (const DeviceRef &device : all) {
        const QString refusal = device->IsOpen() ? RefusalOf(*device) : QString();
        if (device->IsOpen() && refusal.isEmpty()) {
            return true;
        }
        if (!refusal.isEmpty()) {
            refusals += all.size() > 1 ? Named(device, refusal) : refusal;
        }
    }
    if (!refusals.isEmpty()) {
        ShowInformation(window, Translate(Text::Warning), refusals.join('\n'));
    }
    return refusals.isEmpty();
}

/// The others are left out, which is told at the end.
QList<DeviceRef> CSaWriter::WritableDevices() {
    QList<DeviceRef> writable = OpenDevices();
    EraseIf(writable, [this](const DeviceRef &device) {
        const QString refusal = RefusalOf(*device);
        if (!refusal.isEmpty()) {
            Tell(device, refusal);
        }
        return !refusal.isEmpty();
    });
    return writable;
}

void CSaWriter::WriteDevices(bool withScenes) {
    if (isBusy || !CheckDevices()) {
        return;
    }
    Begin(Translate(Text::SaveInMemory), Translate(Text::WritingShow));
    chosen = WritableDevices();
    // Each is told how many they are, so all are measured first.
    for (const DeviceRef &device : withScenes ? chosen : QList<DeviceRef>()) {
        tasks.push_back([this, device] { CheckRoom(device); });
    }
    for (const DeviceRef &device : qAsConst(chosen)) {
        tasks.push_back([=] { RenderMemory(device, withScenes); });
    }
    Next();
}

void CSaWriter::CheckRoom(const DeviceRef &device) {
    session.devices.Ask(device, ReadSaInfo, this, [this, device](const std::optional<quint32> &size) {
        device->memorySize = size.value_or(device->memorySize);
        if (!size || PlanSaShow(session, device, SaTarget::Memory).MemoryUse(*device) > *size) {
            problems += Translate(size ? Text::DeviceMemoryTooSmall : Text::CannotOpenStandAlone).arg(NumberOf(device));
            chosen.removeOne(device);
        }
        Next();
    });
}

void CSaWriter::RenderMemory(const DeviceRef &device, bool withScenes) {
    const Plan plan = chosen.contains(device) ? MakePlan(device, SaTarget::Memory) : nullptr;
    if (!plan) {
        Next();
        return;
    }
    Complete(device, *plan, chosen.indexOf(device), chosen.size());
    const auto job = std::make_shared<SaMemoryJob>(SaMemoryJob{plan->show, {}});
    if (!withScenes) {
        SendMemory(device, plan, job);
        return;
    }
    job->steps.resize(plan->scenes.size());
    const auto take = [plan, job](size_t scene, int, const SaLevelSource::Times &times, const SaLevelSource &source) {
        SaStep &step = job->steps[scene].emplace_back(SaStep{times.fadeMs / kSaTickMs, times.waitMs / kSaTickMs, {}});
        for (size_t output = 0; output < step.levels.size(); ++output) {
            step.levels[output] = QByteArray(reinterpret_cast<const char *>(LevelsOf(source, plan->universes[output])),
                                             plan->image.outputs[output]);
        }
    };
    Render(plan, {[] { return true; }, take, [=] { SendMemory(device, plan, job); }});
}

void CSaWriter::SendMemory(const DeviceRef &device, const Plan &plan, const std::shared_ptr<SaMemoryJob> &job) {
    const int number = NumberOf(device);
    const bool withScenes = !job->steps.empty();
    progress->SetCancellable(false);
    progress->SetProgress(Translate(withScenes ? Text::WritingDeviceMemory : Text::WritingDeviceConfig).arg(number));

    const auto show = [this, plan, number, done = std::make_shared<qint64>(), total = plan->StepCount()](int scene,
                                                                                                         int step) {
        const QString &name = plan->scenes[size_t(scene)].name;
        const QString shortName = name.size() > kNameLetters ? QString(name.left(kNameLetters) + "...") : name;
        const QString line = Translate(Text::WritingSceneInDevice).arg(shortName, QString::number(number));
        progress->SetProgress(StepText(line, step), ++*done, total);
    };
    const auto send = [model = SaModel(*device), job,
                       report = session.host.devices.Relay<int, int>(this, show)](CDeviceLink &link) {
        const bool hasClock = MakeSureOfClock(link, model);
        return MemoryOutcome{WriteSaMemory(link, model, *job, report), hasClock};
    };
    session.devices.Ask(device, send, this, [=](const MemoryOutcome &outcome) {
        if (outcome.result == SaResult::Done) {
            written += SaDeviceText(*device, number - 1);
            session.devices.allowsConfigOnly = true;
            for (const QString &loss : withScenes ? plan->losses : plan->configLosses) {
                Tell(device, loss);
            }
        } else if (outcome.result == SaResult::Failed) {
            Tell(device, Translate(Text::MemoryWritingError));
            tasks.clear();
        } else {
            problems += Translate(Text::CannotOpenStandAlone).arg(number);
        }
        if (!outcome.hasClock) {
            Tell(device, Translate(Text::ClockNotSet));
        }
        Next();
    });
}

void CSaWriter::ResetMemory() {
    if (isBusy) {
        return;
    }
    Begin(Translate(Text::ResetMemory), Translate(Text::ResetMemory) + "...");
    for (const DeviceRef &device : OpenDevices()) {
        tasks.push_back([this, device] {
            const auto reset = [](CDeviceLink &link) { return ResetSaMemory(link) == SaResult::Done; };
            session.devices.Ask(device, reset, this, [this, device](bool isReset) {
                if (!isReset) {
                    Tell(device, Translate(Text::ResetMemoryFailed));
                }
                Next();
            });
        });
    }
    Next();
}

// Cards

void CSaWriter::WriteFiles(const std::vector<CardFile> &files, SaTarget target, const QString &backupFolder) {
    if (isBusy) {
        return;
    }
    Begin(Translate(Text::SaveOnExternalSdCard), Translate(Text::WritingHeader));
    const QList<DeviceRef> &all = session.devices.List();
    std::vector<Plan> plans;
    const int openCount = int(std::count_if(all.begin(), all.end(), [](const auto &it) { return it->IsOpen(); }));
    for (const CardFile &file : files) {
        if (const Plan plan = MakePlan(file.device, target)) {
            Complete(file.device, *plan, 0, std::max(openCount, 1));
            const QString path = QDir(file.folder).filePath(plan->FileName());
            plans.push_back(plan);
            tasks.push_back([=] {
                WriteImage(plan, path, [=](bool isWritten) {
                    written += isWritten ? QStringList(QDir::toNativeSeparators(path)) : QStringList();
                    Next();
                });
            });
        }
    }
    if (!plans.empty() && target == SaTarget::ArtNet) {
        tasks.push_back([=] { TellMissingUniverses(plans); });
    }
    if (!tasks.empty() && !backupFolder.isEmpty()) {
        tasks.push_front([=] { SaveBackup(backupFolder); });
    }
    Next();
}

/// Together the images should hold all that the show plays.
void CSaWriter::TellMissingUniverses(const std::vector<Plan> &plans) {
    std::vector<int> missing;
    for (int universe = 0; universe < session.host.UniverseCount(); ++universe) {
        const bool isHeld = std::any_of(plans.begin(), plans.end(), [universe](const Plan &plan) {
            const int nth = universe - plan->image.firstUniverse;
            return nth >= 0 && nth < plan->image.universeCount;
        });
        if (!isHeld && session.host.IsUsed(universe)) {
            missing.push_back(universe + 1);
        }
    }
    if (!missing.empty()) {
        problems += Translate(Text::UniversesNotOnCard) + ' ' + RangesText(missing);
    }
    Next();
}

void CSaWriter::SaveBackup(const QString &folder) {
    const QString name =
        session.host.BackupName(QLocale::c().toString(QDate::currentDate(), QStringLiteral("yyyy_MM_dd")));
    progress->SetProgress(Translate(Text::SavingProject).arg(name));
    session.host.SaveBackup(QDir(folder).filePath(name), [this, guard = QPointer(this)](const FileReport &report) {
        if (!guard) {
            return;
        }
        if (!report.ok) {
            problems += TranslateMessage(report.error);
        }
        Next();
    });
}

void CSaWriter::WriteImage(const Plan &plan, const QString &path, const std::function<void(bool)> &then) {
    progress->SetProgress(Translate(Text::WritingHeader));
    stream = std::make_unique<CSaFileStream>(path, plan->FileSize(), [=](const QString &error) {
        renderer.Stop();
        stream.release()->deleteLater();
        if (error.isEmpty()) {
            problems += plan->losses;
        } else if (!isCancelled) {
            problems += Translate(Text::CardWritingError) + '\n' + error;
        }
        then(error.isEmpty() && !isCancelled);
    });
    const auto image = std::make_shared<CSaImageWriter>(*stream, session.host.devices.Keys(), plan->image,
                                                        QRandomGenerator::global()->generate());
    if (!image->WriteHeader(plan->show)) {
        stream->Abort();
        return;
    }
    const auto take = [plan, image](size_t scene, int step, const auto &times, const auto &source) {
        if (step == 0) {
            image->WriteScene(plan->show.scenes[scene]);
        }
        WriteLevels(*image, *plan, times, source);
    };
    Render(plan, {[this] { return !stream->IsCongested(); }, take, [this] { progress->SetCancellable(false); }});
}

void CSaWriter::WriteInternalCards() {
    if (isBusy || !CheckDevices()) {
        return;
    }
    Begin(Translate(Text::SaveOnInternalSdCard), Translate(Text::WritingCards));
    scratch = std::make_unique<QTemporaryDir>();
    chosen = WritableDevices();
    for (const DeviceRef &device : qAsConst(chosen)) {
        tasks.push_back([this, device] {
            const auto look = [model = SaModel(*device)](CDeviceLink &link) { return HasSdCard(link, model); };
            session.devices.Ask(device, look, this, [this, device](bool hasCard) {
                if (!hasCard && TakesCardThroughLink(*device)) {
                    Tell(device, Translate(Text::NoSdCard));
                }
                hasCard ? WriteInternalCard(device) : Next();
            });
        });
    }
    Next();
}

void CSaWriter::WriteInternalCard(const DeviceRef &device) {
    const Plan plan = MakePlan(device, SaTarget::Card);
    if (!plan) {
        Next();
        return;
    }
    Complete(device, *plan, 0, chosen.size());
    const QString path = scratch->filePath(QStringLiteral("SdShow.tmp"));
    WriteImage(plan, path, [=](bool isWritten) { isWritten ? SendImage(device, path, plan->FileSize()) : Next(); });
}

void CSaWriter::SendImage(const DeviceRef &device, const QString &path, qint64 size) {
    progress->SetCancellable(false);
    const auto show = [this, size](int packet) {
        progress->SetProgress(Translate(Text::WritingPacket).arg(packet), packet, size / kCardPacketBytes + 1);
    };
    const auto send = [model = SaModel(*device), path,
                       report = session.host.devices.Relay<int>(this, show)](CDeviceLink &link) {
        QFile image(path);
        return image.open(QIODevice::ReadOnly) && WriteSdShow(link, model, image, report) == SaResult::Done;
    };
    session.devices.Ask(device, send, this, [this, device](bool isSent) {
        if (isSent) {
            written += SaDeviceText(*device, NumberOf(device) - 1);
        } else {
            Tell(device, Translate(Text::CardWritingError));
            tasks.clear();
        }
        Next();
    });
}
