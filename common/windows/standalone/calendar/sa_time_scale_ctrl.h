#pragma once

#include <QWidget>

#include "common/widgets/ruler/zoom_bar.h"
#include "common/windows/standalone/calendar/sa_period.h"

/// The ruler of the stand-alone calendar. The thumb above it chooses which part of the period is in view; a click below
/// puts the cursor there, which in a month or a year chooses the date.
class CSaTimeScaleCtrl : public QWidget {
    Q_OBJECT

public:
    CSaTimeScaleCtrl();

    const SaPeriod &Period() const { return period; }
    /// Shows all of the new period.
    void SetView(SaPeriod::View view);
    void SetDate(const QDate &date);

    int ToX(qint64 place) const;
    int CursorX() const { return ToX(cursorPlace); }

signals:
    /// The period, its part in view or the cursor.
    void changed();

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    double Start() const;
    double Shown() const;
    void MoveCursor(int x);
    void Changed();
    QString Label(qint64 place) const;
    void PaintTicks(QPainter &painter) const;

    SaPeriod period;
    CTimeView thumb;
    CZoomBar bar{*this, thumb};
    qint64 cursorPlace = 0;
    bool holdsCursor = false;
};
