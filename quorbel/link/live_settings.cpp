/*
 * Reads and writes the settings as lines of a key and fields joined by '|'. Load takes a line only
 * when its number of fields fits, so missing or malformed lines leave the members as they were.
 * Save must therefore write the fields in the order and number that Load expects. The optional
 * network and server get a line only when they are set.
 */
#include "quorbel/link/live_settings.h"

#include "common/base/password.h"
#include "common/files/settings_text.h"

namespace {

const QString kMainKey = QStringLiteral("Quorbel"), kOptionsKey = QStringLiteral("LiveOptions"),
              kBackgroundsKey = QStringLiteral("LiveBack"), kPresetsKey = QStringLiteral("ClrPresets"),
              kNetworkKey = QStringLiteral("Network"), kServerKey = QStringLiteral("Server");
constexpr int kPresets = 16;

constexpr std::pair<QLocale::Language, int> kColumns[] = {
    {QLocale::French, 1},  {QLocale::German, 2},   {QLocale::Dutch, 3},   {QLocale::Spanish, 4},
    {QLocale::Italian, 5}, {QLocale::Chinese, 11}, {QLocale::Korean, 13}, {QLocale::Japanese, 14}};

// The array's size decides how many fields are read, starting from the first. There must be at
// least that many, which Load ensures by checking the line's size beforehand.
template <size_t count>
void ReadFlags(std::array<bool, count> &flags, const QStringList &fields) {
    for (size_t i = 0; i < count; ++i) {
        flags[i] = ToFlag(fields[int(i)]);
    }
}

template <size_t count>
QStringList FlagTexts(const std::array<bool, count> &flags) {
    QStringList texts;
    for (const bool flag : flags) {
        texts << FlagText(flag);
    }
    return texts;
}

Background ToBackground(const QStringList &fields) {
    return {ToFlag(fields[0]), fields[1], ToInt(fields[2])};
}

QStringList BackgroundTexts(const Background &background) {
    return {FlagText(background.isOn), background.picture, QString::number(background.fit)};
}

}  // namespace

void CLiveSettings::Load(const QString &path) {
    ReadSettings(path, SettingsEncoding::Utf8, [this](const QString &key, const QString &value) {
        const QStringList fields = value.split('|');
        if (key == kMainKey && fields.size() == 4) {
            ReadFlags(keptFlags, fields);
            passwordOn = ToFlag(fields[2]);
            // A password that stands in the file as plain text is protected on loading, so the
            // next Save writes the protected form. One that is already protected isn't protected
            // twice.
            password = IsProtectedPassword(fields[3]) ? fields[3] : ProtectPassword(fields[3]);
        } else if (key == kOptionsKey && fields.size() == 6) {
            ReadFlags(keptOptions, fields);
            buttonStyle = ToInt(fields[5]);
        } else if (key == kBackgroundsKey && fields.size() == 6) {
            scenes = ToBackground(fields);
            // The six fields are two groups of three: 0 to 2 for the scenes, 3 to 5 for the
            // programs.
            programs = ToBackground(fields.mid(3));
        } else if (key == kNetworkKey && fields.size() == 2) {
            // The first field fills two members, since the file holds a single value for both.
            network = {fields[0], fields[0], fields[1]};
        } else if (key == kServerKey && fields.size() >= 2) {
            server = {{}, QHostAddress(fields[0]), ToFlag(fields[1]), fields.value(2)};
            if (const QHostAddress last(fields.value(3)); !last.isNull()) {
                standIn = {{}, last, false, server->program};
            }
        }
    });
}

bool CLiveSettings::Save(const QString &path) const {
    // A constant line of sixteen times -1; Load has no branch for its key.
    const QStringList whitePresets = QVector<QString>(kPresets, QStringLiteral("-1")).toList();
    SettingsLines lines{{kMainKey, (FlagTexts(keptFlags) << FlagText(passwordOn) << password).join('|')},
                        {kOptionsKey, (FlagTexts(keptOptions) << QString::number(buttonStyle)).join('|')},
                        {kBackgroundsKey, (BackgroundTexts(scenes) + BackgroundTexts(programs)).join('|')},
                        {kPresetsKey, whitePresets.join('|')}};
    if (network) {
        lines.append({kNetworkKey, network->chosen + '|' + network->card});
    }
    if (server) {
        QStringList fields{server->address.toString(), FlagText(server->isDevice), server->program};
        if (standIn) {
            fields << standIn->address.toString();
        }
        lines.append({kServerKey, fields.join('|')});
    }
    return WriteSettings(path, SettingsEncoding::Utf8, lines);
}

// Looks for an exact match in kColumns; a language that isn't listed, such as QLocale::Polish,
// gives 0.
int ChooseLanguage(QLocale::Language language) {
    for (const auto &[known, column] : kColumns) {
        if (known == language) {
            return column;
        }
    }
    return 0;
}
