/*
 * Offers a button for each matrix order, an optional universe to send the fixtures to, and a
 * legend of the universe colours. A click runs Choose, which changes nothing in the layout: it
 * emits orderChosen and then moves the list on to the next universe. The check box and the list
 * act as one state, which UpdateUniverseList derives anew whenever the box is toggled or
 * SetHasSelection is called.
 */
#include "tarvik/windows/matrix/matrix_order_panel.h"

#include <QCheckBox>
#include <QComboBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QToolButton>

#include "common/base/nth.h"
#include "common/base/texts.h"
#include "common/widgets/bars/tool_button_style.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/matrix/matrix_wnd.h"

namespace {

constexpr int kInRow = 4;
// An order's number within its kind is the remainder by this, so the orders of one kind have to
// stand together in each half.
constexpr int kOrdersOfOneKind = MatrixOrder::kCount / 2;

}  // namespace

CMatrixOrderPanel::CMatrixOrderPanel(const CMatrixLayout &matrix, QWidget *parent)
    : QWidget(parent),
      universeBox(new QCheckBox(Translate(Text::StartAtDmxUniverse) + " :", this)),
      universeList(new QComboBox(this)) {
    for (int universe = matrix.StartUniverse(); universe <= matrix.LastUniverse(); ++universe) {
        // Universes count from 0 in the data and from 1 in the text.
        universeList->addItem(QString::number(universe + 1), universe);
    }
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->addWidget(NewOrders());
    column->addWidget(NewLegend(matrix.StartUniverse()), 1);
    connect(universeBox, &QCheckBox::toggled, this, &CMatrixOrderPanel::UpdateUniverseList);
    // This also takes away the current entry that the combo box gave itself when it was filled, as
    // the box is still unchecked.
    SetHasSelection(false);
}

QWidget *CMatrixOrderPanel::NewOrders() {
    auto *box = new QGroupBox(Translate(Text::Order), this);
    auto *start = new QHBoxLayout;
    start->addWidget(universeBox, 1);
    start->addWidget(universeList);
    auto *orders = new QGridLayout;
    orders->setSpacing(0);
    orders->setAlignment(Qt::AlignHCenter);
    for (int order = 0; order < MatrixOrder::kCount; ++order) {
        const bool byColumns = MatrixOrder::FromNumber(order).byColumns;
        auto *button = new QToolButton(box);
        button->setIcon(
            CSkinManager::Picture(Nth(byColumns ? Icon49::OrderV1 : Icon49::OrderH1, order % kOrdersOfOneKind)));
        button->setIconSize({32, 32});
        button->setToolTip((byColumns ? 'V' : 'H') + QString::number(order % kOrdersOfOneKind + 1));
        UseToolButtonStyle(button);
        connect(button, &QToolButton::clicked, this, [this, order] { Choose(order); });
        // Order 5 lands in row 1, column 1.
        orders->addWidget(button, order / kInRow, order % kInRow);
    }
    auto *column = new QVBoxLayout(box);
    column->setContentsMargins(4, 6, 4, 4);
    column->addLayout(start);
    column->addLayout(orders);
    return box;
}

QWidget *CMatrixOrderPanel::NewLegend(int firstUniverse) {
    auto *box = new QGroupBox(Translate(Text::DmxUniverse), this);
    auto *grid = new QGridLayout(box);
    grid->setContentsMargins(4, 6, 4, 4);
    grid->setAlignment(Qt::AlignTop);
    for (int i = 0; i < CMatrixWnd::kUniverseColors; ++i) {
        QPixmap color(16, 16);
        color.fill(CMatrixWnd::UniverseColor(i));
        auto *swatch = new QLabel(box);
        swatch->setPixmap(color);
        swatch->setFrameShape(QFrame::Box);  // one of the greys is the dialog's own
        swatch->setFixedSize(color.size());
        // A swatch and its label take two columns, so entry 5 stands in row 1, columns 2 and 3.
        grid->addWidget(swatch, i / kInRow, 2 * (i % kInRow));
        grid->addWidget(new QLabel(QStringLiteral("#%1").arg(firstUniverse + i + 1), box), i / kInRow,
                        2 * (i % kInRow) + 1);
    }
    return box;
}

void CMatrixOrderPanel::SetHasSelection(bool has) {
    universeBox->setEnabled(has);
    UpdateUniverseList();
}

/// It keeps its place while others are selected: a matrix is sent to its universes piece by piece.
void CMatrixOrderPanel::UpdateUniverseList() {
    // Asking relative to this panel ignores whether the panel itself is disabled at the moment;
    // only the state set by SetHasSelection counts.
    universeList->setEnabled(universeBox->isEnabledTo(this) && universeBox->isChecked());
    if (!universeBox->isChecked()) {
        universeList->setCurrentIndex(-1);
    } else if (universeList->currentIndex() < 0) {
        universeList->setCurrentIndex(0);
    }
}

void CMatrixOrderPanel::Choose(int order) {
    // The index is kept before the signal, since a receiver may change the selection and with it
    // the list.
    const int index = universeList->isEnabled() ? universeList->currentIndex() : -1;
    emit orderChosen(MatrixOrder::FromNumber(order),
                     index < 0 ? std::nullopt : std::optional(universeList->currentData().toInt()));
    // With three universes, successive clicks send to the first, second and third, and then leave
    // the list without an entry. A further click passes no universe and brings back the first one
    // through UpdateUniverseList.
    if (index >= 0) {
        universeList->setCurrentIndex(index + 1 < universeList->count() ? index + 1 : -1);
    } else {
        UpdateUniverseList();
    }
}
