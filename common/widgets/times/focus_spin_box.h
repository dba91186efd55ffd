#pragma once

#include <QSpinBox>

/// A number field that tells when it gets the keyboard, and can stand out among its neighbours.
class CFocusSpinBox : public QSpinBox {
    Q_OBJECT

public:
    explicit CFocusSpinBox(QWidget *parent = nullptr);

    void SetHighlighted(bool on);
    /// Ends the selection of its text.
    void Deselect();

signals:
    void focusChanged();

protected:
    void focusInEvent(QFocusEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    void ShowHighlight();

    bool highlighted = false;
};
