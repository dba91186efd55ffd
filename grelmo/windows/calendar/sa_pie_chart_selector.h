#pragma once

#include <QWidget>

/// Switches as the sectors of a disc, clockwise from the top. All are on at first.
class CSaPieChartSelector : public QWidget {
    Q_OBJECT

public:
    explicit CSaPieChartSelector(const QStringList &labels, QWidget *parent = nullptr);

    /// As many as it was made with.
    void SetLabels(const QStringList &texts);
    /// Without a signal.
    void SetState(int index, bool on);

signals:
    void stateChanged(int index, bool on);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    QStringList labels;
    QVector<bool> states;
};
