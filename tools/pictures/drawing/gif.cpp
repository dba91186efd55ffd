/*
 * Builds an animated GIF in memory and writes it to disk at the end. The constructor lays down the
 * header, a fixed palette and the endless loop, each added frame appends its delay and compressed
 * pixels, and saving adds the closing byte. Frames play in the order they were added.
 */
#include "tools/pictures/drawing/gif.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QHash>
#include <cstdio>
#include <cstdlib>

namespace {

/// 252 colours evenly over all: 6 reds, 7 greens, 6 blues.
QVector<QRgb> Palette() {
    QVector<QRgb> colors;
    // The index is red * 42 + green * 6 + blue: 100 is 2, 2, 4, the colour (102, 85, 204).
    for (int i = 0; i < 252; ++i) {
        colors << qRgb(i / 42 * 51, i / 6 % 7 * 255 / 6, i % 6 * 51);
    }
    return colors;
}

void AddWord(QByteArray &bytes, int word) {
    // Low byte first, for values up to 65535: 300 becomes 44, 1.
    bytes.append(char(word & 255)).append(char(word >> 8));
}

/// The format's own compression: codes for rows of bytes that came before, of 9 to 12 bits.
QByteArray Compress(const QByteArray &pixels) {
    // Needs at least one pixel. Four pixels of 7 give the codes 256, 7, 258, 7, 257, where 258
    // stands for the pair 7, 7.
    constexpr int kClear = 256;
    constexpr int kEnd = 257;
    QByteArray packed;
    quint32 pending = 0;
    int pendingBits = 0;
    int bits = 9;
    const auto put = [&](int code) {
        // Codes fill bytes from the lowest bit up; at most 7 bits wait here for the next code.
        pending |= quint32(code) << pendingBits;
        for (pendingBits += bits; pendingBits >= 8; pendingBits -= 8, pending >>= 8) {
            packed.append(char(pending & 255));
        }
    };
    QHash<int, int> rows;  // code * 256 + next byte
    int next = kEnd + 1;
    put(kClear);
    int row = quint8(pixels[0]);
    for (int i = 1; i < pixels.size(); ++i) {
        const int key = row * 256 + quint8(pixels[i]);
        const auto known = rows.constFind(key);
        if (known != rows.constEnd()) {
            row = known.value();
            continue;
        }
        put(row);
        // The table is full, so the clear code still goes out in 12 bits before both sides start
        // again with 9.
        if (next == 4096) {
            put(kClear);
            rows.clear();
            next = kEnd + 1;
            bits = 9;
        } else {
            // Code 512 is the first that needs 10 bits, so the width grows just before it is given
            // out.
            if (next == 1 << bits) {
                bits++;
            }
            rows.insert(key, next++);
        }
        row = quint8(pixels[i]);
    }
    put(row);
    put(kEnd);
    packed.append(char(pending & 255));
    return packed;
}

}  // namespace

CGif::CGif(int width, int height, Ground ground) : ground(ground) {
    bytes = "GIF89a";
    AddWord(bytes, width);
    AddWord(bytes, height);
    bytes.append("\xF7\0\0", 3);
    for (const QRgb color : Palette()) {
        bytes.append(char(qRed(color))).append(char(qGreen(color))).append(char(qBlue(color)));
    }
    // Fills the table up to 256 entries; AddFrame uses the last one for clear pixels.
    bytes.append(4 * 3, '\0');
    // The length is explicit because the text contains zero bytes.
    bytes.append("\x21\xFF\x0BNETSCAPE2.0\x03\x01\0\0\0", 19);
}

void CGif::AddFrame(const QImage &frame, int milliseconds) {
    constexpr char kClearColor = char(255), kClearsAfterwards = 0x09;
    bytes.append("\x21\xF9\x04").append(ground == Transparent ? kClearsAfterwards : '\0');
    AddWord(bytes, milliseconds / 10);
    bytes.append(kClearColor).append("\0\x2C\0\0\0\0", 6);
    AddWord(bytes, frame.width());
    AddWord(bytes, frame.height());
    bytes.append("\0\x08", 2);
    const QImage opaque = frame.convertToFormat(QImage::Format_RGB32);
    QByteArray pixels;
    for (int y = 0; y < opaque.height(); ++y) {
        for (int x = 0; x < opaque.width(); ++x) {
            if (ground == Transparent && qAlpha(frame.pixel(x, y)) < 128) {
                pixels.append(kClearColor);
                continue;
            }
            const QRgb color = opaque.pixel(x, y);
            // Rounds to the nearest palette step: (100, 100, 200) gives 2 * 42 + 2 * 6 + 4 = 100.
            // The highest result is 251, so no colour meets the clear one.
            pixels.append(
                char((qRed(color) + 25) / 51 * 42 + (qGreen(color) * 6 + 127) / 255 * 6 + (qBlue(color) + 25) / 51));
        }
    }
    const QByteArray packed = Compress(pixels);
    // A block's length is a single byte, hence at most 255 at a time; a length of zero ends the
    // frame.
    for (int at = 0; at < packed.size(); at += 255) {
        const QByteArray block = packed.mid(at, 255);
        bytes.append(char(block.size())).append(block);
    }
    bytes.append('\0');
}

void CGif::Save(const QString &path) {
    QDir().mkpath(QFileInfo(path).path());
    QFile file(path);
    // The closing byte isn't kept in `bytes`. A failed or short write ends the whole program.
    if (!file.open(QIODevice::WriteOnly) || file.write(bytes + ';') != bytes.size() + 1) {
        fprintf(stderr, "Can't write %s\n", qPrintable(path));
        exit(1);
    }
}
