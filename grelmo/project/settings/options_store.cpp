/*
 * Keeps the settings file in step with the fields of COptionsStore. On loading, each line is
 * offered to the base class first and then to the table of Keys(); on saving, the base class
 * writes its lines and the same table adds its own behind them. The rest of the program reaches
 * the object through a plain pointer that CPublishedOptions sets and clears.
 */
#include "grelmo/project/settings/options_store.h"

#include "common/base/password.h"
#include "common/base/safe_file.h"
#include "common/files/settings_values.h"
#include "grelmo/effects/effect.h"
#include "grelmo/project/settings/branding.h"

namespace {

constexpr int kVideoOutputNumbers = 8;
constexpr int kLastTimeCodeRate = 2;

COptionsStore *published = nullptr;

VideoOutputParams ToVideoOutput(const QString &text) {
    const QVector<int> numbers = ToIntList(text);
    // Three flags, four numbers for the rectangle and the display mode make eight. With another
    // count the whole output falls back to its defaults.
    if (numbers.size() != kVideoOutputNumbers) {
        return {};
    }
    // The rectangle takes numbers 3 to 6 and is null if ToRect() refuses them. A mode out of range
    // moves to the nearest one, so 9 becomes Center.
    return {numbers[0] == 1, numbers[1] == 1, numbers[2] == 1, ToRect(IntListText(numbers.mid(3, 4))).value_or(QRect()),
            std::clamp<int>(numbers[7], VideoOutputParams::Stretch, VideoOutputParams::Center)};
}

QString VideoOutputText(const VideoOutputParams &output) {
    return QStringList{IntListText({output.dvi, output.stayOnTop, output.maximized}), RectText(output.rect),
                       QString::number(output.displayMode)}
        .join(';');
}

void ReadVideoOutputs(COptionsStore &s, const QString &value) {
    s.videoOutputs.clear();
    for (const QString &element : value.split('|', Qt::SkipEmptyParts)) {
        // One that can't be read keeps its place: the others are known by theirs.
        s.videoOutputs.push_back(ToVideoOutput(element));
    }
    // In the file WholeOutputParams has to come behind this key, or the reset would drop what it
    // had set.
    s.wholeOutput.reset();  // it has a key of its own, but not in older settings
}

SettingsValue WriteVideoOutputs(const COptionsStore &s) {
    return ArrayText(s.videoOutputs, VideoOutputText);
}

void ReadWholeOutput(COptionsStore &s, const QString &value) {
    s.wholeOutput = ToVideoOutput(value);
}

SettingsValue WriteWholeOutput(const COptionsStore &s) {
    return s.wholeOutput ? SettingsValue(VideoOutputText(*s.wholeOutput)) : std::nullopt;
}

}  // namespace

COptionsStore::COptionsStore(const QString &folder) : path(folder + '/' + ProductName() + ".ini") {
    for (CTriggerSet *set : CommandTriggers()) {
        // A set that already has a value trigger keeps its own.
        if (!set->valueTrigger) {
            *set = CommandTrigger();
        }
    }
    // Follows the loop, which may replace the whole set and would undo this.
    transitionTriggers.slider.Init(0, 100);
}

// Stands here because deleting the effects in `lastEffects` needs the full CEffect.
COptionsStore::~COptionsStore() = default;

