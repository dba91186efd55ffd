#pragma once

#include "grelmo/patch/custom_patch.h"
#include "grelmo/windows/patch/parts/volume_view.h"

/// A custom shape in space. It shows no addresses and edits nothing.
class C3DCustomMatrixView : public CVolumeView {
public:
    using CVolumeView::CVolumeView;

    void SetCells(const CCustomPatch &patch);
};
