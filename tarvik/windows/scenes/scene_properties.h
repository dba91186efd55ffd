#pragma once

#include "tarvik/model/scenes/scene.h"
#include "tarvik/windows/pages/editors/property_form.h"

class CColorLabel;
class CPasswordField;

/// The settings of one scene beside its steps. Loops, release list, triggers, sound and display reach the scene at
/// once; the others wait here for Store.
class CSceneProperties : public CPropertyForm {
    Q_OBJECT

public:
    CSceneProperties(CPage &page, CScene &scene);

    bool IsChanged() const;
    void Store();
    /// What has reached the scene already is taken back.
    void Revert();

signals:
    void loopsChanged();

private:
    void BuildName();
    void BuildLoops();
    void BuildModes();
    void BuildDialogs();
    void ChooseLoops(int count);
    void Remember();
    void WriteFields(CScene &target) const;
    bool IsOnPage(const CScene *other) const;

    CPage &page;
    CScene &scene;
    CScene opening;                 // its settings when the editing began, or when they were stored
    QVector<CScene *> jumpTargets;  // behind the modes in the list of jumps
    bool usedDialog = false;        // one that writes into the scene

    QLineEdit *name;
    CPasswordField *password;
    CColorLabel *color;
    CDurationEdit *fadeIn, *fadeOut;
    QComboBox *loops, *jump, *release, *beat;
    QRadioButton *highest;
    QCheckBox *onlyInTab;
};
