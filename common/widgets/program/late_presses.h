#pragma once

#include <QObject>

/// Drops keys and clicks that were meant for a window or menu that has closed. While the program is busy they pile up:
/// the first one closes a dialog, and Qt would still hand it all others. Only the keys of a popup pass: a list that
/// completes what is typed hands them on to its field, even when it has just closed.
class CLatePresses : public QObject {
public:
    explicit CLatePresses(QObject *application);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    Qt::MouseButtons dropped;  // until they are let go
};
