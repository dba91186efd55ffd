#pragma once

#include <QWidget>

/// What the colours of the DMX levels mean.
class CCaptionWnd : public QWidget {
    Q_OBJECT

public:
    explicit CCaptionWnd(QWidget *parent = nullptr);

protected:
    void paintEvent(QPaintEvent *event) override;
};
