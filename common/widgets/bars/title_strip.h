#pragma once

#include <QWidget>

/// A caption above a list, a table or a panel.
class CTitleWnd : public QWidget {
    Q_OBJECT

public:
    explicit CTitleWnd(const QString &title, QWidget *parent = nullptr);

    void SetTitle(const QString &newTitle);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    QString title;
};
