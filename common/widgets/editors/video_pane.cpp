/*
 * Plays one video file and keeps a slider in step with it. Everything hangs on whether it is
 * started: PlayPause loads the file when it isn't and otherwise switches between pause and play,
 * and SetStarted tells the listeners. The owner has to call FollowPosition again and again, as
 * nothing here moves the slider by itself.
 */
#include "common/widgets/editors/video_pane.h"

#include <QVBoxLayout>
#include <utility>

#include "common/widgets/pictures/effect_video_player.h"
#include "common/widgets/sliders/jump_slider.h"

namespace {

constexpr int kSpacing = 2;

}  // namespace

CVideoPane::CVideoPane(QWidget *parent)
    : QWidget(parent), slider(new CVNSlider(Qt::Horizontal, this)), player(new CEffectVideoPlayer(this)) {
    slider->setEnabled(false);
    slider->setFocusPolicy(Qt::NoFocus);
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(kSpacing);
    column->addWidget(slider);
    column->addWidget(player, 1);

    connect(slider, &QSlider::sliderMoved, &player->Video(), &CAvVideoManager::Seek);
    connect(&player->Video(), &CAvVideoManager::finished, this, &CVideoPane::Stop);
}

void CVideoPane::Open(const QString &newFile) {
    // Without this a started video would only be paused or resumed by PlayPause, and the new file
    // never loaded.
    Stop();
    file = newFile;
    PlayPause();
}

void CVideoPane::PlayPause() {
    if (file.isEmpty()) {
        return;
    }
    CAvVideoManager &video = player->Video();
    if (!started) {
        video.PlayFile(file);
    } else if (video.IsPaused()) {
        video.Play();
    } else {
        video.Pause();
    }
    SetStarted(true);
}

void CVideoPane::Stop() {
    if (!started) {
        return;
    }
    player->Video().Stop();
    player->update();
    slider->setValue(0);
    SetStarted(false);
}

void CVideoPane::SetStarted(bool on) {
    started = on;
    slider->setEnabled(on);
    emit stateChanged();
}

bool CVideoPane::IsRunning() const {
    return started && !player->Video().IsPaused();
}

int CVideoPane::FollowPosition() {
    if (!started) {
        // A stop is reported as 0 only if a position was asked for while it was started.
        return std::exchange(hasMoved, false) ? 0 : -1;
    }
    hasMoved = true;
    const CAvVideoManager &video = player->Video();
    // Set before the value, which the slider cuts to its range.
    slider->setMaximum(video.GetDurationMs());
    if (!slider->isSliderDown()) {
        slider->setValue(video.GetPosition());
    }
    return video.GetPosition();
}
