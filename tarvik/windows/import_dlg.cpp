/*
 * Builds a table with one ticked check box for each name and reports the ticks when asked. The
 * constructor adds a box to boxes for each row, so Chosen gives its answers in the order of names.
 * Nothing is imported here: the caller reads Chosen and OnNewPage.
 */
#include "tarvik/windows/import_dlg.h"

#include <QHeaderView>
#include <QLabel>
#include <QTableWidget>
#include <QVBoxLayout>

#include "common/base/texts.h"
#include "common/widgets/tables/table_cells.h"

namespace {

constexpr int kRowHeight = 20, kBoxWidth = 21;

}  // namespace

CImportDlg::CImportDlg(const QString &items, const QStringList &names, bool pageOption, QWidget *parent)
    : CEntryDlg(Translate(Text::Import), parent) {
    setMinimumSize(300, 400);

    auto *label = new QLabel(items + QStringLiteral(" :"));
    label->setAlignment(Qt::AlignCenter);
    label->setFixedHeight(30);
    auto *all = new QCheckBox(Translate(Text::SelectAll));
    all->setChecked(true);

    auto *table = new QTableWidget(names.size(), 2);
    table->setHorizontalHeaderLabels({QString(), Translate(Text::Name)});
    // The style's own smallest section may be wider than a bare check box, so it is lowered along
    // with the width.
    table->horizontalHeader()->setMinimumSectionSize(kBoxWidth);
    table->horizontalHeader()->setSectionResizeMode(1, QHeaderView::Stretch);
    table->setColumnWidth(0, kBoxWidth);
    table->verticalHeader()->setMinimumSectionSize(kRowHeight);
    table->verticalHeader()->setDefaultSectionSize(kRowHeight);
    table->verticalHeader()->hide();
    for (int row = 0; row < names.size(); ++row) {
        auto *box = new QCheckBox;
        box->setChecked(true);
        boxes.append(box);
        table->setCellWidget(row, 0, new CTableCheckBox(box));
        auto *name = new QTableWidgetItem(names[row]);
        // Enabled alone: the name can be neither selected nor edited.
        name->setFlags(Qt::ItemIsEnabled);
        table->setItem(row, 1, name);
    }
    // Works one way only. Unticking a single row leaves this box ticked, and its next click
    // unticks all rows.
    connect(all, &QCheckBox::toggled, this, [this](bool on) {
        for (QCheckBox *box : qAsConst(boxes)) {
            box->setChecked(on);
        }
    });

    Content().addWidget(label);
    Content().addWidget(all);
    Content().addWidget(table);
    if (pageOption) {
        pageBox = new QCheckBox(Translate(Text::Page) + " : " + Translate(Text::New));
        pageBox->setChecked(true);
        Content().addWidget(pageBox);
    }
}

QVector<bool> CImportDlg::Chosen() const {
    QVector<bool> chosen;
    for (const QCheckBox *box : boxes) {
        chosen.append(box->isChecked());
    }
    return chosen;
}

// False as well when the page was not offered, as pageBox is then null.
bool CImportDlg::OnNewPage() const {
    return pageBox && pageBox->isChecked();
}
