/*
 * Edits its own copy of the area ends, shown both as a draggable bar and as a row of number
 * panels. Both send their wishes to SetAreaEnd, which limits them, and ShowAreas then writes the
 * result back to the bar and all panels. The caller takes the result from Ends once the dialog is
 * accepted.
 */
#include "tarvik/windows/standalone/areas/sa_areas_dlg.h"

#include <QScrollArea>

#include "common/windows/standalone/sa_form.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/standalone/areas/sa_area_wnd.h"

namespace {

constexpr int kMargin = 4;
constexpr QSize kAroundEditor(10, 60);  // the buttons, and a scroll bar on a narrow screen

}  // namespace

CSaAreasDlg::CSaAreasDlg(const SaAreaEnds &first, bool warns, QWidget *parent)
    : QDialog(parent, Qt::Tool), ends(first), bar(new CDynamicSaAreasCtrl) {
    setWindowTitle(Translate(Text::Zones));
    auto *scrolled = new QScrollArea;
    scrolled->setWidget(BuildEditor());
    scrolled->setWidgetResizable(true);

    auto *bottom = new QHBoxLayout;
    bottom->setContentsMargins(kMargin, 0, 0, kMargin);
    if (warns) {
        auto *sign = new QLabel;
        sign->setPixmap(CSkinManager::Picture(Icon16::Information));
        bottom->addWidget(sign);
        bottom->addWidget(new QLabel(Translate(Text::OnlyWithMultiZones)));
    }
    bottom->addWidget(SaForm::OkCancel(this), 1);

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins({});
    column->addWidget(scrolled);
    column->addLayout(bottom);
    resize(scrolled->widget()->sizeHint() + kAroundEditor);
    ShowAreas();
}

QWidget *CSaAreasDlg::BuildEditor() {
    connect(bar, &CDynamicSaAreasCtrl::areaChanged, this, &CSaAreasDlg::SetAreaEnd);
    auto *row = new QHBoxLayout;
    row->setSpacing(0);
    for (int area = 0; area < int(ends.size()); ++area) {
        auto *panel = panels.emplace_back(new CSaAreaWnd(area, area + 1 == int(ends.size())));
        // The scroll area may shrink its content to the minimum size, so this makes it scroll
        // instead of squeezing the panels.
        panel->setMinimumSize(panel->minimumSize().expandedTo(panel->sizeHint()));
        // An area begins where the one before it ends, so its first address moves that end: 300 in
        // the second panel sets the first end to 299.
        connect(panel, &CSaAreaWnd::firstChanged, this, [=](int address) { SetAreaEnd(area - 1, address - 1); });
        connect(panel, &CSaAreaWnd::lastChanged, this, [=](int address) { SetAreaEnd(area, address); });
        row->addWidget(panel);
    }
    auto *editor = new QWidget;
    auto *column = new QVBoxLayout(editor);
    column->setContentsMargins(kMargin, kMargin, kMargin, kMargin);
    column->addWidget(bar);
    column->addLayout(row);
    return editor;
}

void CSaAreasDlg::SetAreaEnd(int area, int address) {
    // The end of the last area is fixed, and nothing lies before the first one, so both requests
    // are dropped.
    if (area >= 0 && area + 1 < int(ends.size())) {
        const size_t i = size_t(area);
        // With ends of 204, 409 and 614, a wish of 700 for the middle one becomes 613. The limits
        // cannot cross as long as the ends rise.
        ends[i] = std::clamp(address, i == 0 ? 0 : ends[i - 1] + 1, ends[i + 1] - 1);
    }
    // Also needed after a refused or limited wish, to bring the edits back to the ends in force.
    ShowAreas();
}

void CSaAreasDlg::ShowAreas() {
    bar->SetEnds(ends);
    for (size_t i = 0; i < panels.size(); ++i) {
        panels[i]->ShowRange(i == 0 ? 0 : ends[i - 1] + 1, ends[i]);
    }
}
