#pragma once

#include <QObject>

/// Notices the first key or click since the start. Until then a program that starts by itself, as after a power cut,
/// may be alone.
class CAttendance : public QObject {
public:
    explicit CAttendance(QObject *application);

    /// Also true without an attendance, as in tests.
    static bool IsAnybodyThere();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
};
