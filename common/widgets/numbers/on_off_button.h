#pragma once

#include <QPushButton>

/// A large switch. It is checked while it is on; connect to clicked(bool) for what the user does.
class COnOffButton : public QPushButton {
public:
    explicit COnOffButton(bool on, QWidget *parent = nullptr);

protected:
    void paintEvent(QPaintEvent *event) override;
};
