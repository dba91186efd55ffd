/*
 * Shows, page by page, which scenes and other buttons a trigger button acts on, and edits copies
 * of its two lists of links until Store assigns them back. Each Kind holds one such copy, shared
 * by its tables on all pages, and a label that sums it up. A click changes the shared list through
 * the model of its table, and the text is then put together again from all models. The button's
 * own lists stay untouched in between, which is what IsChanged compares with.
 */
#include "tarvik/windows/triggers/button_targets.h"

#include <QHeaderView>
#include <QScrollArea>
#include <QSplitter>
#include <QTableView>

#include "common/widgets/form.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/pages/page.h"

namespace {

constexpr QSize kLeastSize(300, 240);
constexpr int kHandleWidth = 6, kSummaryMargin = 6;
constexpr int kRowHeight = 20, kTickWidth = 21, kNameWidth = 160;

template <class Link>
bool AreSame(const std::vector<Link> &some, const std::vector<Link> &others) {
    // The form of std::equal with four iterators also gives false when the lengths differ. The
    // order counts: the same links in another order are a change.
    return std::equal(some.begin(), some.end(), others.begin(), others.end(), [](const Link &one, const Link &other) {
        return one.target == other.target && one.start == other.start;
    });
}

/// However many lines it gets, it takes no room from the rest.
QWidget *NewSummary(Text title, QLabel *lines) {
    // Names are typed by users, and plain text keeps anything like a tag in them from being read
    // as formatting.
    lines->setTextFormat(Qt::PlainText);
    lines->setAlignment(Qt::AlignTop | Qt::AlignLeft);
    lines->setMargin(kSummaryMargin);
    auto *area = new QScrollArea;
    area->setFrameShape(QFrame::NoFrame);
    area->setFocusPolicy(Qt::NoFocus);
    area->setWidgetResizable(true);
    area->setWidget(lines);
    return Form::Group(title, Form::Row({area}));
}

}  // namespace

// NewSummary uses the label, so `lines` has to be declared before `summary` for it to exist by
// then.
template <class Target>
CButtonTargets::Kind<Target>::Kind(Text title, const typename CTargetsModel<Target>::Links &links)
    : title(title), links(links), lines(new QLabel), summary(NewSummary(title, lines)) {}

template <class Target>
QWidget *CButtonTargets::Kind<Target>::NewTable(CPage &page, const OwnedList<Target> &targets, const Target *leftOut) {
    auto *table = new QTableView;
    auto *model = new CTargetsModel<Target>(title, page, targets, leftOut, links, table);
    models.push_back(model);
    table->setModel(model);
    table->setAlternatingRowColors(true);
    table->setSelectionMode(QAbstractItemView::SingleSelection);
    table->setSelectionBehavior(QAbstractItemView::SelectRows);
    table->setFocusPolicy(Qt::NoFocus);
    table->verticalHeader()->hide();
    table->verticalHeader()->setMinimumSectionSize(kRowHeight);
    table->verticalHeader()->setDefaultSectionSize(kRowHeight);
    QHeaderView *header = table->horizontalHeader();
    header->setHighlightSections(false);
    header->setStretchLastSection(true);
    header->setMinimumSectionSize(kTickWidth);
    header->setDefaultSectionSize(kTickWidth);
    header->resizeSection(kNameColumn, kNameWidth);

    // The handler keeps a pointer to this Kind, so it must not be copied or moved once it has
    // tables.
    const auto click = [this, model](const QModelIndex &cell) {
        model->Click(cell);
        UpdateSummary();
    };
    QObject::connect(table, &QTableView::pressed, model, click);
    QObject::connect(table, &QTableView::doubleClicked, model, click);  // which is all that a quick second press gives
    return table;
}

template <class Target>
void CButtonTargets::Kind<Target>::UpdateSummary() {
    QStringList all;
    for (const CTargetsModel<Target> *model : models) {
        all += model->Summary();
    }
    lines->setText(all.join('\n'));
}

CButtonTargets::CButtonTargets(CTriggerButtonData &button)
    : button(button), scenes(Text::Scenes, button.scenes), buttons(Text::Triggers, button.buttons) {
    setMinimumSize(kLeastSize);
    for (const auto &page : GetShow()->Content().pages) {
        auto *tables = new QSplitter(Qt::Vertical);
        tables->setHandleWidth(kHandleWidth);
        tables->addWidget(scenes.NewTable(*page, page->scenes, nullptr));
        // The button itself is left out, so it can't be ticked as its own target.
        tables->addWidget(buttons.NewTable(*page, page->buttons, &button));
        tables->widget(0)->setObjectName("scenes");
        tables->widget(1)->setObjectName("buttons");
        // A single & in a tab's text marks a shortcut letter, so it is doubled: "Red & Blue"
        // becomes "Red && Blue" and is shown as typed. The replacement works on a copy, as it
        // would otherwise change the page's name.
        addTab(tables, QString(page->name).replace('&', QStringLiteral("&&")));
    }
    Form::Follow(this, [this] {
        scenes.UpdateSummary();
        buttons.UpdateSummary();
    });
}

bool CButtonTargets::IsChanged() const {
    return !AreSame(scenes.links, button.scenes) || !AreSame(buttons.links, button.buttons);
}

void CButtonTargets::Store() {
    button.scenes = scenes.links;
    button.buttons = buttons.links;
}

void CButtonTargets::SceneGone(const CScene &scene) {
    // Each model is told, as nothing here knows which page the scene was on. No click follows, so
    // the summary has to be renewed by hand.
    for (CTargetsModel<CScene> *model : scenes.models) {
        model->Forget(scene);
    }
    scenes.UpdateSummary();
}
