/*
 * Sets up a table for use inside a window that has keyboard commands. Movement keys and F2 go to
 * QTableView, and other keys are left to the parent unless a cell is being edited. The header's
 * style sheet depends on the warning state, which is kept so that the look can be applied again.
 * WrapTitles is separate and serves any table view with a model.
 */
#include "tarvik/widgets/panels/desk_table.h"

#include <QHeaderView>
#include <QKeyEvent>
#include <algorithm>

#include "common/widgets/form.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kRowHeight = 20;
constexpr int kTitleFlags = Qt::AlignCenter | Qt::TextWordWrap, kTitleMargin = 4;

}  // namespace

void WrapTitles(QTableView &table, int narrowestColumn) {
    table.horizontalHeader()->setDefaultAlignment(Qt::Alignment(kTitleFlags));
    // The callback reads the titles from the model, so the table must have one whenever it runs.
    Form::Follow(&table, [&table, narrowestColumn] {
        const QAbstractItemModel &model = *table.model();
        int height = 0;
        for (int column = 0; column < model.columnCount(); ++column) {
            const QString title = model.headerData(column, Qt::Horizontal).toString();
            // The height of 0 is no limit: boundingRect returns the height that the wrapped text
            // needs. A narrowest column of 60 leaves 52 for the text, and the tallest title
            // decides for the whole header.
            const QRect room(0, 0, narrowestColumn - 2 * kTitleMargin, 0);
            height = std::max(height, table.fontMetrics().boundingRect(room, kTitleFlags, title).height());
        }
        table.horizontalHeader()->setMinimumHeight(height + kTitleMargin);
    });
}

CDeskTable::CDeskTable(QWidget *parent) : QTableView(parent) {
    setSelectionBehavior(SelectRows);
    setEditTriggers(DoubleClicked | EditKeyPressed);
    setAlternatingRowColors(true);
    setWordWrap(false);
    horizontalHeader()->setHighlightSections(false);
    horizontalHeader()->setSectionsClickable(false);
    verticalHeader()->setMinimumSectionSize(kRowHeight);
    verticalHeader()->setDefaultSectionSize(kRowHeight);
    verticalHeader()->setSectionResizeMode(QHeaderView::Fixed);
    // Applies the current state again, which fetches the style sheet anew and leaves the warning
    // as it was.
    Form::Follow(this, [this] { SetWarning(warns); });
}

void CDeskTable::SetWarning(bool on) {
    warns = on;
    horizontalHeader()->setStyleSheet(CSkinManager::StyleSheet(on ? SkinSheet::HeaderNoDmx : SkinSheet::Header));
}

void CDeskTable::keyPressEvent(QKeyEvent *event) {
    // Qt numbers these keys in sequence: Home, End, the four arrows, PageUp and PageDown. An event
    // that is ignored below is passed by Qt to the parent widget, which is how the window gets its
    // commands.
    const bool moves = event->key() >= Qt::Key_Home && event->key() <= Qt::Key_PageDown;
    if (moves || event->key() == Qt::Key_F2) {
        QTableView::keyPressEvent(event);
    } else {
        // What the editor of a cell passes on, as the Return that ends it, isn't meant for the window.
        event->setAccepted(state() == EditingState);
    }
}

/// A table that is disabled must not hand the keyboard to some text field, where triggers would be typed.
bool CDeskTable::focusNextPrevChild(bool next) {
    if (isEnabled()) {
        return QTableView::focusNextPrevChild(next);
    }
    // The focus goes to the parent, which must exist, and true tells Qt that the move is done.
    parentWidget()->setFocus();
    return true;
}
