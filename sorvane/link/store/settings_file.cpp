/*
 * Keeps the data store on disk as lines of a name and a text. One table ties the names to parts of
 * a store, with a function for each direction, so loading and saving share the same names and
 * formats. Loading looks up every line of the file in that table; saving walks the table in order
 * and hands the lines to a file or a byte array. The functions refer into the store, so a table
 * must not outlive the store it was made for.
 */
#include "sorvane/link/store/settings_file.h"

#include "common/base/password.h"
#include "common/base/secret.h"
#include "common/files/settings_text.h"
#include "sorvane/link/store/custom_texts.h"
#include "sorvane/link/store/data_store.h"

namespace sorvane {
namespace {

/// One line of the file, bound to its member of a store.
struct Key {
    // Only the pointer is kept, so the name must outlive the key, as a literal does.
    const char *name;
    std::function<QString()> write;
    std::function<void(const QString &)> read;
};

Key TextKey(const char *name, QString &text) {
    // Capturing the reference binds the lambdas to the member itself, so they stay valid after
    // this function returns. Escaping and unescaping must remain a pair.
    return {name, [&text] { return EscapeSetting(text); },
            [&text](const QString &value) { text = UnescapeSetting(value); }};
}

Key FlagKey(const char *name, bool &flag) {
    return {name, [&flag] { return FlagText(flag); }, [&flag](const QString &value) { flag = ToFlag(value); }};
}

Key SecretKey(const char *name, QString &secret) {
    // A password that is already in protected form, such as the digest of a lock, is written as it
    // stands instead of being wrapped again.
    return {name, [&secret] { return IsProtectedPassword(secret) ? secret : ProtectSecret(secret); },
            [&secret](const QString &value) { secret = RevealSecret(value); }};
}

Key MenusKey(const char *name, std::array<bool, CDataStore::kHideableMenus> &visible) {
    const auto write = [&visible] {
        QStringList flags;
        for (const bool flag : visible) {
            flags << FlagText(flag);
        }
        return flags.join('|');
    };
    const auto read = [&visible](const QString &value) {
        // When Fields gives no result, all flags keep their values. The transform writes one entry
        // per field without a check of its own, so it relies on Fields for the count.
        if (const auto flags = Fields(value, '|', CDataStore::kHideableMenus)) {
            std::transform(flags->begin(), flags->end(), visible.begin(), ToFlag);
        }
    };
    return {name, write, read};
}

/// In the order of the file.
std::vector<Key> Keys(CDataStore &store) {
    // A name that is changed here is no longer found in files written before, and its member then
    // isn't read from them.
    return {
        TextKey("PictPath", store.pictureFolder),
        FlagKey("Lan", store.lan),
        FlagKey("Internet", store.internet),
        FlagKey("CustomScenes", store.customScenes),
        FlagKey("ButtonSize", store.buttonSize),
        FlagKey("MergeAreas", store.mergeAreas),
        FlagKey("PwdState", store.isLocked),
        SecretKey("PwdValue", store.lockPassword),
        TextKey("SvLogin", store.account.login),
        SecretKey("SvPwd", store.account.password),
        TextKey("SvMail", store.account.mail),
        TextKey("Serial", store.serial),
        TextKey("IpServer", store.peerAddress),
        TextKey("NetInt", store.interfaceAddress),
        MenusKey("MenuVisible", store.menuVisible),
        {"Channels", [&store] { return CustomChannelsText(store); },
         [&store](const QString &value) { ParseCustomChannels(store, value); }},
        {"Custom", [&store] { return DevicesText(store.devices); },
         [&store](const QString &value) { store.devices += ParseDevices(value); }},
        TextKey("SvAddress", store.relayAddress),
        TextKey("IpPlayed", store.playedAddress),
    };
}

}  // namespace

void LoadSettings(CDataStore &store, const QString &path) {
    // The "Custom" key appends to this list, so without clearing it a second load would double the
    // devices.
    store.devices.clear();
    const std::vector<Key> keys = Keys(store);
    ReadSettings(path, SettingsEncoding::Locale, [&keys](const QString &name, const QString &value) {
        for (const Key &key : keys) {
            if (name == QLatin1String(key.name)) {
                key.read(value);
            }
        }
    });
    // A text that ProtectSecret returns unchanged is not taken for a plain password and stays as
    // it was read.
    const bool isReadable = ProtectSecret(store.lockPassword) != store.lockPassword;
    // While locked, the store holds a digest. One that is there already must not be digested
    // again, or it would no longer match the password.
    if (store.isLocked && isReadable && !IsProtectedPassword(store.lockPassword)) {
        store.lockPassword = ProtectPassword(store.lockPassword);  // of an earlier version
    }
}

namespace {

SettingsLines LinesOf(const CDataStore &store) {
    CDataStore bound = store;  // keys can change what they are bound to
    SettingsLines lines;
    for (const Key &key : Keys(bound)) {
        lines.append({QLatin1String(key.name), key.write()});
    }
    return lines;
}

}  // namespace

bool SaveSettings(const CDataStore &store, const QString &path) {
    return WriteSettings(path, SettingsEncoding::Locale, LinesOf(store));
}

QByteArray SettingsOf(const CDataStore &store) {
    return SettingsBytes(SettingsEncoding::Locale, LinesOf(store));
}

}  // namespace sorvane
