#pragma once

#include <QMessageBox>
#include <QString>
#include <functional>

// Boxes that wait for the user. A program may have a video window that stays above all others and would hide them: it
// steps aside while a box is open.

/// What the program does before the first box opens and after the last one has closed. Without hooks boxes only show.
void SetModalHooks(std::function<void()> before, std::function<void()> after);

/// Keeps the video window aside as long as it lives; for dialogs of one's own. May be nested.
class CModalGuard {
public:
    CModalGuard();
    ~CModalGuard();
    CModalGuard(const CModalGuard &) = delete;
    CModalGuard &operator=(const CModalGuard &) = delete;
};

void ShowInformation(QWidget *parent, const QString &title, const QString &text);
void ShowWarning(QWidget *parent, const QString &title, const QString &text);
void ShowError(QWidget *parent, const QString &title, const QString &text);

/// For a result that comes when its window may be long gone: shown above whatever is in front, and not waited for.
void PostInformation(const QString &title, const QString &text);
/// For trouble that comes by itself, in the middle of a show: keys and clicks go on to where they went.
void PostWarning(const QString &text);

/// Yes or No; Cancel for Escape and the window's cross, which take back the command that asked.
QMessageBox::StandardButton AskQuestion(QWidget *parent, const QString &title, const QString &text);

/// What a question is about: "Fixture 'Par.3' and 2 others". Without a kind the names alone.
QString NameThings(const QString &kind, const QStringList &names);
/// Yes or No, before something is lost; Return keeps it. Editors that are taken over at the program's end get a Yes.
bool AskBeforeLoss(QWidget *parent, const QString &question);
/// The same before something goes for good, or something else takes its place; `things` says what.
bool AskToRemove(QWidget *parent, const QString &things);
bool AskToReplace(QWidget *parent, const QString &things);

/// A warning with OK and Cancel; true for OK. Return means "Cancel".
bool AskToGoOn(QWidget *parent, const QString &title, const QString &text);
/// Before changes of `thing` are thrown away: Yes, No, or Cancel to take back the command that asked. NoButton when the
/// system ends the program and nobody answers: keep them, and go on.
QMessageBox::StandardButton AskToSave(QWidget *parent, const QString &title, const QString &thing);

/// The typed text; empty when the user cancelled or left nothing.
QString AskText(QWidget *parent, const QString &title, const QString &label, const QString &text = {});

/// Asks for the password that opens `locked`, which may be empty, and says when it is wrong.
bool AskPassword(QWidget *parent, const QString &title, const QString &locked,
                 const std::function<bool(const QString &)> &isRight);

/// The path of a file, or an empty text. A chosen file's folder becomes the folder of the next question.
QString AskOpenFile(QWidget *parent, const QString &title, QString &folder, const QString &filter);

/// The path of a folder, or an empty text.
QString AskFolder(QWidget *parent, const QString &title, const QString &folder);

/// Where to write a file, ending in the suffix ("ol3"), or an empty text. `folder` as above. An existing file is only
/// returned when the user wants to replace it.
QString AskSaveFile(QWidget *parent, const QString &title, QString &folder, const QString &name, const QString &filter,
                    const QString &suffix);
