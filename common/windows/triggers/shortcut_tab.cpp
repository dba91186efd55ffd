/*
 * Lets the user choose the key and the stand-alone inputs that fire a trigger set. A key press
 * gets in through the filter on the key box or through LearnKey, and both name it by
 * TriggerKeyName, where an empty name means that it is no trigger. The constructor shows the set's
 * values; nothing reaches the set until Apply writes them back. In the lists of inputs the index
 * is the stored number, with an empty entry at 0 for none.
 */
#include "common/windows/triggers/shortcut_tab.h"

#include <QCheckBox>
#include <QComboBox>
#include <QGroupBox>
#include <QKeyEvent>
#include <QLabel>
#include <QSpinBox>
#include <QVBoxLayout>

#include "common/base/texts.h"
#include "common/triggers/key_names.h"
#include "common/triggers/trigger_set.h"
#include "common/windows/triggers/trigger_kind_box.h"

namespace {

/// Under which name the program knows a key as a trigger; nothing for those that it needs for itself.
QString TriggerKeyName(const QKeyEvent &event) {
    switch (event.key()) {
        case Qt::Key_Shift:
        case Qt::Key_Control:
        case Qt::Key_Alt:
        case Qt::Key_AltGr:
        case Qt::Key_Meta:
        case Qt::Key_CapsLock:
        case Qt::Key_NumLock:
        case Qt::Key_Tab:
        case Qt::Key_Backtab:
        case Qt::Key_Backspace:
        case Qt::Key_Delete:
        case Qt::Key_unknown:
            return {};
        default:
            break;
    }
    const bool isDead = event.key() >= Qt::Key_Dead_Grave && event.key() <= Qt::Key_Dead_Longsolidusoverlay;  // no name
    if (isDead || event.isAutoRepeat() || event.modifiers().testFlag(Qt::ControlModifier)) {
        return {};
    }
    // A printable character stands for itself, so Shift and the keyboard layout count: "a" and "A"
    // differ. The others go by Qt's name for the key; a space has a text but no visible one, and
    // becomes "Space".
    const QString text = event.text();
    const bool isCharacter = text.size() == 1 && text[0].isPrint() && !text[0].isSpace();
    return isCharacter ? text : QKeySequence(event.key()).toString();
}

}  // namespace

CShortCutTab::CShortCutTab(const CTriggerSet &set, const TriggerSurroundings &surroundings, QSpinBox *valueBox)
    : keys(new QComboBox) {
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(4, 4, 4, 4);
    column->addWidget(MakeKeyGroup(set.shortCut, valueBox));
    QGroupBox *device = MakeDeviceGroup(surroundings);
    column->addWidget(device);
    // Hidden rather than left out, since SetStandAloneInputs and Apply go through its lists in any
    // case.
    device->setVisible(surroundings.deviceButtons > 0 && !set.valueTrigger);
    column->addStretch();
    SetStandAloneInputs(set.saTrigger);
    setFocusProxy(keys);
}

QGroupBox *CShortCutTab::MakeKeyGroup(const QString &shortCut, QSpinBox *valueBox) {
    keys->setEditable(true);
    keys->setInsertPolicy(QComboBox::NoInsert);
    keys->setCompleter(nullptr);  // it would make "F1" of an F
    keys->addItem(QString());
    keys->addItems(ShortcutKeys().Names());
    keys->setCurrentText(shortCut);
    keys->installEventFilter(this);
    keys->setAttribute(Qt::WA_InputMethodEnabled, false);  // it would make a Chinese word of the key

    auto *group = new QGroupBox(Translate(Text::Shortcut));
    auto *grid = new QGridLayout(group);
    grid->setContentsMargins(4, 6, 4, 4);
    grid->addWidget(NewTriggerPicture(Pic::Keyboard), 0, 0, 2, 1);
    grid->addWidget(new QLabel(TriggerLabelText(Text::SelectShortcut)), 0, 1, Qt::AlignBottom);
    grid->addWidget(keys, 1, 1, Qt::AlignTop);
    grid->setColumnStretch(1, 1);
    if (valueBox) {
        grid->addWidget(new QLabel(TriggerLabelText(Text::Value)), 0, 2, Qt::AlignBottom);
        // The grid makes the group the parent of the value box, which is thus deleted along with
        // this tab.
        grid->addWidget(valueBox, 1, 2, Qt::AlignTop);
        grid->setColumnStretch(2, 1);
    }
    return group;
}

