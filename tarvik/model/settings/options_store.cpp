/*
 * Holds the desk's settings and effect library and moves them between memory and two files, an
 * .ini and an .eff, both named after the product. One table of keys serves both directions: Load
 * hands each line to the base class first and then to the table, and Content writes in the same
 * order. Lines that neither takes are collected and written back at the end. Save writes at once
 * and Keep passes the work to a keeper, but both first call PutUnreadAside, so that a file that
 * couldn't be read isn't overwritten.
 */
#include "tarvik/model/settings/options_store.h"

#include <QtCore/QFile>

#include "common/base/password.h"
#include "common/base/safe_file.h"
#include "common/files/settings_fields.h"
#include "common/files/settings_keeper.h"
#include "tarvik/document/effects_file.h"
#include "tarvik/effects/effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/settings/branding.h"

namespace {

/// How a command's trigger set starts: that of a value from 0 to 100, or that of a button.
struct CommandForm {
    // The last two count only for buttons; the constructor doesn't look at them when isValue is
    // set.
    bool isValue, fullRange, canAutoRelease;
};
constexpr CommandForm kPress{false, true, false}, kSwitch{false, false, true}, kPlay{false, false, false},
    kValue{true, false, false};

// Indexed by COptionsStore::Command, so the order has to follow that enum. An entry left out at
// the end would compile and silently act as kPlay, since missing elements become all false.
constexpr std::array<CommandForm, COptionsStore::kCommands> kCommandForms{{
    kPress,  kPress,  kPress,  kPress,  kPress, kSwitch,  // release
    kSwitch, kSwitch, kSwitch, kValue,  kValue, kValue,   // live
    kSwitch, kSwitch, kPress,  kSwitch, kValue, kValue,   // common
    kPlay,   kPress,  kValue,                             // fading
    kPlay,   kPress,  kPress,  kPress,  kPress,           // time line
}};

/// Which lock flags the elements behind the password stand for, in the forms that earlier versions wrote. A flag that a
/// form lacks stays as it is.
const std::vector<std::vector<size_t>> kLockForms{
    {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17},
    {0, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17},
    {0, 8, 9, 10, 12, 13, 14, 15, 7, 16, 17, 6},
};

/// Elements for the triggers of some commands that follow each other.
template <class Store, class Fields>
void CommandFields(Store &store, Fields &fields, COptionsStore::Command first, COptionsStore::Command last) {
    // Both ends are included, and the order of the enum becomes the order in the file.
    for (int i = first; i <= last; ++i) {
        fields.Own(store.commandTriggers[size_t(i)]);
    }
}

/// A file that this run couldn't read gets a name of its own, and is there when somebody asks for it.
bool KeepOldFile(const QString &path, QString *error) {
    // No file means nothing to lose, so that counts as success.
    if (!QFile::exists(path)) {
        return true;
    }
    QString kept = path + ".old";
    // Looks for the first free name: show.ini.old, then show.ini.old2, show.ini.old3 and so on, so
    // earlier kept files stay.
    for (int i = 2; QFile::exists(kept); ++i) {
        kept = path + ".old" + QString::number(i);
    }
    QFile file(path);
    if (file.rename(kept)) {
        return true;
    }
    if (error) {
        *error = QStringLiteral("\"%1\" could not be renamed:\n%2").arg(path, file.errorString());
    }
    return false;
}

}  // namespace

// Both paths are fixed here, so a later change of the product name doesn't move the files.
COptionsStore::COptionsStore(const QString &folder)
    : CAppSettings(folder + '/' + ProductName() + ".ini"), effectLibraryPath(folder + '/' + ProductName() + ".eff") {
    for (size_t i = 0; i < commandTriggers.size(); ++i) {
        const CommandForm &form = kCommandForms[i];
        if (form.isValue) {
            commandTriggers[i].Init(0, 100);
        } else {
            commandTriggers[i].Init(form.fullRange, form.canAutoRelease, true, false);
        }
    }
    // Runs after the loop, as Init sets up the sets that get the shortcut here.
    for (Command command : {PlayFading, PlayTimeLine}) {
        commandTriggers[command].SetShortCut(QStringLiteral("Space"));
    }
}

COptionsStore::~COptionsStore() = default;

// The pointers lead into this object and hold only as long as it lives. The four sets of the beat
// come first, then the commands in the order of the enum.
QVector<CTriggerSet *> COptionsStore::CommandSets() {
    QVector<CTriggerSet *> sets{&beatTriggers.onOff, &beatTriggers.manual, &beatTriggers.press, &beatTriggers.fader};
    for (CTriggerSet &set : commandTriggers) {
        sets.append(&set);
    }
    return sets;
}

