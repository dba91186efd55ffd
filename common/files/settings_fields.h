#pragma once

#include <QStringList>
#include <limits>
#include <optional>
#include <vector>

#include "common/base/secret.h"
#include "common/files/settings_text.h"

/// Takes the elements of one settings value, in their order.
class FieldReader {
public:
    explicit FieldReader(const QStringList &fields) : fields(fields) {}

    void Flag(bool &value) { value = ToFlag(Next()); }
    /// A number beyond the limits becomes the nearest one within.
    void Int(int &value, int minimum = kNoMinimum, int maximum = kNoMaximum) {
        value = qBound(minimum, ToInt(Next()), maximum);
    }
    void Byte(quint8 &value) { value = quint8(ToInt(Next())); }
    void Text(QString &value) { value = UnescapeSetting(Next()); }
    /// A text that others must not find in the file. The one that every program starts with is no secret.
    void Secret(QString &value, const QString &) { value = RevealSecret(UnescapeSetting(Next())); }
    /// Stays as it is unless there are four numbers.
    void Rect(QRect &value) { value = ToRect(Next()).value_or(value); }
    /// Adds to the list, or skips the element.
    void Ints(QVector<int> &list, bool take = true) {
        const QString &text = Next();
        if (take) {
            list += ToIntList(text);
        }
    }
    /// Anything that knows its own settings text.
    template <class Value>
    void Own(Value &value) {
        value.FromSettingsText(Next());
    }

    static constexpr int kNoMinimum = std::numeric_limits<int>::min();
    static constexpr int kNoMaximum = std::numeric_limits<int>::max();

private:
    const QString &Next() { return fields[position++]; }

    const QStringList &fields;
    int position = 0;
};

/// Collects the elements of one settings value; has the operations of FieldReader.
class FieldWriter {
public:
    explicit FieldWriter(char separator) : separator{separator, 0} {}

    void Flag(bool value) { fields += FlagText(value); }
    void Int(int value, int = 0, int = 0) { fields += QString::number(value); }
    void Byte(quint8 value) { fields += QString::number(value); }
    void Text(const QString &value) { fields += EscapeSetting(value, separator); }
    void Secret(const QString &value, const QString &known) { Text(value == known ? value : ProtectSecret(value)); }
    void Rect(const QRect &value) { fields += RectText(value); }
    void Ints(const QVector<int> &list, bool = true) { fields += IntListText(list); }
    template <class Value>
    void Own(const Value &value) {
        fields += value.ToSettingsText();
    }

    int Count() const { return fields.size(); }
    QString Value() const { return fields.join(QLatin1Char(separator[0])); }

private:
    const char separator[2];
    QStringList fields;
};

/// One key of a settings file and where its value belongs in the owner of the settings.
template <class Owner>
class SettingsKey {
public:
    /// `fields` names the elements once for both ways. A value with another number of elements is ignored.
    ///     {"Sound", [](auto &store, auto &fields) { fields.Flag(store.on); fields.Int(store.volume, 0, 100); }}
    template <class Fields>
    SettingsKey(const char *name, char separator, Fields fields)
        : name(name), separator(separator), readFields(fields), writeFields(fields) {}
    template <class Fields>
    SettingsKey(const char *name, Fields fields) : SettingsKey(name, '|', fields) {}

    /// For values of another form. Without a value no line is written.
    SettingsKey(const char *name, void (*read)(Owner &, const QString &),
                std::optional<QString> (*write)(const Owner &))
        : name(name), readValue(read), writeValue(write) {}

    void Read(Owner &owner, const QString &value) const {
        if (readValue) {
            readValue(owner, value);
            return;
        }
        FieldWriter present(separator);
        writeFields(owner, present);
        if (const auto fields = Fields(value, QLatin1Char(separator), present.Count())) {
            FieldReader reader(*fields);
            readFields(owner, reader);
        }
    }

    std::optional<QString> Write(const Owner &owner) const {
        if (writeValue) {
            return writeValue(owner);
        }
        FieldWriter writer(separator);
        writeFields(owner, writer);
        return writer.Value();
    }

    const char *name;

private:
    char separator = 0;
    void (*readFields)(Owner &, FieldReader &) = nullptr;
    void (*writeFields)(const Owner &, FieldWriter &) = nullptr;
    void (*readValue)(Owner &, const QString &) = nullptr;
    std::optional<QString> (*writeValue)(const Owner &) = nullptr;
};

/// False when the key isn't one of these.
template <class Owner>
bool ReadSetting(const std::vector<SettingsKey<Owner>> &keys, Owner &owner, const QString &name, const QString &value) {
    for (const SettingsKey<Owner> &key : keys) {
        if (name == QLatin1String(key.name)) {
            key.Read(owner, value);
            return true;
        }
    }
    return false;
}

template <class Owner>
void AddSettings(const std::vector<SettingsKey<Owner>> &keys, const Owner &owner, SettingsLines &lines) {
    for (const SettingsKey<Owner> &key : keys) {
        if (const auto value = key.Write(owner)) {
            lines.append({QLatin1String(key.name), *value});
        }
    }
}
