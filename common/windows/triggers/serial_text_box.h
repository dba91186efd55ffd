#pragma once

#include <QGroupBox>

class QLineEdit;

/// Edits the text that fires a trigger set through a serial port, or that it sends.
class CSerialTextBox : public QGroupBox {
    Q_OBJECT

public:
    explicit CSerialTextBox(const QString &text);

    QLineEdit *text;
};
