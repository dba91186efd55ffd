/*
 * Lays out a box in which radio buttons decide which number fields count. A press or Choose checks
 * a button, the group reports it, and the derived class's ShowKind fills the fields, for which it
 * has Show. The constructor chooses nothing, so a derived class has to call Choose once its fields
 * exist.
 */
#include "common/windows/triggers/trigger_kind_box.h"

#include <QButtonGroup>
#include <QGridLayout>
#include <QLabel>
#include <QRadioButton>

#include "common/widgets/numbers/number_box.h"

constexpr int kPicture = 64;

QLabel *NewTriggerPicture(Pic picture) {
    auto *label = new QLabel;
    label->setPixmap(Theme().Picture(picture, kPicture));
    label->setAlignment(Qt::AlignCenter);
    label->setContentsMargins(10, 0, 10, 0);
    return label;
}

QString TriggerLabelText(Text text) {
    return Translate(text) + QLatin1String(" :");
}

QLabel *NewTriggerLabel(Text text) {
    auto *label = new QLabel(TriggerLabelText(text));
    label->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    return label;
}

CTriggerKindBox::CTriggerKindBox(const QString &title, const std::vector<Text> &kindTexts)
    : QGroupBox(title), grid(new QGridLayout(this)), kinds(new QButtonGroup(this)) {
    grid->setContentsMargins(4, 6, 4, 4);
    grid->setColumnStretch(1, 1);
    grid->setColumnStretch(3, 1);
    for (size_t kind = 0; kind < kindTexts.size(); ++kind) {
        auto *button = new QRadioButton(Translate(kindTexts[kind]));
        // A finger that slides off the button has chosen it all the same.
        connect(button, &QRadioButton::pressed, button, [button] { button->setChecked(true); });
        kinds->addButton(button, int(kind));
        grid->addWidget(button, int(kind), 1);
    }
    connect(kinds, &QButtonGroup::idToggled, this, [this](int kind, bool isChosen) {
        // A new choice toggles two buttons, the old one off and the new one on; the fields follow
        // the second.
        if (isChosen) {
            ShowKind(kind);
        }
    });
}

QLabel *CTriggerKindBox::AddField(Text labelText, QWidget *field) {
    QLabel *label = NewTriggerLabel(labelText);
    // Fields count their own rows in columns 2 and 3, whatever the number of kinds in column 1.
    grid->addWidget(label, fields, 2);
    grid->addWidget(field, fields, 3);
    fields++;
    return label;
}

QSpinBox *CTriggerKindBox::AddNumber(Text labelText, int minimum, int maximum) {
    auto *number = new CNumberBox;
    number->setRange(minimum, maximum);
    AddField(labelText, number);
    return number;
}

void CTriggerKindBox::Show(QSpinBox *field, std::optional<int> number) {
    field->setEnabled(number.has_value());
    if (number) {
        field->setValue(*number);
    } else {
        field->clear();
    }
}

void CTriggerKindBox::Choose(int kind) {
    QAbstractButton *button = kinds->button(kind) ? kinds->button(kind) : kinds->button(0);
    // A button that is checked already wouldn't toggle, so ShowKind is called directly. With three
    // kinds, 5 has no button and becomes 0.
    if (button->isChecked()) {
        ShowKind(kinds->id(button));
    } else {
        button->setChecked(true);
    }
}

int CTriggerKindBox::Kind() const {
    // This is -1 while no button is checked, as before the first Choose.
    return kinds->checkedId();
}
