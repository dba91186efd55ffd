/*
 * Puts a tool bar above the scene list of one fade side and carries out its actions on the
 * selected scenes. The side supplies pointers to members of CScene for the check, delay and time,
 * so the same code serves fading out and fading in. An action that changes something emits
 * edited() once, however many scenes it touched. It does not reload the list itself: that takes a
 * call of Refresh() from outside.
 */
#include "tarvik/windows/fading/fading_column.h"

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/widgets/panels/skin_tool_bar.h"
#include "tarvik/widgets/panels/time_pair_dlg.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/fading/fading_list_model.h"
#include "tarvik/windows/fading/fading_scene_list.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/option_fields.h"
#include "tarvik/windows/pages_window.h"

namespace {

constexpr int kButtonSize = 24, kIconSize = 16;

}  // namespace

CFadingColumn::CFadingColumn(const FadeSide &side, QWidget *parent)
    : QWidget(parent), list(new CFadingSceneList(side, this)), side(side) {
    // Sides are told apart by address, so `side` has to be kFadeOut itself; a copy of it would
    // count as fading in.
    setObjectName(&side == &kFadeOut ? "fading out" : "fading in");
    auto *bar = new CSkinToolBar(this);
    bar->setIconSize({kIconSize, kIconSize});
    const auto addButton = [this, bar](Icon16 icon, const Form::CCaption &tip, void (CFadingColumn::*action)()) {
        auto *button = new CSkinButton(icon, tip, kButtonSize, kIconSize);
        connect(button, &QToolButton::clicked, this, action);
        bar->addWidget(button);
        return button;
    };
    // These three work on selected scenes and are disabled without any. The import button is left
    // out of the list because it needs no selection.
    selectionButtons = {
        addButton(Icon16::Check, Text::TurnOnOff, &CFadingColumn::CheckSelected),
        addButton(Icon16::Cross, Text::Remove, &CFadingColumn::RemoveSelected),
        addButton(&side == &kFadeOut ? Icon16::TimeOut : Icon16::TimeIn, Text::FadeTime, &CFadingColumn::TimeSelected)};
    addButton(Icon16::ImportList, Text::ImportScenesFromCurrentTab, &CFadingColumn::ImportScenes);
    auto *title = new QLabel(bar);
    title->setAlignment(Qt::AlignCenter);
    Form::Follow(title, [title, &side] { title->setText(FadeSideName(side)); });
    bar->AddStretching(title);

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(0);
    column->addWidget(bar);
    column->addWidget(list, 1);

    connect(list, &CFadingSceneList::edited, this, &CFadingColumn::edited);
    connect(list, &CFadingSceneList::scenesSelected, this, &CFadingColumn::UpdateButtons);
    UpdateButtons();
}

void CFadingColumn::Refresh() {
    list->Refresh();
    // A model reset clears the selection without a signal from the selection model, so the buttons
    // have to be updated here.
    UpdateButtons();
}

void CFadingColumn::UpdateButtons() {
    for (CSkinButton *button : qAsConst(selectionButtons)) {
        button->setEnabled(list->selectionModel()->hasSelection());
    }
}

void CFadingColumn::CheckSelected() {
    const QVector<CScene *> selected = list->SelectedScenes();
    if (selected.isEmpty()) {
        return;
    }
    // The first selected scene decides for all: if it is checked and the second is not, both end
    // up unchecked.
    const bool on = !(selected.first()->*side.checked);
    for (CScene *scene : selected) {
        side.Check(*scene, on);
    }
    emit edited();
}

void CFadingColumn::RemoveSelected() {
    const QVector<CScene *> selected = list->SelectedScenes();
    QStringList scenes, buttons;
    for (const CScene *scene : selected) {
        scenes += scene->name;
    }
    for (const CFadingButton *button : side.ButtonsWith(selected)) {
        buttons += button->name;
    }
    const auto things = [&] {
        return NameThings({}, scenes) + '\n' + NameThings(Translate(Text::UsedInFadingButtons), buttons);
    };
    // The question is put only if fading buttons use these scenes. The selection is read again
    // after it, because events run while the box is open; if the list now differs, the old
    // pointers are compared but not followed.
    if ((!buttons.isEmpty() && !AskToRemove(this, things())) || selected != list->SelectedScenes()) {
        return;
    }
    for (CScene *scene : selected) {
        side.Remove(*scene);
    }
    if (!selected.isEmpty()) {
        emit edited();
    }
}

void CFadingColumn::TimeSelected() {
    const CScene *first = list->SelectedScenes().value(0);
    if (!first) {
        return;
    }
    // Static, so both columns share one place for the dialog, and it outlasts the call.
    static QRect place;
    CTimePairDlg dialog(Text::FadeTime, {Text::Delay, first->*side.delay}, {Text::FadeTime, first->*side.time}, this);
    if (!RunDialogAt(dialog, place)) {
        return;
    }
    // Both values of the dialog go to all selected scenes, though it opened with those of the
    // first. The selection is read anew, since the dialog ran in between.
    for (CScene *scene : list->SelectedScenes()) {
        scene->*side.delay = dialog.First();
        scene->*side.time = dialog.Second();
    }
    emit edited();
}

void CFadingColumn::ImportScenes() {
    const CPagesWindow *pages = GetMainWnd().Windows().pages;
    if (pages && pages->ShowsEffects()) {
        return;
    }
    bool isChanged = false;
    for (const auto &scene : GetShow()->Content().currentPage->scenes) {
        // `|=` calls Add for every scene; a short-circuiting `||` with isChanged in front would
        // stop after the first one added.
        isChanged |= side.Add(*scene);
    }
    if (isChanged) {
        emit edited();
    }
}
