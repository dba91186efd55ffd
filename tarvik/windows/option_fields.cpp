/*
 * Makes the small fields that option dialogs are built from, and runs such a dialog at a
 * remembered place. Each field handles its own press and changes its value only when the editor,
 * colour dialog or file choice reports a result. Triggers and folder are reached by reference from
 * the handlers, so they must outlive the widgets; colour, picture mode and path stay in the
 * widgets until the caller reads them.
 */
#include "tarvik/windows/option_fields.h"

#include <QColorDialog>
#include <QComboBox>
#include <QHBoxLayout>
#include <QLineEdit>

#include "common/base/texts.h"
#include "common/triggers/trigger_set.h"
#include "common/widgets/modal_boxes.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/main_wnd.h"

QPushButton *NewTriggersButton(CTriggerSet &triggers) {
    auto *button = new QPushButton(triggers.GetText());
    button->setAutoDefault(false);
    QObject::connect(button, &QPushButton::pressed, [button, &triggers] {
        if (GetMainWnd().Triggers().EditTrigger(triggers, button->window())) {
            button->setText(triggers.GetText());
        }
    });
    return button;
}

CColorLabel *NewColorField(const QColor &color) {
    auto *field = new CColorLabel(color, true);
    field->setFixedSize(24, 20);
    QObject::connect(field, &CColorLabel::pressed, [field] {
        // A cancelled QColorDialog returns an invalid colour, so the field then keeps the one it
        // had.
        const QColor chosen = QColorDialog::getColor(field->Color(), field->window());
        if (chosen.isValid()) {
            field->SetColor(chosen);
        }
    });
    return field;
}

QComboBox *NewPictureModeBox(int mode) {
    // The order is the meaning of the index: mode 1 shows Adjust. Reordering the rows would change
    // what existing numbers select.
    constexpr std::pair<Text, Icon16> kModes[] = {
        {Text::Stretch, Icon16::Stretch}, {Text::Adjust, Icon16::Adjust}, {Text::Center, Icon16::Center}};
    auto *box = new QComboBox;
    for (const auto &[text, icon] : kModes) {
        box->addItem(CSkinManager::Picture(icon), Translate(text));
    }
    box->setCurrentIndex(mode);
    box->setFixedHeight(22);
    return box;
}

CPicturePathEdit::CPicturePathEdit(const QString &path, const QString &title, QString &folder, QWidget *parent)
    : QWidget(parent), edit(new QLineEdit(path, this)), filter(title + QLatin1String(" (*.jpg *.bmp *.png)")) {
    auto *browse = new QPushButton(QStringLiteral("..."), this);
    browse->setFixedSize(26, 22);
    browse->setAutoDefault(false);
    edit->setMinimumWidth(220);
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(0);
    row->addWidget(browse);
    row->addWidget(edit);
    // The filter is read through `this` at each press, so a later SetFilter still counts, while
    // the title is a copy.
    connect(browse, &QPushButton::pressed, this, [this, title, &folder] {
        const QString file = AskOpenFile(this, title, folder, filter);
        // An empty answer leaves the typed path alone and `chosen` unsent.
        if (!file.isEmpty()) {
            edit->setText(file);
            emit chosen();
        }
    });
}

QString CPicturePathEdit::Path() const {
    return edit->text();
}

void CPicturePathEdit::SetLeastPathWidth(int width) {
    edit->setMinimumWidth(width);
}

void CPicturePathEdit::SetHint(const QString &text) {
    edit->setPlaceholderText(text);
}

bool RunDialogAt(QDialog &dialog, QRect &place) {
    const CModalGuard guard;
    // A default QRect is invalid, so the first run leaves the placing to Qt.
    if (place.isValid()) {
        dialog.setGeometry(place);
    }
    const bool isAccepted = dialog.exec() == QDialog::Accepted;
    // Taken after a cancel too, so a moved dialog comes back where it was left.
    place = dialog.geometry();
    return isAccepted;
}
