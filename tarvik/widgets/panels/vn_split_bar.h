#pragma once

#include <QWidget>

/// The bar between panes of the main window. Its arrow asks to change how they are arranged.
class CVNSplitBar : public QWidget {
    Q_OBJECT

public:
    explicit CVNSplitBar(QWidget *parent = nullptr);

    /// Upright beside a pane, as at first, or lying above one.
    void SetVertical(bool on);

signals:
    void vnSplitPressed(bool vertical);

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    void ShowTip();
    /// The middle of the bar.
    QRect ArrowRect() const;

    bool vertical = true;
};
