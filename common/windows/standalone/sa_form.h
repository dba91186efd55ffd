#pragma once

#include <QDialog>

#include "common/widgets/form.h"
#include "common/windows/standalone/sa_host.h"

class CClockEdit;
class QSpinBox;

/// What the stand-alone windows need beyond the plain controls of Form.
namespace SaForm {

/// Flat, and never with the keyboard.
QPushButton *PictureButton(const SaHost &host, SaPic picture, int size);
QPushButton *HelpButton(Help help, const Form::CCaption &title = Text::Help, Pic picture = Pic::Help);
/// Puts the content into the middle of the window.
void Centre(QWidget *window, QLayout *content);
/// OK and Cancel, which close the dialog.
QWidget *OkCancel(QDialog *dialog);
/// True for OK.
bool Run(QDialog &dialog);

// These show a value without telling anybody. What isn't offered is disabled and, but for a number, empty.
void Show(QComboBox *list, bool isOffered, int index);
void Show(QAbstractButton *box, bool isOffered, bool isChecked);
void Show(QSpinBox *box, bool isOffered, int value);
void Show(CClockEdit *edit, bool isOffered, const QTime &time);
/// Keeps the list as it is while its entries are the same.
void Fill(QComboBox *list, const QStringList &entries);

QString DateText(const QDate &date);
/// Asks for a date; nothing when the user cancels.
std::optional<QDate> AskDate(const QDate &date, QWidget *parent);
/// An empty entry and the codes from 1 on; those of single contacts name them.
QStringList ContactItems(int lastCode);

}  // namespace SaForm
