/*
 * Pairs a name with the function that builds each page, so that a program can walk the table and
 * make pages by name. A new page needs its function declared above the table and an entry in it.
 */
#pragma once

#include <QWidget>

/// One picture of related controls, as they look with values in them. The caller owns the widget.
struct ControlPage {
    const char *name;
    QWidget *(*make)();
};

QWidget *MakeSlidersPage();
QWidget *MakeNumbersPage();
QWidget *MakeColorsPage();
QWidget *MakeEditorsPage();
QWidget *MakePicturesPage();
QWidget *MakeTimesPage();
QWidget *MakeBarsPage();
QWidget *MakeHelpPage();
QWidget *MakeShortcutsPage();
QWidget *MakeTriggerInputPage();
QWidget *MakeTriggerOutputPage();
QWidget *MakeCalendarPage();
QWidget *MakeDatePage();

// These are plain function pointers, so no widget exists until `make` is called.
constexpr ControlPage kControlPages[] = {
    {"sliders", MakeSlidersPage},
    {"numbers", MakeNumbersPage},
    {"colors", MakeColorsPage},
    {"editors", MakeEditorsPage},
    {"pictures", MakePicturesPage},
    {"times", MakeTimesPage},
    {"bars", MakeBarsPage},
    {"help", MakeHelpPage},
    {"shortcuts", MakeShortcutsPage},
    {"trigger_input", MakeTriggerInputPage},
    {"trigger_output", MakeTriggerOutputPage},
    {"calendar", MakeCalendarPage},
    {"date", MakeDatePage},
};
