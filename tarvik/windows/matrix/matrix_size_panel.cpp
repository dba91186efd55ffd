/*
 * Edits the size and the addressing of a matrix directly in the layout it was given. A new first
 * address refills the list of fixtures per universe, and either list leads to
 * OnFixturesPerUniverse, which works out the capacity again and shrinks a matrix that no longer
 * fits. Typed columns and rows wait in their boxes until ApplyMatrixSize. After each change to the
 * layout's size layoutChanged tells others to redraw.
 */
#include "tarvik/windows/matrix/matrix_size_panel.h"

#include <QCheckBox>
#include <QComboBox>
#include <QFormLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>

#include "common/base/texts.h"
#include "common/widgets/numbers/number_box.h"
#include "tarvik/document/patching/matrix_layout.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kListWidth = 80;

}  // namespace

CMatrixSizePanel::CMatrixSizePanel(CMatrixLayout &edited, int most, QWidget *parent)
    : QWidget(parent),
      matrix(edited),
      mostFixtures(most),
      capacity(most),
      columnsBox(new CNumberBox(this)),
      rowsBox(new CNumberBox(this)),
      keepBox(new QCheckBox(Translate(Text::KeepCurrentAddresses), this)),
      firstList(new QComboBox(this)),
      fixturesList(new QComboBox(this)),
      lastLabel(new QLabel(this)) {
    for (const int address : matrix.FirstAddresses()) {
        firstList->addItem(QString::number(address + 1), address);
    }
    FillFixturesList();
    // Ranges come before values, because a spin box cuts a value to the range it has at that
    // moment.
    UpdateRanges();
    columnsBox->setValue(matrix.Columns());
    rowsBox->setValue(matrix.Rows());

    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(6, 0, 6, 0);
    row->addLayout(NewSizeForm());
    row->addStretch();
    row->addLayout(NewAddressForm());

    // Connected only now, so that filling the lists above does not resize the matrix.
    const auto indexChanged = qOverload<int>(&QComboBox::currentIndexChanged);
    connect(firstList, indexChanged, this, [this] {
        matrix.SetFirstAddress(firstList->currentData().toInt());
        FillFixturesList();
        OnFixturesPerUniverse();
    });
    connect(fixturesList, indexChanged, this, &CMatrixSizePanel::OnFixturesPerUniverse);
}

QLayout *CMatrixSizePanel::NewSizeForm() {
    auto *nameEdit = new QLineEdit(QStringLiteral("Matrix"), this);
    nameEdit->setAlignment(Qt::AlignCenter);
    nameEdit->setMaximumWidth(200);
    auto *apply = new QPushButton(CSkinManager::Picture(Icon32::Ok), {}, this);
    apply->setFlat(true);
    // Otherwise Enter in a field of the dialog could press this button.
    apply->setAutoDefault(false);
    apply->setFixedSize(24, 24);
    apply->setIconSize({24, 24});
    apply->setToolTip(Translate(Text::Apply));
    connect(apply, &QPushButton::clicked, this, &CMatrixSizePanel::ApplyMatrixSize);

    // The button is created after the address lists and would follow them in the tab order.
    setTabOrder(rowsBox, apply);

    auto *size = new QHBoxLayout;
    size->addWidget(columnsBox);
    size->addWidget(new QLabel(QStringLiteral("x"), this));
    size->addWidget(rowsBox);
    size->addWidget(apply);
    auto *form = new QFormLayout;
    form->addRow(Translate(Text::Name) + " :", nameEdit);
    form->addRow(Translate(Text::Dimensions) + " :", size);
    form->addRow(keepBox);
    return form;
}

QLayout *CMatrixSizePanel::NewAddressForm() {
    const std::pair<Text, QWidget *> fields[] = {{Text::FirstDmxAddress, firstList},
                                                 {Text::FixturesPerUniverse, fixturesList},
                                                 {Text::LastDmxAddress, lastLabel}};
    auto *form = new QFormLayout;
    form->setLabelAlignment(Qt::AlignRight);
    for (const auto &[text, field] : fields) {
        field->setFixedWidth(kListWidth);
        form->addRow(Translate(text) + " :", field);
    }
    return form;
}

void CMatrixSizePanel::FillFixturesList() {
    // Clearing and refilling change the current index. Unblocked, that would write passing counts
    // such as 0 and 1 into the matrix, whose count also ends the loop below.
    const QSignalBlocker blocker(fixturesList);
    fixturesList->clear();
    for (int count = 1; count <= matrix.FixturesPerUniverse(); ++count) {
        fixturesList->addItem(QString::number(count));
    }
    fixturesList->setCurrentIndex(fixturesList->count() - 1);
    lastLabel->setNum(matrix.LastAddress() + 1);
}

void CMatrixSizePanel::UpdateRanges() {
    for (QSpinBox *box : {columnsBox, rowsBox}) {
        // Either side may take the whole allowance, as the other can be 1. Only ApplyMatrixSize
        // limits the product. The lower bound of 1 keeps the range valid when nothing fits.
        box->setRange(1, std::max(capacity + matrix.EmptyCount(), 1));
    }
}

void CMatrixSizePanel::OnFixturesPerUniverse() {
    matrix.SetFixturesPerUniverse(fixturesList->currentIndex() + 1);
    lastLabel->setNum(matrix.LastAddress() + 1);
    capacity = std::min(matrix.CountCapacity(), mostFixtures);

    const int most = std::max(capacity + matrix.EmptyCount(), 1);
    int columns = matrix.Columns(), rows = matrix.Rows();
    // Columns and rows give way in turn, to keep the shape roughly. With room for 12, a matrix of
    // 5 x 4 becomes 4 x 4 and then 4 x 3. A side stops at 1 while the other goes on shrinking, and
    // as the limit is at least 1 the loop ends.
    for (bool isColumnsTurn = true; columns * rows > most; isColumnsTurn = !isColumnsTurn) {
        int &side = isColumnsTurn ? columns : rows;
        side = std::max(side - 1, 1);
    }
    // The boxes are left alone when the matrix still fits, so a size typed but not yet applied
    // survives.
    if (columns != matrix.Columns() || rows != matrix.Rows()) {
        columnsBox->setValue(columns);
        rowsBox->setValue(rows);
    }
    // It runs even for an unchanged size, and unlike ApplyMatrixSize it passes false whatever the
    // check box says.
    matrix.Resize(columns, rows, false);
    emit layoutChanged();
}

bool CMatrixSizePanel::HasTypedSize() const {
    return columnsBox->value() != matrix.Columns() || rowsBox->value() != matrix.Rows();
}

void CMatrixSizePanel::ApplyMatrixSize() {
    const int columns = columnsBox->value();
    // Columns win and rows are cut: with room for 50 and 8 columns, at most 6 rows remain. The
    // range of the columns starts at 1, so the division is defined. A quotient of 0 is raised to 1
    // by the box, which is why the rows are read back from it below.
    rowsBox->setValue(std::min(rowsBox->value(), (capacity + matrix.EmptyCount()) / columns));
    matrix.Resize(columns, rowsBox->value(), keepBox->isChecked());
    emit layoutChanged();
    emit sizeApplied();
}
