#pragma once

#include <QWidget>
#include <functional>

#include "common/profiles/profile.h"
#include "common/widgets/form.h"
#include "tarvik/windows/profiles/look/3d_models.h"

class C3DViewer;
class CProfileHost;
class QGridLayout;

/// How the visualiser draws a fixture of the profile. The controls that it shows depend on the model.
class C3DTab : public QWidget {
public:
    C3DTab(CProfileHost &host, QWidget *parent);

    void Load();

private:
    using Number = int ProfileProperties::*;
    using Loader = std::function<void(const CProfile &, const ModelSettings &)>;

    /// Shown for models that have any of the settings.
    QWidget *ShownFor(int settings, QWidget *widget);
    void AddRow(int settings, const Form::CCaption &caption, std::initializer_list<QWidget *> controls);
    void AddBeamRows();
    void AddBeamNumberRow();
    void AddSizeRows();
    void AddMovementRows();

    // Controls that stand for one value of the profile.
    void Store(Number number, int value);
    QWidget *NewSlider(Number number, int minimum, int maximum, const std::function<void(int)> &preview);
    QWidget *NewSpinBox(Number number, int minimum, int maximum);
    QWidget *NewTimeEdit(Number number);
    QWidget *NewNumberList(Number number, std::vector<int> ModelSettings::*choices);

    void ChooseModel();

    CProfileHost &host;
    QGridLayout *grid;
    C3DViewer *viewer;
    std::vector<Loader> loaders;
    bool isLoading = false;
};
