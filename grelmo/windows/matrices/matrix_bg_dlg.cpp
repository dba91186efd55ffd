/*
 * Lets the user choose and switch on a picture for one matrix and set its intensity. The handlers
 * write straight into the matrix they hold by reference, so it must outlive the dialog, and then
 * call `changed`: with true after a click on the box, with false after a move of the slider.
 */
#include "grelmo/windows/matrices/matrix_bg_dlg.h"

#include <QCheckBox>
#include <QGridLayout>
#include <QLineEdit>

#include "common/widgets/form.h"
#include "grelmo/effects/matrix.h"
#include "grelmo/widgets/sliders/round_slider.h"
#include "grelmo/windows/patch/parts/patch_controls.h"

CMatrixBgDlg::CMatrixBgDlg(CMatrix &matrix, const std::function<void(bool)> &changed, QWidget *parent)
    : CEntryDlg(Translate(Text::Background), parent) {
    setMinimumWidth(400);
    QCheckBox *shown = Form::CheckBox(Form::CCaption(Text::Picture).WithColon(), matrix.hasBackground);
    QLineEdit *path = Form::Display();
    path->setText(matrix.backgroundFile);
    auto *intensity = new CHorizontalSlider(this);
    intensity->SetValue(qRound(matrix.backgroundAlpha * 100), false);

    auto *grid = new QGridLayout;
    grid->setSpacing(10);
    grid->addWidget(shown, 0, 0);
    grid->addWidget(path, 0, 1);
    Form::AddRow(grid, Text::Intensity, intensity);
    Content().addLayout(grid);
    Content().addSpacing(20);

    // On `clicked`, not `toggled`: the setChecked below would otherwise call this handler again.
    connect(shown, &QCheckBox::clicked, this, [=, &matrix](bool on) {
        static QString folder = "Media";
        if (on && matrix.backgroundFile.isEmpty()) {
            matrix.backgroundFile = AskBackgroundPicture(this, folder);
        }
        // If the user has cancelled the choice of a file, the path is still empty and the box goes
        // off again.
        matrix.hasBackground = on && !matrix.backgroundFile.isEmpty();
        shown->setChecked(matrix.hasBackground);
        path->setText(matrix.backgroundFile);
        changed(true);
    });
    connect(intensity, &CHorizontalSlider::sliderMoved, this, [changed, &matrix](int percent) {
        matrix.backgroundAlpha = float(percent) / 100;
        changed(false);
    });
}
