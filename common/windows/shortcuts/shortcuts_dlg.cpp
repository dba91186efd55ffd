/*
 * Shows the triggers of the program's actions in tables, one tab for each list, and lets a click
 * edit them. CShortcutModel holds a copy of its list, but the rows point to the caller's trigger
 * sets, which it reads anew for each cell. So after an edit the table only needs a repaint. Column
 * 0 is the name; the columns behind it are looked up in kColumns through the list's own choice. A
 * button writes the launch scripts to the folder given at the start.
 */
#include "common/windows/shortcuts/shortcuts_dlg.h"

#include <QAbstractTableModel>
#include <QGuiApplication>
#include <QHeaderView>
#include <QPushButton>
#include <QTabWidget>
#include <QTableView>
#include <QVBoxLayout>

#include "common/triggers/trigger_set.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/shortcuts/shortcut_scripts.h"

namespace {

constexpr QSize kSmallest(940, 500);
constexpr int kRowHeight = 20, kNameWidth = 250, kTextWidth = 130, kNumberWidth = 80;

// Code 0 stands for no button, so its cell stays empty.
QString CodeText(quint8 code) {
    return code == 0 ? QString() : QString::number(code);
}

struct ColumnKind {
    Form::CCaption title;
    int width;
    QString (*text)(const CTriggerSet &set);
};
// Indexed by ShortcutList::Column, so the order must be the same as there. The places in saTrigger
// follow another order: 1, 0, 2.
const ColumnKind kColumns[] = {
    {Text::Shortcut, kTextWidth, [](const CTriggerSet &set) { return set.shortCut; }},
    {"Midi", kTextWidth, [](const CTriggerSet &set) { return set.midiIn.GetText(); }},
    {"DMX In", kTextWidth, [](const CTriggerSet &set) { return set.dmxIn.GetText(); }},
    {"IR", kNumberWidth, [](const CTriggerSet &set) { return CodeText(set.saTrigger[1]); }},
    {Text::DeviceButton, kNumberWidth, [](const CTriggerSet &set) { return CodeText(set.saTrigger[0]); }},
    {Text::DeviceContact, kNumberWidth, [](const CTriggerSet &set) { return CodeText(set.saTrigger[2]); }},
};

/// Reads the sets whenever it is asked.
class CShortcutModel : public QAbstractTableModel {
public:
    CShortcutModel(const ShortcutList &list, QObject *parent) : QAbstractTableModel(parent), list(list) {}

    // A table has no rows below its cells, which Qt asks for with a valid parent.
    int rowCount(const QModelIndex &parent) const override { return parent.isValid() ? 0 : int(list.rows.size()); }
    int columnCount(const QModelIndex &) const override { return int(list.columns.size()) + 1; }
    // Cells can't be selected or edited in place; being enabled is enough for a click to be
    // reported.
    Qt::ItemFlags flags(const QModelIndex &) const override { return Qt::ItemIsEnabled; }

    QVariant headerData(int column, Qt::Orientation orientation, int role) const override {
        if (role != Qt::DisplayRole || orientation != Qt::Horizontal) {
            return {};
        }
        return column == 0 ? Translate(list.namesTitle) : KindOf(column).title();
    }

    QVariant data(const QModelIndex &cell, int role) const override {
        const ShortcutList::Row &row = list.rows[size_t(cell.row())];
        // Section headings, which have neither triggers nor a key, stand out in the colour of
        // buttons.
        if (role == Qt::BackgroundRole && !row.triggers && row.fixedKey.isEmpty()) {
            return QGuiApplication::palette().button();
        }
        if (role != Qt::DisplayRole) {
            return {};
        }
        // Triggers go before a fixed key, so the key of a row that has both isn't shown.
        return cell.column() == 0 ? row.name : row.triggers ? KindOf(cell.column()).text(*row.triggers) : row.fixedKey;
    }

    // Only for columns from 1 on, as column 0 has no kind. With columns {Midi, Contact}, column 2
    // finds Contact and thus the last entry of kColumns.
    const ColumnKind &KindOf(int column) const { return kColumns[list.columns[size_t(column - 1)]]; }

    const ShortcutList list;
};

}  // namespace

CShortCutsDlg::CShortCutsDlg(const std::vector<ShortcutList> &lists, const TriggerEditor &edit,
                             const QString &scriptFolder, QWidget *parent)
    : QDialog(parent, Qt::Tool) {
    setWindowTitle(Translate(Text::Shortcuts));
    setMinimumSize(kSmallest);
    auto *tabs = new QTabWidget;
    for (const ShortcutList &list : lists) {
        tabs->addTab(NewTable(list, edit), list.title);
    }
    QPushButton *generate = Form::Button(Text::GenerateShortcuts), *close = Form::Button(Text::Close);
    // Otherwise Enter could press it and write the scripts unasked.
    generate->setAutoDefault(false);
    connect(generate, &QPushButton::clicked, this, [this, scriptFolder] { GenerateShortcuts(scriptFolder); });
    connect(close, &QPushButton::clicked, this, &QDialog::accept);

    auto *column = new QVBoxLayout(this);
    column->addWidget(tabs);
    column->addLayout(Form::Row({nullptr, generate, close}));
}

QWidget *CShortCutsDlg::NewTable(const ShortcutList &list, const TriggerEditor &edit) {
    auto *table = new QTableView;
    // The table owns its model, so both go together with the dialog.
    auto *model = new CShortcutModel(list, table);
    table->setModel(model);
    table->setFocusPolicy(Qt::NoFocus);
    table->verticalHeader()->hide();
    table->verticalHeader()->setMinimumSectionSize(kRowHeight);
    table->verticalHeader()->setDefaultSectionSize(kRowHeight);
    table->horizontalHeader()->setHighlightSections(false);
    table->horizontalHeader()->setStretchLastSection(true);
    table->setColumnWidth(0, kNameWidth);
    for (int column = 1; column <= int(list.columns.size()); ++column) {
        // The last column stretches to the edge, so its width here is only a starting point.
        table->setColumnWidth(column, model->KindOf(column).width);
    }
    // The editor is captured by value, since the caller's may be gone by the time of a click.
    // editsByName is read at each click, so it can still be set after the dialog is made.
    connect(table, &QTableView::clicked, this, [this, table, model, edit](const QModelIndex &cell) {
        if (cell.column() == 0 && !editsByName) {
            return;
        }
        // Headings and fixed keys have no set, and a click on them does nothing. The whole view is
        // repainted, since an edit may take a trigger away from another row.
        if (CTriggerSet *set = model->list.rows[size_t(cell.row())].triggers; set && edit(*set, this)) {
            table->viewport()->update();
        }
    });
    return table;
}

void CShortCutsDlg::GenerateShortcuts(const QString &folder) {
    // The scripts start the very executable that is running now, by its full path, so they must be
    // written again if it moves.
    if (WriteShortcutScripts(folder, QCoreApplication::applicationFilePath())) {
        ShowInformation(
            this, Translate(Text::Warning),
            Translate(Text::ShortcutsCreated) + '\n' + Translate(Text::SeeDirectory).arg('"' + folder + '"'));
    } else {
        ShowWarning(this, Translate(Text::Warning), Translate(Text::CannotWriteShortcuts).arg('"' + folder + '"'));
    }
}
