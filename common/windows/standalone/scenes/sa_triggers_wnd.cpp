/*
 * Edits how the current scene is triggered: by remote key, external contact or DMX input, along
 * with two options. `Connect` carries the user's choices to the session, and `ShowTriggers` fills
 * the controls again after each change, according to what the devices can do. List indexes count
 * from 0 but some stored values from 1 or -1, so a shift in one of these methods needs its
 * opposite in the other. The controls exist before either layout places them.
 */
#include "common/windows/standalone/scenes/sa_triggers_wnd.h"

#include "common/widgets/frame.h"
#include "common/windows/standalone/sa_form.h"
#include "common/windows/standalone/sa_session.h"

namespace {

constexpr int kRemotes = 15, kHighestByte = 255;
constexpr int kListWidth = 90, kCompactLabel = 160, kMargin = 6;

QStringList RemoteItems() {
    // The empty item for no key makes index and key the same: index 7 reads `07`.
    QStringList items{QString()};
    for (int key = 1; key <= kRemotes; ++key) {
        items += QString::asprintf("%02d", key);
    }
    return items;
}

QLabel *Heading(const Form::CCaption &caption) {
    QLabel *label = Form::Label(caption);
    label->setAlignment(Qt::AlignLeft | Qt::AlignVCenter);
    return label;
}

}  // namespace

CSaTriggersWnd::CSaTriggersWnd(CSaSession &edited)
    : session(edited),
      remote(Form::List(RemoteItems())),
      contact(new QComboBox),
      contactType(Form::List({"On", Translate(Text::OnOff), Translate(Text::AutoRelease), Translate(Text::Restart)})),
      dmxChannel(Form::List(QStringList{QString()} + Form::Numbers(1, kHighestByte))),
      dmxLevel(Form::List(Form::Numbers(1, kHighestByte))),
      restart(Form::CheckBox(Text::RestoreIfPowerOff)),
      noRelease(Form::CheckBox(Text::PlayInPriority)) {
    const std::pair<QWidget *, const char *> names[] = {{remote, "remote"},
                                                        {contact, "contact"},
                                                        {contactType, "contact type"},
                                                        {dmxChannel, "DMX channel"},
                                                        {dmxLevel, "DMX level"}};
    for (const auto &[list, name] : names) {
        list->setObjectName(name);
    }
    session.host.traits.isCompact ? LayOutCompact() : LayOutFull();
    Connect();
    session.Follow(this, [this] { ShowTriggers(); });
}

void CSaTriggersWnd::LayOutFull() {
    for (QComboBox *list : {contact, contactType, dmxChannel, dmxLevel}) {
        list->setMinimumWidth(kListWidth);
    }
    using Rows = std::initializer_list<QLayout *>;
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(kMargin, kMargin, kMargin, kMargin);
    column->setSpacing(kMargin / 2);
    const auto addGroup = [column](Rows rows) {
        for (QLayout *row : rows) {
            column->addLayout(row);
        }
        column->addStretch(1);
    };
    // Together with the stretch after each group, this shares the spare height evenly above,
    // between and below the groups.
    column->addStretch(1);
    addGroup({Form::Row({Heading("RS232"), nullptr, SaForm::HelpButton(Help::SerialCommands, "RS232 Protocol")})});
    addGroup({Form::Row({Heading(Text::Remote), remote})});
    addGroup({Form::Row({Heading(Text::ExternalContacts), nullptr,
                         SaForm::HelpButton(Help::ContactModes, Text::ExternalContacts)}),
              Form::Row({contact, contactType})});
    addGroup({Form::Row({Heading(Text::DmxInChannelLevel)}), Form::Row({dmxChannel, dmxLevel})});
    addGroup({Form::Row({restart, nullptr, SaForm::HelpButton(Help::RestoreAfterPowerOff, Text::RestoreIfPowerOff)}),
              Form::Row({noRelease, nullptr, SaForm::HelpButton(Help::PlayInPriority, Text::PlayInPriority)})});
}

void CSaTriggersWnd::LayOutCompact() {
    // These have no row in this layout, but `Connect` and `ShowTriggers` use them all the same. As
    // children they are deleted with the window, and hidden they don't lie over the grid.
    for (QWidget *unused : std::initializer_list<QWidget *>{contactType, dmxChannel, dmxLevel, restart, noRelease}) {
        unused->setParent(this);
        unused->hide();
    }
    auto *grid = new QGridLayout(this);
    grid->setContentsMargins({});
    Form::AddRow(grid, Text::Remote, remote);
    Form::AddRow(grid, Text::ExternalContacts, contact);
    grid->setColumnMinimumWidth(0, kCompactLabel);
    grid->setColumnStretch(1, 1);
}

