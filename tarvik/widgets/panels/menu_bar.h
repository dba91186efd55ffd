#pragma once

#include <QMouseEvent>
#include <QToolBar>

/// A tool bar whose owner opens a menu of its own with the right mouse button.
class CMenuBar : public QToolBar {
    Q_OBJECT

public:
    explicit CMenuBar(QWidget *parent = nullptr) : QToolBar(parent) {}

signals:
    void menuBar();

protected:
    /// Without the tool bar's own handling, which would move it.
    void mousePressEvent(QMouseEvent *event) override {
        if (event->button() == Qt::RightButton) {
            emit menuBar();
        }
    }
};
