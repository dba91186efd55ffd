#pragma once

#include <QAbstractButton>
#include <QBasicTimer>
#include <QDialog>

/// Turns a model round, while it is on screen. Its picture is a strip of square frames.
class C3DViewer : public QAbstractButton {
public:
    explicit C3DViewer(QWidget *parent);

    void SetPicture(const QString &path);

protected:
    void paintEvent(QPaintEvent *event) override;
    void timerEvent(QTimerEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private:
    QString picturePath;
    int frame = 0;
    QBasicTimer timer;
};

/// Shows the models of a folder; a click on one accepts.
class C3DBrowser : public QDialog {
public:
    /// The folder starts at that of the program.
    C3DBrowser(const QString &folder, QWidget *parent);

    int Count() const { return count; }
    QString GetSelectedName() const { return selected; }

private:
    int count = 0;
    QString selected;
};
