#pragma once

#include <QWidget>

/// Two fine lines that look etched, between the items of a bar or below a title.
class CCustomSeparator : public QWidget {
    Q_OBJECT

public:
    /// `thickness` is its room across the lines, `margin` what stays free at both ends of them.
    CCustomSeparator(bool horizontalLine, int thickness, int margin, QWidget *parent = nullptr);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    bool horizontalLine;
    int margin;
};
