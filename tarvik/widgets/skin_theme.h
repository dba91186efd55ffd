#pragma once

#include "common/widgets/theme.h"

/// The desk's skin for the widgets that all programs share; SetTheme(&GetSkinTheme()) at start-up.
class CSkinTheme : public CTheme {
    Q_OBJECT

public:
    QColor Color(Col role) const override;
    QPixmap Picture(Pic role, int size) const override;
    int Metric(Met role) const override;
    QString StyleSheet(Sheet role) const override;
    void ReturnFocus() override;

    /// The desk's main window, which takes the keyboard back.
    void SetMainWindow(QWidget *window);

private:
    QWidget *mainWindow = nullptr;
};

CSkinTheme &GetSkinTheme();
