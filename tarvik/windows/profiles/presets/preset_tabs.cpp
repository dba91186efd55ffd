/*
 * Lets the user pick a ready-made preset from a colour picker, from lists of colours or from pages
 * of pictures. A tab keeps a pointer to the list that counts as current; CurrentEntry asks that
 * list for its selection, and selChanged tells listeners to ask again. Library pages start empty
 * and are filled when first shown, through the closures from GetPresetPages.
 */
#include "tarvik/windows/profiles/presets/preset_tabs.h"

#include <QGridLayout>
#include <QTabWidget>

#include "common/base/texts.h"
#include "common/widgets/bars/title_strip.h"
#include "common/widgets/colors/color_drag.h"
#include "common/widgets/wait_cursor.h"
#include "tarvik/widgets/colors/color_picker.h"
#include "tarvik/windows/presets/lists/half_color_ctrls.h"
#include "tarvik/windows/presets/lists/presets_list_wnd.h"

std::optional<PresetEntry> CPresetTab::CurrentEntry() const {
    return currentList ? currentList->GetSelectedPreset() : std::nullopt;
}

void CPresetTab::SetCurrentList(CPresetsList *list) {
    currentList = list;
    emit selChanged();
}

CColorTab::CColorTab(QWidget *parent) : CPresetTab(parent), picker(new CColorPicker(true, false, this)) {
    auto *chosenColors = new CMultiColorCtrl(this);
    auto *neighbourColors = new CHalfColorAutoCtrl(this);
    auto *grid = new QGridLayout(this);
    grid->setContentsMargins(4, 4, 4, 4);
    grid->setHorizontalSpacing(6);
    grid->setVerticalSpacing(0);
    grid->addWidget(picker, 0, 0, 1, 2, Qt::AlignHCenter);
    grid->setRowMinimumHeight(1, 4);
    grid->addWidget(new CTitleWnd(Translate(Text::HalfColor), this), 2, 0);
    grid->addWidget(new CTitleWnd(Translate(Text::HalfColorAuto), this), 2, 1);
    grid->addWidget(chosenColors, 3, 0);
    grid->addWidget(neighbourColors, 3, 1);
    grid->setRowStretch(3, 1);

    const auto exclude = [this](CPresetsList &list, CPresetsList &other) {
        // itemPressed also comes for a row that is already current, so pressing the old row is
        // enough to return to a list.
        connect(&list, &QListWidget::itemPressed, this, [this, &list, &other] {
            // Cleared first, because SetCurrentList emits selChanged and listeners may read the
            // selection at once.
            other.clearSelection();
            SetCurrentList(&list);
        });
    };
    exclude(chosenColors->List(), neighbourColors->List());
    exclude(neighbourColors->List(), chosenColors->List());
    connect(picker, &CColorPicker::colorChanged, this, [this, chosenColors, neighbourColors](const Rgbw &color) {
        // While the list of chosen colours is current, the picker recolours its preset. Otherwise
        // the picker's own colour takes over, which a null list stands for.
        if (currentList == &chosenColors->List()) {
            chosenColors->SetCurrentColor({color.red, color.green, color.blue});
        } else {
            neighbourColors->List().clearSelection();
            SetCurrentList(nullptr);
        }
    });
}

std::optional<PresetEntry> CColorTab::CurrentEntry() const {
    if (currentList) {
        return CPresetTab::CurrentEntry();
    }
    const Rgbw color = picker->Color();
    return PresetEntry::FromDragData(
        *ColorDragData(QLatin1String(PresetEntry::kDragFormat), {color.red, color.green, color.blue}));
}

CLibraryTab::CLibraryTab(PresetLibrary library, int firstPage, QWidget *parent)
    : CPresetTab(parent), pages(GetPresetPages(library)), tabs(new QTabWidget(this)) {
    tabs->setTabPosition(QTabWidget::West);
    for (const PresetPage &page : pages) {
        auto *window = new CPresetsListWnd(page.title, library != PresetLibrary::Other, tabs);
        tabs->addTab(window, page.title);
        connect(&window->List(), &QListWidget::currentRowChanged, this, &CPresetTab::selChanged);
    }
    // Comes before the connection below, so building the tab fills no page; that waits for
    // showEvent.
    tabs->setCurrentIndex(firstPage);
    connect(tabs, &QTabWidget::currentChanged, this, &CLibraryTab::ShowPage);
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(4, 4, 4, 4);
    column->addWidget(tabs);
}

void CLibraryTab::showEvent(QShowEvent *) {
    ShowPage();
}

void CLibraryTab::ShowPage() {
    CPresetsList &list = static_cast<CPresetsListWnd *>(tabs->currentWidget())->List();
    // An empty list counts as not yet filled, so a folder that yields nothing is read again each
    // time its page is shown.
    if (list.count() == 0) {
        const CWaitCursor wait;
        // The indexes agree because the constructor adds one tab per page, in order.
        pages[size_t(tabs->currentIndex())].fill(list);
    }
    SetCurrentList(&list);
}
