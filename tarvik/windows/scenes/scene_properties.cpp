/*
 * Edits the settings of one scene through a form in which changes take two routes. Some controls
 * and dialogs write into the scene directly; the rest is read from the controls by WriteFields
 * when Store is called. The snapshot in opening serves both: IsChanged compares the controls with
 * it, and Revert copies the direct changes back from it. Remember renews the snapshot after
 * building and after storing, so Revert returns to the last stored state. The page and the scene
 * are references and must outlive the form.
 */
#include "tarvik/windows/scenes/scene_properties.h"

#include <tuple>

#include "common/base/erase_if.h"
#include "common/base/password.h"
#include "common/widgets/entries/choice_list.h"
#include "common/widgets/entries/password_field.h"
#include "common/widgets/times/duration_edit.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/widgets/panels/skin_tool_bar.h"
#include "tarvik/windows/desk_window.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/option_fields.h"
#include "tarvik/windows/pages/dialogs/scenes_list_dlg.h"
#include "tarvik/windows/scenes/scene_media_dlg.h"

namespace {

QStringList Translated(std::initializer_list<Text> texts) {
    QStringList words;
    for (const Text text : texts) {
        words += Translate(text);
    }
    return words;
}

// Gives a function instead of a finished text, so both words are translated when the caption is
// asked for.
Form::CCaption Pair(Text first, Text second) {
    return [first, second] { return Translate(first) + QLatin1String(" / ") + Translate(second); };
}

// Ties references and copies nothing, so the scene must outlive the tuple. These are the fields
// that WriteFields sets; one added there but not here could change without IsChanged noticing.
auto FieldsOf(const CScene &scene) {
    return std::tie(scene.name, scene.button.color, scene.fadeIn, scene.fadeOut, scene.loops, scene.jumpMode,
                    scene.jumpTarget, scene.priority, scene.release, scene.beatMode, scene.playInCurPage);
}

/// What the controls change at once.
void CopySettings(const CScene &from, CScene &to) {
    to.loops = from.loops;
    // The button is copied whole, with its colour, although the colour control waits for Store.
    // Remember therefore writes the control's colour over it afterwards.
    to.button = from.button;
    to.playSound = from.playSound;
    to.soundFile = from.soundFile;
    to.triggers[CScene::StartTrigger] = from.triggers[CScene::StartTrigger];
    to.releaseScenes = from.releaseScenes;
}

}  // namespace

// The snapshot starts with just the scene's name. Remember fills it at the very end, because
// WriteFields reads the controls and needs them built.
CSceneProperties::CSceneProperties(CPage &page, CScene &scene) : page(page), scene(scene), opening(scene.name) {
    BuildName();
    fadeIn = AddTime(Icon16::FadeIn, Text::FadeIn, scene.fadeIn);
    fadeOut = AddTime(Icon16::FadeOut, Text::FadeOut, scene.fadeOut);
    BuildLoops();
    BuildModes();
    BuildDialogs();
    onlyInTab = Form::CheckBox(Text::TriggerOnlyInCurrentTab, !scene.playInCurPage);
    AddLastRow(onlyInTab);
    Remember();
}

// --- The rows

void CSceneProperties::BuildName() {
    name = new QLineEdit(scene.name, this);
    color = NewColorField(scene.button.color);
    auto *defaultColor = new CSkinButton(Icon16::Refresh, Text::Default, kButtonSize, kIconSize);
    connect(defaultColor, &QToolButton::clicked, this, [this] { color->SetColor(GetDesk().state.newColors.scene); });
    AddRow(Icon16::Rename, Pair(Text::Name, Text::Color), {name, color, defaultColor});

    password = new CPasswordField(!scene.password.isEmpty(), this);
    AddRow(Icon16::Padlock, Text::Password, {password});
}

