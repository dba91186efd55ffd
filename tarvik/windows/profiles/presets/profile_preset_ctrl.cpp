/*
 * Shows one preset as a row and writes what the user changes straight into the presets editor that
 * the list owns. The row holds no copy of the preset: Preset() looks it up by the row's current
 * index at each use, so after a change of order Load() is enough to show the right one. Edits of
 * levels or of the default mark go on to the list's Refresh(), while a typed name is simply
 * stored. The parameter panels are made on demand by LoadParams().
 */
#include "tarvik/windows/profiles/presets/profile_preset_ctrl.h"

#include <QBoxLayout>
#include <QCheckBox>
#include <QLineEdit>
#include <QPainter>
#include <QPushButton>
#include <QRegularExpressionValidator>

#include "common/base/texts.h"
#include "common/widgets/form.h"
#include "common/widgets/frame.h"
#include "tarvik/widgets/colors/preset_swatch.h"
#include "tarvik/widgets/picture_cache.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/profiles/presets/preset_params.h"
#include "tarvik/windows/profiles/presets/profile_presets_wnd.h"

namespace {

// The picture covers 6 to 54 pixels from the left; the fields begin at 4 + 56 = 60, which leaves a
// gap of 6.
constexpr int kPictureLeft = 6, kPictureRoom = 56;
constexpr QSize kLevelSize(34, 17), kDeleteSize(22, 22);

}  // namespace

CProfilePresetCtrl::CProfilePresetCtrl(CProfilePresetsWnd &owner)
    : list(owner),
      nameEdit(new QLineEdit(this)),
      defaultBox(Form::CheckBox(Text::DefaultPreset)),
      endEdit(NewLevelEdit(&CPresetsEditor::SetEnd)),
      defaultEdit(NewLevelEdit(&CPresetsEditor::SetDefaultLevel)),
      startEdit(NewLevelEdit(&CPresetsEditor::SetStart)) {
    nameEdit->setAcceptDrops(false);
    auto *deleteButton = new QPushButton(CSkinManager::Picture(Icon32::Remove), {}, this);
    deleteButton->setFixedSize(kDeleteSize);
    deleteButton->setAutoDefault(false);
    deleteButton->setToolTip(Translate(Text::Remove));

    auto *words = new QVBoxLayout;
    words->setSpacing(0);
    words->addLayout(Form::Row({nameEdit, deleteButton}));
    words->addWidget(defaultBox, 0, Qt::AlignLeft);
    auto *levels = new QVBoxLayout;
    levels->setSpacing(1);
    // From top to bottom the end, the default and the start, in the same direction as the list
    // with its lowest preset at the bottom.
    for (QLineEdit *edit : {endEdit, defaultEdit, startEdit}) {
        levels->addWidget(edit);
    }
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(4 + kPictureRoom, 3, 4, 4);
    row->setSpacing(4);
    row->addLayout(words, 1);
    row->addLayout(levels);

    // textEdited and clicked come from the user alone, not from setText() or setChecked(), so
    // Load() can fill the fields without writing back.
    connect(nameEdit, &QLineEdit::textEdited, this, [this](const QString &name) { Preset().name = name; });
    connect(defaultBox, &QCheckBox::clicked, this, [this](bool on) {
        list.presets.SetDefaultPreset(Index(), on);
        list.Refresh();
    });
    connect(deleteButton, &QPushButton::clicked, this, [this] {
        if (TakesPresses()) {
            list.DeletePreset(Index());
        }
    });
}

// Makes a level field whose number goes to the given setter of the presets editor. The validator
// accepts none to three digits, so an empty field is stored as 0 and the setter can get anything
// up to 999.
QLineEdit *CProfilePresetCtrl::NewLevelEdit(void (CPresetsEditor::*set)(int, int)) {
    auto *edit = new QLineEdit(this);
    edit->setValidator(new QRegularExpressionValidator(QRegularExpression(QStringLiteral("[0-9]{0,3}")), edit));
    edit->setAlignment(Qt::AlignCenter);
    edit->setFixedSize(kLevelSize);
    edit->setAcceptDrops(false);
    connect(edit, &QLineEdit::editingFinished, this, [=] {
        // editingFinished also comes when the focus leaves an untouched field. The flag is cleared
        // by the setText() in Load(), so a number isn't stored twice.
        if (edit->isModified()) {
            (list.presets.*set)(Index(), edit->text().toInt());
            list.Refresh();
        }
    });
    return edit;
}

CProfilePreset &CProfilePresetCtrl::Preset() const {
    return list.presets.At(Index());
}

void CProfilePresetCtrl::Load() {
    const CProfilePreset &preset = Preset();
    // Setting the same text again would throw the cursor to the end while the user is typing in
    // the middle of a name.
    if (nameEdit->text() != preset.name) {
        nameEdit->setText(preset.name);
        nameEdit->setCursorPosition(0);
    }
    defaultBox->setChecked(preset.isDefault);
    for (const auto &[edit, level] :
         {std::pair(endEdit, preset.dmxEnd), {defaultEdit, preset.dmxDefault}, {startEdit, preset.dmxStart}}) {
        edit->setText(QString::number(level));
    }
    LoadParams();
}

void CProfilePresetCtrl::LoadParams() {
    // Takes the pointer by reference, so that it can fill in a panel of the right class the first
    // time one is shown. Later a panel is hidden, not deleted.
    const auto load = [this](auto *&panel, bool applies) {
        const bool isShown = applies && list.ShowsParams();
        if (isShown && !panel) {
            panel = new std::remove_reference_t<decltype(*panel)>(list.presets.Profile(), this);
            layout()->addWidget(panel);
        }
        if (panel) {
            panel->setVisible(isShown);
            // A hidden panel is given no preset, so it doesn't hold on to one that may be removed.
            panel->SetPreset(isShown ? &Preset() : nullptr);
        }
    };
    load(goboParams, CGoboParamsWnd::AppliesTo(Preset()));
    load(params, C3DParamsWnd::AppliesTo(Preset()));
}

void CProfilePresetCtrl::paintEvent(QPaintEvent *) {
    const CProfilePreset &preset = Preset();
    const QColor frame = CSkinManager::Color(SkinColor::Frame);
    const QRect face = rect().adjusted(0, 0, 0, -1);
    // In a row 61 pixels high the face has 60, and the picture starts at (60 - 48) / 2 = 6, as far
    // from the top as from the left.
    const QRect box(kPictureLeft, (face.height() - kPictureSize) / 2, kPictureSize, kPictureSize);
    QPainter painter(this);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.fillRect(
        face, CSkinManager::Color(list.Selection().contains(Index()) ? SkinColor::ButtonBottom : SkinColor::ButtonTop));
    if (preset.type == PresetType::Color) {
        DrawColorPreset(painter, box, frame, 1, preset.colors, true);
    } else if (preset.type == PresetType::HalfColor) {
        DrawColorPreset(painter, box, frame, preset.effectType, preset.colors, true);
    } else {
        painter.drawPixmap(box, GetPresetPixmap(preset, kPictureSize));
        DrawFrame(painter, face, frame);
    }
}
