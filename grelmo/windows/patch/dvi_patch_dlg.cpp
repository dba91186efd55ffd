/*
 * Asks for columns and rows in two number boxes and reads the answer back from them.
 */
#include "grelmo/windows/patch/dvi_patch_dlg.h"

#include <QBoxLayout>
#include <QLabel>

#include "common/widgets/form.h"
#include "common/widgets/numbers/number_box.h"
#include "grelmo/patch/address_range.h"

namespace {

constexpr QSize kUsualSize(400, 300);

}  // namespace

CDviPatchDlg::CDviPatchDlg(QSize size, QWidget *parent)
    : CEntryDlg("DVI", parent), columns(new CNumberBox(this)), rows(new CNumberBox(this)) {
    columns->setObjectName("columns");
    // One side of 0 makes the whole size empty: 0 x 50 is shown as 400 x 300.
    const QSize shown = size.isEmpty() ? kUsualSize : size;
    // The range comes before the value, because a spin box clamps a value to the range it has at
    // that moment.
    for (const auto &[box, value] : {std::pair{columns, shown.width()}, {rows, shown.height()}}) {
        box->setRange(1, kLongestPatchSide);
        box->setValue(value);
    }
    QHBoxLayout *row = Form::Row({nullptr, columns, new QLabel("x", this), rows, nullptr});
    row->setSpacing(20);
    Content().setSpacing(20);
    Content().addWidget(Form::Label(Text::Dimensions), 0, Qt::AlignHCenter);
    Content().addLayout(row);
    Content().addSpacing(10);
    setMinimumWidth(260);
    // Read from the boxes, not from `shown`: a size that was clamped must not count as a change.
    sizeBefore = MatrixSize();
}

QSize CDviPatchDlg::MatrixSize() const {
    return {columns->value(), rows->value()};
}
