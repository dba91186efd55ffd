#pragma once

#include <QMessageBox>

/// The box behind the functions of modal_boxes.h. It has the suite's signs, and leaving it is no answer: Qt's own would
/// take Escape for "No".
class CMessageBox : public QMessageBox {
public:
    CMessageBox(Icon kind, const QString &title, const QString &text, StandardButtons buttons, QWidget *parent);

    /// The button that was pressed, or Cancel, also when the program has started alone and nobody answers. NoButton
    /// when nobody answers while the system ends the program: it has to end without losing anything.
    StandardButton Run();

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void closeEvent(QCloseEvent *event) override;

private:
    void LetTextScroll();
};
