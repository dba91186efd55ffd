/*
 * Plays a list of steps, each a fade followed by a wait, by writing levels to the universes of the
 * project and painting the step pictures into the image of the effect. Play moves the clock on
 * each tick and Step reacts to a beat; both end in Show, which takes the progress of the fade. A
 * fade runs from the levels captured when its step began, so whatever makes another step current
 * for a fade must also call CaptureStartLevels.
 */
#include "grelmo/effects/steps/step_effect.h"

#include <QtCore/QCoreApplication>

#include "common/effects/play_speed.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"

namespace {

constexpr int kIcon = 10;

qint64 LengthOf(const CEffectStep &step) {
    return qint64(step.fade) + step.wait;
}

CUniverseStore &Universes() {
    return GetProject()->universes;
}

}  // namespace

const QImage &CStepEffect::CScaledPicture::Of(const QImage &picture, const QSize &size) {
    if (picture.isNull() || picture.size() == size) {
        return picture;
    }
    // The key is replaced in the same go as it is compared. A picture that was edited has another
    // cacheKey and is scaled again.
    if (std::exchange(key, picture.cacheKey()) != picture.cacheKey() || scaled.size() != size) {
        scaled = picture.scaled(size);
    }
    return scaled;
}

EffectIcon CStepEffect::Icon() const {
    return {QStringLiteral("Effects.png"), kIcon};
}

void CStepEffect::InitName() {
    name = QCoreApplication::translate("CStepEffect", "Steps");
}

void CStepEffect::Init(const EffectArea &area) {
    C2DEffect::Init(area);
    SetPosition(0, 0);
    // There is nothing to fade from yet, so the first step counts as its own predecessor and is
    // shown complete.
    previous = current;
    if (current) {
        Show(1);
        CaptureStartLevels();
    }
}

void CStepEffect::Stop() {
    if (current) {
        ClearLevels(Universes());
    }
}

void CStepEffect::Play(int elapsedMs) {
    if (!IsBeatDriven()) {
        Advance(elapsedMs);
    } else if (current && WaitsForBeat()) {
        // The step stands still until the beat; its levels are written again on each tick, but
        // nothing is painted.
        current->ApplyLevels(Universes());
    } else if (current) {
        // However short the step is, the next one comes with the next beat.
        MoveClock(elapsedMs);
        timeInStep = std::min<qint64>(timeInStep, current->fade);
        ShowMoment();
    }
}

bool CStepEffect::WaitsForBeat() const {
    return IsBeatDriven() && (beatMode == BeatMode::Beat || !current || timeInStep >= current->fade);
}

void CStepEffect::MoveClock(int elapsedMs) {
    // Counts in hundredths and carries the rest, or short ticks at low speed would lose time: 1650
    // with 70 to spare gives 17 ms and leaves 20.
    const qint64 hundredths = spareHundredths + ScaleFinely(elapsedMs, speed);
    timeInStep += hundredths / 100;
    spareHundredths = int(hundredths % 100);
}

bool CStepEffect::Advance(int elapsedMs) {
    if (!current) {
        return false;
    }
    MoveClock(elapsedMs);
    // A time equal to the length still belongs to this step; PassOverSteps uses the same
    // comparison.
    const bool isOver = timeInStep > LengthOf(*current);
    if (isOver) {
        PassOverSteps();
    }
    ShowMoment();
    return isOver;
}

/// What is left of a tick belongs to the next step: else the light would stand still at its end, and then jump.
void CStepEffect::PassOverSteps() {
    const qint64 cycle = CycleDuration();
    if (cycle <= 0) {
        timeInStep = 0;
        return;
    }
    // Keeps the time within 1 to cycle: 6200 in a cycle of 3000 becomes 200, but 3000 stays 3000.
    // A plain remainder would turn the very end of a cycle into the start of the current step.
    timeInStep = (timeInStep - 1) % cycle + 1;
    int index = Steps().IndexOf(current);
    while (timeInStep > LengthOf(*current)) {
        timeInStep -= LengthOf(*current);
        index = (index + 1) % Steps().Count();
        previous = std::exchange(current, Steps().At(index));
    }
    if (previous) {
        // The last tick may have left the previous step short of its end. Its final levels must be
        // in the store before they are captured as the start of the new fade.
        previous->ApplyLevels(Universes());
    }
    CaptureStartLevels();
}