/// In the order of the file, behind the keys of CAppSettings.
const std::vector<SettingsKey<COptionsStore>> &COptionsStore::Keys() {
    // One lambda serves reading and writing, and its order of calls is the order of the fields in
    // the value. A field put between others would shift those already stored behind it.
    static const std::vector<SettingsKey<COptionsStore>> keys{
        {"ViewParams",
         [](auto &s, auto &f) {
             f.Int(s.view.zoom);
             f.Int(s.view.x);
             f.Int(s.view.y);
             f.Flag(s.view.showIntensity);
         }},
        {"Rendering", [](auto &s, auto &f) { f.Flag(s.rendering); }},
        {"StaticFades", [](auto &s, auto &f) { f.Flag(s.staticFades); }},
        {"TriggerWnd", [](auto &s, auto &f) { f.Flag(s.triggerWindowCloses); }},
        {"LockOptions",
         [](auto &s, auto &f) {
             f.Text(s.lockPassword);
             // In the order of LockFeature: the first flag is that of kLockClose, as LockFlag()
             // counts from there.
             for (auto &flag : s.lockFlags) {
                 f.Flag(flag);
             }
         }},
        {"TimelineTriggers", '#',
         [](auto &s, auto &f) {
             auto &sets = s.timeLineTriggers;
             for (auto *set : {&sets.play, &sets.stop, &sets.go, &sets.previous, &sets.next, &sets.addMarker}) {
                 f.Own(*set);
             }
             f.Flag(s.midiTimeCode.in);
             f.Flag(s.midiTimeCode.out);
             f.Int(s.midiTimeCode.rate, 0, kLastTimeCodeRate);
         }},
        {"TransitionTriggers", '#',
         [](auto &s, auto &f) {
             auto &sets = s.transitionTriggers;
             for (auto *set : {&sets.play, &sets.playBack, &sets.pause, &sets.slider}) {
                 f.Own(*set);
             }
         }},
        {"SaModes",
         [](auto &s, auto &f) {
             for (auto &mode : s.standAlone.modes) {
                 f.Byte(mode);
             }
             for (auto &function : s.standAlone.functions) {
                 f.Int(function, 0, 1);
             }
         }},
        {"SaAnim",
         [](auto &s, auto &f) {
             f.Int(s.standAlone.animationDelay, 0, FieldReader::kNoMaximum);
             for (auto &animation : s.standAlone.animations) {
                 f.Flag(animation);
             }
         }},
        ValueKey<COptionsStore, &COptionsStore::saColors>("SaColors"),
        {"VideoOutputParams", ReadVideoOutputs, WriteVideoOutputs},
        {"WholeOutputParams", ReadWholeOutput, WriteWholeOutput},
        {"EditSceneWnd", [](auto &s, auto &f) { f.Rect(s.sceneEditorRect); }},
    };
    return keys;
}

void COptionsStore::Load() {
    ReadSettings(path, SettingsEncoding::Utf8, [this](const QString &key, const QString &value) {
        if (!Read(key, value)) {
            ReadSetting(Keys(), *this, key, value);
        }
    });
    // Only after reading is it known whether the file named a language.
    if (!languageFound) {
        SetSystemLanguage();
    }
}

bool COptionsStore::Save(QString *error) {
    return ReplaceFile(path, Content(), error);
}

QByteArray COptionsStore::Content() {
    // A password from an older file is still in the clear and gets protected before it is written.
    // The check keeps a protected one from being protected again, after which the user's password
    // would no longer match. Keep() comes through here too, so it can change `lockPassword`.
    if (!lockPassword.isEmpty() && !IsProtectedPassword(lockPassword)) {
        SetLockPassword(lockPassword);
    }
    SettingsLines lines;
    Write(lines);
    AddSettings(Keys(), *this, lines);
    return SettingsBytes(SettingsEncoding::Utf8, lines);
}

void COptionsStore::SetLockPassword(const QString &password) {
    lockPassword = ProtectPassword(password);
}

bool COptionsStore::CheckLockPassword(const QString &password) const {
    return MatchesPassword(password, lockPassword);
}

VideoOutputParams &COptionsStore::VideoOutput(int number) {
    // A negative number counts as 0. Asking for number 3 while there is one output makes three
    // more with default values.
    const auto index = size_t(std::max(number, 0));
    if (index >= videoOutputs.size()) {
        videoOutputs.resize(index + 1);
    }
    return videoOutputs[index];
}

VideoOutputParams &COptionsStore::WholeOutput(int matrices) {
    if (!wholeOutput) {
        // Unset only when the file had VideoOutputParams but no WholeOutputParams. With two
        // matrices the older list holds them at 0 and 1 and the whole at 2. The result is a copy
        // that stays, so later calls ignore `matrices`.
        wholeOutput = VideoOutput(matrices);
    }
    return *wholeOutput;
}

QVector<CTriggerSet *> COptionsStore::CommandTriggers() {
    auto &line = timeLineTriggers;
    auto &transition = transitionTriggers;
    // The pointers lead into this object and hold as long as it lives. A set missing from this
    // list would get no default from the constructor.
    return {&line.play,          &line.stop,           &line.go,
            &line.previous,      &line.next,           &line.addMarker,
            &transition.play,    &transition.playBack, &transition.pause,
            &transition.slider,  &beatTriggers.onOff,  &beatTriggers.tap,
            &beatTriggers.slider};
}

COptionsStore *GetOptions() {
    if (published) {
        return published;
    }
    // Made once and shared by all callers until something is published, so a change to it is still
    // there at the next call. Load() isn't called for it.
    static COptionsStore fresh{QString()};
    return &fresh;
}

CPublishedOptions::CPublishedOptions(COptionsStore &options) {
    published = &options;
}

CPublishedOptions::~CPublishedOptions() {
    // An earlier object isn't published again, so only one publisher may live at a time.
    published = nullptr;
}
