/*
 * Looks up an interface model by its exact name in the fixed table, with the first entry as the
 * fallback.
 */
#include "tests/standin/interface_model.h"

#include <algorithm>

const InterfaceModel &FindInterfaceModel(const QByteArray &name) {
    const auto *found = std::find_if(std::begin(kInterfaceModels), std::end(kInterfaceModels),
                                     [&name](const InterfaceModel &model) { return name == model.name; });
    return found == std::end(kInterfaceModels) ? kInterfaceModels[0] : *found;
}
