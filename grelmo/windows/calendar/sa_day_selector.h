#pragma once

#include <QWidget>

/// Picks a range of days of the month, which may run over its end. Two squares say whether a click sets the first day
/// or the last. Days count from 0; -1 is none.
class CSaDaySelector : public QWidget {
    Q_OBJECT

public:
    explicit CSaDaySelector(QWidget *parent = nullptr);

    /// Without a signal.
    void SetDays(int start, int stop);

    static QRect DayRect(int day);
    /// Where a click says which of the two is set next.
    static QRect SquareOf(bool start);

signals:
    void startDayChanged(int day);
    void stopDayChanged(int day);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    bool ReachesNextMonth() const { return stopDay >= 0 && stopDay < startDay; }
    QColor ColorOf(int day) const;

    int startDay = -1, stopDay = -1;
    bool editsStart = true;
};
