#pragma once

#include <QCheckBox>
#include <QPixmap>
#include <QWidget>

/// Puts a check box into a table cell, a little away from its edge. Takes the check box.
class CTableCheckBox : public QWidget {
public:
    explicit CTableCheckBox(QCheckBox *checkBox, QWidget *parent = nullptr);
    QCheckBox *CheckBox() const { return checkBox; }

private:
    QCheckBox *checkBox;
};

/// A mark in a table cell that every click flips. Each program derives its marks and their pictures.
class CMarkCheckBox : public QWidget {
    Q_OBJECT

public:
    explicit CMarkCheckBox(bool isChecked, QWidget *parent = nullptr) : QWidget(parent), isChecked(isChecked) {}

    bool IsChecked() const { return isChecked; }
    void SetChecked(bool on);  ///< without a signal

signals:
    void checked(bool on);

protected:
    /// 16 x 16, or null for an empty cell.
    virtual QPixmap Mark(bool on) const = 0;

    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    bool isChecked;
};
