/*
 * Shows a scene's sound and button settings in two groups and writes them back when the dialog is
 * accepted. The constructor fills the controls from the scene and ties the two path fields to
 * their check boxes. Edits then stay in the controls until accept copies them into the scene,
 * refreshes the button's picture and closes through the base class. The scene is held by
 * reference, so it has to outlive the dialog.
 */
#include "tarvik/windows/scenes/scene_media_dlg.h"

#include "common/widgets/form.h"
#include "common/widgets/pictures/file_pictures.h"
#include "tarvik/model/scenes/scene.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/option_fields.h"
#include "tarvik/windows/pages/editors/button_size_box.h"

namespace {

constexpr int kPictureMargin = 10;

// Where the last file was chosen.
QString soundFolder, pictureFolder;

// Puts the icon left of the rows. The stretches above and below keep the rows centred when the
// group is taller than they are.
QGroupBox *NewGroup(Text title, Icon64 icon, std::initializer_list<QHBoxLayout *> rows) {
    auto *picture = new QLabel;
    picture->setPixmap(CSkinManager::Picture(icon));
    picture->setContentsMargins(kPictureMargin, 0, kPictureMargin, 0);
    auto *column = new QVBoxLayout;
    column->addStretch();
    for (QHBoxLayout *row : rows) {
        column->addLayout(row);
    }
    column->addStretch();
    QHBoxLayout *content = Form::Row({picture});
    content->addLayout(column, 1);
    return Form::Group(title, content);
}

}  // namespace

CSceneMediaDlg::CSceneMediaDlg(CScene &scene, QWidget *parent)
    : CEntryDlg(Translate(Text::Sound) + QLatin1String(" / ") + Translate(Text::Display), parent),
      scene(scene),
      playSound(Form::CheckBox(Text::Play, scene.playSound)),
      displayInfo(Form::CheckBox(Text::DisplayInfo, scene.button.displayInfos)),
      defaultPicture(Form::CheckBox(Text::DefaultPicture, scene.button.defaultPicture)),
      sound(new CPicturePathEdit(scene.soundFile, Translate(Text::Sound), soundFolder, this)),
      picture(new CPicturePathEdit(scene.button.picture, Translate(Text::Images), pictureFolder, this)),
      buttonSize(new CButtonSizeBox(scene.button.size)) {
    sound->SetFilter(Translate(Text::SoundFiles) + QStringLiteral(" (*.mp3 *.wav *.wma *.cda *.ogg *.aac *.flac)"));
    // Set by hand first, because toggled reports later changes and not the state that the check
    // box starts with.
    sound->setEnabled(scene.playSound);
    picture->setDisabled(scene.button.defaultPicture);
    connect(playSound, &QCheckBox::toggled, sound, &QWidget::setEnabled);
    connect(defaultPicture, &QCheckBox::toggled, picture, &QWidget::setDisabled);

    Content().addWidget(NewGroup(Text::Sound, Icon64::Sound, {Form::Row({playSound}), Form::Row({sound})}));
    Content().addWidget(NewGroup(Text::Display, Icon64::Display,
                                 {Form::Row({displayInfo}), Form::Row({defaultPicture}), Form::Row({picture}),
                                  Form::Row({Form::Label(Text::Size), buttonSize, nullptr})}));
    Content().addStretch();
}

// The paths are stored even while their fields are disabled, so a scene whose sound is switched
// off keeps its file.
void CSceneMediaDlg::accept() {
    scene.playSound = playSound->isChecked();
    scene.soundFile = sound->Path();
    scene.button.displayInfos = displayInfo->isChecked();
    scene.button.defaultPicture = defaultPicture->isChecked();
    scene.button.picture = picture->Path();
    scene.button.size = buttonSize->Size();
    // Comes after the default flag, the path and the size, so that it finds the new values.
    scene.button.UpdatePicture();
    ForgetPicture(scene.button.picture);
    CEntryDlg::accept();
}
