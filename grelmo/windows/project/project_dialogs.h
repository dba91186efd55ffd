#pragma once

#include <QString>

class QWidget;

// The file dialogs for projects. They give an empty path when the user cancels.

QString AskProjectToOpen(QWidget *parent);
/// `name` is proposed, without its suffix, in the folder of `path`, if it has one already.
QString AskProjectToSave(QWidget *parent, const QString &path, const QString &name);
