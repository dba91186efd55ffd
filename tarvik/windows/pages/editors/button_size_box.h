#pragma once

#include <QComboBox>

/// The 25 sizes of a button, from "1x1" to "5x5".
class CButtonSizeBox : public QComboBox {
public:
    /// As GridButton::size; an unknown one shows the first.
    explicit CButtonSizeBox(int size);
    int Size() const { return currentData().toInt(); }
};
