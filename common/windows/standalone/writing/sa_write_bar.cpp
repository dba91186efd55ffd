/*
 * Offers writing the show, erasing the memory and switching the stand-alone mode, and shows how
 * full the memory of the current interface would be. The buttons pass the work on to the writer or
 * to the devices of the session. ShowState, handed to session.Follow, derives every button state
 * and the gauge anew from the session, so nothing about them is stored here.
 */
#include "common/windows/standalone/writing/sa_write_bar.h"

#include <QProgressBar>

#include "common/widgets/modal_boxes.h"
#include "common/windows/standalone/sa_form.h"
#include "common/windows/standalone/sa_session.h"

namespace {

constexpr int kButtonHeight = 48, kWideButton = 110, kGaugeHeight = 32;
constexpr QSize kWidePicture(96, 48), kPicture(32, 32);

QPushButton *NewButton(const SaHost &host, SaPic picture, int width, const QSize &pictureSize) {
    QPushButton *button = SaForm::PictureButton(host, picture, kButtonHeight);
    button->setFlat(false);
    button->setFixedWidth(width);
    button->setIconSize(pictureSize);
    return button;
}

}  // namespace

CSaWriteBar::CSaWriteBar(CSaSession &written, std::vector<SaWriteChoice> offered)
    : writer(new CSaWriter(written, this)),
      session(written),
      choices(std::move(offered)),
      write(NewButton(written.host, SaPic::Write, kWideButton, kWidePicture)),
      reset(NewButton(written.host, SaPic::ResetMemory, kButtonHeight, kPicture)),
      mode(NewButton(written.host, SaPic::ModeOff, kButtonHeight, kPicture)),
      gauge(new QProgressBar) {
    // The current interface is looked up when the folder has been chosen, not when the bar is
    // made. An empty backup folder tells WriteFiles to save no backup.
    writeToFolder = [this](const QString &folder, SaTarget target) {
        writer->WriteFiles({{session.devices.Current(), folder}}, target,
                           target == SaTarget::Card ? folder : QString());
    };
    gauge->setFixedHeight(kGaugeHeight);
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins({});
    if (session.host.traits.isCompact) {
        column->addLayout(Form::Row({write, nullptr, reset, mode}));
        column->addWidget(gauge);
    } else {
        column->addLayout(Form::Row({write, gauge, reset, mode}));
    }
    // A hidden widget normally gives up its place in a layout. This one keeps it, so the buttons
    // stand at the same place whether or not the host fills the memory.
    QSizePolicy keepsRoom = gauge->sizePolicy();
    keepsRoom.setRetainSizeWhenHidden(true);
    gauge->setSizePolicy(keepsRoom);
    gauge->setVisible(session.host.traits.fillsMemory);
    connect(write, &QPushButton::clicked, this, &CSaWriteBar::Write);
    connect(reset, &QPushButton::clicked, this, &CSaWriteBar::ResetMemory);
    connect(mode, &QPushButton::clicked, this, [this] { session.devices.SwitchSaMode(); });
    session.Follow(this, [this] { ShowState(); });
}

void CSaWriteBar::Write() {
    CWriteMemoryDlg dialog(session, choices, this);
    if (!SaForm::Run(dialog)) {
        return;
    }
    const SaWriteChoice choice = dialog.GetChoice();
    if (choice == SaWriteChoice::Config || choice == SaWriteChoice::Memory) {
        writer->WriteDevices(choice == SaWriteChoice::Memory);
    } else if (choice == SaWriteChoice::InternalCard) {
        // Only the choices that need a folder get here, and an empty one, as after a cancelled
        // question, writes nothing. Of these, whatever isn't Card is written as whole frames.
        writer->WriteInternalCards();
    } else if (const QString folder = AskCardFolder(this); !folder.isEmpty()) {
        writeToFolder(folder, choice == SaWriteChoice::Card ? SaTarget::Card : SaTarget::ArtNet);
    }
}

/// All interfaces lose their show, not only the one that is being prepared.
void CSaWriteBar::ResetMemory() {
    const QList<DeviceRef> &all = session.devices.List();
    QStringList lines(Translate(Text::Memory) + " :");
    // Interfaces that aren't open are skipped, but the others keep their row in the full list, so
    // their numbers agree with those in the messages of the writer.
    for (int row = 0; row < all.size(); ++row) {
        if (all[row]->IsOpen()) {
            lines += SaDeviceText(*all[row], row);
        }
    }
    if (AskToRemove(this, lines.join('\n'))) {
        writer->ResetMemory();
    }
}

int CSaWriteBar::PercentUsed() const {
    const DeviceRef &device = session.devices.Current();
    // A size of 0 means that it isn't known yet, and would also divide by zero below.
    if (!device || !device->IsOpen() || device->memorySize == 0) {
        return 0;
    }
    const qint64 used = PlanSaShow(session, device, SaTarget::Memory).MemoryUse(*device);
    // Kept from 1 to 100: 300 of 65536 bytes would round down to 0 but show as 1, and 70000 would
    // give 106 but show as 100.
    return int(std::clamp<qint64>(used * 100 / device->memorySize, 1, 100));
}

void CSaWriteBar::ShowState() {
    const CSaDevices &devices = session.devices;
    const bool isOn = devices.IsSaModeOn();
    write->setEnabled(!session.scenes.InMemory().empty() && !devices.IsReading());
    write->setToolTip(Translate(Text::SaveInMemory));
    reset->setEnabled(devices.IsAnyOpen());
    reset->setToolTip(Translate(Text::ResetMemory));
    // Stays usable while the mode is on, even with no interface open, so that it can still be
    // switched off.
    mode->setEnabled(devices.IsAnyOpen() || isOn);
    mode->setIcon(session.host.Picture(isOn ? SaPic::ModeOn : SaPic::ModeOff));
    mode->setToolTip(Translate(Text::StandAloneMode) + (isOn ? " : ON (5s)" : " : OFF"));
    gauge->setValue(PercentUsed());
}
