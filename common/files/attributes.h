#pragma once

#include <type_traits>
#include <vector>

#include "common/base/color_math.h"
#include "common/files/vn_file.h"

// A record's attributes are listed once, in a template that is called with either of these two. So reading and writing
// agree on the names and on the order.

/// Beyond it, a number is damage and would only overflow somewhere later.
constexpr int kLargestNumber = 1'000'000;
/// The longest time, ms: almost six days. The sum of a few still fits an int.
constexpr int kLongestTime = 500'000'000;

/// What is absent, or outside of the limits, keeps its value.
struct AttributeReader {
    static constexpr bool kReads = true;
    CVNFile &file;

    void operator()(const char *name, QString &value) const { file.ReadString(name, value); }
    void operator()(const char *name, bool &value) const { file.ReadBool(name, value); }
    void operator()(const char *name, QColor &value) const { file.ReadColor(name, value); }
    void operator()(const char *name, Rgbw &value) const;
    void operator()(const char *name, int &value, int low = -kLargestNumber, int high = kLargestNumber) const;
    void operator()(const char *name, qint16 &value) const;  // not below 0
    template <class Enum, class = std::enable_if_t<std::is_enum_v<Enum>>>
    void operator()(const char *name, Enum &value, Enum last) const {
        int number = int(value);
        (*this)(name, number, 0, int(last));
        value = Enum(number);
    }
    void Time(const char *name, int &value) const { (*this)(name, value, 0, kLongestTime); }
    void Optional(const char *name, QString &value) const { file.ReadString(name, value); }
    void Media(const char *name, QString &path, bool isUsed) const { file.ReadMediaPath(name, path, isUsed); }
};

struct AttributeWriter {
    static constexpr bool kReads = false;
    CVNFile &file;

    void operator()(const char *name, const QString &value) const { file.WriteString(name, value); }
    void operator()(const char *name, bool value) const { file.WriteBool(name, value); }
    void operator()(const char *name, const QColor &value) const;  // nothing for the invalid one, which means "none"
    void operator()(const char *name, const Rgbw &value) const;
    void operator()(const char *name, int value, int = 0, int = 0) const { file.WriteInt(name, value); }
    void operator()(const char *name, qint16 value) const { file.WriteInt16(name, value); }
    template <class Enum, class = std::enable_if_t<std::is_enum_v<Enum>>>
    void operator()(const char *name, Enum value, Enum) const {
        file.WriteInt(name, int(value));
    }
    void Time(const char *name, int value) const { file.WriteInt(name, value); }
    void Optional(const char *name, const QString &value) const;  // nothing for the empty one
    void Media(const char *name, const QString &path, bool) const { Optional(name, path); }
};

/// Rows of numbers, "1;2;3|4;5;6". Each part of the text gives a row; an empty list writes nothing.
using IntRows = std::vector<QVector<int>>;
void WriteIntRows(CVNFile &file, const char *name, const IntRows &rows);
bool ReadIntRows(const CVNFile &file, const char *name, IntRows &rows);
