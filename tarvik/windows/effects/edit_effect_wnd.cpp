/*
 * Edits the settings of one effect scene and lets the user pick the kind of its effect. Picking a
 * kind, or the second tab, stores the settings and opens a CEffectsWnd on the same editor stack.
 * When this window is uncovered again, it refreshes its tabs, levels and buttons. Leaving goes
 * either through Accept(), which stores the settings and applies the effect to the scene, or
 * through Drop(), which closes the editors without storing. The flag isLeaving is shared by these
 * paths and keeps a second accept or cancel from running once the first has begun.
 */
#include "tarvik/windows/effects/edit_effect_wnd.h"

#include <QApplication>
#include <QScrollArea>

#include "common/widgets/wait_cursor.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/widgets/panels/tool_bar_spacer.h"
#include "tarvik/windows/effects/controls/effect_layout.h"
#include "tarvik/windows/effects/effect_buttons.h"
#include "tarvik/windows/effects/effect_kind_list.h"
#include "tarvik/windows/effects/effect_properties.h"
#include "tarvik/windows/effects/effects_wnd.h"
#include "tarvik/windows/pages/editors/dmx_output_button.h"
#include "tarvik/windows/pages/editors/editor_stack.h"

QVector<CPageEditor::Tab> CEditEffectWnd::Tabs(bool withEffect) {
    const QVector<Tab> both{{Text::Parameters, Icon16::Edit}, {Text::Effect, Icon16::Tools}};
    // Without an effect mid(0, 1) leaves just the parameters tab, so the second can't be chosen
    // before a kind was.
    return both.mid(0, withEffect ? both.size() : 1);
}

CEditEffectWnd::CEditEffectWnd(CEffectScene &scene)
    : CPageEditor(PagesMode::EffectEditor),
      scene(scene),
      dmxOutput(new CDmxOutputButton),
      properties(new CEffectProperties(scene)),
      kinds(new CEffectKindList(this)),
      buttons(new CEffectButtons(true, this)) {
    SetTabs(Tabs(false), kParametersTab);
    // On a low screen the settings scroll, and the kinds and the buttons stay in sight.
    auto *area = new QScrollArea(this);
    area->setFrameShape(QFrame::NoFrame);
    area->setWidgetResizable(true);
    area->setWidget(properties);
    // The settings never get more height than they ask for; what is left over goes to the list of
    // kinds.
    area->setMaximumHeight(properties->sizeHint().height());
    // With Ignored the list's own size hint doesn't count, so a long list can't squeeze the
    // settings.
    kinds->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Ignored);
    QBoxLayout *column = NewEffectColumn({NewTitleBar(), area, kinds, buttons}, 0);
    column->setStretchFactor(area, 3);
    column->setStretchFactor(kinds, 1);
    setLayout(column);

    connect(kinds, &CEffectKindList::chosen, this, &CEditEffectWnd::SelectEffect);
    connect(buttons, &CEffectButtons::accepted, this, &CEditEffectWnd::Accept);
    connect(buttons, &CEffectButtons::cancelled, this, &CEditEffectWnd::Cancel);
}

QWidget *CEditEffectWnd::NewTitleBar() {
    auto *bar = new CSkinToolBar(this);
    auto *title = new CToolBarSpacer({}, bar);
    Form::Follow(title, [title] { title->SetText(Translate(Text::Parameters)); });
    bar->addWidget(title);
    bar->addSeparator();
    bar->addWidget(dmxOutput);
    connect(dmxOutput, &CDmxOutputButton::refreshed, bar, [bar](bool isOn) { bar->SetWarning(!isOn); });
    return bar;
}

void CEditEffectWnd::Opened() {
    GetShow()->layers.ClearSceneEditLevels();
    BeginEditing(scene);
    if (scene.FirstEffect()) {
        SelectEffect(scene.FirstEffect()->Type());
    } else {
        // With no effect to open, nothing comes to lie over this window, so it brings its own
        // controls up to date.
        Uncovered(false);
    }
}

void CEditEffectWnd::Uncovered(bool) {
    SetTabs(Tabs(lastType != EffectType::None), kParametersTab);
    GetShow()->edit.UpdateEditLevels(true);
    dmxOutput->Refresh();
    kinds->UpdateItemStates();
    UpdateButtons();
}

void CEditEffectWnd::ViewsOutdated(Views views) {
    if (views.testFlag(View::Selection)) {
        kinds->UpdateItemStates();
        UpdateButtons();
    }
}

void CEditEffectWnd::UpdateButtons() {
    CShow &show = *GetShow();
    // The effect in the runtime goes before the one stored in the scene. Both can be null, and
    // then the slider triggers are disabled.
    const CEffect *effect = show.effectRuntime.Effect() ? show.effectRuntime.Effect() : scene.FirstEffect();
    properties->EnableSliderTriggers(effect && effect->Type() == EffectType::Preset);
    buttons->EnableApplying(!show.selection.Fixtures().isEmpty(), show.playback.IsScenePlaying(&scene));
}

void CEditEffectWnd::Tick(int elapsedMs) {
    dmxOutput->Tick(elapsedMs);
    UpdateButtons();  // triggers start and stop the scene
}

void CEditEffectWnd::TabChosen(int tab) {
    if (tab == kEffectTab) {
        SelectEffect(lastType);
    }
}

void CEditEffectWnd::SelectEffect(EffectType type) {
    // Stored before the other editor opens. The type is remembered so that the second tab can lead
    // back to it.
    properties->Store();
    lastType = type;
    Editors().Open(std::make_unique<CEffectsWnd>(scene, type, scene.HasContent()));
}

bool CEditEffectWnd::KeyPressed(int key, bool ctrl) {
    // False leaves the key to others: with Ctrl, for keys other than Return and Escape, and while
    // a modal dialog is open.
    if (ctrl || (key != Qt::Key_Return && key != Qt::Key_Escape) || QApplication::activeModalWidget()) {
        return false;
    }
    key == Qt::Key_Return ? Accept(CEffectSteps::Refresh::None) : Cancel();
    return true;
}

void CEditEffectWnd::Accept(CEffectSteps::Refresh refresh) {
    // The desk plays on while a long effect is started, and hears of keys.
    const CEffect *waiting = GetShow()->effectRuntime.Effect();
    // The order matters. A missing file returns before exchange() sets the flag, so the user can
    // try again. The exchange also tests the flag once more, in case the window began to leave
    // during HasFile().
    if (isLeaving || (waiting && !CEffectsWnd::HasFile(*waiting, this)) || std::exchange(isLeaving, true)) {
        return;
    }
    properties->Store();
    {
        // The inner block ends the wait cursor before the editors are closed.
        const CWaitCursor waiting;
        GetShow()->effectSteps.ApplyEffectToScene(&scene, true, refresh, -1, -1);
    }
    Editors().CloseAll();
}

void CEditEffectWnd::KeepEdits() {
    properties->Store();
}

bool CEditEffectWnd::Keep() {
    Accept(CEffectSteps::Refresh::None);
    // Accept() leaves the flag false when it refuses, so this tells whether the edits were really
    // kept.
    return isLeaving;
}

bool CEditEffectWnd::IsChanged() const {
    const CEffect *waiting = GetShow()->effectRuntime.Effect();
    // Once leaving has begun nothing counts as changed. Before that, edited settings or a modified
    // effect in the runtime are enough.
    return !isLeaving && (properties->IsChanged() || (waiting && waiting->modified));
}

void CEditEffectWnd::Cancel() {
    if (!isLeaving && copy.MayClose()) {
        Drop();
    }
}

void CEditEffectWnd::Drop() {
    Editors().CloseAll();
}
