#pragma once

#include <QPushButton>

#include "grelmo/widgets/skin_manager.h"

class QMenu;

/// A flat button of its picture's size that leaves the keyboard where it is.
class CIconButton : public QPushButton {
public:
    explicit CIconButton(SkinPicture picture, QWidget *parent = nullptr);
    void SetSkinPixmap(SkinPicture picture) { setIcon(CSkinManager::Picture(picture)); }
    /// It can be checked, and then has the ground of what is chosen.
    void MakeChoice();
};

/// A large one in a dark frame.
class CPushButton : public CIconButton {
public:
    explicit CPushButton(SkinPicture picture, QWidget *parent = nullptr);

protected:
    void paintEvent(QPaintEvent *event) override;
};

/// Adds "1x1" to "5x5"; sizes are those of a GridButton.
void FillSizeMenu(QMenu &menu, int current, const std::function<void(int size)> &choose);

/// Keeps the size of a button of a panel.
class CSizeButton : public CIconButton {
public:
    explicit CSizeButton(int size, QWidget *parent = nullptr)
        : CIconButton(Icon32::ButtonSize, parent), sizeCode(size) {}
    /// Returns when the user has chosen.
    void ShowSizeMenu();

    int sizeCode;
};

/// Keeps the picture of a button of a panel: the default one, or a file.
class CPictureButton : public CIconButton {
public:
    CPictureButton(bool defaultPicture, const QString &file, QWidget *parent = nullptr)
        : CIconButton(Icon32::Picture, parent), defaultPicture(defaultPicture), file(file) {}
    /// Returns when the user has chosen.
    void ShowPictureMenu();

    bool defaultPicture;
    QString file;

private:
    void BrowseFile();
};

/// Asks the system for its keyboard on the screen.
class CKeyBoardButton : public CIconButton {
public:
    explicit CKeyBoardButton(bool large, QWidget *parent = nullptr);
};

/// A switch whose picture is green while it is on. Without a picture it shows its text.
class CMatrixCheckBox : public QAbstractButton {
    Q_OBJECT

public:
    CMatrixCheckBox(const QPixmap &picture, const QString &text, QWidget *parent = nullptr);

    void SetChecked(bool on) { setChecked(on); }
    void SetPixmap(const QPixmap &newPicture);
    void SetToolTip(const QString &text);

signals:
    /// By the user.
    void checked(bool on);

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    QPixmap picture;
};
