#pragma once

#include <QWidget>
#include <optional>

class QLineEdit;
class QPushButton;

/// Sets a password of which only the digest is known. Left empty it keeps the password; its button removes it.
class CPasswordField : public QWidget {
public:
    explicit CPasswordField(bool hasPassword, QWidget *parent = nullptr);

    /// Nothing when the password stays as it is, an empty text when it is to go.
    std::optional<QString> Chosen() const;
    /// Forgets what the user did.
    void Reset(bool hasPassword);

private:
    QLineEdit *field;
    QPushButton *removeButton;
    bool isRemoved = false;
};
