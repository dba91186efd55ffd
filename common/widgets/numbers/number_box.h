#pragma once

#include <QSpinBox>
#include <optional>

/// A number field that takes a number beyond its range while it is typed, and then holds the nearest one that fits.
/// Qt's own refuses the last digit alone, and keeps a number that nobody meant.
class CNumberBox : public QSpinBox {
    Q_OBJECT

public:
    using QSpinBox::QSpinBox;

protected:
    QValidator::State validate(QString &text, int &cursor) const override;
    void fixup(QString &text) const override;

private:
    std::optional<int> NumberIn(const QString &text) const;
};
