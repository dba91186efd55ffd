/*
 * Builds controls whose words stay up to date. A caption is a function rather than a text; Follow
 * calls it at once and again whenever the theme reports a change, with the widget as owner, so the
 * connection ends with the widget. Most functions here only combine this with a few settings and
 * leave the parent to the layout.
 */
#include "common/widgets/form.h"

#include "common/widgets/tables/delegates.h"
#include "common/widgets/theme_icon.h"

namespace Form {

namespace {

constexpr QMargins kGroupMargins(4, 6, 4, 4);

template <class Widget>
Widget *Captioned(const CCaption &caption) {
    auto *widget = new Widget;
    Follow(widget, [widget, caption] { widget->setText(caption()); });
    return widget;
}

}  // namespace

CCaption::CCaption(Text text) : words([text] { return Translate(text); }) {}

CCaption::CCaption(const char *fixed) : CCaption(QString::fromUtf8(fixed)) {}

CCaption::CCaption(const QString &fixed) : words([fixed] { return fixed; }) {}

CCaption CCaption::WithColon() const {
    // Takes a copy of the function, not of its present words, so the result outlives this caption
    // and still follows the language.
    return [plain = words] { return QString(plain() + QStringLiteral(" :")); };
}

void Follow(QObject *owner, const std::function<void()> &show) {
    show();
    QObject::connect(&Theme(), &CTheme::changed, owner, show);
}

QLabel *Label(const CCaption &caption) {
    auto *label = Captioned<QLabel>(caption.WithColon());
    label->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    return label;
}

QPushButton *Button(const CCaption &caption) {
    auto *button = Captioned<QPushButton>(caption);
    // In a dialog Qt would otherwise let Enter press a button that merely has the focus.
    button->setAutoDefault(false);
    return button;
}

QPushButton *PictureButton(Pic picture, int size) {
    auto *button = new QPushButton;
    ShowIcon(button, picture, {size, size});
    button->setFixedSize(size, size);
    button->setFlat(true);
    button->setAutoDefault(false);
    return button;
}

QCheckBox *CheckBox(const CCaption &caption, bool checked) {
    auto *box = Captioned<QCheckBox>(caption);
    box->setChecked(checked);
    return box;
}

QRadioButton *Radio(const CCaption &caption) {
    return Captioned<QRadioButton>(caption);
}

QComboBox *List(const QStringList &entries, int current) {
    auto *list = new QComboBox;
    list->addItems(entries);
    list->setCurrentIndex(current);
    return list;
}

QComboBox *UniverseList(int universeCount) {
    QComboBox *list = List(UniverseItems(universeCount), -1);
    list->setSizeAdjustPolicy(QComboBox::AdjustToContents);
    // Changes the texts in place, since filling the list anew would lose the choice. Follow isn't
    // needed, as the entries have just been set.
    QObject::connect(&Theme(), &CTheme::changed, list, [list] {
        const QStringList entries = UniverseItems(list->count());
        for (int i = 0; i < entries.size(); ++i) {
            list->setItemText(i, entries[i]);
        }
    });
    return list;
}

QLineEdit *Display() {
    auto *field = new QLineEdit;
    field->setEnabled(false);
    return field;
}

QGroupBox *Group(const CCaption &title, QLayout *content) {
    auto *group = new QGroupBox;
    MakeGroup(group, title, content);
    return group;
}

void MakeGroup(QGroupBox *group, const CCaption &title, QLayout *content) {
    Follow(group, [group, title] { group->setTitle(title()); });
    content->setContentsMargins(kGroupMargins);
    group->setLayout(content);
}

void AddRow(QGridLayout *grid, const CCaption &caption, QWidget *control) {
    // An empty QGridLayout already counts one row, so without this case the first control would
    // land in row 1 below an empty one.
    const int row = grid->count() == 0 ? 0 : grid->rowCount();
    grid->addWidget(Label(caption), row, 0);
    grid->addWidget(control, row, 1);
}

QHBoxLayout *Row(std::initializer_list<QWidget *> widgets) {
    auto *row = new QHBoxLayout;
    row->setContentsMargins({});
    for (QWidget *widget : widgets) {
        widget ? row->addWidget(widget) : row->addStretch(1);
    }
    return row;
}

QVBoxLayout *Stack(QWidget *window, std::initializer_list<QWidget *> widgets) {
    // Giving the window here makes this its layout, so it must not have one yet.
    auto *column = new QVBoxLayout(window);
    for (QWidget *widget : widgets) {
        column->addWidget(widget);
    }
    // Takes the spare height, which would otherwise be spread between the widgets.
    column->addStretch(1);
    return column;
}

void OnChosen(QComboBox *list, QObject *receiver, const std::function<void(int)> &action) {
    // Qt sends this signal also when the user picks the entry that is already current, so the
    // action has to bear being repeated.
    QObject::connect(list, qOverload<int>(&QComboBox::activated), receiver, action);
}

QStringList Numbers(int first, int last) {
    QStringList numbers;
    // Both ends are included: 1 and 3 give three texts, and a last below first gives none.
    for (int number = first; number <= last; ++number) {
        numbers += QString::number(number);
    }
    return numbers;
}

}  // namespace Form
