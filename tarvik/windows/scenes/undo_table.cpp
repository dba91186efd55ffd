/*
 * Lists the entries of an undo history in a single column and reports the one that the user
 * selects. ShowHistory rebuilds the list from the history and marks its present position. It does
 * so silently, because chosen stands for a choice of the user. The table itself doesn't change the
 * history.
 */
#include "tarvik/windows/scenes/undo_table.h"

#include <QHeaderView>

#include "common/widgets/form.h"
#include "tarvik/document/steps/scene_history.h"
#include "tarvik/widgets/panels/desk_table.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kLeastWidth = 90, kRowHeight = 20;

/// The history names its entries in English.
QString Translated(const QString &label) {
    // Built at the first call and kept. Two labels share the word for a preset, and a label that
    // isn't listed is shown as it is.
    static const QHash<QString, Text> kTexts{
        {"Edit", Text::Edit},        {"Color", Text::Color},
        {"Preset", Text::Preset},    {"Common Preset", Text::Preset},
        {"Pan Tilt", Text::PanTilt}, {"Release Channel(s)", Text::ReleasedChannels}};
    const auto text = kTexts.find(label);
    return text == kTexts.end() ? label : Translate(*text);
}

}  // namespace

CUndoTable::CUndoTable(QWidget *parent) : QTableWidget(0, 1, parent) {
    setMinimumWidth(kLeastWidth);
    setSelectionMode(SingleSelection);
    setEditTriggers(NoEditTriggers);
    // A click here leaves the keyboard focus where it was.
    setFocusPolicy(Qt::NoFocus);
    setWordWrap(false);
    horizontalHeader()->setSectionResizeMode(QHeaderView::Stretch);
    horizontalHeader()->setHighlightSections(false);
    horizontalHeader()->setSectionsClickable(false);
    verticalHeader()->hide();
    verticalHeader()->setMinimumSectionSize(kRowHeight);
    verticalHeader()->setDefaultSectionSize(kRowHeight);
    Form::Follow(this, [this] {
        setHorizontalHeaderLabels({Translate(Text::Undo)});
        horizontalHeader()->setStyleSheet(CSkinManager::StyleSheet(SkinSheet::Header));
    });
    WrapTitles(*this, kLeastWidth);
    connect(this, &QTableWidget::itemSelectionChanged, [this] { emit chosen(currentRow()); });
}

void CUndoTable::ShowHistory(const CSceneHistory &history) {
    // Without this, selecting the present entry below would emit chosen as if the user had clicked
    // it.
    const QSignalBlocker silent(this);
    setRowCount(history.Count());
    for (int row = 0; row < history.Count(); ++row) {
        auto *entry = new QTableWidgetItem(Translated(history.Label(row)));
        entry->setToolTip(entry->text());  // the column is narrow
        // The table takes ownership of the entry and deletes the one that stood in this cell.
        setItem(row, 0, entry);
    }
    setCurrentCell(history.Position(), 0, QItemSelectionModel::ClearAndSelect);
}
