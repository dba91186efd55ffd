#pragma once

#include <QWidget>

/// Shows a duration in large digits: minutes, seconds and hundredths.
class CTimeWidget : public QWidget {
    Q_OBJECT

public:
    explicit CTimeWidget(int ms, QWidget *parent = nullptr);
    explicit CTimeWidget(const QString &text, QWidget *parent = nullptr);

    void SetTime(int ms);
    void SetText(const QString &text);
    QString Text() const { return text; }

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    QString text;
};
