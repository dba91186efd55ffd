/*
 * Shows the other scenes of a page in a table with a check box each, and keeps the ticked ones in
 * a list of its own. That list starts as a copy of the scene's release list and follows each
 * click. EditReleaseList writes it back only after the dialog was accepted.
 */
#include "tarvik/windows/pages/dialogs/scenes_list_dlg.h"

#include <QHeaderView>
#include <QTableWidget>
#include <QVBoxLayout>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/tables/table_cells.h"
#include "tarvik/model/pages/page.h"

// Scenes in the release list that are not on this page get no row, and so stay in `chosen`
// untouched.
CScenesListDlg::CScenesListDlg(const CPage &page, const CScene &scene, QWidget *parent)
    : CEntryDlg(Translate(Text::ReleaseList), parent), chosen(scene.releaseScenes) {
    auto *table = new QTableWidget(0, 2);
    table->setHorizontalHeaderLabels({Translate(Text::Name), Translate(Text::List)});
    table->setAlternatingRowColors(true);
    table->setSelectionBehavior(QAbstractItemView::SelectRows);
    table->setEditTriggers(QAbstractItemView::NoEditTriggers);
    table->verticalHeader()->setMinimumSectionSize(20);
    table->verticalHeader()->setDefaultSectionSize(20);
    table->horizontalHeader()->setDefaultSectionSize(200);
    table->horizontalHeader()->setHighlightSections(false);
    table->horizontalHeader()->setStretchLastSection(true);
    for (const auto &other : page.scenes) {
        if (other.get() == &scene) {
            continue;
        }
        const int row = table->rowCount();
        table->insertRow(row);
        table->setItem(row, 0, new QTableWidgetItem(other->name));
        auto *box = new QCheckBox;
        box->setChecked(chosen.contains(other.get()));
        // Connected after setChecked, or the initial tick would append the scene a second time.
        // Ticking appends at the end: with A and B chosen, unticking A and ticking it again gives
        // B, A.
        connect(box, &QCheckBox::toggled, this, [this, listed = other.get()](bool on) {
            if (on) {
                chosen.append(listed);
            } else {
                chosen.removeOne(listed);
            }
        });
        table->setCellWidget(row, 1, new CTableCheckBox(box));
    }
    Content().addWidget(table);
    resize(440, 360);
}

bool CScenesListDlg::EditReleaseList(const CPage &page, CScene &scene, QWidget *parent) {
    const CModalGuard guard;
    CScenesListDlg dialog(page, scene, parent);
    if (dialog.exec() != Accepted) {
        return false;
    }
    // Chosen refers to a member of the dialog, so it has to be copied here, before the dialog goes
    // out of scope.
    scene.releaseScenes = dialog.Chosen();
    return true;
}
