/*
 * Sets up trigger buttons and clears their pointers to a scene or transition that leaves the
 * project; the entry itself stays, with its selection.
 */
#include "grelmo/project/scenes/trigger_button_data.h"

#include "grelmo/project/access.h"
#include "grelmo/project/mapper.h"

namespace {

template <class Item>
void LetGo(Item *&reference, const Item &gone) {
    if (reference == &gone) {
        reference = nullptr;
    }
}

}  // namespace

CTriggerButtonData::CTriggerButtonData(const QString &name) : name(name) {
    look.color = GetMapper().state.newTrigger;
    triggers.Init(false, true, true, true);
}

CTriggerButtonData CTriggerButtonData::Duplicate() const {
    // The copied entries point to the same scenes and transitions as before, so both buttons have
    // to be told when one goes.
    CTriggerButtonData copy = *this;
    copy.look.column = copy.look.row = -1;
    return copy;
}

void CTriggerButtonData::ForgetScene(const CMatrixScene &gone) {
    for (CTriggerEntry &entry : entries) {
        LetGo(entry.scene, gone);
    }
}

void CTriggerButtonData::ForgetTransition(const CTransition &gone) {
    for (CTriggerEntry &entry : entries) {
        LetGo(entry.fadeIn, gone);
        LetGo(entry.fadeOut, gone);
    }
}
