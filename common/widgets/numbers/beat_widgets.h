#pragma once

#include <QTimer>

#include "common/widgets/numbers/live_number_box.h"

/// Lights up for a moment with each beat.
class CBeatViewerCtrl : public QWidget {
    Q_OBJECT

public:
    explicit CBeatViewerCtrl(QWidget *parent = nullptr);

    /// A beat during the last flash isn't shown on its own.
    void Flash();

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    QTimer timer;  // runs while the light is on
};

/// The level of the music, with a threshold that the user can drag where one is in use. Both go from 0 to 1.
class CSoundLevelCtrl : public QWidget {
    Q_OBJECT

public:
    enum Style {
        Wide,     ///< 210 x 16
        ToolBar,  ///< 120 x 16 with a thin band
        Tall      ///< 210 x 32, with a handle above and below the bar
    };
    CSoundLevelCtrl(Style style, QWidget *parent = nullptr);

    void SetLevel(qreal newLevel);
    void SetThreshold(qreal newThreshold, bool shown);

signals:
    void thresholdChanged(qreal threshold);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;

private:
    void PaintThreshold(QPainter &painter, const QRect &bar) const;

    const Style style;
    qreal level = 0;
    qreal threshold = 0.5;
    bool showThreshold = false;
};

/// Beats per minute. A click selects the whole number, so that typing replaces it.
class CBeatFrequencyCtrl : public CLiveNumberBox {
    Q_OBJECT

public:
    explicit CBeatFrequencyCtrl(QWidget *parent = nullptr);

    void SetFrequency(int beatsPerMinute) { setValue(beatsPerMinute); }
    /// From the beats counted in a time.
    void SetBeatPeriod(int ms, int beats);

protected:
    bool eventFilter(QObject *object, QEvent *event) override;
};
