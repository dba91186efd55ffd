#pragma once

#include <QtCore/QString>

#include "grelmo/project/standalone/sa_settings.h"

/// Something that a stand-alone device can play: a block of the stand-alone track, or the whole time line.
class CSaPageItem : public SaSettings {
public:
    /// What follows when it has played.
    enum class Type { Stop, Pause, Next, Linked };

    explicit CSaPageItem(const QString &name = {}) : name(name) {}

    // For the table of the stand-alone window.
    /// Of `time`: "01:23:456"; empty from an hour on.
    QString TimeText() const;
    /// "01h 02m 03s 004"
    QString LengthText() const;
    /// The calendar gives it a stretch of time that can be drawn.
    bool HasCalendarPeriod() const;

    QString name;
    int start = 0, length = 0;  // ms on the time line
    int time = 0;               // ms; the stand-alone window's
    int repeatCount = 0;        // 0 or less: for ever
    Type type = Type::Stop;
    const CSaPageItem *linked = nullptr;  // of the same page
};
