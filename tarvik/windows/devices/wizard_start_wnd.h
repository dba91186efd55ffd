#pragma once

#include <QWidget>

#include "tarvik/widgets/skin_pictures.h"

class CSwitchCtrl;
class QGridLayout;
class QLabel;

/// The wizard's first page: which kinds of interfaces to search for, and the language.
class CWizardStartWnd : public QWidget {
    Q_OBJECT

public:
    explicit CWizardStartWnd(QWidget *parent = nullptr);

protected:
    void mousePressEvent(QMouseEvent *event) override;

private:
    void AddChoice(QGridLayout *grid, Icon96 picture, const QString &name, bool &choice);
    void OnLanguageChanged(int language);
    void UpdateFlag(int language);

    QLabel *flag;
};
