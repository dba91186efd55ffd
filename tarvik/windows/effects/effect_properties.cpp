#include "tarvik/windows/effects/effect_properties.h"

#include "common/widgets/times/duration_edit.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/windows/option_fields.h"
#include "tarvik/windows/pages/editors/button_size_box.h"

CEffectProperties::CEffectProperties(CEffectScene &scene) : scene(scene), name(new QLineEdit(scene.name, this)) {
    AddRow(Icon16::Rename, Text::Name, {name});
    fadeIn = AddTime(Icon16::FadeIn, Text::FadeIn, scene.fadeIn);
    fadeOut = AddTime(Icon16::FadeOut, Text::FadeOut, scene.fadeOut);
    loops = AddLoops(scene.loops);
    highest = AddPriority(scene.priority);
    AddRow(Icon16::Triggers, Text::Triggers, {NewTriggersButton(scene.triggers[CScene::StartTrigger])});
    sliderTriggers = NewTriggersButton(scene.levelTriggers);
    AddRow(Icon16::Fader, Text::Cursor, {sliderTriggers});
    buttonSize = new CButtonSizeBox(scene.button.size);
    AddRow(Icon16::Size, Text::Size, {buttonSize});
    onlyInTab = Form::CheckBox(Text::TriggerOnlyInCurrentTab, !scene.playInCurPage);
    AddLastRow(onlyInTab);
    stored = Shown();
}

CEffectProperties::Values CEffectProperties::Shown() const {
    return {name->text(),         fadeIn->GetTime(),      fadeOut->GetTime(), loops->currentIndex(),
            highest->isChecked(), onlyInTab->isChecked(), buttonSize->Size()};
}

void CEffectProperties::Store() {
    if (!IsChanged()) {
        return;  // the controls can't show all that a scene can have
    }
    stored = Shown();
    scene.name = name->text();
    scene.fadeIn = fadeIn->GetTime();
    scene.fadeOut = fadeOut->GetTime();
    scene.loops = qint16(loops->currentIndex());
    scene.priority = highest->isChecked() ? 0 : 1;
    scene.playInCurPage = !onlyInTab->isChecked();
    scene.button.size = buttonSize->Size();
}
