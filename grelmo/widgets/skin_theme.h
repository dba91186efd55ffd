#pragma once

#include <QPointer>
#include <QWidget>

#include "common/widgets/theme.h"

/// The mapper's skin for the widgets that all programs share. CSkinManager::Load makes it the theme.
class CSkinTheme : public CTheme {
public:
    QColor Color(Col role) const override;
    QPixmap Picture(Pic role, int size) const override;
    int Metric(Met role) const override;
    QString StyleSheet(Sheet role) const override;
    void ReturnFocus() override;

    QPointer<QWidget> mainWindow;  // takes the keyboard back
};

CSkinTheme &GetSkinTheme();
