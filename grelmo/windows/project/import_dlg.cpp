/*
 * Shows two tabs of checkable names and turns the ticks into indexes. Both lists get an extra
 * first row that passes its check state on to the rows below, so row numbers are one higher than
 * the caller's indexes, and reading the choice takes this shift back.
 */
#include "grelmo/windows/project/import_dlg.h"

#include <QListWidget>
#include <QTabWidget>

#include "common/base/texts.h"

namespace {

constexpr QSize kLeastSize(500, 300);

/// Its first row ticks all others.
QListWidget *NewChoiceList(const QStringList &names) {
    auto *list = new QListWidget;
    list->setSelectionMode(QAbstractItemView::NoSelection);
    list->viewport()->setBackgroundRole(QPalette::Window);  // the boxes are as dark as the usual ground
    list->addItems(QStringList(Translate(Text::SelectAll)) + names);
    for (int row = 0; row < list->count(); ++row) {
        list->item(row)->setCheckState(Qt::Unchecked);
    }
    QFont bold = list->font();
    bold.setBold(true);
    list->item(0)->setFont(bold);
    // Connected only when the rows are set up, so that the set-up itself triggers nothing. A
    // change of row 0 sets the others, whose own signals come back here and end at once. Unticking
    // a single row leaves row 0 as it is.
    QObject::connect(list, &QListWidget::itemChanged, list, [list](QListWidgetItem *item) {
        for (int row = 1; item == list->item(0) && row < list->count(); ++row) {
            list->item(row)->setCheckState(item->checkState());
        }
    });
    return list;
}

// Row 0 is skipped since it is no name: ticks in rows 1 and 3 give 0 and 2.
QVector<int> Chosen(const QListWidget &list) {
    QVector<int> chosen;
    for (int row = 1; row < list.count(); ++row) {
        if (list.item(row)->checkState() == Qt::Checked) {
            chosen += row - 1;
        }
    }
    return chosen;
}

}  // namespace

CImportDlg::CImportDlg(const QStringList &sceneNames, const QStringList &transitionNames, QWidget *parent)
    : CEntryDlg(Translate(Text::Import), parent),
      scenes(NewChoiceList(sceneNames)),
      transitions(NewChoiceList(transitionNames)) {
    setMinimumSize(kLeastSize);
    auto *tabs = new QTabWidget;
    tabs->addTab(scenes, Translate(Text::Scenes));
    tabs->addTab(transitions, Translate(Text::Transitions));
    Content().addWidget(new QLabel(Translate(Text::SelectItemsToImport) + " :"));
    Content().addWidget(tabs, 1);
}

QVector<int> CImportDlg::ChosenScenes() const {
    return Chosen(*scenes);
}

QVector<int> CImportDlg::ChosenTransitions() const {
    return Chosen(*transitions);
}
