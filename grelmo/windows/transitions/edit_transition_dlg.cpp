/*
 * Edits a transition through the copy that the preview plays. The controls write to that copy at
 * once, so the preview shows each change, while the name waits in its field; accept carries both
 * over to the edited transition. Trigger edits go past the copy. A family and a kind together give
 * an icon number, which is also the id of the kind's button, so SelectKind can find the button for
 * whatever the copy holds.
 */
#include "grelmo/windows/transitions/edit_transition_dlg.h"

#include <QBoxLayout>
#include <QButtonGroup>
#include <QCheckBox>
#include <QLabel>
#include <QLineEdit>
#include <QTabWidget>

#include "common/widgets/form.h"
#include "common/widgets/numbers/number_box.h"
#include "common/widgets/times/duration_edit.h"
#include "grelmo/windows/panels/editor_parts.h"
#include "grelmo/windows/transitions/transition_preview_wnd.h"

namespace {

constexpr int kSpacing = 20, kKindSpacing = 10, kKindsInRow = 4;
constexpr int kFewestParts = 2, kMostParts = 10;
constexpr QSize kKindButton(80, 80);

// Tabs are added in this order and the constructor opens one by int(edited.family), so each entry
// has to stand at the place of its enum value.
constexpr std::pair<TransitionFamily, Text> kFamilies[] = {
    {TransitionFamily::Fade, Text::Fade},   {TransitionFamily::Move, Text::Move},
    {TransitionFamily::Scale, Text::Scale}, {TransitionFamily::Rotate, Text::Rotate},
    {TransitionFamily::Lines, Text::Lines}, {TransitionFamily::Circles, Text::Circles}};

// way is UTF-8 text that is put behind the translated word; empty, it leaves only the word.
struct Kind {
    Text what;
    const char *way = "";
};
/// For the tool tips, by family.
const std::vector<Kind> kKinds[] = {
    {{Text::Fade}, {Text::Blackout}, {Text::Checkerboard}, {Text::Circles}},
    {{Text::Move, "←"},
     {Text::Move, "→"},
     {Text::Move, "↑"},
     {Text::Move, "↓"},
     {Text::Move, "↖"},
     {Text::Move, "↗"},
     {Text::Move, "↙"},
     {Text::Move, "↘"}},
    {{Text::Scale, "+"},
     {Text::Scale, "−"},
     {Text::Scale, "↔"},
     {Text::Scale, "↕"},
     {Text::Scale, "←"},
     {Text::Scale, "→"},
     {Text::Scale, "↓"},
     {Text::Scale, "↑"}},
    {{Text::Rotate, "↻"}, {Text::Rotate, "↺"}, {Text::Headlight, "↻"}, {Text::Headlight, "↺"}},
    {{Text::Rows}, {Text::Columns}, {Text::Lines, "→"}, {Text::Lines, "↓"}},
    {{Text::Circle, "+"}, {Text::Circle, "−"}, {Text::Circles, "+"}, {Text::Circles, "−"}}};

}  // namespace

CEditTransitionDlg::CEditTransitionDlg(CTransition &transition, QWidget *parent)
    : CEntryDlg(transition.name, parent),
      edited(transition),
      preview(new CTransitionPreviewWnd(transition)),
      name(new QLineEdit(transition.name)),
      numberLabel(Form::Label(Text::Number)),
      number(new CNumberBox),
      kinds(new QButtonGroup(this)) {
    auto *top = new QHBoxLayout;
    top->setSpacing(kSpacing);
    top->addLayout(NewFields(), 1);
    top->addWidget(preview);

    auto *tabs = new QTabWidget;
    tabs->setUsesScrollButtons(false);
    for (const auto &[family, title] : kFamilies) {
        tabs->addTab(NewKindPage(family), Translate(title));
    }
    tabs->setCurrentIndex(int(edited.family));

    Content().setContentsMargins(kKindSpacing, kKindSpacing, kKindSpacing, kKindSpacing);
    Content().setSpacing(kSpacing);
    Content().addLayout(top);
    Content().addWidget(tabs, 1);
    // Comes last because it looks for the button of the kind, and that exists only once all pages
    // are built.
    SelectKind(edited.family, edited.kind);
}