void CSceneProperties::BuildLoops() {
    loops = AddLoops(scene.loops);

    // The names and jumpTargets grow together, so an index means the same scene in both.
    QStringList names;
    for (const auto &other : page.scenes) {
        if (other.get() != &scene) {
            jumpTargets += other.get();
            names += other->name;
        }
    }
    // A target stands behind the fixed modes. With Jump::Target at 3, the second of the other
    // scenes gets 3 + 1 = 4, and WriteFields turns 4 back into mode 3 and target 1. A target that
    // isn't in the list shows as Stop.
    int chosen = int(scene.jumpMode);
    if (scene.jumpMode == Jump::Target) {
        const int target = jumpTargets.indexOf(scene.jumpTarget);
        chosen = target < 0 ? int(Jump::Stop) : int(Jump::Target) + target;
    }
    jump = NewChoiceList(
        [names] {
            return Translated({Text::Stop, Text::Pause, Text::Next}) + names;
        },
        scene.loops == 0 ? int(Jump::Stop) : chosen);
    jump->setEnabled(scene.loops != 0);
    AddRow(Icon16::JumpToScene, Text::Jump, {jump});
    connect(loops, qOverload<int>(&QComboBox::currentIndexChanged), this, &CSceneProperties::ChooseLoops);
}

// The index in the list is taken as the number of loops. Zero sets the jump to Stop and locks it;
// another number unlocks the list again but leaves it at Stop, as the earlier choice isn't kept.
void CSceneProperties::ChooseLoops(int count) {
    jump->setEnabled(count != 0);
    if (count == 0) {
        jump->setCurrentIndex(int(Jump::Stop));
    }
    scene.loops = qint16(count);
    emit loopsChanged();
}

void CSceneProperties::BuildModes() {
    highest = AddPriority(scene.priority);

    // The index of a choice is cast to and from its enum, so the entries must keep the enum's
    // order. The help begins at firstExplained: the release modes pass 1 to leave out None, the
    // beat modes pass 0 because their None has a hint.
    const auto addChoice = [this](Icon16 icon, Text label, const std::vector<Explained> &choices, size_t firstExplained,
                                  int current) {
        const auto entries = [choices] {
            QStringList words;
            for (const Explained &choice : choices) {
                words += Translate(choice.name);
            }
            return words;
        };
        QComboBox *box = NewChoiceList(entries, current);
        AddRow(icon, label, {box, NewHelpButton({choices.begin() + long(firstExplained), choices.end()})});
        return box;
    };
    release = addChoice(Icon16::ReleaseMode, Text::ReleaseMode,
                        {{Text::None, Text::None},
                         {Text::IfIdenticalChannels, Text::ReleaseIdenticalHint},
                         {Text::ReleaseAuto, Text::ReleaseAutoHint},
                         {Text::ReleaseAll, Text::ReleaseAllHint},
                         {Text::ReleaseList, Text::ReleaseListHint}},
                        1, int(scene.release));
    beat = addChoice(Icon16::BeatMode, Text::BeatMode,
                     {{Text::None, Text::NoBeatHint},
                      {Text::BeatOnSteps, Text::BeatOnStepsHint},
                      {Text::BeatWithFadeAndHold, Text::BeatWithFadeHint},
                      {Text::LoopsOnBeat, Text::LoopsOnBeatHint},
                      {Text::RestartOnBeat, Text::RestartOnBeatHint},
                      {Text::BeatOnOff, Text::BeatOnOffHint}},
                     0, int(scene.beatMode));
    Form::OnChosen(release, this, [this](int mode) {
        if (Release(mode) == Release::List) {
            // The operator |= runs the dialog even if the flag is set already, and a later false
            // doesn't clear an earlier true. With a short-circuiting || the dialog would open no
            // more once the flag is set.
            usedDialog |= CScenesListDlg::EditReleaseList(page, scene, this);
        }
    });
}

