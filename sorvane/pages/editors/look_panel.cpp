#include "sorvane/pages/editors/look_panel.h"

#include <QDir>
#include <QStandardPaths>

#include "common/widgets/modal_boxes.h"
#include "sorvane/pages/controls/basic_controls.h"
#include "sorvane/pages/controls/choice.h"
#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/controls/tool_bar.h"
#include "sorvane/pages/editors/icon_list.h"

namespace sorvane {
namespace {

constexpr std::pair<Icon, const char *> kSets[kIconSets] = {
    {Icon::StageSet, "Stage"},
    {Icon::BuildingSet, "Buildings"},
    {Icon::OutdoorSet, "Outdoors"},
    {Icon::MusicSet, "Music, time and weather"},
    {Icon::ObjectSet, "People and objects"},
    {Icon::ControlSet, "Controls"},
};

}  // namespace

CLookPanel::CLookPanel(QString &pictureFolder, QWidget *parent)
    : QWidget(parent),
      pictureFolder(pictureFolder),
      nameEdit(new CZuLineEdit(tr("Name"), 18, this)),
      pictureSwitch(new CSwitchIconCtrl(ControlSize(), Icon::Camera, tr("Picture file"), this)),
      sets(new CChoice(this)),
      icons(new CIconList(this)) {
    auto *bar = new CToolBar(kIconSets, nullptr, this);
    for (int set = 0; set < kIconSets; ++set) {
        const auto &[icon, name] = kSets[set];
        sets->Add(bar->AddButton(set, icon, name), icon, Green(icon));
    }
    QLayout *nameRow =
        Row({new CIconLabel(Icon::Name, ControlSize(), this), {nameEdit, 1}, pictureSwitch}, Margin() / 2);
    setLayout(Column({nameRow, bar, {icons, 1}}, Margin() * 2 / 3));
    connect(sets, &CChoice::chosen, icons, &CIconList::ShowIconSet);
    connect(icons, &CIconList::selChanged, this, &CLookPanel::edited);
    connect(nameEdit, &QLineEdit::textEdited, this, &CLookPanel::edited);
    connect(pictureSwitch, &CSwitchCtrl::stateChanged, this, &CLookPanel::OnPictureStateChanged);
}

void CLookPanel::Load(const QString &name, const IconRef &icon, const std::optional<QString> &picture) {
    nameEdit->setText(name);
    picturePath = picture.value_or(QString());
    pictureSwitch->setVisible(picture.has_value());
    pictureSwitch->SetState(!picturePath.isEmpty());
    sets->Show(icon.set);
    icons->SetSelection(icon);
}

QString CLookPanel::Name() const {
    return nameEdit->text();
}

IconRef CLookPanel::ChosenIcon() const {
    return icons->Selection();
}

void CLookPanel::OnPictureStateChanged(bool on) {
    picturePath.clear();
    if (!on) {
        return emit edited();
    }
    // Later, so that the switch has heard of the release before the dialog takes the mouse.
    question.Ask([this] { return AskPicture(); }, [this] { emit edited(); });
}

bool CLookPanel::AskPicture() {
    if (!pictureSwitch->State()) {
        return false;  // pressed once more
    }
    if (!QFileInfo::exists(pictureFolder)) {
        pictureFolder = QStandardPaths::standardLocations(QStandardPaths::PicturesLocation).value(0);
    }
    if (!QFileInfo::exists(pictureFolder)) {
        pictureFolder = QDir::homePath();  // the dialog would offer the missing folder as a file to open
    }
    picturePath = AskOpenFile(this, tr("Images"), pictureFolder, tr("Images (*.jpg *.jpeg *.bmp *.png *.tif *.tiff)"));
    pictureSwitch->SetState(!picturePath.isEmpty());
    return true;
}

}  // namespace sorvane
