/*
 * Builds a settings form on a three-column grid of icon, label and controls. Every ordinary row
 * starts with BeginRow, which places the icon and tells the caller which row to fill. On top of
 * that come ready-made rows for a time, a number of loops and a priority, which return the control
 * to read the value from.
 */
#include "tarvik/windows/pages/editors/property_form.h"

#include "common/widgets/entries/choice_list.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/times/duration_edit.h"
#include "tarvik/widgets/panels/skin_tool_bar.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kMostLoops = 255;
constexpr int kMargin = 10, kSpacing = 6;
enum GridColumn { kIconColumn, kLabelColumn, kControlColumn };

// The index equals the number of loops, with 0 for endless: index 3 is the entry for 3 loops, and
// the last index is 255.
QStringList LoopChoices() {
    QStringList choices{Translate(Text::AlwaysLoop)};
    for (int count = 1; count <= kMostLoops; ++count) {
        choices += QStringLiteral("%1 %2").arg(count).arg(Translate(Text::Loops));
    }
    return choices;
}

}  // namespace

CPropertyForm::CPropertyForm() : grid(new QGridLayout(this)) {
    grid->setContentsMargins(kMargin, kMargin, kMargin, kMargin);
    grid->setSpacing(kSpacing);
    grid->setColumnStretch(kControlColumn, 1);
}

// Adding the picture raises rowCount, so the number is taken before and returned; a caller that
// asked the grid again would land one row too low.
int CPropertyForm::BeginRow(Icon16 icon) {
    const int row = grid->rowCount();
    auto *picture = new QLabel(this);
    Form::Follow(picture, [picture, icon] {
        // Skin 2 shows no icons: the label stays in its column with an empty picture.
        picture->setPixmap(CSkinManager::Skin() == kTouchSkin ? QPixmap() : CSkinManager::Picture(icon));
    });
    grid->addWidget(picture, row, kIconColumn);
    return row;
}

QLabel *CPropertyForm::AddRow(Icon16 icon, const Form::CCaption &caption, std::initializer_list<QWidget *> controls) {
    const int row = BeginRow(icon);
    QLabel *label = Form::Label(caption);
    grid->addWidget(label, row, kLabelColumn);
    grid->addLayout(Form::Row(controls), row, kControlColumn);
    return label;
}

void CPropertyForm::AddCheckRow(Icon16 icon, QCheckBox *check, QWidget *control) {
    const int row = BeginRow(icon);
    // A column span of -1 reaches to the right edge, so the row takes both the label and the
    // control column.
    grid->addLayout(Form::Row({check, control}), row, kLabelColumn, 1, -1);
}

void CPropertyForm::AddLastRow(QWidget *control) {
    grid->addWidget(control, grid->rowCount(), kIconColumn, 1, -1);
    // rowCount is read again after the control was added. With the control in row 8, the empty row
    // 9 gets the stretch and pushes everything up, so no row should follow.
    grid->setRowStretch(grid->rowCount(), 1);
}

// The lines are copied into the handler, as the caller's list is gone by the time of a click. They
// are translated at the click, in the language of that moment.
QWidget *CPropertyForm::NewHelpButton(const std::vector<Explained> &lines) {
    auto *button = new CSkinButton(Icon16::Help, Text::Help, kButtonSize, kIconSize);
    connect(button, &QToolButton::clicked, this, [this, lines] {
        QStringList text;
        for (const Explained &line : lines) {
            text += QStringLiteral("- %1 : %2.").arg(Translate(line.name), Translate(line.hint));
        }
        ShowInformation(this, Translate(Text::Help), text.join('\n'));
    });
    return button;
}

CDurationEdit *CPropertyForm::AddTime(Icon16 icon, Text label, int ms) {
    auto *time = new CMSMsTimeEdit(this);
    time->SetTime(ms);
    AddRow(icon, label, {time});
    return time;
}

QComboBox *CPropertyForm::AddLoops(int loops) {
    // Values out of range are clamped, so 300 shows as 255 and -1 as endless.
    QComboBox *list = NewChoiceList(LoopChoices, std::clamp(loops, 0, kMostLoops));
    AddRow(Icon16::Loops, Text::Loops, {list});
    return list;
}

// Any priority other than 0 selects LTP. The caller needs only the returned button: unchecked
// means LTP.
QRadioButton *CPropertyForm::AddPriority(int priority) {
    QRadioButton *highest = Form::Radio("HTP"), *latest = Form::Radio("LTP");
    (priority == 0 ? highest : latest)->setChecked(true);
    AddRow(Icon16::Priority, Text::Priority,
           {highest, latest, nullptr,
            NewHelpButton({{Text::HighestTakesPriority, Text::HighestTakesPriorityHint},
                           {Text::LatestAction, Text::LatestActionHint}})});
    return highest;
}
