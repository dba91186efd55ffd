#pragma once

#include <QWidget>

#include "sorvane/pages/controls/long_press.h"
#include "sorvane/pages/controls/pictures.h"

namespace sorvane {

/// A picture that acts when it is touched. One that can be edited acts when it is let go, unless it was held.
class CButton : public QWidget {
    Q_OBJECT

public:
    /// Square unless the caller gives it another size. The name is its tool tip.
    CButton(Icon icon, int size, const QString &name, QWidget *parent);

    void SetPixmap(const QPixmap &pixmap);
    void SetIcon(Icon icon) { SetPixmap(Picture(icon)); }
    void SetIconSize(int size);
    /// Shown while the button is held.
    void SetHeldIcon(Icon icon) { heldPicture = Picture(icon); }
    /// Shows another icon for half a second.
    void Flash(Icon icon);
    /// The chosen one of several lies on a patch of its own.
    void SetChosen(bool chosen);
    /// Makes it a tile, with the name below the icon.
    void ShowName();
    void EnableEditButton();

signals:
    void pressed();
    void editButton();

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private:
    void SetHeld(bool held);

    QPixmap picture, heldPicture, flashPicture;
    int iconSize;
    bool isHeld = false, isChosen = false, showsName = false, isEditable = false;
    QTimer flash;
    CLongPress longPress{*this};
};

}  // namespace sorvane
