#pragma once

#include <QRegularExpression>
#include <QStringList>

/// The first attribute in which two texts of a show or project differ, as it was and as it is; empty when there is
/// none. What `aside` matches doesn't count.
inline QString FirstDifference(const QByteArray &before, const QByteArray &after, const QRegularExpression &aside) {
    const auto partsOf = [&](const QByteArray &text) {
        return QString::fromUtf8(text).remove(aside).replace("\" ", "\"\n").split('\n');
    };
    const QStringList old = partsOf(before), now = partsOf(after);
    QString element;
    for (int i = 0; i < std::max(old.size(), now.size()); ++i) {
        if (old.value(i) != now.value(i)) {
            return QStringList{element, old.value(i), "is now", now.value(i)}.join(' ');
        }
        if (old[i].startsWith('<')) {
            element = old[i];
        }
    }
    return {};
}
