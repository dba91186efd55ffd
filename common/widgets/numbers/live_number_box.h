#pragma once

#include "common/widgets/numbers/number_box.h"

/// The number of something that is on the stage. What is typed counts once it is whole: 2 and 25 on the way to 255
/// would be seen. That is at Return, when the field is left, and when a button is pressed that doesn't take the
/// keyboard, or a window closed.
class CLiveNumberBox : public CNumberBox {
    Q_OBJECT

public:
    explicit CLiveNumberBox(QWidget *parent = nullptr);

    /// Reports nothing, and leaves alone what is being typed.
    void ShowValue(int number);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void OnTyped(const QString &text);
    void StopTyping();
    void Enter();

    bool isTyping = false;
    bool isSame = false;  // as the number that was there, which nobody may have set by hand
};
