#include "grelmo/project/scenes/trigger_button_data.h"

#include "grelmo/project/access.h"
#include "grelmo/project/mapper.h"

CTriggerButtonData::CTriggerButtonData(const QString &name) : name(name) {
    look.color = GetMapper().state.newTrigger;
    triggers.Init(false, true, true, true);
}

CTriggerButtonData CTriggerButtonData::Duplicate() const {
    CTriggerButtonData copy = *this;
    copy.look.column = copy.look.row = -1;
    return copy;
}
