/*
 * Builds a dialog with a number field above a grid of buttons. Both write the same number, but
 * only a button also closes the dialog.
 */
#include "common/widgets/editors/point_count_dlg.h"

#include <QGridLayout>
#include <QPushButton>

#include "common/widgets/numbers/step_number.h"

namespace {

constexpr int kMinimum = 2;
constexpr int kMaximum = 19;
constexpr int kColumns = 6;

}  // namespace

CNbPTPointsDlg::CNbPTPointsDlg(const QString &title, int proposed, QWidget *parent)
    : CEntryDlg(title, parent), number(qBound(kMinimum, proposed, kMaximum)) {
    setMinimumSize(400, 160);

    auto *edit = new CStepNumberEdit(kMinimum, kMaximum, {}, false);
    edit->setFixedSize(100, 18);
    edit->SetValue(number, false);
    connect(edit, &CStepNumberEdit::valueChanged, this, [this](int value) { number = value; });

    auto *grid = new QGridLayout;
    grid->setSpacing(0);
    for (int i = kMinimum; i <= kMaximum; ++i) {
        auto *button = new QPushButton(QString::number(i));
        // Otherwise Enter could press one of these buttons and replace the number typed in the
        // field.
        button->setAutoDefault(false);
        // Reacts when the mouse goes down, not on release. The number is set before accept(), so
        // the caller reads the new one.
        connect(button, &QPushButton::pressed, this, [this, i] {
            number = i;
            accept();
        });
        // Six to a row: 2 starts the first row, 8 the second, and 19 ends the third.
        grid->addWidget(button, (i - kMinimum) / kColumns, (i - kMinimum) % kColumns);
    }

    QVBoxLayout &layout = Content();
    layout.addStretch();
    layout.addWidget(edit, 0, Qt::AlignHCenter);
    layout.addStretch();
    layout.addLayout(grid);
    layout.addStretch();
}
