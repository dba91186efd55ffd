/*
 * Edits a copy of a custom channel, or a new one, and returns the result from GetChannel, so the
 * caller's channel stays as it was. The type decides which half is visible: scenes for types that
 * drive them, otherwise a typed list of channels for one universe at a time. That list lives in
 * the text field and moves into the copy when another universe is chosen or the result is fetched;
 * CanReadChannels checks it before a change of universe and before the dialog is accepted. A new
 * type also resets picture and range.
 */
#include "tarvik/windows/live/commands/add_channel_dlg.h"

#include "common/base/erase_if.h"
#include "common/widgets/form.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/numbers/number_box.h"
#include "common/widgets/pictures/file_pictures.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/app_settings.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/live/commands/scene_targets_wnd.h"
#include "tarvik/windows/option_fields.h"

namespace {

constexpr int kPictureSize = 48, kFieldWidth = 120;
constexpr int kNeutralPercent = 50;
// The place in this array is the number of the type, so the order must match the types of
// CCustomChannel.
constexpr Text kTypeTexts[] = {Text::DirectDmxLevels, Text::DynamicValues, Text::Speed, Text::Dimmer};

QString pictureFolder = QStringLiteral("Media");

CCustomChannel NewChannel() {
    CCustomChannel channel(CCustomChannel::Dmx);
    channel.name = Translate(Text::New);
    return channel;
}

}  // namespace

CAddChannelDlg::CAddChannelDlg(const CCustomChannel *channel, QWidget *parent)
    : CEntryDlg(Translate(Text::Channel), parent),
      edited(channel ? *channel : NewChannel()),
      picture(new QLabel(this)),
      nameEdit(new QLineEdit(edited.name, this)),
      channelsEdit(new QLineEdit(this)),
      swatch(NewColorField(edited.color)),
      minimumBox(new CNumberBox(this)),
      maximumBox(new CNumberBox(this)),
      noOverDimming(Form::CheckBox(Text::NoOverDimming, edited.noOverride)),
      scenes(new CSceneTargetsWnd(edited.scenes, this)) {
    scenes->setMinimumSize(440, 180);
    channelsGroup = Form::Group(Text::Channels, NewChannelsGrid());
    scenesGroup = Form::Group(Text::Scenes, Form::Row({scenes}));
    Content().addLayout(NewLookGrid());
    Content().addLayout(NewTypeGrid());
    Content().addWidget(channelsGroup);
    Content().addWidget(scenesGroup, 1);
    Content().addStretch();

    SetPicture(edited.picture);
    // Sets the limits of both boxes, and has to come before their values: a box clamps a value to
    // the range it has at that moment.
    ShowType();
    minimumBox->setValue(edited.minimum);
    maximumBox->setValue(edited.maximum);
    // The tick changes the highest level, so the range starts anew instead of keeping numbers from
    // the other scale.
    connect(noOverDimming, &QCheckBox::toggled, this, &CAddChannelDlg::ResetRange);
    nameEdit->selectAll();
    nameEdit->setFocus();
}

// --- Name, picture, colour, triggers

QLayout *CAddChannelDlg::NewLookGrid() {
    picture->setFixedSize(kPictureSize, kPictureSize);
    picture->setScaledContents(true);
    swatch->setFixedSize(92, 20);
    auto *defaultColor = new QPushButton(CSkinManager::Picture(Icon16::Tick), {}, this);
    defaultColor->setToolTip(Translate(Text::Default));
    defaultColor->setFlat(true);
    defaultColor->setAutoDefault(false);
    defaultColor->setFixedSize(20, 20);
    connect(defaultColor, &QPushButton::clicked, this,
            [this] { swatch->SetColor(CSkinManager::Color(SkinColor::NewCustomChannel)); });
    QPushButton *browse = Form::Button("...");
    browse->setFixedWidth(40);
    connect(browse, &QPushButton::clicked, this, &CAddChannelDlg::BrowsePicture);
    QPushButton *triggers = NewTriggersButton(edited.triggers);
    triggers->setFixedWidth(kFieldWidth);

    auto *grid = new QGridLayout;
    grid->addWidget(picture, 0, 0, 2, 1);
    grid->addLayout(Form::Row({nameEdit, Form::Label(Text::Color), swatch, defaultColor}), 0, 1);
    grid->addLayout(Form::Row({browse, nullptr, Form::Label(Text::Triggers), triggers}), 1, 1);
    return grid;
}

