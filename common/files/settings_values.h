#pragma once

#include <QStringList>
#include <algorithm>
#include <array>
#include <optional>
#include <vector>

#include "common/files/settings_fields.h"
#include "common/files/settings_records.h"

// The values that are more than a row of elements, and that the settings of desk and mapper both have. A text in the
// wrong form changes nothing; lists of interfaces and switches are added to.

/// Nothing when no line is to be written.
using SettingsValue = std::optional<QString>;

constexpr int kRecentFiles = 5;

void ReadLastFiles(const QString &value, bool &openAtStart, QString &path, QStringList &recent);
QString LastFilesText(bool openAtStart, const QString &path, const QStringList &recent);
/// Makes it the first of the list.
void AddRecentFile(QStringList &recent, const QString &path);

/// Makes it the current language. False for a number that is none.
bool ReadLanguage(const QString &value);
QString CurrentLanguageText();
/// That of the system, for when the file names none.
void SetSystemLanguage();

void ReadDeviceConfigs(const QString &value, std::vector<DeviceConfig> &configs, int ports);
SettingsValue DeviceConfigsText(const std::vector<DeviceConfig> &configs, int ports);

void ReadValue(const QString &value, ArtNetInSettings &in);
QString ValueText(const ArtNetInSettings &in);

void ReadValue(const QString &value, std::vector<NamedSwitch> &switches);
QString ValueText(const std::vector<NamedSwitch> &switches);
/// True for a name that isn't known yet.
bool IsSwitchedOn(const std::vector<NamedSwitch> &switches, const QString &name);

/// A shorter list leaves the rest as it is.
template <class Array, class Read>
void ReadArray(Array &array, const QString &value, Read read) {
    const QStringList elements = value.split('|');
    const size_t count = std::min(array.size(), size_t(elements.size()));
    for (size_t i = 0; i < count; ++i) {
        read(array[i], elements[int(i)]);
    }
}

template <class Array, class ToText>
QString ArrayText(const Array &array, ToText toText) {
    QStringList elements;
    for (const auto &element : array) {
        elements += toText(element);
    }
    return elements.join('|');
}

/// Whole numbers; colours are written as signed ones.
template <class Number, size_t count>
void ReadValue(const QString &value, std::array<Number, count> &numbers) {
    ReadArray(numbers, value, [](Number &number, const QString &text) { number = Number(ToInt(text)); });
}

template <class Number, size_t count>
QString ValueText(const std::array<Number, count> &numbers) {
    return ArrayText(numbers, [](Number number) { return QString::number(int(number)); });
}

/// The key of a member whose type has a ReadValue and a ValueText.
template <class Owner, auto member>
SettingsKey<Owner> ValueKey(const char *name) {
    return {name, [](Owner &owner, const QString &value) { ReadValue(value, owner.*member); },
            [](const Owner &owner) -> SettingsValue { return ValueText(owner.*member); }};
}

/// Tells the owner whether the file names one.
template <class Owner>
SettingsKey<Owner> LanguageKey() {
    return {"Language", [](Owner &owner, const QString &value) { owner.languageFound |= ReadLanguage(value); },
            [](const Owner &) -> SettingsValue { return CurrentLanguageText(); }};
}

template <class Owner>
SettingsKey<Owner> LastFilesKey() {
    return {"LastShow",
            [](Owner &owner, const QString &value) {
                ReadLastFiles(value, owner.lastShow.openAtStart, owner.lastShow.path, owner.lastShow.recent);
            },
            [](const Owner &owner) -> SettingsValue {
                return LastFilesText(owner.lastShow.openAtStart, owner.lastShow.path, owner.lastShow.recent);
            }};
}

template <class Owner>
SettingsKey<Owner> LinkCardsKey() {
    return {"LinkCards", [](auto &owner, auto &fields) {
                for (auto &link : owner.linkCards) {
                    fields.Text(link.address);
                    fields.Text(link.chosen);
                    fields.Text(link.card);
                }
            }};
}

template <class Fields, class Settings>
void ArtNetOutFields(Settings &out, Fields &fields) {
    constexpr int kLongestPeriodMs = 60000;
    fields.Int(out.period, 1, kLongestPeriodMs);
    fields.Flag(out.allUniverses);
    fields.Flag(out.syncPacket);
    fields.Flag(out.noRefresh);
}
