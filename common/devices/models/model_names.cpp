#include "common/devices/models/model_names.h"

namespace {

QVector<ModelRename> &Renames() {
    static QVector<ModelRename> renames;
    return renames;
}

}  // namespace

void SetModelRenames(const QVector<ModelRename> &renames) {
    Renames() = renames;
}

bool GetDeviceModelName(QString &text) {
    bool offered = Renames().isEmpty();
    for (const ModelRename &rename : qAsConst(Renames())) {
        if (!text.contains(rename.from)) {
            continue;
        }
        text.replace(rename.from, rename.to);
        offered = true;
    }
    return offered;
}
