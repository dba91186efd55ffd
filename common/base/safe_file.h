#pragma once

#include <QByteArray>
#include <QString>
#include <functional>
#include <optional>

class QIODevice;

/// Writes a file beside the old one and puts it in its place only when every byte has reached the disk.
/// `write` fills the device and returns false to give up. On failure the old file stays as it was, the result is
/// false and `error`, when given, holds a sentence for the user. Callable from any thread.
bool ReplaceFile(const QString &path, const std::function<bool(QIODevice &)> &write, QString *error = nullptr);

/// The same for content that is already in memory.
bool ReplaceFile(const QString &path, const QByteArray &content, QString *error = nullptr);

/// No zlib stream unpacks to more than this multiple of its size.
constexpr qint64 kHighestPackRatio = 1032;

/// Unpacks what `qCompress` packed: a 32-bit length, high byte first, then a zlib stream. Nothing when the data is
/// damaged or unpacks to more than `limit` bytes; the length in the data is not trusted.
std::optional<QByteArray> Unpack(const QByteArray &packed, qint64 limit);

/// The first `count` bytes of packed data, or all when it holds fewer; the rest is neither unpacked nor checked.
std::optional<QByteArray> UnpackStart(const QByteArray &packed, qint64 count);
