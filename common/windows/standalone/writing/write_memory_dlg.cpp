/*
 * Builds a dialog with one row per offered destination for a show, and picks the folder to propose
 * for a card. The rows are enabled by what the current interface can do, and the first suitable
 * one is preselected. Whether the interface has a card is asked of the interface itself, and the
 * answer enables that row later. The number of a choice ties everything together: it selects text
 * and picture, is the button's id and becomes the result.
 */
#include "common/windows/standalone/writing/write_memory_dlg.h"

#include <QButtonGroup>
#include <QDir>
#include <QStorageInfo>

#include "common/base/nth.h"
#include "common/devices/standalone/sa_commands.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/standalone/sa_form.h"
#include "common/windows/standalone/sa_session.h"

namespace {

// Indexed by SaWriteChoice, so the order must follow the enum. The last two entries are equal, and
// NameOf tells them apart.
constexpr Text kChoiceTexts[] = {Text::UpdateSaConfig, Text::SaveInMemory, Text::SaveOnInternalSdCard,
                                 Text::SaveOnExternalSdCard, Text::SaveOnExternalSdCard};
// No type code is in both lists, so one interface never has both Config and InternalCard enabled.
constexpr int kConfigOnlyTypes[] = {12, 13, 14, 16, 17};
constexpr int kCardTypes[] = {15, 18};
constexpr int kSpacing = 20;

QString NameOf(SaWriteChoice choice) {
    // Both write to an external card.
    const QLatin1String kind(choice == SaWriteChoice::ArtNet ? " (ArtNet)" : "");
    return Translate(kChoiceTexts[int(choice)]) + kind;
}

template <size_t count>
bool IsOneOf(const CDeviceRecord &record, const int (&types)[count]) {
    return std::find(std::begin(types), std::end(types), record.typeCode) != std::end(types);
}

// Card and ArtNet fall to the default and stay possible without an interface. The null test in
// isThere comes first, which makes it fine to dereference the device afterwards.
bool IsPossible(SaWriteChoice choice, const CSaDevices &devices) {
    const DeviceRef &device = devices.Current();
    const bool isThere = device && !device->isVirtual;
    switch (choice) {
        case SaWriteChoice::Config:
            return isThere && devices.allowsConfigOnly && IsOneOf(*device, kConfigOnlyTypes);
        case SaWriteChoice::Memory:
            return isThere;
        case SaWriteChoice::InternalCard:
            return false;  // until the interface has said that it has one
        default:
            return true;
    }
}

// Takes the first writable volume below either mount folder, otherwise the home folder.
QString ProposedFolder() {
    for (const QStorageInfo &volume : QStorageInfo::mountedVolumes()) {
        const QString root = volume.rootPath();
        if ((root.startsWith(QLatin1String("/media/")) || root.startsWith(QLatin1String("/run/media/"))) &&
            QFileInfo(root).isWritable()) {
            return root;
        }
    }
    return QDir::homePath();
}

}  // namespace

bool TakesCardThroughLink(const CDeviceRecord &record) {
    return IsOneOf(record, kCardTypes);
}

QString AskCardFolder(QWidget *parent) {
    return AskFolder(parent, Translate(Text::SelectCard), ProposedFolder());
}

CWriteMemoryDlg::CWriteMemoryDlg(CSaSession &session, const std::vector<SaWriteChoice> &choices, QWidget *parent)
    : QDialog(parent, Qt::Tool), radios(new QButtonGroup(this)) {
    setWindowTitle(Translate(Text::SaveInMemory));
    auto *rows = new QVBoxLayout;
    rows->setContentsMargins(kSpacing, kSpacing / 2, kSpacing, kSpacing / 2);
    rows->setSpacing(kSpacing);
    for (const SaWriteChoice choice : choices) {
        auto *row = new QWidget(this);  // is enabled as a whole, so that the picture shows it too
        auto *picture = new QLabel;
        picture->setPixmap(session.host.Picture(Nth(SaPic::WriteConfig, int(choice))));
        QRadioButton *radio = Form::Radio([choice] { return NameOf(choice); });
        // The id is the enum value, which lets GetChoice cast it back.
        radios->addButton(radio, int(choice));
        auto *line = new QHBoxLayout(row);
        line->setContentsMargins(0, 0, 0, 0);
        line->setSpacing(kSpacing);
        line->addWidget(picture);
        line->addWidget(radio, 1);
        row->setEnabled(IsPossible(choice, session.devices));
        // With Config, Memory and Card offered, a real interface gets Memory checked, and no
        // interface gets Card. Config is never proposed, and InternalCard can't be, as its row is
        // still disabled here.
        if (row->isEnabled() && choice != SaWriteChoice::Config && !radios->checkedButton()) {
            radio->setChecked(true);
        }
        rows->addWidget(row);
    }
    auto *column = new QVBoxLayout(this);
    column->addLayout(rows);
    column->addWidget(SaForm::OkCancel(this));
    column->setSizeConstraint(QLayout::SetFixedSize);
    if (QAbstractButton *proposed = radios->checkedButton()) {
        proposed->setFocus();  // Return takes what the eye sees
    }

    const DeviceRef &device = session.devices.Current();
    QAbstractButton *internalCard = radios->button(int(SaWriteChoice::InternalCard));
    // The button is null when InternalCard wasn't among the choices.
    if (internalCard && device && TakesCardThroughLink(*device)) {
        const auto look = [model = SaModel(*device)](CDeviceLink &link) { return HasSdCard(link, model); };
        // The button's parent is the row, so the picture is enabled with it. The checked choice
        // stays as it is.
        session.devices.Ask(device, look, this,
                            [internalCard](bool hasCard) { internalCard->parentWidget()->setEnabled(hasCard); });
    }
}

SaWriteChoice CWriteMemoryDlg::GetChoice() const {
    return SaWriteChoice(radios->checkedId());
}
