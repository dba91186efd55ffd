#pragma once

#include <QSpinBox>

/// A number field that tells when it gets the keyboard, and can stand out among its neighbours. A click selects its
/// number. More may be typed than it holds: its owner carries that into the larger units, or refuses it.
class CFocusSpinBox : public QSpinBox {
    Q_OBJECT

public:
    explicit CFocusSpinBox(QWidget *parent = nullptr);

    bool IsTyping() const { return isTyping; }
    void SetHighlighted(bool on);
    /// Ends the selection of its text.
    void Deselect();

    /// The typed number where it is too large, otherwise 0; until the owner forgets it.
    int Excess() const { return excess; }
    void ForgetExcess() { excess = 0; }
    /// The value before the typing began.
    int ValueBefore() const { return before; }

    void stepBy(int steps) override;

signals:
    void focusChanged();

protected:
    QValidator::State validate(QString &text, int &cursor) const override;
    void fixup(QString &text) const override;
    bool eventFilter(QObject *watched, QEvent *event) override;
    void focusInEvent(QFocusEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    void ShowHighlight();
    int NumberIn(const QString &text) const;

    bool highlighted = false;
    bool isTyping = false;
    int before = 0;
    int excess = 0;
};
