/*
 * Writes dates and durations with the C locale's digits; the chosen language lends a date its
 * order of parts and its separators.
 */
#include "common/base/shown_time.h"

#include <QRegularExpression>

namespace {

const QString kMinutesFormat = QStringLiteral("mm'm' ss's' zzz");

}  // namespace

QLocale TextLocale() {
    return QLocale().language() == QLocale::C ? QLocale(QLocale::English, QLocale::UnitedKingdom) : QLocale();
}

QString ShownDate(const QDate &date) {
    QString format = TextLocale().dateFormat(QLocale::ShortFormat);
    // Each run of a letter becomes the full part, so "d/M/yy" turns into "dd/MM/yyyy" and
    // "dd.MM.yyyy" stays as it is.
    for (const auto &[part, full] : {std::pair("d+", "dd"), {"M+", "MM"}, {"y+", "yyyy"}}) {
        format.replace(QRegularExpression(QString::fromLatin1(part)), QString::fromLatin1(full));
    }
    return QLocale::c().toString(date, format);
}

QString MinutesText(const QTime &time) {
    return QLocale::c().toString(time, kMinutesFormat);
}

QTime ToMinutes(const QString &text) {
    return QLocale::c().toTime(text, kMinutesFormat);
}
