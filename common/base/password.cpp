/*
 * Turns a password into a text of method, rounds, salt and digest, and checks one by computing
 * that text again with the stored salt and rounds. `Parse` decides whether a stored text has this
 * form or is a password in the clear.
 */
#include "common/base/password.h"

#include <openssl/evp.h>
#include <QCryptographicHash>
#include <QPasswordDigestor>

#include <QRandomGenerator>
#include <QRegularExpression>

namespace {

constexpr char kMethod[] = "pbkdf2-sha256";
/// Passwords are checked on the GUI thread, which also plays the show: this is over before the next tick is due.
constexpr int kRounds = 5000;
constexpr int kSaltBytes = 16;
constexpr int kDigestBytes = 32;

QString Digest(const QString &password, const QByteArray &salt, int rounds) {
    const QByteArray text = password.toUtf8();
    QByteArray digest(kDigestBytes, 0);
    PKCS5_PBKDF2_HMAC(text.constData(), text.size(), reinterpret_cast<const uchar *>(salt.constData()), salt.size(),
                      rounds, EVP_sha256(), digest.size(), reinterpret_cast<uchar *>(digest.data()));
    return QStringLiteral("%1:%2:%3:%4")
        .arg(QLatin1String(kMethod), QString::number(rounds), QLatin1String(salt.toHex()),
             QLatin1String(digest.toHex()));
}

QRegularExpressionMatch Parse(const QString &stored) {
    // Two hex digits stand for each byte. At most six digits for the rounds keep the number within
    // an int and bound the time that a check takes.
    static const QRegularExpression form(QStringLiteral("\\A%1:([1-9][0-9]{0,5}):([0-9a-f]{%2}):[0-9a-f]{%3}\\z")
                                             .arg(kMethod)
                                             .arg(2 * kSaltBytes)
                                             .arg(2 * kDigestBytes));
    return form.match(stored);
}

}  // namespace

QString ProtectPassword(const QString &password) {
    if (password.isEmpty()) {
        return QString();
    }
    QByteArray salt(kSaltBytes, 0);
    for (char &byte : salt) {
        // A fresh salt each time gives equal passwords different texts, so two results cannot be
        // compared with each other.
        byte = char(QRandomGenerator::system()->generate());
    }
    return Digest(password, salt, kRounds);
}

bool IsProtectedPassword(const QString &stored) {
    return Parse(stored).hasMatch();
}

bool MatchesPassword(const QString &password, const QString &stored) {
    const QRegularExpressionMatch parts = Parse(stored);
    if (!parts.hasMatch()) {
        return password == stored;
    }
    // The rounds come from the stored text, not from `kRounds`, so texts made with another number
    // still match.
    return Digest(password, QByteArray::fromHex(parts.captured(2).toLatin1()), parts.captured(1).toInt()) == stored;
}
