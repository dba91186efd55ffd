#pragma once

#include "common/widgets/theme.h"

/// Shows the number of each text in its place, as long as it lives.
class CNumberedTheme : public CTheme {
public:
    CNumberedTheme() { SetTheme(this); }
    ~CNumberedTheme() override { SetTheme(nullptr); }

    QColor Color(Col) const override { return Qt::gray; }
    QPixmap Picture(Pic, int) const override { return {}; }
    int Metric(Met) const override { return 24; }
    QString StyleSheet(Sheet) const override { return {}; }
    QString Text(int number) const override { return QString::number(number); }
};
