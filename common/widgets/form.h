#pragma once

#include <QCheckBox>
#include <QComboBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>
#include <functional>

#include "common/base/texts.h"
#include "common/widgets/theme.h"

/// The plain controls of dialogs, made so that they follow the language and the skin by themselves. They have no
/// parent: the layout that they are put into gives them one.
namespace Form {

/// Words that are looked up anew whenever they are shown: a text of the table, a fixed one, or one that is put
/// together.
class CCaption {
public:
    CCaption(Text text);
    CCaption(const char *fixed);
    CCaption(const QString &fixed);
    template <class Function, class = std::enable_if_t<std::is_invocable_r_v<QString, Function>>>
    CCaption(Function function) : words(std::move(function)) {}

    QString operator()() const { return words(); }
    CCaption WithColon() const;

private:
    std::function<QString()> words;
};

/// Runs `show` now, and after each change of language or skin for as long as the owner lives.
void Follow(QObject *owner, const std::function<void()> &show);

QLabel *Label(const CCaption &caption);  ///< stands before a control: right-aligned, with a colon
QPushButton *Button(const CCaption &caption);
QPushButton *PictureButton(Pic picture, int size);  ///< flat
QCheckBox *CheckBox(const CCaption &caption, bool checked = false);
QRadioButton *Radio(const CCaption &caption);
QComboBox *List(const QStringList &entries, int current = 0);
QComboBox *UniverseList(int universeCount);  ///< nothing is chosen yet
QLineEdit *Display();                        ///< shows a value that can't be edited

/// A titled frame around the content.
QGroupBox *Group(const CCaption &title, QLayout *content);
/// Gives the same look to a class that is a group itself.
void MakeGroup(QGroupBox *group, const CCaption &title, QLayout *content);

/// Adds label and control below what the grid has.
void AddRow(QGridLayout *grid, const CCaption &caption, QWidget *control);
/// Side by side; a null stands for free room.
QHBoxLayout *Row(std::initializer_list<QWidget *> widgets);
/// One below the other, at the top of the window.
QVBoxLayout *Stack(QWidget *window, std::initializer_list<QWidget *> widgets);

/// Calls the action when the user chooses an entry; never when the program does.
void OnChosen(QComboBox *list, QObject *receiver, const std::function<void(int index)> &action);

QStringList Numbers(int first, int last);

}  // namespace Form