/// In the order of the file, behind the keys of CAppSettings.
const std::vector<SettingsKey<COptionsStore>> &COptionsStore::Keys() {
    // Within a key, the order of the calls is the order of the fields in the file. Moving one
    // would make existing files read into the wrong members.
    static const std::vector<SettingsKey<COptionsStore>> keys{
        {"StartScenes", [](auto &s, auto &f) { f.Flag(s.startScenes); }},
        {"StartSpServer", [](auto &s, auto &f) { f.Flag(s.startSpServer); }},
        {"Sound",
         [](auto &s, auto &f) {
             f.Flag(s.sound.on);
             f.Int(s.sound.volume, 0, 100);
         }},
        {"RS232",
         [](auto &s, auto &f) {
             f.Int(s.rs232.baudRate);
             f.Int(s.rs232.byteSize);
             f.Int(s.rs232.parity);
             f.Int(s.rs232.stopBits);
         }},
        {"TriggerWnd", [](auto &s, auto &f) { f.Flag(s.triggerWindowCloses); }},
        {"LiveOptWnd",
         [](auto &s, auto &f) {
             f.Int(s.liveOptionsWindow.height);
             f.Flag(s.liveOptionsWindow.onTop);
         }},
        {"WindowParams",
         [](auto &s, auto &f) {
             auto &w = s.windowParams;
             f.Int(w.currentPage);
             // With five tool windows the range is 0 to 4.
             f.Int(w.currentTab, 0, int(s.toolWindows.size()) - 1);
             f.Flag(w.pagesTabs);
             f.Flag(w.fixturesTabs);
             f.Flag(w.timelineTabs);
             f.Flag(w.livePanel);
             f.Flag(w.sideBySide);
             // livePanel has to stand before the sizes: when reading, the condition uses the value
             // that was read just before.
             f.Ints(w.outerSplitterSizes, !w.livePanel);  // those of the live panel aren't those of the desk
             f.Ints(w.innerSplitterSizes, !w.livePanel);
         }},
        {"ToolWndsParams",
         [](auto &s, auto &f) {
             for (auto &rect : s.toolWindows) {
                 f.Rect(rect);
             }
         }},
        {"SubGroupsParams",
         [](auto &s, auto &f) {
             f.Int(s.subGroups.mode, 0, 2);
             f.Flag(s.subGroups.releaseMode);
             f.Ints(s.subGroups.sizes);
             f.Rect(s.subGroups.rect);
         }},
        {"OffsetParams", [](auto &s, auto &f) { f.Rect(s.offsetWindow); }},
        {"LockOptions",
         [](COptionsStore &s, const QString &value) {
             // The number of fields alone tells the form: 19, 17 or 13, that is the password and
             // 18, 16 or 12 flags. In the form with 17, field 2 goes to flag 3, and flags 1 and 2
             // stay. Any other number changes nothing. A new form needs a length of its own.
             const QStringList fields = value.split('|');
             for (const auto &flags : kLockForms) {
                 if (size_t(fields.size()) != flags.size() + 1) {
                     continue;
                 }
                 s.lockPassword = fields[0];
                 for (size_t i = 0; i < flags.size(); ++i) {
                     s.lockFlags[flags[i]] = ToFlag(fields[int(i) + 1]);
                 }
             }
         },
         [](const COptionsStore &s) -> std::optional<QString> {
             // Writes the password and all 18 flags, which is the first and longest form.
             QStringList fields{s.lockPassword};
             for (const bool flag : s.lockFlags) {
                 fields += FlagText(flag);
             }
             return fields.join('|');
         }},
        {"ReleaseTriggers", '#', [](auto &s, auto &f) { CommandFields(s, f, ReleaseScenes, DmxMute); }},
        {"LiveTriggers", '#', [](auto &s, auto &f) { CommandFields(s, f, BlackOut, Phasing); }},
        {"CmdTriggers", '#', [](auto &s, auto &f) { CommandFields(s, f, CommonBlackOut, CommonSpeed); }},
        {"FadingTriggers", '#', [](auto &s, auto &f) { CommandFields(s, f, PlayFading, CursorFading); }},
        {"TimelineTriggers", '#',
         [](auto &s, auto &f) {
             // The time code fields follow the five trigger sets in the same line, so a further
             // command in this range would shift them.
             CommandFields(s, f, PlayTimeLine, NextTimeLine);
             f.Flag(s.midiTimeCode.in);
             f.Flag(s.midiTimeCode.out);
             f.Int(s.midiTimeCode.rate);
         }},
    };
    return keys;
}

