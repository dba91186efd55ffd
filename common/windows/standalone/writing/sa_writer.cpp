/*
 * Writes the stand-alone show into the memory or internal cards of the interfaces, or into image
 * files, and can erase the memory. An operation calls Begin, queues its tasks and starts them with
 * Next; each task leads to one further call of Next, often from the callback of an interface or a
 * stream. Levels come through Render and are collected in a job or passed on to an image writer.
 * Meanwhile problems, written and untold gather what happened, which Next reports once the queue
 * is empty. Until then isBusy turns away another operation.
 */
#include "common/windows/standalone/writing/sa_writer.h"

#include <QDir>
#include <QLocale>
#include <QRandomGenerator>
#include <QTemporaryDir>
#include <QTimer>

#include "common/base/erase_if.h"
#include "common/base/texts.h"
#include "common/base/universe.h"
#include "common/devices/models/device_catalogue.h"
#include "common/devices/standalone/sa_transfer.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/standalone/sa_session.h"
#include "common/windows/standalone/writing/sa_file_stream.h"
#include "common/windows/standalone/writing/sa_progress_dlg.h"
#include "common/windows/standalone/writing/write_memory_dlg.h"

// Right also covers an interface from which no clock could be read, since there is nothing to tell
// the user about it.
enum class SaClockState { Right, Set, NotSet };

