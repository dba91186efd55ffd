#pragma once

#include <QWidget>

class QBoxLayout;
class QLabel;
class QVBoxLayout;

/// A framed box with a title, for rows of controls.
class CCustomGroupBox : public QWidget {
    Q_OBJECT

public:
    explicit CCustomGroupBox(const QString &title, QWidget *parent = nullptr);

    void SetTitle(const QString &title);
    /// Below what is there. A centred one stays in the middle of the free height.
    void AddLayout(QBoxLayout *layout, bool centred);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    QLabel *titleLabel;
    QVBoxLayout *contentLayout;
};
