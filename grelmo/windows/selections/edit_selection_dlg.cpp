/*
 * Fills the dialog's controls from a saved selection and writes their values back when the user
 * accepts, so name, colour, size and name display stay as they were if the dialog is left
 * otherwise. The selection is held by reference and has to outlive the dialog.
 */
#include "grelmo/windows/selections/edit_selection_dlg.h"

#include <QBoxLayout>
#include <QCheckBox>
#include <QLineEdit>

#include "common/widgets/form.h"
#include "grelmo/effects/matrix_selection.h"
#include "grelmo/widgets/colors/color_swatches.h"
#include "grelmo/windows/panels/editor_parts.h"

namespace {

constexpr int kMargin = 10, kSpacing = 20;

}  // namespace

CEditSelectionDlg::CEditSelectionDlg(CMatrixSelection &selection, QWidget *parent)
    : CEntryDlg(selection.name, parent),
      edited(selection),
      name(new QLineEdit(selection.name)),
      color(new CColorButton(selection.color)),
      buttonSize(new CSizeButton(selection.button.size)),
      showsName(Form::CheckBox(Text::DisplayInfo, selection.showName)) {
    connect(color, &QPushButton::clicked, this, [this] { color->ChooseColor(CSkinManager::Color(SkinColor::Hover)); });
    connect(buttonSize, &QPushButton::clicked, buttonSize, &CSizeButton::ShowSizeMenu);
    Content().setContentsMargins(kMargin, kMargin, kMargin, 0);
    Content().setSpacing(kSpacing);
    Content().addLayout(NewNameRow(name, {color, buttonSize, new CTriggerButton(selection.triggers)}));
    Content().addWidget(showsName);
}

bool CEditSelectionDlg::IsChanged() const {
    // The left tuple copies the values, as the getters return temporaries that std::tie couldn't
    // bind to. These are the same four values that accept stores, so a new control belongs in both
    // places.
    return std::tuple(name->text(), color->Color(), buttonSize->sizeCode, showsName->isChecked()) !=
           std::tie(edited.name, edited.color, edited.button.size, edited.showName);
}

void CEditSelectionDlg::accept() {
    edited.name = name->text();
    edited.color = color->Color();
    edited.button.size = buttonSize->sizeCode;
    edited.showName = showsName->isChecked();
    CEntryDlg::accept();
}
