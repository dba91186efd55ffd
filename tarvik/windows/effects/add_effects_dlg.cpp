/*
 * Offers ready-made effects for newly patched fixtures and adds the ticked ones to the show.
 * CreateDefaultEffects collects the offers, runs the dialog and, once it is accepted, takes the
 * ticked offers out and has the pages and the main window catch up. The dialog itself changes
 * nothing in the show, so cancelling leaves it as it was.
 */
#include "tarvik/windows/effects/add_effects_dlg.h"

#include <QHeaderView>
#include <QLabel>
#include <QTableWidget>
#include <QVBoxLayout>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/tables/table_cells.h"
#include "tarvik/document/reports.h"
#include "tarvik/model/access.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/pages_window.h"

namespace {

enum Column { kTick, kName, kFamily, kColumns };
constexpr QSize kLeastSize(360, 400);
constexpr int kCaptionHeight = 30, kRowHeight = 20, kTickWidth = 21, kNameWidth = 200;

}  // namespace

// Takes the offers over; from here on the table's rows, the offers and the ticks share one index.
CAddEffectsDlg::CAddEffectsDlg(std::vector<DefaultEffectOffer> offered, QWidget *parent)
    : CEntryDlg(Translate(Text::Effects), parent), offers(std::move(offered)) {
    setMinimumSize(kLeastSize);
    auto *caption = new QLabel(Translate(Text::SelectEffectsToAdd), this);
    caption->setAlignment(Qt::AlignCenter);
    caption->setWordWrap(true);
    caption->setMinimumHeight(kCaptionHeight);

    auto *table = new QTableWidget(int(offers.size()), kColumns, this);
    table->setFocusPolicy(Qt::NoFocus);
    table->setHorizontalHeaderLabels({{}, Translate(Text::Name), Translate(Text::Type)});
    table->verticalHeader()->hide();
    table->verticalHeader()->setMinimumSectionSize(kRowHeight);
    table->verticalHeader()->setDefaultSectionSize(kRowHeight);
    table->horizontalHeader()->setMinimumSectionSize(kTickWidth);
    table->horizontalHeader()->setStretchLastSection(true);
    table->setColumnWidth(kTick, kTickWidth);
    table->setColumnWidth(kName, kNameWidth);
    for (int row = 0; row < table->rowCount(); ++row) {
        const DefaultEffectOffer &offer = offers[size_t(row)];
        // Added in the order of the rows, because TakeTicked matches the tick at i with the offer
        // at i.
        ticks.push_back(new QCheckBox(table));
        ticks.back()->setChecked(true);
        table->setCellWidget(row, kTick, new CTableCheckBox(ticks.back()));
        for (const auto &[column, text] : {std::pair(kName, offer.name), std::pair(kFamily, offer.family)}) {
            table->setItem(row, column, new QTableWidgetItem(text));
            // Enabled alone means that the texts look normal but can be neither selected nor
            // edited.
            table->item(row, column)->setFlags(Qt::ItemIsEnabled);
        }
    }
    Content().addWidget(caption);
    Content().addWidget(table, 1);
}

// Moves the ticked offers out instead of copying them. What remains in the dialog is used up, so a
// second call would return hollow entries.
std::vector<DefaultEffectOffer> CAddEffectsDlg::TakeTicked() {
    std::vector<DefaultEffectOffer> ticked;
    for (size_t i = 0; i < offers.size(); ++i) {
        if (ticks[i]->isChecked()) {
            ticked.push_back(std::move(offers[i]));
        }
    }
    return ticked;
}

void CreateDefaultEffects(const PatchNews &news, QWidget *parent) {
    CPagesWindow *pages = GetMainWnd().Windows().pages;
    std::vector<DefaultEffectOffer> offers = OfferDefaultEffects(news.profiles, news.matrix, !news.fixtures.isEmpty());
    // Without offers there is nothing to ask, and without the window of pages there is no column
    // count to place the effects by. Both are settled before a dialog appears.
    if (offers.empty() || !pages) {
        return;
    }
    // Stands before the dialog so that it is released after it, when the function ends; it also
    // covers the changes to the show.
    const CModalGuard guard;
    CAddEffectsDlg dialog(std::move(offers), parent);
    if (dialog.exec() == QDialog::Accepted) {
        // The effects have to be in the show before the buttons are refreshed and the scenes are
        // reported as changed, since both follow from them.
        AddDefaultEffects(dialog.TakeTicked(), pages->ColumnCount());
        GetDesk().state.showChanges.Add();
        pages->RefreshButtons();
        GetMainWnd().ScenesChanged();
    }
}
