/*
 * Plays the steps from 0 to count - 1 round and round, with the slider as the one place that holds
 * the current step. The timer and Next move the slider, and its signal goes out as `stepped`, just
 * as when it is dragged. The owner has to call Recount() when the number of steps may have
 * changed.
 */
#include "grelmo/windows/patch/parts/test_play_bar.h"

#include <QHBoxLayout>
#include <QToolBar>

#include "common/base/texts.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/widgets/sliders/round_slider.h"
#include "grelmo/windows/patch/parts/patch_controls.h"

namespace {

constexpr int kStepMs = 120;

}  // namespace

CTestPlayBar::CTestPlayBar(std::function<int()> count)
    : countSteps(std::move(count)), slider(new CHorizontalSlider(this)) {
    QToolBar *tools = NewPatchToolBar();
    playAction = tools->addAction(CSkinManager::Picture(Icon32::Play), Translate(Text::Play), this,
                                  [this] { SetPlaying(!isPlaying && countSteps() > 0); });
    // The first click during play halts the timer; each later one goes on by a step.
    tools->addAction(CSkinManager::Picture(Icon32::Next), Translate(Text::Next), this,
                     [this] { timer.isActive() ? timer.stop() : Step(); });
    slider->setEnabled(false);
    connect(slider, &CHorizontalSlider::sliderMoved, this, &CTestPlayBar::stepped);
    connect(&timer, &QTimer::timeout, this, &CTestPlayBar::Step);

    auto *row = new QHBoxLayout(this);
    row->setContentsMargins({});
    row->addWidget(tools);
    row->addWidget(slider, 1);
}

void CTestPlayBar::Stop() {
    SetPlaying(false);
}

void CTestPlayBar::SetPlaying(bool on) {
    // Without steps Recount() calls Stop(), which leads back here; the unchanged state ends that
    // circle.
    if (std::exchange(isPlaying, on) == on) {
        return;
    }
    playAction->setIcon(CSkinManager::Picture(on ? Icon32::Stop : Icon32::Play));
    slider->SetValue(0, false);
    slider->setEnabled(on);
    on ? timer.start(kStepMs) : timer.stop();
    // Listeners hear of the start before Recount() sets the first step, so what they reset doesn't
    // put that step out.
    emit playingChanged(on);
    Recount();
}

void CTestPlayBar::Recount() {
    const int steps = isPlaying ? countSteps() : 0;
    if (steps == 0) {
        Stop();
        return;
    }
    slider->SetRange(0, steps - 1);
    slider->SetValue(slider->Value(), true);
}

void CTestPlayBar::Step() {
    if (isPlaying && !slider->IsDragging()) {
        // With 12 steps the maximum is 11, and (11 + 1) % 12 leads back to 0.
        slider->SetValue((slider->Value() + 1) % (slider->Maximum() + 1), true);
    }
}