void CAddChannelDlg::SetPicture(const QString &path) {
    edited.picture = path;
    picture->setPixmap(GetFilePicture(path));
}

void CAddChannelDlg::BrowsePicture() {
    const QString path = AskOpenFile(this, Translate(Text::Images), pictureFolder,
                                     Translate(Text::Images) + QStringLiteral(" (*.jpg *.bmp *.png)"));
    if (!path.isEmpty()) {
        // Forgotten first, so that SetPicture loads the file anew if it has changed since it was
        // last shown. A cancelled dialog returns an empty path and leaves the picture as it is.
        ForgetPicture(path);
        SetPicture(path);
    }
}

// --- Type and range

QLayout *CAddChannelDlg::NewTypeGrid() {
    auto *grid = new QGridLayout;
    for (int type = 0; type < int(std::size(kTypeTexts)); ++type) {
        QRadioButton *radio = Form::Radio(kTypeTexts[type]);
        radio->setChecked(type == edited.type);
        connect(radio, &QRadioButton::clicked, this, [this, type] { OnTypeChosen(type); });
        grid->addWidget(radio, type, 0);
    }
    int row = 0;
    for (const auto &[text, box] : {std::pair(Text::Min, minimumBox), std::pair(Text::Max, maximumBox)}) {
        box->setFixedWidth(kFieldWidth);
        grid->addWidget(Form::Label(text), row, 1);
        grid->addWidget(box, row++, 2);
    }
    grid->addWidget(noOverDimming, row, 2);
    return grid;
}

void CAddChannelDlg::OnTypeChosen(int type) {
    // A fresh channel of the chosen type supplies the defaults. Picture and range are reset even
    // by a click on the type that is already chosen.
    const CCustomChannel plain(type);
    if (std::exchange(edited.type, type) != type) {
        edited.value = plain.value;  // a DMX level of 0 would be a dimmer that puts its scenes out
    }
    SetPicture(plain.picture);
    ResetRange();
}

int CAddChannelDlg::HighestLevel() const {
    // The check box is asked, not edited.noOverride, which doesn't follow the box while the dialog
    // is open. Scenes that may not be raised above their own level end at 50, everything else at
    // the maximum of its type.
    return edited.DrivesScenes() && noOverDimming->isChecked() ? kNeutralPercent : CCustomChannel(edited.type).maximum;
}

void CAddChannelDlg::ShowType() {
    channelsGroup->setVisible(!edited.DrivesScenes());
    scenesGroup->setVisible(edited.DrivesScenes());
    noOverDimming->setVisible(edited.DrivesScenes());
    minimumBox->setRange(0, HighestLevel());
    maximumBox->setRange(0, HighestLevel());
    // With the limit at 50 the maximum is fixed, so only the minimum can be changed.
    maximumBox->setEnabled(HighestLevel() != kNeutralPercent);
    edited.triggers.valueMax = HighestLevel();
}

void CAddChannelDlg::ResetRange() {
    // Comes first, because it widens the limits: after a limit of 50, a higher maximum would be
    // cut to 50.
    ShowType();
    minimumBox->setValue(0);
    // The trigger's value and the box get the same number: the assignment passes it on.
    maximumBox->setValue(edited.triggers.value = HighestLevel());
}

// --- DMX channels

QLayout *CAddChannelDlg::NewChannelsGrid() {
    const int count = GetShow()->UniverseCount();
    QComboBox *universes = Form::List({});
    for (int universe = 1; universe <= count; ++universe) {
        universes->addItem(QStringLiteral("%1 %2").arg(Translate(Text::DmxUniverse)).arg(universe));
    }
    const int first = edited.universes.empty() ? 0 : edited.universes.front().universe;
    // The channel may come from a show with more universes. A first entry for universe 5 in a show
    // of 4 opens universe 0 instead.
    ShowChannels(first >= 0 && first < count ? first : 0);
    universes->setCurrentIndex(shownUniverse);
    Form::OnChosen(universes, this, [this, universes](int universe) {
        if (universe == shownUniverse) {
            return;
        }
        // Unreadable text would be lost with the change, so the list goes back to the universe it
        // belongs to and the text stays for correction.
        if (!CanReadChannels()) {
            universes->setCurrentIndex(shownUniverse);
            return;
        }
        // Must come before ShowChannels, which replaces both the text and shownUniverse, the two
        // things that are stored here.
        StoreChannels();
        ShowChannels(universe);
    });
    QPushButton *help = Form::PictureButton(Pic::Help, 24);
    connect(help, &QPushButton::clicked, this, &CAddChannelDlg::ShowHelp);

    auto *grid = new QGridLayout;
    grid->addWidget(universes, 0, 0, Qt::AlignLeft);
    grid->addWidget(channelsEdit, 1, 0);
    grid->addWidget(help, 1, 1);
    return grid;
}

