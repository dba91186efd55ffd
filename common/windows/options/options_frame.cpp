/*
 * Holds the pages of the dialog as entries that run parallel to the rows of the icon column.
 * Choosing a row leads to ShowPage, which builds the page at its first visit and keeps a snapshot
 * of its waiting fields. Storing a page renews its snapshot, and IsChanged compares fields and
 * snapshots to find edits that aren't stored. While a page has locked the dialog, neither Ok nor
 * Cancel gets past accept and done.
 */
#include "common/windows/options/options_frame.h"

#include <QKeyEvent>
#include <QListWidget>
#include <QScrollArea>
#include <QStackedWidget>
#include <algorithm>

#include "common/widgets/bars/dialog_buttons.h"
#include "common/windows/options/option_page.h"

namespace {

constexpr QSize kFirstSize(820, 680);
constexpr QSize kIconSize(64, 48);
constexpr int kColumnWidth = 86;
constexpr int kGap = 6;

// The values of all parts form one flat list, so two snapshots can be compared only if the page
// names its parts in the same order each time.
QVariantList WaitingValues(const COptionPage &page) {
    QVariantList values;
    for (const QWidget *part : page.WaitingParts()) {
        values += FieldValues(*part);
    }
    return values;
}

QListWidget *NewIconColumn() {
    auto *column = new QListWidget;
    column->setMovement(QListView::Static);
    column->setIconSize(kIconSize);
    column->setFixedWidth(kColumnWidth);
    column->setSpacing(kGap);
    column->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    column->setFocusPolicy(Qt::NoFocus);  // only the mouse turns the pages
    return column;
}

}  // namespace

COptionsFrame::COptionsFrame(QWidget *parent)
    : QDialog(parent, Qt::Tool),
      icons(NewIconColumn()),
      stack(new QStackedWidget),
      buttons(new CCustomButtonBox(kApplyButton | kOkButton | kCancelButton)) {
    Form::Follow(this, [this] { setWindowTitle(Translate(Text::Options)); });
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(kGap, kGap, kGap, kGap);
    column->setSpacing(kGap);
    column->addLayout(Form::Row({icons, stack}));
    column->addWidget(buttons);
    resize(kFirstSize);

    connect(icons, &QListWidget::currentRowChanged, this, &COptionsFrame::ShowPage);
    connect(buttons->applyButton, &QPushButton::clicked, this, &COptionsFrame::Apply);
    connect(buttons->okButton, &QPushButton::pressed, this, &QDialog::accept);
    connect(buttons->cancelButton, &QPushButton::pressed, this, &QDialog::reject);
}

void COptionsFrame::AddPage(const QIcon &icon, const Form::CCaption &title, std::function<COptionPage *()> build) {
    // The entry goes in before its icon, so that each row the column knows already has its entry
    // at the same index.
    entries.push_back({std::move(build)});
    QIcon clear = icon;
    clear.addPixmap(icon.pixmap(kIconSize), QIcon::Selected);  // or the chosen one would look disabled
    auto *item = new QListWidgetItem(clear, {}, icons);
    item->setFlags(Qt::ItemIsSelectable | Qt::ItemIsEnabled);
    Form::Follow(icons, [item, title] { item->setToolTip(title()); });
}

void COptionsFrame::ShowPage(int row) {
    if (row < 0 || row >= int(entries.size())) {
        return;
    }
    if (icons->currentRow() != row) {
        // The change of row emits currentRowChanged, which calls ShowPage again with the rows now
        // equal; that inner call does the work. Going on here would do it twice.
        icons->setCurrentRow(row);  // leads back here
        return;
    }
    Entry &entry = entries[size_t(row)];
    const bool isNew = !entry.page;
    if (isNew) {
        Build(entry);
    }
    entry.page->Refresh();
    stack->setCurrentWidget(entry.view);
    if (isNew) {
        // Taken after Refresh, which may fill the fields. On later visits the old snapshot stays,
        // or edits not yet stored would pass for stored ones.
        entry.stored = WaitingValues(*entry.page);
    }
}

void COptionsFrame::Build(Entry &entry) {
    entry.page = entry.build();
    connect(entry.page, &COptionPage::lockDialog, this, &COptionsFrame::Lock);
    if (entry.page->layout()) {
        entry.page->layout()->setContentsMargins(kGap, 0, kGap, 0);
    }
    auto *area = new QScrollArea(stack);
    area->setFrameShape(QFrame::NoFrame);
    area->setWidgetResizable(true);
    // The scroll area takes ownership of the page, and the stack owns the area, so the entry's
    // pointers own nothing.
    area->setWidget(entry.page);
    stack->addWidget(area);
    entry.view = area;
}

COptionPage *COptionsFrame::BuiltPage(int row) const {
    return row >= 0 && row < int(entries.size()) ? entries[size_t(row)].page : nullptr;
}

void COptionsFrame::Apply() {
    // Without a current row the index is -1, for which BuiltPage returns null.
    if (BuiltPage(icons->currentRow())) {
        Store(entries[size_t(icons->currentRow())]);
        emit applied();
    }
}

void COptionsFrame::ApplyAll() {
    for (Entry &entry : entries) {
        if (entry.page) {
            Store(entry);
        }
    }
}

void COptionsFrame::Store(Entry &entry) {
    entry.page->Apply();
    // The fields are read again after Apply because it may change them: the lock page, for one,
    // puts the stored values back after a refused password.
    entry.stored = WaitingValues(*entry.page);
}

bool COptionsFrame::IsChanged() const {
    return !isLocked && std::any_of(entries.begin(), entries.end(), [](const Entry &entry) {
        return entry.page && WaitingValues(*entry.page) != entry.stored;
    });
}

// The dialog itself stays enabled: the boxes that tell how it goes on are its children.
void COptionsFrame::Lock(bool locked) {
    isLocked = locked;
    // The element type is spelled out because the three pointers have different types, from which
    // none could be deduced.
    for (QWidget *part : std::initializer_list<QWidget *>{icons, stack, buttons}) {
        part->setEnabled(!locked);
    }
}

void COptionsFrame::accept() {
    if (!isLocked) {
        ApplyAll();
        // This leads to done, which checks the lock once more: should a page lock the dialog while
        // it is being stored, the dialog stays open.
        QDialog::accept();
    }
}

void COptionsFrame::done(int result) {
    if (!isLocked) {
        QDialog::done(result);
        emit applied();
    }
}

// The base class isn't called, so Return doesn't press a default button but goes straight to
// accept.
void COptionsFrame::keyPressEvent(QKeyEvent *event) {
    if (event->key() == Qt::Key_Return) {
        accept();
    } else if (event->key() == Qt::Key_Escape) {
        reject();
    }
}