void CSceneProperties::BuildDialogs() {
    QPushButton *media = Form::Button("...");
    connect(media, &QPushButton::clicked, this, [this] {
        // Being static, it lasts from one opening of the dialog to the next.
        static QRect place;
        CSceneMediaDlg dialog(scene, this);
        usedDialog |= RunDialogAt(dialog, place);
    });
    AddRow(Icon16::SoundOn, Pair(Text::Sound, Text::Display), {media});

    // Both lambdas below keep this reference into the scene, and the trigger dialog edits the set
    // in place.
    CTriggerSet &set = scene.triggers[CScene::StartTrigger];
    QPushButton *triggers = Form::Button([&set] { return set.GetText(); });
    connect(triggers, &QPushButton::clicked, this, [this, triggers, &set] {
        usedDialog |= GetMainWnd().Triggers().EditTrigger(set, this);
        triggers->setText(set.GetText());
    });
    AddRow(Icon16::Triggers, Text::Triggers, {triggers});
}

// --- Between the controls and the scene

bool CSceneProperties::IsOnPage(const CScene *other) const {
    // Pointers kept in jumpTargets and in the snapshot may outlast a scene's stay on the page.
    // WriteFields and Revert drop those that aren't found here.
    return page.scenes.IndexOf(other) >= 0;
}

// The target is the scene itself in Store, the snapshot in Remember and a scratch scene in
// IsChanged. What has reached the scene already, the loops and the release list, is read from
// there and not from a control.
void CSceneProperties::WriteFields(CScene &target) const {
    target.name = name->text();
    target.button.color = color->Color();
    target.fadeIn = fadeIn->GetTime();
    target.fadeOut = fadeOut->GetTime();
    target.loops = scene.loops;
    target.jumpMode = Jump(std::min(jump->currentIndex(), int(Jump::Target)));
    // For the fixed modes the index is negative, and value then gives null instead of failing.
    CScene *const jumpTarget = jumpTargets.value(jump->currentIndex() - int(Jump::Target));
    target.jumpTarget = IsOnPage(jumpTarget) ? jumpTarget : nullptr;
    target.priority = highest->isChecked() ? 0 : 1;
    target.release = Release(std::max(release->currentIndex(), 0));
    // Choosing List but leaving the list empty ends as Nothing.
    if (target.release == Release::List && scene.releaseScenes.isEmpty()) {
        target.release = Release::Nothing;
    }
    target.beatMode = BeatMode(std::max(beat->currentIndex(), 0));
    target.playInCurPage = !onlyInTab->isChecked();
}

// The flag is needed beside the comparison, because FieldsOf leaves out what the dialogs edit,
// such as the triggers and the sound file.
bool CSceneProperties::IsChanged() const {
    CScene shown(scene.name);
    WriteFields(shown);
    return usedDialog || password->Chosen() || FieldsOf(shown) != FieldsOf(opening);
}

void CSceneProperties::Remember() {
    CopySettings(scene, opening);
    // Where the controls can't show what the scene has, that isn't a change of the user's.
    WriteFields(opening);
    password->Reset(!scene.password.isEmpty());
    usedDialog = false;
}

void CSceneProperties::Store() {
    WriteFields(scene);
    // The armed state is kept for Toggle alone, so it can't linger under another beat mode.
    if (scene.beatMode != BeatMode::Toggle) {
        scene.beatArmed = false;
    }
    // No value means that the password stays as it is. A new one also locks the scene again.
    if (const std::optional<QString> chosen = password->Chosen()) {
        scene.password = ProtectPassword(*chosen);
        scene.unlocked = false;
    }
    // Follows the password, since the field is reset by whether the scene has one now.
    Remember();
    GetDesk().state.showChanges.Add();
    GetMainWnd().Windows().ForEach(&CDeskWindow::SceneRenamed, scene);  // or it has another colour or length
}

void CSceneProperties::Revert() {
    CopySettings(opening, scene);
    // The snapshot's list may name scenes that have left the page since it was taken.
    EraseIf(scene.releaseScenes, [this](const CScene *other) { return !IsOnPage(other); });
}
