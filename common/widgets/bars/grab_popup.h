#pragma once

#include <QDialog>

/// A frameless window beside the control that opened it. A press outside only closes it: nothing below the mouse is
/// pressed, so the button that opened it doesn't open it again. Escape closes it too; other keys that it has no use for
/// belong to the show.
class CGrabPopup : public QDialog {
    Q_OBJECT

public:
    explicit CGrabPopup(QWidget *parent);

    /// `place` is on the screen.
    void ShowAt(const QRect &place);

signals:
    /// It has vanished, whoever closed it.
    void closed();

protected:
    void hideEvent(QHideEvent *event) override;
};
