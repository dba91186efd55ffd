#pragma once

#include <QWidget>

#include "grelmo/patch/pixel_profiles.h"

class OLButtonsWnd;
class QComboBox;

/// The ways to a pixel's profile: the two generic ones, those of the folder, any file, and the editor.
class CProfileChooser : public QWidget {
    Q_OBJECT

public:
    explicit CProfileChooser(QWidget *parent);

    void ShowProfile(const CProfile &profile);

signals:
    /// The receiver answers with ShowProfile.
    void chosen(const PixelProfile &profile);

private:
    void FillList();
    void Choose(const QString &path);

    OLButtonsWnd *generics;
    QComboBox *list;
};