void CSaTriggersWnd::Connect() {
    CSaScenes &scenes = session.scenes;
    // Writes one field of the current scene's trigger, named by a pointer to member, and tells the
    // session; without a scene nothing happens. The handlers below hold copies of this lambda. Its
    // reference to `scenes` outlasts this method because it refers to the session's own member.
    const auto set = [this, &scenes](auto field, auto value) {
        if (const SaEntry *scene = scenes.Current()) {
            scene->trigger->*field = value;
            session.SetModified();
        }
    };
    const auto setDmxInput = [this, &scenes](int) {
        // Both lists lead here, so channel and level are passed on together. The channel's index
        // is the channel itself, with 0 for none, but the levels start at 1, so index 0 means
        // level 1.
        scenes.SetDmxInput(dmxChannel->currentIndex(), dmxLevel->currentIndex() + 1);
    };
    Form::OnChosen(remote, this, [&scenes](int key) { scenes.SetRemote(key); });
    // The first item, for no contact, becomes -1, and index 3 becomes contact 2.
    Form::OnChosen(contact, this, [&scenes](int code) { scenes.SetContact(code - 1); });
    // Types are stored from 1: auto release, at index 2, is stored as 3.
    Form::OnChosen(contactType, this, [set](int type) { set(&CSaTimeTrigger::contactType, quint8(type + 1)); });
    Form::OnChosen(dmxChannel, this, setDmxInput);
    Form::OnChosen(dmxLevel, this, setDmxInput);
    // `clicked` isn't sent when code sets the box, so showing a trigger doesn't write it back.
    connect(restart, &QCheckBox::clicked, this, [set](bool on) { set(&CSaTimeTrigger::restart, on); });
    connect(noRelease, &QCheckBox::clicked, this, [set](bool on) { set(&CSaTimeTrigger::noRelease, on); });
}

void CSaTriggersWnd::ShowTriggers() {
    const CSaDevices &devices = session.devices;
    const SaEntry *scene = session.scenes.Current();
    // Without a scene, a default trigger supplies the values, so the lines below need no null
    // check.
    const CSaTimeTrigger trigger = scene ? *scene->trigger : CSaTimeTrigger();
    // This flag and the two below are false without a scene.
    const bool isNewKind = scene && !devices.AreAllOld();
    const bool hasContacts = scene && devices.Has(&CDeviceRecord::hasContacts);
    const bool hasDmxInput = isNewKind && devices.Has(&CDeviceRecord::hasDmxInTrigger);

    // One item more than there are codes, for no contact: 8 codes need 9 items. The list starts
    // out empty, so the first call fills it; later it is refilled only if the number differs. This
    // has to come before an item is selected below.
    if (contact->count() != devices.ContactCodes() + 1) {
        SaForm::Fill(contact, SaForm::ContactItems(devices.ContactCodes()));
    }
    SaForm::Show(remote, scene && devices.Has(&CDeviceRecord::hasRemote), trigger.remote);
    SaForm::Show(contact, hasContacts, trigger.contact + 1);
    SaForm::Show(contactType,
                 isNewKind && hasContacts && devices.Has(&CDeviceRecord::hasContactTypes) && trigger.contact >= 0,
                 trigger.contactType - 1);
    SaForm::Show(dmxChannel, hasDmxInput, trigger.dmxInChannel);
    SaForm::Show(dmxLevel, hasDmxInput, trigger.dmxInLevel - 1);
    // A level has no use without a channel, so it stays disabled while the channel is 0.
    dmxLevel->setEnabled(hasDmxInput && trigger.dmxInChannel != 0);
    SaForm::Show(restart, isNewKind, trigger.restart);
    SaForm::Show(noRelease, isNewKind && devices.Has(&CDeviceRecord::hasPriority), trigger.noRelease);
}

void CSaTriggersWnd::paintEvent(QPaintEvent *) {
    // Only the full layout leaves a margin in which a frame has room.
    if (!session.host.traits.isCompact) {
        QPainter painter(this);
        DrawFrame(painter, rect(), Theme().Color(Col::Frame));
    }
}
