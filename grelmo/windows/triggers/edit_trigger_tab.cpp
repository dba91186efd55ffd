/*
 * Shows one entry of a trigger button as rows of a label, a list and a picture, and writes choices
 * straight into that entry. List choices, drops on a picture and clicks in the other panels all
 * end in Choose, which changes the entry and calls SetEntry to refresh every row. `rows` is
 * indexed by EntryPart, so the order of that enum also sets the order on screen.
 */
#include "grelmo/windows/triggers/edit_trigger_tab.h"

#include <QComboBox>
#include <QGridLayout>
#include <QLabel>
#include <QPainter>

#include "common/widgets/form.h"
#include "common/widgets/frame.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/widgets/skin_manager.h"

namespace {

constexpr int kMargin = 20, kRowSpacing = 10;

QString LabelOf(EntryPart part) {
    // The part's value is the index, so these must stay in the order of EntryPart.
    const QString labels[] = {
        Translate(Text::Selection) + " :", Translate(Text::FadeIn) + " :\n( " + Translate(Text::LeftClick) + " )",
        Translate(Text::Effect) + " :", Translate(Text::FadeOut) + " :\n( " + Translate(Text::RightClick) + " )",
        Translate(Text::Type) + " :"};
    return labels[size_t(part)];
}

/// Behind an empty row for none.
template <class Item>
QStringList NamesOf(const OwnedList<Item> &items) {
    QStringList names{QString()};
    for (const auto &item : items) {
        names += item->name;
    }
    return names;
}

// An entry has a selection of its own, so the saved one is found by comparing contents. The first
// equal one wins; -1 means that none matches.
int FindSaved(const CMatrixSelection &selection) {
    const auto &saved = GetProject()->content.selections;
    const auto found =
        std::find_if(saved.begin(), saved.end(), [&selection](const auto &one) { return one->IsSame(selection); });
    return found == saved.end() ? -1 : int(found - saved.begin());
}

}  // namespace

CEditTriggerTab::CEditTriggerTab(QWidget *parent) : QWidget(parent) {
    auto *grid = new QGridLayout(this);
    grid->setContentsMargins(kMargin, kMargin, kMargin, kMargin);
    grid->setHorizontalSpacing(kMargin);
    grid->setVerticalSpacing(kRowSpacing);
    grid->setColumnStretch(1, 1);
    // In a 3D project the loop starts behind the selection, whose row keeps its null pointers.
    // ShowList and Choose check for that.
    for (int i = int(GetProject()->Layout().is3D ? EntryPart::FadeIn : EntryPart::Selection); i < int(rows.size());
         i++) {
        const auto part = EntryPart(i);
        const Row &row = rows[size_t(i)] = {new QComboBox, new CTriggerGroupSummary(part)};
        // Row 0 of a list stands for none, so row 3 means item 2 and row 0 gives -1. The types
        // have no such row and are taken unshifted.
        Form::OnChosen(row.list, this,
                       [this, part](int chosen) { Choose(part, part == EntryPart::Type ? chosen : chosen - 1); });
        row.picture->buttonDropped = [this, part](int index) { Choose(part, index); };
        grid->addWidget(new QLabel(LabelOf(part)), i, 0);
        grid->addWidget(row.list, i, 1);
        grid->addWidget(row.picture, i, 2);
    }
}

void CEditTriggerTab::SetEntry(CTriggerEntry *shown) {
    entry = shown;
    const ProjectContent &content = GetProject()->content;
    // Stands in for a missing entry, so that the lists are still filled and show default values,
    // though disabled.
    const CTriggerEntry none({});
    const CTriggerEntry &values = entry ? *entry : none;
    // The reverse of the shift in the constructor: item 2 selects row 3, and -1, not found,
    // selects the empty row 0.
    ShowList(EntryPart::Selection, NamesOf(content.selections), FindSaved(values.selection) + 1);
    ShowList(EntryPart::FadeIn, NamesOf(content.transitions), content.transitions.IndexOf(values.fadeIn) + 1);
    ShowList(EntryPart::Scene, NamesOf(content.scenes), content.scenes.IndexOf(values.scene) + 1);
    ShowList(EntryPart::FadeOut, NamesOf(content.transitions), content.transitions.IndexOf(values.fadeOut) + 1);
    const QString start = Translate(Text::Launch), stop = Translate(Text::Stop);
    ShowList(EntryPart::Type, {start, stop, start + " / " + stop}, int(values.type));
}

void CEditTriggerTab::ShowList(EntryPart part, const QStringList &names, int row) {
    if (const auto &[list, picture] = rows[size_t(part)]; list) {
        list->clear();
        list->addItems(names);
        list->setCurrentIndex(row);
        list->setEnabled(entry);
        picture->SetEntry(entry);
    }
}

void CEditTriggerTab::Choose(EntryPart part, int index) {
    // Clicks in the panels can arrive while no entry is shown, or name a selection when that row
    // does not exist; both are ignored.
    if (!entry || !rows[size_t(part)].list) {
        return;
    }
    CProject &project = *GetProject();
    const ProjectContent &content = project.content;
    if (part == EntryPart::Selection) {
        const CMatrixSelection *saved = content.selections.At(index);
        // An index without a saved selection, such as -1, falls back to the whole one, so the
        // entry is not left without areas.
        entry->selection.CopyAreas(saved ? *saved : project.choices.WholeSelection());
    } else if (part == EntryPart::Scene) {
        entry->scene = content.scenes.At(index);
    } else if (part == EntryPart::Type) {
        entry->type = CTriggerEntry::Type(index);
    } else {
        (part == EntryPart::FadeIn ? entry->fadeIn : entry->fadeOut) = content.transitions.At(index);
    }
    // Shows the same entry again, so that lists and pictures follow a choice that came from
    // outside the list.
    SetEntry(entry);
}

void CEditTriggerTab::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.fillRect(rect(), CSkinManager::Color(SkinColor::Panel));
    DrawFrame(painter, rect(), CSkinManager::Color(SkinColor::TabOutline));
}
