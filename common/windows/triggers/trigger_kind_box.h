#pragma once

#include <QGroupBox>
#include <optional>

#include "common/base/texts.h"
#include "common/widgets/theme.h"

class QButtonGroup;
class QGridLayout;
class QLabel;
class QSpinBox;

/// The picture of a kind of trigger, on the left of its box.
QLabel *NewTriggerPicture(Pic picture);
/// Text n of the program, with a colon.
QString TriggerLabelText(Text text);
QLabel *NewTriggerLabel(Text text);

/// What the boxes of MIDI and of DMX triggers have in common: the kinds of trigger in the middle, and on the right the
/// fields that the chosen kind needs.
class CTriggerKindBox : public QGroupBox {
    Q_OBJECT

protected:
    /// The numbers of the kinds' names; the first kind is none.
    CTriggerKindBox(const QString &title, const std::vector<Text> &kindTexts);

    /// Below the field before it.
    QLabel *AddField(Text labelText, QWidget *field);
    QSpinBox *AddNumber(Text labelText, int minimum, int maximum);
    /// A field that the chosen kind doesn't need is empty and disabled.
    static void Show(QSpinBox *field, std::optional<int> number);

    /// Also when it is chosen already. An unknown kind is none.
    void Choose(int kind);
    int Kind() const;
    /// The user or Choose chose another kind. Its fields start with what the trigger has.
    virtual void ShowKind(int kind) = 0;

    QGridLayout *grid;
    QButtonGroup *kinds;

private:
    int fields = 0;
};