QLayout *CEditTransitionDlg::NewFields() {
    // Refers to the preview's own member, so the lambdas below may hold it after this method
    // returns, as long as the preview lives.
    CTransition &copy = preview->transition;
    auto *duration = new CSMsTimeEdit(nullptr, TimeEditSize::Large);
    duration->SetTime(edited.duration);
    connect(duration, &CDurationEdit::timeChanged, this, [&copy](int ms) { copy.SetTiming(0, ms, false); });
    // Range, value and connection have to come in this order: a spin box clamps a value to the
    // range it has at that moment, and filling it before connecting keeps that from counting as
    // the user's change.
    number->setRange(kFewestParts, kMostParts);
    number->setValue(edited.number);
    connect(number, QOverload<int>::of(&QSpinBox::valueChanged), this, [&copy](int parts) { copy.number = parts; });
    QCheckBox *reverse = Form::CheckBox(Text::InvertTransitionAtClosure, edited.reverse);
    connect(reverse, &QCheckBox::toggled, this, [&copy](bool on) { copy.reverse = on; });

    auto *grid = new QGridLayout;
    grid->setSpacing(kKindSpacing);
    // The trigger button gets the edited transition itself and not the copy, so Cancel does not
    // take its changes back.
    grid->addLayout(NewNameRow(name, {new CTriggerButton(edited.triggers)}), 0, 0, 1, 2);
    Form::AddRow(grid, Text::Duration, duration);
    grid->addWidget(numberLabel, 2, 0);
    grid->addWidget(number, 2, 1);
    grid->setRowMinimumHeight(2, number->sizeHint().height());  // nothing moves when it comes and goes
    grid->addWidget(reverse, 3, 0, 1, 2);
    grid->setColumnStretch(1, 1);
    return grid;
}

QWidget *CEditTransitionDlg::NewKindPage(TransitionFamily family) {
    auto *page = new QWidget;
    auto *grid = new QGridLayout(page);
    grid->setSpacing(kKindSpacing);
    grid->setAlignment(Qt::AlignTop | Qt::AlignLeft);
    for (int kind = 0; kind < KindCount(family); ++kind) {
        // A temporary transition of this family and kind is made just to learn its icon number.
        const int icon = CTransition({}, family, kind).IconNumber();
        auto *button = new CIconButton(TransitionTile(icon));
        button->setFixedSize(kKindButton);
        button->MakeChoice();
        // Each family's list in kKinds has to have at least KindCount(family) entries in the order
        // of the kind numbers; nothing checks the index.
        const Kind &shown = kKinds[int(family)][size_t(kind)];
        button->setToolTip((Translate(shown.what) + ' ' + QString::fromUtf8(shown.way)).trimmed());
        kinds->addButton(button, icon);
        // Captures by value, since family and kind are gone when the button is clicked.
        connect(button, &QPushButton::clicked, this, [this, family, kind] { SelectKind(family, kind); });
        // Four in a row: kind 5 lands in row 1, column 1, counted from 0.
        grid->addWidget(button, kind / kKindsInRow, kind % kKindsInRow);
    }
    return page;
}

void CEditTransitionDlg::SelectKind(TransitionFamily family, int kind) {
    CTransition &copy = preview->transition;
    copy.family = family;
    copy.kind = kind;
    // Null if no button has this number. setChecked does not emit clicked, so this doesn't call
    // itself again, and the group, exclusive by default, unchecks the former kind even on another
    // tab.
    if (QAbstractButton *button = kinds->button(copy.IconNumber())) {
        button->setChecked(true);
    }
    numberLabel->setVisible(copy.UsesNumber());
    number->setVisible(copy.UsesNumber());
}

bool CEditTransitionDlg::IsChanged() const {
    // Ties references to the fields that the controls can change, so two transitions compare field
    // by field without copies. A new control needs its field here and in accept; time is left out
    // as no control sets it.
    const auto values = [](const CTransition &it) {
        return std::tie(it.family, it.kind, it.number, it.duration, it.reverse);
    };
    return name->text() != edited.name || values(preview->transition) != values(edited);
}

void CEditTransitionDlg::accept() {
    if (QWidget *typedInto = focusWidget()) {
        typedInto->clearFocus();  // a duration counts when its field is left
    }
    // Read only after the focus is gone, since a duration just typed reaches the copy through
    // timeChanged.
    const CTransition &copy = preview->transition;
    edited.name = name->text();
    edited.family = copy.family;
    edited.kind = copy.kind;
    edited.number = copy.number;
    edited.duration = copy.duration;
    edited.reverse = copy.reverse;
    // A transition at 3000 ms whose duration is cut to 2000 would stand beyond its end; it is put
    // at 2000.
    edited.time = std::min(edited.time, edited.duration);
    // Closes the dialog last, so that whoever waits for it finds the edited transition complete.
    CEntryDlg::accept();
}
