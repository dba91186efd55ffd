#pragma once

#include <QDialog>

class QLabel;
class QMovie;

/// Tells how far a firmware update is, and shows what the user has to do with the cable. It stays open until its owner
/// closes it, since the interface must not be left alone meanwhile.
class CFirmwareWnd : public QDialog {
    Q_OBJECT

public:
    explicit CFirmwareWnd(QWidget *parent = nullptr);

    void SetText(const QString &text);
    /// Something to do, in bold above its animation.
    void SetMessage(const QString &animationFile, const QString &text);
    /// It is done: only the text again.
    void SetFinished();

    void reject() override {}

private:
    void ShowBold(bool bold);

    QLabel *message;
    QLabel *animation;
    QMovie *movie;
};
