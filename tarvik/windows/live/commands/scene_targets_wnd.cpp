/*
 * Builds a tab for each page and a table line for each of its scenes, filled from the given
 * targets or from defaults, and reads the user's choice back as new targets. AddSceneRow keeps
 * pointers to the controls that it puts into the table, and Chosen walks them in the order of
 * pages and scenes. The show itself isn't changed here. Pages and scenes are held as plain
 * pointers and have to outlive the window.
 */
#include "tarvik/windows/live/commands/scene_targets_wnd.h"

#include <QHeaderView>
#include <QTableWidget>

#include "common/base/texts.h"
#include "common/widgets/tables/delegates.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/widgets/values/check_marks.h"

namespace {

enum Column { kChosen, kName, kStart, kStop, kThreshold, kColumns };
// One width for each column before the threshold, which takes the rest of the table as the last
// section.
constexpr int kColumnWidths[] = {24, 140, 60, 60};
constexpr int kRowHeight = 20;
constexpr int kDefaultThreshold = 50;

}  // namespace

CSceneTargetsWnd::CSceneTargetsWnd(const Targets &chosen, QWidget *parent) : QTabWidget(parent) {
    for (const auto &page : GetShow()->Content().pages) {
        QTableWidget *table = NewTable();
        // A single ampersand in a tab's text marks a shortcut letter, so R&B has to be passed as
        // R&&B to be shown as written.
        addTab(table, QString(page->name).replace('&', QLatin1String("&&")));
        for (const auto &scene : page->scenes) {
            const auto found = std::find_if(chosen.begin(), chosen.end(),
                                            [&scene](const auto &target) { return target.scene == scene.get(); });
            const CCustomChannel::SceneTarget plain{-1, -1, page.get(), scene.get(), false, false, kDefaultThreshold};
            AddSceneRow(*table, found == chosen.end() ? plain : *found, found != chosen.end());
        }
    }
}

QTableWidget *CSceneTargetsWnd::NewTable() {
    auto *table = new QTableWidget(0, kColumns, this);
    table->setAlternatingRowColors(true);
    table->setSelectionMode(QTableWidget::SingleSelection);
    table->setSelectionBehavior(QTableWidget::SelectRows);
    table->verticalHeader()->setMinimumSectionSize(kRowHeight);
    table->verticalHeader()->setDefaultSectionSize(kRowHeight);
    table->setHorizontalHeaderLabels(
        {{}, Translate(Text::Scenes), Translate(Text::Launch), Translate(Text::Stop), Translate(Text::Threshold)});
    QHeaderView &header = *table->horizontalHeader();
    header.setHighlightSections(false);
    header.setStretchLastSection(true);
    header.setMinimumSectionSize(kColumnWidths[kChosen]);
    for (int column = 0; column < kThreshold; ++column) {
        // Widens a column where its translated heading needs more than the set width.
        header.resizeSection(column, std::max(kColumnWidths[column], header.sectionSizeHint(column)));
    }
    table->setItemDelegateForColumn(kThreshold, new CSpinBoxDelegate(table));
    return table;
}

void CSceneTargetsWnd::AddSceneRow(QTableWidget &table, const CCustomChannel::SceneTarget &target, bool isChosen) {
    // The table takes over the controls and the item once they are placed in it, so these pointers
    // hold as long as the table does.
    const Row row{target.page,
                  target.scene,
                  new QCheckBox,
                  new CStartCheckBox(target.start),
                  new CStopCheckBox(target.stop),
                  new QTableWidgetItem(QString::number(target.level))};
    rows.push_back(row);
    row.isChosen->setChecked(isChosen);
    for (CMarkCheckBox *mark : {row.start, row.stop}) {
        // Connected after the marks have their first values, so filling the line doesn't choose
        // the scene. A mark set later chooses it, but nothing here takes the choice back.
        connect(mark, &CMarkCheckBox::checked, row.isChosen, [box = row.isChosen] { box->setChecked(true); });
    }
    auto *name = new QTableWidgetItem(target.scene->name);
    name->setFlags(name->flags() & ~Qt::ItemIsEditable);

    const int line = table.rowCount();
    table.insertRow(line);
    table.setCellWidget(line, kChosen, new CTableCheckBox(row.isChosen));
    table.setItem(line, kName, name);
    table.setCellWidget(line, kStart, row.start);
    table.setCellWidget(line, kStop, row.stop);
    table.setItem(line, kThreshold, row.threshold);
}

CSceneTargetsWnd::Targets CSceneTargetsWnd::Chosen() const {
    Targets targets;
    for (const Row &row : rows) {
        if (row.isChosen->isChecked()) {
            // The first two fields are -1 again, whatever the given target held. A threshold that
            // isn't a number becomes 0.
            targets.push_back({-1, -1, row.page, row.scene, row.start->IsChecked(), row.stop->IsChecked(),
                               row.threshold->text().toInt()});
        }
    }
    return targets;
}
