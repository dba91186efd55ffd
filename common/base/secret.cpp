/*
 * Encrypts texts with AES-256-GCM under a key file in the user's configuration folder, and
 * decrypts them again. The stored form is a prefix and the hex digits of nonce, tag and hidden
 * text; `Parse` recognises it, so both directions also accept texts in the clear. Only protecting
 * may create the key; revealing just reads it.
 */
#include "common/base/secret.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <QDir>
#include <QFileInfo>
#include <QHash>
#include <QRegularExpression>
#include <QStandardPaths>
#include <QTemporaryFile>
#include <memory>

namespace {

constexpr char kForm[] = "aes-256-gcm:";
constexpr int kKeyBytes = 32;
constexpr int kNonceBytes = 12;
constexpr int kTagBytes = 16;

using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

uchar *Bytes(QByteArray &bytes) {
    return reinterpret_cast<uchar *>(bytes.data());
}
const uchar *Bytes(const QByteArray &bytes) {
    return reinterpret_cast<const uchar *>(bytes.constData());
}

bool FillRandomly(QByteArray &bytes) {
    return RAND_bytes(Bytes(bytes), bytes.size()) == 1;
}

QString KeyPath() {
    return QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) + "/Tarvik/secrets.key";
}

/// Empty when there is none.
QByteArray ReadKey() {
    QFile file(KeyPath());
    // Asks for one byte more than a key has, so that a file that is too long is refused, too.
    const QByteArray key = file.open(QIODevice::ReadOnly) ? file.read(kKeyBytes + 1) : QByteArray();
    return key.size() == kKeyBytes ? key : QByteArray();
}

/// A key that exists is never replaced: what it protects could no longer be read.
QByteArray ReadOrMakeKey() {
    const QString path = KeyPath();
    if (!QFile::exists(path)) {
        QDir().mkpath(QFileInfo(path).path());
        QByteArray key(kKeyBytes, 0);
        QTemporaryFile file(path);  // for its owner alone
        // The key is written in full under a temporary name first, so no half-written key appears
        // under the real one. The rename fails if the file has come into being meanwhile.
        if (file.open() && FillRandomly(key) && file.write(key) == key.size() && file.flush() && file.rename(path)) {
            // Otherwise the destructor would delete the new key.
            file.setAutoRemove(false);
        }
    }
    // Reads the file again, so the caller gets the key that is really on disk, or an empty one if
    // making it failed.
    return ReadKey();
}

/// Nonce, tag and hidden text, one behind the other; empty for a text in the clear.
QByteArray Parse(const QString &stored) {
    // At least 29 bytes: nonce, tag and one byte of text.
    static const QRegularExpression form(
        QStringLiteral("\\A%1((?:[0-9a-f]{2}){%2,})\\z").arg(kForm).arg(kNonceBytes + kTagBytes + 1));
    return QByteArray::fromHex(form.match(stored).captured(1).toLatin1());
}

}  // namespace

QString ProtectSecret(const QString &text) {
    // A text that is already protected comes back as it is, so protecting twice does not wrap it
    // twice.
    if (text.isEmpty() || !Parse(text).isEmpty()) {
        return text;
    }
    const QByteArray key = ReadOrMakeKey(), plain = text.toUtf8();
    // Each encryption draws a new nonce and would give another text. Remembering the result keeps
    // the stored text of an unchanged secret the same while the program runs.
    static QHash<QByteArray, QString> known;  // by key and text
    if (known.contains(key + plain)) {
        return known[key + plain];
    }
    QByteArray nonce(kNonceBytes, 0), tag(kTagBytes, 0), hidden(plain.size(), 0);
    const Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int size = 0;
    // The tag exists only after the final step, so the order matters. On failure the result is
    // empty instead of the text in the clear.
    if (key.isEmpty() || !FillRandomly(nonce) ||
        EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, Bytes(key), Bytes(nonce)) != 1 ||
        EVP_EncryptUpdate(cipher.get(), Bytes(hidden), &size, Bytes(plain), plain.size()) != 1 ||
        EVP_EncryptFinal_ex(cipher.get(), Bytes(hidden) + size, &size) != 1 ||
        EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, kTagBytes, tag.data()) != 1) {
        return QString();
    }
    // A text of 3 bytes becomes 12 + 16 + 3 = 31 bytes, or 62 hex digits behind the prefix.
    return known[key + plain] = kForm + QString::fromLatin1((nonce + tag + hidden).toHex());
}

QString RevealSecret(const QString &stored) {
    const QByteArray parts = Parse(stored);
    const QByteArray key = parts.isEmpty() ? QByteArray() : ReadKey();
    // The text is in the clear, or there is no usable key; either way it is returned unchanged.
    if (key.isEmpty()) {
        return stored;
    }
    const QByteArray nonce = parts.left(kNonceBytes), hidden = parts.mid(kNonceBytes + kTagBytes);
    QByteArray tag = parts.mid(kNonceBytes, kTagBytes), plain(hidden.size(), 0);
    const Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int size = 0;
    // The tag has to be set before the final step, which compares it. Until that succeeds, `plain`
    // is unverified and must not be used.
    const bool valid = EVP_DecryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, Bytes(key), Bytes(nonce)) == 1 &&
                       EVP_DecryptUpdate(cipher.get(), Bytes(plain), &size, Bytes(hidden), hidden.size()) == 1 &&
                       EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, kTagBytes, tag.data()) == 1 &&
                       EVP_DecryptFinal_ex(cipher.get(), Bytes(plain) + size, &size) == 1;
    // With another key or an altered text the caller gets the stored form back, not an empty text.
    return valid ? QString::fromUtf8(plain) : stored;
}
