/*
 * Holds the size and timing that effects on a matrix share and stores them after the colour
 * settings. Both ways of setting a matrix end in TakeSize, which copies its height and width, so a
 * later change in the matrix doesn't reach rows and columns by itself.
 */
#include "tarvik/effects/kinds/matrix_color_effect.h"

#include "common/files/attributes.h"
#include "tarvik/document/effects_file.h"
#include "tarvik/effects/matrix.h"

void CMatrixColorEffect::SetMatrix(CMatrix *shared) {
    CEffect::SetMatrix(shared);
    TakeSize();
}

void CMatrixColorEffect::SetMatrix(std::unique_ptr<CMatrix> owned) {
    CEffect::SetMatrix(std::move(owned));
    TakeSize();
}

void CMatrixColorEffect::TakeSize() {
    // Without a matrix the effect keeps the size it had, such as the one read from the file.
    if (!Matrix()) {
        return;
    }
    rows = Matrix()->height;
    columns = Matrix()->width;
}

void CMatrixColorEffect::ReadXml(CEffectsFile &file) {
    CColorEffect::ReadXml(file);
    file.ReadInt("VNENbRows", rows);
    file.ReadInt("VNENbCols", columns);
    AttributeReader{file}("VNEFade", frameTime, 0, kLargestNumber);
    file.ReadBool("VNEApplySel", appliesToSelection);
}

void CMatrixColorEffect::WriteXml(CEffectsFile &file) const {
    CColorEffect::WriteXml(file);
    file.WriteInt("VNENbRows", rows);
    file.WriteInt("VNENbCols", columns);
    file.WriteInt("VNEFade", frameTime);
    file.WriteBool("VNEApplySel", appliesToSelection);
}