void COptionsStore::Load() {
    // Otherwise a second Load would collect the same lines again, and they would be written twice.
    unknownLines.clear();
    const bool read =
        ReadSettings(settingsPath, SettingsEncoding::Utf8, [this](const QString &key, const QString &value) {
            if (!Read(key, value) && !ReadSetting(Keys(), *this, key, value)) {
                unknownLines.append({key, value});
            }
        });
    // A missing file is no damage; only one that exists and can't be read has to be put aside
    // before saving.
    settingsUnreadable = !read && QFile::exists(settingsPath);
    if (!languageFound) {
        SetDefaultLanguage();
    }
    // Without readable settings the library isn't opened. effectLibraryRead then stays false at
    // the start of the program, and the first save renames an existing library instead of
    // replacing it.
    if (read) {
        LoadEffectLibrary();
    }
}

bool COptionsStore::Save(QString *error) {
    // The order matters: the old files are put aside before anything is written, and the first
    // failure ends the chain. If the library fails, the settings are already replaced, but the
    // effects still count as unsaved.
    if (!PutUnreadAside(error) || !ReplaceFile(settingsPath, Content(), error) ||
        !EffectLibraryFile()->Save(effectLibraryPath, true, error)) {
        return false;
    }
    effectChanges.SetSaved();
    return true;
}

void COptionsStore::Keep(CSettingsKeeper &keeper) {
    // If renaming fails, nothing is handed over, and the unread file stays where it is.
    if (!PutUnreadAside(nullptr)) {
        return;
    }
    keeper.Keep(settingsPath, Content());
    if (effectChanges.HasUnsaved()) {
        effectChanges.SetSaved();
        // The document is built now and captured with a copy of the path, so the write needs
        // neither this object nor the effects, which may change meanwhile.
        keeper.Write([file = EffectLibraryFile(), path = effectLibraryPath] { file->Save(path, true); });
    }
}

QByteArray COptionsStore::Content() {
    // A password from an older file may still be in the clear. It is protected here, in the member
    // too, before it reaches the lines.
    if (!lockPassword.isEmpty() && !IsProtectedPassword(lockPassword)) {
        SetLockPassword(lockPassword);
    }
    SettingsLines lines;
    Write(lines);
    AddSettings(Keys(), *this, lines);
    return SettingsBytes(SettingsEncoding::Utf8, lines + unknownLines);
}

/// Files that this run couldn't read aren't lost with the first save.
bool COptionsStore::PutUnreadAside(QString *error) {
    // The flags change only when both files are dealt with. If the second rename fails, the next
    // call finds no file under the first path, takes that as success and tries the second again.
    if ((settingsUnreadable && !KeepOldFile(settingsPath, error)) ||
        (!effectLibraryRead && !KeepOldFile(effectLibraryPath, error))) {
        return false;
    }
    settingsUnreadable = false;
    effectLibraryRead = true;
    return true;
}

void COptionsStore::SetLockPassword(const QString &password) {
    lockPassword = ProtectPassword(password);
}

bool COptionsStore::CheckLockPassword(const QString &password) const {
    return MatchesPassword(password, lockPassword);
}

void COptionsStore::LoadEffectLibrary() {
    CEffectsFile file;
    // A file that loads but has no list of effects still counts as read and may be replaced.
    effectLibraryRead = file.Load(effectLibraryPath);
    if (!effectLibraryRead || !file.SelectElement("VNEffects")) {
        return;
    }
    // Selecting and entering an effect moves the position in the document, so each round has to
    // return to the list before it looks for the next index.
    const ElementRef list = file.CurrentElement();
    for (int i = 0; file.SelectElement("VNEffect", i); ++i) {
        int type = 0;
        file.ReadInt("VNEType", type);
        if (auto effect = CreateEffect(type)) {
            file.EnterEffect();
            effect->ReadXml(file);
            // Of several effects of one type, the last in the file stays.
            effectLibrary[type] = std::move(effect);
        }
        file.GoTo(list);
    }
}

// Builds a new document at each call, with the effects in ascending order of their type. Empty
// entries of the map are left out.
std::shared_ptr<const CEffectsFile> COptionsStore::EffectLibraryFile() {
    auto file = std::make_shared<CEffectsFile>();
    file->NewDocument();
    const ElementRef list = file->AddElement("VNEffects");
    for (const auto &[type, effect] : effectLibrary) {
        if (effect) {
            file->GoTo(list);
            file->AddEffect(effect->Type());
            effect->WriteXml(*file);
        }
    }
    return file;
}