namespace {

constexpr int kNameLetters = 10;
constexpr int kCardPacketBytes = 512;
constexpr int kClockToleranceS = 120;  // some tell no seconds
constexpr std::array<quint8, kUniverseChannels> kBlack = {};

/// Empty for an interface that isn't there.
using Outcome = std::optional<SaResult>;

// Made without values, it has no result and a clock that is Right, so an interface that isn't
// there causes no message about its clock.
struct MemoryOutcome {
    Outcome result;
    SaClockState clock{};
};

const quint8 *LevelsOf(const SaLevelSource &source, int universe) {
    // A universe without levels in the source counts as black, so callers can read a full universe
    // without checking for null.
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
    // The numbers must ascend. For 3, 9, 10, 11 the run starting at 3 ends at once because 9 isn't
    // 4, and the next one ends with the list, which gives "3, 9 - 11".
    for (size_t i = 0, first = 0; i < numbers.size(); ++i) {
        if (i + 1 == numbers.size() || numbers[i + 1] != numbers[i] + 1) {
            const QString start = QString::number(numbers[first]), end = QString::number(numbers[i]);
            ranges += first == i ? end : start + " - " + end;
            first = i + 1;
        }
    }
    return ranges.join(QStringLiteral(", "));
}

/// A clock that was never set, or has lost its time, gets the computer's. Before schedules, so does one that is wrong.
SaClockState MakeSureOfClock(CDeviceLink &link, const SaModel &model, bool hasSchedules) {
    // A clock that still shows this day is taken as never set, even though the date itself is
    // valid.
    const QDate kFactoryDate(2018, 1, 1);
    const std::optional<SaClock> clock = ReadSaDateTime(link, model);
    const QDateTime now = QDateTime::currentDateTime();
    if (!clock) {
        return SaClockState::Right;
    }
    const bool isSet = clock->date.isValid() && clock->time.isValid() && clock->date != kFactoryDate;
    // The difference counts in both directions: 120 seconds fast or slow is accepted before
    // schedules, 121 is not. Without schedules any plausible time is left alone.
    if (isSet && (!hasSchedules || std::abs(QDateTime(clock->date, clock->time).secsTo(now)) <= kClockToleranceS)) {
        return SaClockState::Right;
    }
    return WriteSaDateTime(link, model, {now.date(), now.time()}) ? SaClockState::Set : SaClockState::NotSet;
}

void WriteLevels(CSaImageWriter &image, const SaPlan &plan, const CSaRenderer::Ticks &ticks,
                 const SaLevelSource &source) {
    // The universe count is 0 for an image of steps, so either this loop writes a frame or the
    // block below writes a step, never both.
    for (int i = 0; i < plan.image.universeCount; ++i) {
        image.WriteUniverse(LevelsOf(source, plan.image.firstUniverse + i));
    }
    if (!plan.HasFrames()) {
        image.WriteStep(ticks.fade, ticks.wait,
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
    // Plans are made from the scenes of the session, so these are brought up to date before any
    // task looks at them.
    session.scenes.Reload();
    isBusy = true;
    isCancelled = false;
    problems.clear();
    success = Translate(Text::ShowWritten);
    written.clear();
    holdings.clear();
    dark.clear();
    lit.clear();
    // All universes in use start as dark. MarkLight moves them to lit as soon as a rendered step
    // has light in them, and TellMissingUniverses looks only at those.
    for (int universe = 0; universe < session.host.UniverseCount(); ++universe) {
        if (session.host.IsUsed(universe)) {
            dark.push_back(universe);
        }
    }
    slaveCount = 0;
    // Set first, because the dialog shows the stored text as soon as it begins.
    progress->SetProgress(text);
    progress->Begin(title);
}

void CSaWriter::Next() {
    progress->SetCancellable(false);
    if (!tasks.empty()) {
        // Taken out of the queue before it runs: a task may call Next before it returns, or clear
        // the queue, and must neither run twice nor be destroyed while running.
        const Task task = std::move(tasks.front());
        tasks.pop_front();
        task();
        return;
    }
    // Off before the signals below, so that whoever hears finished can start another operation.
    isBusy = false;
    scratch.reset();
    chosen.clear();
    if (isCancelled) {
        problems += Translate(Text::WritingCancelled);
    }
    // Whoever is still in untold got neither a success nor a problem, for instance after a cancel.
    // The loop runs over a copy because Tell removes entries from the list.
    for (const DeviceRef &device : QList<DeviceRef>(untold)) {
        Tell(device, Translate(Text::NothingWritten));
    }
    problems.removeDuplicates();
    const CModalGuard guard;  // the keyboard goes back to where it was before the progress
    const QString all = success + '\n' + written.join('\n');
    // Three cases: without problems the dialog gets an empty list and closes, and the success is
    // posted separately. With problems and something written, the success heads the list. With
    // problems alone, only these are listed.
    progress->End(problems.isEmpty() || written.isEmpty() ? problems : QStringList(all) + problems);
    if (problems.isEmpty() && !written.isEmpty()) {
        PostInformation(progress->windowTitle(), all);
    }
    emit session.changed();
    // Losses and clock messages are problems too, so false doesn't mean that nothing was written.
    emit finished(problems.isEmpty() && !isCancelled);
}

// Only while levels are rendered: an interface that is half written would be worse than one that is waited for.
void CSaWriter::Cancel() {
    progress->SetCancellable(false);
    renderer.Stop();
    tasks.clear();
    // Must be set before Abort, as the callback of the stream reads it to tell a cancel from an
    // error. That callback also leads on to Next, which is why Next is called here only without a
    // stream.
    isCancelled = true;
    stream ? stream->Abort() : Next();
}

void CSaWriter::Tell(const DeviceRef &device, const QString &problem) {
    // Any message about an interface settles it, so that Next doesn't add that nothing was
    // written. For an image made for no interface there is nothing to remove, and Named leaves the
    // text without a number.
    untold.removeOne(device);
    problems += Named(device, problem);
}

void CSaWriter::TellNumbered(const DeviceRef &device, const QString &problem) {
    untold.removeOne(device);
    // For texts that have a place for the number themselves; Tell would put it in front a second
    // time.
    problems += problem.arg(NumberOf(device));
}

void CSaWriter::TellWritten(const DeviceRef &device, SaClockState clock) {
    untold.removeOne(device);
    written += SaDeviceText(*device, NumberOf(device) - 1);
    if (clock == SaClockState::Set) {
        written += Named(device, Translate(Text::ClockWasSet));
    }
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
    // Shared, because tasks, render callbacks and holdings keep the plan beyond this call. It
    // stays changeable for Complete, and for Render, which adds losses.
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
    // Slaves are counted from 1 through the whole operation, and others get 0: slave, master,
    // slave become 1, 0, 2. So this must run once for each plan, in the order of the interfaces.
    options.slaveNumber = options.slave ? ++slaveCount : 0;
    session.host.CompleteShow(device, plan.universes, plan.show);
}

void CSaWriter::Render(const Plan &plan, CSaRenderer::Receiver receiver) {
    // Puts itself around the receiver's own function, which is captured before it is replaced. The
    // count of steps done lives in the closure and so starts at 0 for each plan.
    receiver.take = [this, plan, take = receiver.take, done = qint64(0), total = plan->StepCount()](
                        size_t scene, int step, const auto &ticks, const auto &source) mutable {
        take(scene, step, ticks, source);
        MarkLight(source);
        // Noted while rendering, since the times aren't known earlier. The losses of a plan are
        // therefore complete only after its last step.
        if (std::max(ticks.fade, ticks.wait) > kSaMaxTicks) {
            constexpr int kMinutes = kSaMaxTicks * kSaTickMs / 60000;
            plan->Lose(plan->scenes[scene],
                       Translate(Text::StepsShortened).arg(QStringLiteral("%1 min").arg(kMinutes)));
        }
        const QString line = Translate(Text::WritingScene).arg(plan->scenes[scene].name);
        progress->SetProgress(StepText(line, step), ++done, total);
    };
    progress->SetCancellable(true);
    renderer.Start(plan, std::move(receiver));
}

void CSaWriter::MarkLight(const SaLevelSource &source) {
    // A universe leaves the list at its first light, so it enters lit only once and later steps
    // have fewer universes to scan. Settings written without scenes render nothing and leave lit
    // empty.
    EraseIf(dark, [&](int universe) {
        const quint8 *levels = LevelsOf(source, universe);
        const bool isLit = std::any_of(levels, levels + kUniverseChannels, [](quint8 level) { return level > 0; });
        if (isLit) {
            lit.push_back(universe);
        }
        return isLit;
    });
}

/// Together the interfaces, or the files, should hold all light of the scenes.
void CSaWriter::TellMissingUniverses() {
    std::vector<int> missing;
    // Only what was really written is in holdings, so an interface that failed doesn't count as
    // playing its universes. Universe 2 is told as 3, as users count from 1.
    for (const int universe : lit) {
        if (std::none_of(holdings.begin(), holdings.end(),
                         [universe](const Holding &one) { return one.second->Plays(universe); })) {
            missing.push_back(universe + 1);
        }
    }
    std::sort(missing.begin(), missing.end());
    // Every interface that was written gets the message. For several files the same text is added
    // repeatedly, and Next removes the duplicates.
    for (size_t i = 0; i < holdings.size() && !missing.empty(); ++i) {
        const QString numbers = RangesText(missing);
        if (const DeviceRef &device = holdings[i].first) {
            Tell(device, Translate(Text::UniversesNotPlayed).arg(numbers));
        } else {
            problems += Translate(Text::UniversesNotOnCard) + ' ' + numbers;
        }
    }
    Next();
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
    // With no interface open there is no refusal and the answer is true. The operation then
    // begins, and OpenDevices tells why each of them is missing.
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
    chosen = untold = WritableDevices();
    // Each is told how many they are, so all are looked at first.
    for (const DeviceRef &device : qAsConst(chosen)) {
        // The checks may take interfaces out of chosen. They are all queued before the first
        // RenderMemory, which needs the final number of interfaces for the options of each show.
        tasks.push_back([=] { withScenes ? CheckRoom(device) : CheckShowInside(device); });
    }
    if (!withScenes) {
        success = Translate(Text::SettingsUpdated);
        tasks.push_back([this] { AskForForeignShows(); });
    }
    for (const DeviceRef &device : qAsConst(chosen)) {
        tasks.push_back([=] { RenderMemory(device, withScenes); });
    }
    tasks.push_back([this] { TellMissingUniverses(); });
    Next();
}

void CSaWriter::CheckRoom(const DeviceRef &device) {
    session.devices.Ask(device, ReadSaInfo, this, [this, device](const std::optional<quint32> &size) {
        device->memorySize = size.value_or(device->memorySize);
        // Without an answer the old size stays and the interface is dropped as one that can't be
        // opened. With one, a show that fits exactly still passes.
        if (!size || PlanSaShow(session, device, SaTarget::Memory).MemoryUse(*device) > *size) {
            TellNumbered(device, Translate(size ? Text::DeviceMemoryTooSmall : Text::CannotOpenStandAlone));
            chosen.removeOne(device);
        }
        Next();
    });
}

/// The settings tell how many scenes and channels there are, so another show would play wrongly with them.
void CSaWriter::CheckShowInside(const DeviceRef &device) {
    const auto read = [model = SaModel(*device)](CDeviceLink &link) { return ReadSaOptions(link, model, {}); };
    session.devices.Ask(device, read, this, [=](const std::optional<SaOptions> &inside) {
        // Options that couldn't be read don't count as foreign, nor does an empty memory, so
        // neither leads to a question.
        if (inside && !session.ownShows.Recognise(device, *inside) && !inside->isBlank) {
            foreign += device;
        }
        Next();
    });
}

void CSaWriter::AskForForeignShows() {
    // Not from here: an interface gets no levels until this returns.
    QTimer::singleShot(0, this, [this] {
        QStringList lines;
        for (const DeviceRef &device : qAsConst(foreign)) {
            lines += SaDeviceText(*device, NumberOf(device) - 1);
        }
        const QString question = lines.join('\n') + "\n\n" + Translate(Text::ForeignShowInside);
        // No question without foreign shows. After a no, those interfaces leave chosen but stay in
        // untold, so the final report says that nothing was written into them; the others go on.
        if (!lines.isEmpty() && !AskToGoOn(progress, progress->windowTitle(), question)) {
            EraseIf(chosen, [this](const DeviceRef &device) { return foreign.contains(device); });
        }
        foreign.clear();
        Next();
    });
}

void CSaWriter::RenderMemory(const DeviceRef &device, bool withScenes) {
    // An interface that a check has dropped is skipped without a message here, because it was told
    // then or is still in untold.
    const Plan plan = chosen.contains(device) ? MakePlan(device, SaTarget::Memory) : nullptr;
    if (!plan) {
        Next();
        return;
    }
    Complete(device, *plan, chosen.indexOf(device), chosen.size());
    // The job has its own copy of the show, so whatever KeepScenes does to it leaves plan->show
    // unchanged. Its steps stay empty when only settings are written, and SendMemory recognises
    // that case by this.
    const auto job = std::make_shared<SaMemoryJob>(SaMemoryJob{plan->show, {}});
    if (!withScenes) {
        session.ownShows.KeepScenes(*device, job->show);
        SendMemory(device, plan, job);
        return;
    }
    job->steps.resize(plan->scenes.size());
    const auto take = [plan, job](size_t scene, int, const CSaRenderer::Ticks &ticks, const SaLevelSource &source) {
        SaStep &step = job->steps[scene].emplace_back(SaStep{ticks.fade, ticks.wait, {}});
        for (size_t output = 0; output < step.levels.size(); ++output) {
            // Copies as many levels as the output has channels. A mere pointer wouldn't do, since
            // the source moves on with the next step and is gone after the scene.
            step.levels[output] = QByteArray(reinterpret_cast<const char *>(LevelsOf(source, plan->universes[output])),
                                             plan->image.outputs[output]);
        }
    };
    // Steps are only collected in memory here, so the receiver is ready at any time. Nothing is
    // sent before the last one, and a cancel during rendering leaves the interface untouched.
    Render(plan, {[] { return true; }, take, [=] { SendMemory(device, plan, job); }});
}

void CSaWriter::SendMemory(const DeviceRef &device, const Plan &plan, const std::shared_ptr<SaMemoryJob> &job) {
    const int number = NumberOf(device);
    const bool withScenes = !job->steps.empty();
    progress->SetCancellable(false);
    progress->SetProgress(Translate(withScenes ? Text::WritingDeviceMemory : Text::WritingDeviceConfig).arg(number));

    // The counter is shared so that all copies of this function go on with the same count. A name
    // of 14 letters is shown as its first 10 and three dots.
    const auto show = [this, plan, number, done = std::make_shared<qint64>(), total = plan->StepCount()](int scene,
                                                                                                         int step) {
        const QString &name = plan->scenes[size_t(scene)].name;
        const QString shortName = name.size() > kNameLetters ? QString(name.left(kNameLetters) + "...") : name;
        const QString line = Translate(Text::WritingSceneInDevice).arg(shortName, QString::number(number));
        progress->SetProgress(StepText(line, step), ++*done, total);
    };
    const auto send = [model = SaModel(*device), job, hasSchedules = plan->HasSchedules(),
                       report = session.host.devices.Relay<int, int>(this, show)](CDeviceLink &link) {
        // The clock is set before the show is written, and its state is kept apart from the
        // result, so either can fail without hiding the other. Settings alone don't ask for an
        // exact time.
        const SaClockState clock = MakeSureOfClock(link, model, !job->steps.empty() && hasSchedules);
        return MemoryOutcome{WriteSaMemory(link, model, *job, report), clock};
    };
    session.devices.Ask(device, send, this, [=](const MemoryOutcome &outcome) {
        if (outcome.result == SaResult::Done) {
            TellWritten(device, outcome.clock);
            holdings.emplace_back(device, plan);
            session.devices.allowsConfigOnly = true;
            // Where the host fills the memory, writing only the settings doesn't replace what is
            // remembered of the show inside.
            if (withScenes || !session.host.traits.fillsMemory) {
                session.ownShows.Remember(*device, plan->show);
            }
            for (const QString &loss : withScenes ? plan->losses : plan->configLosses) {
                Tell(device, loss);
            }
        } else if (outcome.result == SaResult::Failed) {
            const QString state = withScenes ? QString('\n' + Translate(Text::ShowIncomplete)) : QString();
            Tell(device, Translate(Text::MemoryWritingError) + state);
            session.devices.allowsConfigOnly = false;
            // The memory may now hold half a show, so the remaining interfaces are left as they
            // are; Next tells that nothing was written into them. An interface that merely
            // couldn't be opened, below, doesn't stop the others.
            tasks.clear();
        } else {
            TellNumbered(device, Translate(Text::CannotOpenStandAlone));
        }
        if (outcome.clock == SaClockState::NotSet) {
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
    // Takes every open interface, even one that RefusalOf would keep from being written. Nothing
    // is added to written, so a reset without problems ends without a message.
    for (const DeviceRef &device : OpenDevices()) {
        tasks.push_back([this, device] {
            const auto reset = [](CDeviceLink &link) { return ResetSaMemory(link) == SaResult::Done; };
            session.devices.Ask(device, reset, this, [this, device](bool isReset) {
                if (!isReset) {
                    Tell(device, Translate(Text::ResetMemoryFailed));
                }
                if (session.host.traits.fillsMemory) {
                    session.devices.OutdateScenes();  // the settings alone would tell of scenes that are gone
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
    const int openCount = int(std::count_if(all.begin(), all.end(), [](const auto &it) { return it->IsOpen(); }));
    for (const CardFile &file : files) {
        if (const Plan plan = MakePlan(file.device, target)) {
            // An image can be made with no interface open, but the show still has to count at
            // least one. Each image is made as the first of them, with index 0.
            Complete(file.device, *plan, 0, std::max(openCount, 1));
            const QString path = QDir(file.folder).filePath(plan->FileName());
            tasks.push_back([=] { WriteFile(plan, path); });
        }
    }
    // The backup goes ahead of the images, and is left out when no plan could be made.
    if (!tasks.empty() && !backupFolder.isEmpty()) {
        tasks.push_front([=] { SaveBackup(backupFolder); });
    }
    tasks.push_back([this] { TellMissingUniverses(); });
    Next();
}

/// The old show stays until the new one is whole, unless there is room for one of them only.
void CSaWriter::WriteFile(const Plan &plan, const QString &path) {
    const auto write = [=](bool removesOld) {
        WriteImage(plan, path, removesOld, [=](bool isWritten) {
            if (isWritten) {
                written += QDir::toNativeSeparators(path);
                // No interface marks this as a file, for which TellMissingUniverses uses other
                // words.
                holdings.emplace_back(nullptr, plan);
            }
            Next();
        });
    };
    if (!CSaFileStream::HasRoomOnlyInPlaceOf(path, plan->FileSize())) {
        write(false);
        return;
    }
    // Asked from the event loop, after the task has returned, as in AskForForeignShows. A no gives
    // up this file only, and the queue goes on.
    QTimer::singleShot(0, this, [=] {
        const QString name = QDir::toNativeSeparators(path);
        if (AskToReplace(progress, name + "\n\n" + Translate(Text::OldShowGoesFirst))) {
            write(true);
        } else {
            problems += name + " : " + Translate(Text::NothingWritten);
            Next();
        }
    });
}

void CSaWriter::SaveBackup(const QString &folder) {
    const QString name =
        session.host.BackupName(QLocale::c().toString(QDate::currentDate(), QStringLiteral("yyyy_MM_dd")));
    progress->SetProgress(Translate(Text::SavingProject).arg(name));
    // The report may come after the writer is gone, so the guard is checked before any member is
    // used. A failed backup is told but doesn't keep the images from being written.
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

void CSaWriter::WriteImage(const Plan &plan, const QString &path, bool removesOld,
                           const std::function<void(bool)> &then) {
    progress->SetProgress(Translate(Text::WritingHeader));
    stream = std::make_unique<CSaFileStream>(path, plan->FileSize(), removesOld, [=](const QString &error) {
        // The renderer stops first, because its functions use the stream. Releasing it empties the
        // member for the next image and for Cancel, and deletion waits because this callback comes
        // from the stream itself.
        renderer.Stop();
        stream.release()->deleteLater();
        if (error.isEmpty()) {
            problems += plan->losses;
        } else if (!isCancelled) {
            problems += Translate(Text::CardWritingError) + '\n' + error;
        }
        const bool isWritten = error.isEmpty() && !isCancelled;
        // The old show was given up for the new one, so a failure or a cancel leaves no whole show
        // at this path.
        if (removesOld && !isWritten) {
            problems += Translate(Text::ShowIncomplete);
        }
        then(isWritten);
    });
    const auto image = std::make_shared<CSaImageWriter>(*stream, session.host.devices.Keys(), plan->image,
                                                        QRandomGenerator::global()->generate());
    if (!image->WriteHeader(plan->show)) {
        // Nothing else is done here: the callback above reports the error and calls then. Calling
        // Next as well would start two tasks at once.
        stream->Abort();
        return;
    }
    const auto take = [plan, image](size_t scene, int step, const auto &ticks, const auto &source) {
        // The head of a scene has to precede its steps, and step 0 is the first that the renderer
        // hands over for each scene.
        if (step == 0) {
            image->WriteScene(plan->show.scenes[scene]);
        }
        WriteLevels(*image, *plan, ticks, source);
    };
    // A congested stream holds the renderer back, so levels don't pile up faster than they are
    // written. The last step only ends the time for cancelling; the operation goes on from the
    // callback of the stream, once the file is finished.
    Render(plan, {[this] { return !stream->IsCongested(); }, take, [this] { progress->SetCancellable(false); }});
}

void CSaWriter::WriteInternalCards() {
    if (isBusy || !CheckDevices()) {
        return;
    }
    Begin(Translate(Text::SaveOnInternalSdCard), Translate(Text::WritingCards));
    // Lives until Next ends the operation, as the images are still read from it while they are
    // sent.
    scratch = std::make_unique<QTemporaryDir>();
    chosen = untold = WritableDevices();
    for (const DeviceRef &device : qAsConst(chosen)) {
        tasks.push_back([this, device] {
            const auto look = [model = SaModel(*device)](CDeviceLink &link) { return HasSdCard(link, model); };
            session.devices.Ask(device, look, this, [this, device](bool hasCard) {
                // Only an interface that takes its card through the link is told that it has none.
                // Any other without a card stays in untold and is reported as not written.
                if (!hasCard && TakesCardThroughLink(*device)) {
                    Tell(device, Translate(Text::NoSdCard));
                }
                hasCard ? WriteInternalCard(device) : Next();
            });
        });
    }
    tasks.push_back([this] { TellMissingUniverses(); });
    Next();
}

void CSaWriter::WriteInternalCard(const DeviceRef &device) {
    const Plan plan = MakePlan(device, SaTarget::Card);
    if (!plan) {
        Next();
        return;
    }
    Complete(device, *plan, 0, chosen.size());
    // One name serves all interfaces, because an image is sent before the task for the next one
    // starts.
    const QString path = scratch->filePath(QStringLiteral("SdShow.tmp"));
    WriteImage(plan, path, false, [=](bool isWritten) { isWritten ? SendImage(device, plan, path) : Next(); });
}

void CSaWriter::SendImage(const DeviceRef &device, const Plan &plan, const QString &path) {
    progress->SetCancellable(false);
    const auto show = [this, size = plan->FileSize()](int packet) {
        // Rounds up for a last packet that isn't full: 1000 bytes give 1 + 1 = 2 packets. The
        // total is never 0, which the dialog would show as unknown.
        progress->SetProgress(Translate(Text::WritingPacket).arg(packet), packet, size / kCardPacketBytes + 1);
    };
    const auto send = [model = SaModel(*device), path, hasSchedules = plan->HasSchedules(),
                       report = session.host.devices.Relay<int>(this, show)](CDeviceLink &link) {
        const SaClockState clock = MakeSureOfClock(link, model, hasSchedules);
        QFile image(path);
        const bool isOpen = image.open(QIODevice::ReadOnly);
        // An image that can't be opened for reading counts as NotOpened, so the card is left
        // untouched and isn't called incomplete below.
        return MemoryOutcome{isOpen ? WriteSdShow(link, model, image, report) : SaResult::NotOpened, clock};
    };
    session.devices.Ask(device, send, this, [this, device, plan](const MemoryOutcome &outcome) {
        if (outcome.result == SaResult::Done) {
            TellWritten(device, outcome.clock);
            holdings.emplace_back(device, plan);
        } else {
            const bool isCut = outcome.result == SaResult::Failed;
            Tell(device,
                 Translate(Text::CardWritingError) + (isCut ? '\n' + Translate(Text::ShowIncomplete) : QString()));
            // Unlike in SendMemory, any result but Done ends the whole operation, and the
            // interfaces still waiting are reported as not written.
            tasks.clear();
        }
        if (outcome.clock == SaClockState::NotSet) {
            Tell(device, Translate(Text::ClockNotSet));
        }
        Next();
    });
}