QGroupBox *CShortCutTab::MakeDeviceGroup(const TriggerSurroundings &program) {
    auto *group = new QGroupBox("SA " + Translate(Text::Triggers));
    auto *grid = new QGridLayout(group);
    grid->setContentsMargins(4, 6, 4, 4);
    grid->setColumnStretch(2, 1);
    grid->addWidget(NewTriggerPicture(Pic::Device), 0, 0, 3, 1);

    // In the order of the set's saTrigger numbers, one row for each list in inputs.
    const std::pair<Text, int> rows[] = {{Text::Buttons, program.deviceButtons},
                                         {Text::Remote, program.remoteKeys},
                                         {Text::ExternalContacts, program.contacts}};
    for (size_t i = 0; i < inputs.size(); ++i) {
        const auto &[label, count] = rows[i];
        inputs[i] = new QComboBox;
        inputs[i]->setFocusPolicy(Qt::TabFocus);  // a key that is pressed next is still meant as a trigger
        inputs[i]->addItem(QString());
        for (int number = 1; number <= count; ++number) {
            inputs[i]->addItem(QStringLiteral("%1").arg(number, 2, 10, QLatin1Char('0')));
        }
        grid->addWidget(NewTriggerLabel(label), int(i), 1);
        grid->addWidget(inputs[i], int(i), 2);
    }
    auto *takesButtons = new QCheckBox(Translate(Text::GetStandAloneTriggers));
    takesButtons->setFocusPolicy(Qt::TabFocus);
    takesButtons->setChecked(program.takesDeviceButtons);
    // Written to the surroundings at once, without waiting for Apply.
    connect(takesButtons, &QCheckBox::toggled, this, [&program](bool on) { program.takesDeviceButtons = on; });
    grid->addWidget(takesButtons, 3, 0, 1, 3);
    return group;
}

bool CShortCutTab::LearnKey(const QKeyEvent &event) {
    const QString name = TriggerKeyName(event);
    if (name.isEmpty()) {
        return false;
    }
    // The box is editable, so it takes a name that isn't in its list too.
    keys->setCurrentText(name);
    return true;
}

void CShortCutTab::SetStandAloneInputs(const std::array<quint8, 3> &numbers) {
    for (size_t i = 0; i < inputs.size(); ++i) {
        // A number beyond the list leaves nothing chosen. With 8 buttons the list has 9 entries,
        // so 8 is shown and 9 gives -1, which Apply passes over.
        inputs[i]->setCurrentIndex(numbers[i] < inputs[i]->count() ? numbers[i] : -1);
    }
}

void CShortCutTab::Apply(CTriggerSet &set) const {
    set.SetShortCut(keys->currentText());
    for (size_t i = 0; i < inputs.size(); ++i) {
        const int number = inputs[i]->currentIndex();
        if (number >= 0) {  // else the set has a number that isn't offered here, and keeps it
            set.saTrigger[i] = quint8(number);
        }
    }
}

bool CShortCutTab::eventFilter(QObject *watched, QEvent *event) {
    if (event->type() != QEvent::KeyPress) {
        return QWidget::eventFilter(watched, event);
    }
    const auto &key = static_cast<const QKeyEvent &>(*event);
    const bool endsDialog = key.key() == Qt::Key_Return || key.key() == Qt::Key_Escape;
    // Return and Escape have names too, so they are ruled out before LearnKey sees them. Keys
    // without a name, such as Backspace, stay with the box for editing.
    if (endsDialog || !LearnKey(key)) {
        return false;
    }
    emit keyLearned();
    // The key ends here. Passed on, an "a" would be typed into the box after it was learned, and
    // make "aa".
    return true;
}
