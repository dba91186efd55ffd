#pragma once

#include <QWidget>

#include "common/media/picture_place.h"
#include "common/media/video_player.h"

/// A widget that shows a video. This base stays empty; each way to play videos is a class below it.
class OLVideoPlayer : public QWidget, public VideoPlayer {
    Q_OBJECT

public:
    explicit OLVideoPlayer(QWidget *parent = nullptr);

    /// A DisplayMode
    virtual void SetDisplayMode(int mode) { displayMode = mode; }
    int GetDisplayMode() const { return displayMode; }

signals:
    void finished();
    /// The right mouse button was pressed there.
    void showMenu(const QPoint &position);

protected:
    void mousePressEvent(QMouseEvent *event) override;

private:
    int displayMode = kKeepRatio;
};
