#pragma once

#include <QLineEdit>

/// A field for an IPv4 address. It takes digits and points in any state of being typed, so whoever uses its text
/// calls Check first.
class CAddressEdit : public QLineEdit {
public:
    explicit CAddressEdit(const QString &address = {}, QWidget *parent = nullptr);

    /// Whether it holds four numbers up to 255. If not, the user is told and the field gets the keyboard.
    bool Check();
};