void CAddChannelDlg::accept() {
    if (QWidget *field = focusWidget()) {
        field->clearFocus();  // a threshold counts when its cell is left
    }
    // For a type that drives scenes the channel list is hidden, so bad text in it must not keep
    // the dialog open.
    if (edited.DrivesScenes() || CanReadChannels()) {
        CEntryDlg::accept();
    }
}

bool CAddChannelDlg::CanReadChannels() {
    QStringList unread;
    // Commas and plus signs both separate. Each element is parsed by itself so that the warning
    // can name the bad ones: "5, x, 9" complains about x. Blank elements are skipped, and an empty
    // field passes.
    for (const QString &element : channelsEdit->text().replace(',', '+').split('+', Qt::SkipEmptyParts)) {
        QVector<int> channels;
        CAppSettings::ParseChannelList(element, channels);
        if (channels.isEmpty() && !element.trimmed().isEmpty()) {
            unread += element.trimmed();
        }
    }
    if (!unread.isEmpty()) {
        ShowWarning(this, Translate(Text::Channels),
                    Translate(Text::BadParameters) + QStringLiteral(": ") + unread.join(QStringLiteral(", ")));
        channelsEdit->setFocus();
        channelsEdit->selectAll();
    }
    return unread.isEmpty();
}

void CAddChannelDlg::StoreChannels() {
    CCustomChannel::Addresses typed{shownUniverse, {}};
    CAppSettings::ParseChannelList(channelsEdit->text(), typed.addresses);
    auto &all = edited.universes;
    const auto found =
        std::find_if(all.begin(), all.end(), [this](const auto &entry) { return entry.universe == shownUniverse; });
    // Replaces the universe's entry or adds one. push_back returns nothing, so the other branch is
    // cast to void to give both the same type.
    found == all.end() ? all.push_back(typed) : void(*found = typed);
    // An emptied field thus removes its universe from the channel.
    EraseIf(all, [](const auto &entry) { return entry.addresses.isEmpty(); });
}

void CAddChannelDlg::ShowChannels(int universe) {
    shownUniverse = universe;
    channelsEdit->clear();
    for (const CCustomChannel::Addresses &entry : edited.universes) {
        if (entry.universe == universe) {
            // The text is rebuilt from the stored numbers, so it can differ from what was typed. A
            // universe without an entry leaves the field empty.
            channelsEdit->setText(CAppSettings::ChannelListToText(entry.addresses));
        }
    }
}

void CAddChannelDlg::ShowHelp() {
    ShowInformation(this, Translate(Text::Help),
                    QStringLiteral("%1 :\n- %2.\n- %3.\n")
                        .arg(Translate(Text::TypeChannelNumbers), Translate(Text::SingleChannelsHint),
                             Translate(Text::ChannelRangeHint)));
}

CCustomChannel CAddChannelDlg::GetChannel() {
    // The list of the universe on show may exist only as text until now, so it is stored before
    // the copy is made.
    StoreChannels();
    CCustomChannel channel = edited;
    channel.name = nameEdit->text();
    channel.color = swatch->Color();
    // Boxes filled in the wrong way round are swapped: 80 and 20 give a range of 20 to 80. This
    // also gives the clamp below the ordered bounds it requires; a value of 100 then becomes 80.
    channel.minimum = std::min(minimumBox->value(), maximumBox->value());
    channel.maximum = std::max(minimumBox->value(), maximumBox->value());
    channel.value = std::clamp(channel.value, channel.minimum, channel.maximum);
    // The box may still be ticked, though hidden, after a change of type, so the tick counts only
    // for types that drive scenes.
    channel.noOverride = channel.DrivesScenes() && noOverDimming->isChecked();
    // The result keeps only the targets its type uses, either scenes or channels. The clearing
    // happens on the copy, so edited still has its channel lists.
    channel.scenes.clear();
    if (channel.DrivesScenes()) {
        channel.universes.clear();
        channel.scenes = scenes->Chosen();
    }
    return channel;
}