CEffectStep *CStepEffect::FollowingStep() const {
    return Steps().At((Steps().IndexOf(current) + 1) % Steps().Count());
}

void CStepEffect::Step() {
    if (Steps().IsEmpty() || beatMode == BeatMode::Time) {
        return;
    }
    if (beatMode == BeatMode::Beat) {
        SetPosition(Steps().IndexOf(FollowingStep()), 0);
        // With FadeOnBeat a beat cuts a running fade short and the next one starts from the levels
        // reached; in the remaining mode a beat during a fade is ignored.
        Show(1);
    } else if (beatMode == BeatMode::FadeOnBeat || WaitsForBeat()) {
        StartNextFade();
    }
}

void CStepEffect::StartNextFade() {
    previous = std::exchange(current, FollowingStep());
    timeInStep = 0;
    CaptureStartLevels();
    // No tick is going to show a step without a fade.
    if (current->fade <= 0) {
        Show(1);
    }
}

void CStepEffect::SetPosition(int index, int offsetMs) {
    const bool exists = Steps().IsValid(index);
    previous = std::exchange(current, Steps().At(exists ? index : 0));
    if (current) {
        // An offset outside the step, 0 included, means the moment when the fade is complete.
        // Start levels are not captured here; that is left to the caller.
        timeInStep = exists && offsetMs > 0 && offsetMs < LengthOf(*current) ? offsetMs : current->fade;
    }
}

qint64 CStepEffect::DisplayTime() const {
    // Rounds down to the step grid: 1130 ms is shown as 1120.
    return current ? (StartOf(Steps().IndexOf(current)) + timeInStep) / kStepGridMs * kStepGridMs : 0;
}

void CStepEffect::CaptureStartLevels() {
    startLevels.clear();
    const CUniverseStore &store = Universes();
    for (const StepLevel &entry : current->Levels()) {
        startLevels.push_back(store.GetLevel(entry.universe, entry.channel));
    }
}

void CStepEffect::FadeLevels(float progress) {
    CUniverseStore &store = Universes();
    const QVector<StepLevel> &levels = current->Levels();
    // The levels of the step may have changed in number since the capture; only those with a start
    // level are faded.
    const int count = std::min(levels.size(), int(startLevels.size()));
    for (int i = 0; i < count; ++i) {
        // Each byte by itself would make a slow movement jump to and fro.
        const int fine = i + 1 < count && levels[i + 1].source == LevelSource::PresetFine ? i + 1 : -1;
        const int from = startLevels[size_t(i)] << 8 | (fine < 0 ? 0 : startLevels[size_t(fine)]);
        const int to = levels[i].level << 8 | (fine < 0 ? 0 : levels[fine].level);
        // Coarse and fine move as one number: halfway from 100/250 (25850) to 101/10 (25866) is
        // 25858, sent as 101/2. A channel without a fine one has 0 as its low byte.
        const int level = from + int(float(to - from) * progress);
        store.SetLevel(levels[i].universe, levels[i].channel, quint8(level >> 8));
        if (fine >= 0) {
            store.SetLevel(levels[fine].universe, levels[fine].channel, quint8(level));
            i = fine;
        }
    }
}

void CStepEffect::ShowMoment() {
    // During the wait, and for a step without a fade, the progress is 1, so there is no division
    // by a fade of 0.
    Show(timeInStep < current->fade ? float(timeInStep) / float(current->fade) : 1);
}

void CStepEffect::Show(float progress) {
    if (progress < 1) {
        FadeLevels(progress);
    } else {
        current->ApplyLevels(Universes());
    }
    if (image.isNull()) {
        return;
    }
    image.fill(Qt::black);
    QPainter painter(&image);
    // The previous picture is painted in full and the current one over it with the progress as
    // opacity. Without a previous picture the fade starts from black.
    if (progress < 1 && previous) {
        painter.drawImage(0, 0, previousPicture.Of(previous->image, image.size()));
    }
    painter.setOpacity(progress);
    // A step without a picture fades to black; drawing its null image below then adds nothing.
    if (current->image.isNull()) {
        painter.fillRect(image.rect(), Qt::black);
    }
    painter.drawImage(0, 0, currentPicture.Of(current->image, image.size()));
}

void CStepEffect::Load(CProjectXml &file) {
    C2DEffect::Load(file);
    LoadSteps(file);
}

void CStepEffect::Save(CProjectXml &file) const {
    C2DEffect::Save(file);
    SaveSteps(file);
}
