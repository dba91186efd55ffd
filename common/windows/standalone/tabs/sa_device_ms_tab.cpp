/*
 * Lets the user set the role and the sync mode of the current interface, writing the choices into
 * its CSaConfig or through session.devices. The controls are no source of truth: ShowRoles, handed
 * to session.Follow, derives from the configuration what is offered and what is ticked. The tab's
 * one piece of state is newSlave, which the role list sets and a click on a sync mode clears.
 */
#include "common/windows/standalone/tabs/sa_device_ms_tab.h"

#include "common/windows/standalone/sa_form.h"
#include "common/windows/standalone/sa_session.h"

namespace {

constexpr int kRoleWidth = 160, kGap = 40;

// With no record the answer is yes, so the Ethernet box is not held back for want of an interface.
bool HasEthernetRole(const DeviceRef &record) {
    constexpr int kEthernetType = 15, kControllerType = 18;
    return !record || record->typeCode == kEthernetType || record->typeCode == kControllerType;
}

}  // namespace

CSaDeviceMSTab::CSaDeviceMSTab(CSaSession &edited)
    : grid(new QGridLayout),
      session(edited),
      role(Form::List({"Master", "Slave"})),
      syncs{Form::Radio(Text::Default), Form::Radio(Text::Desynchronized), Form::Radio(Text::Ltp)},
      noRelease(Form::CheckBox(Text::NoRelease)),
      ethernet(Form::CheckBox([] { return QString("Ethernet " + Translate(Text::MasterSlave)); })) {
    role->setMinimumWidth(kRoleWidth);
    grid->addWidget(Form::Label(Text::Mode), 0, 0);
    grid->addWidget(role, 0, 1);
    grid->addWidget(noRelease, 1, 1);
    grid->addWidget(ethernet, 2, 1);
    grid->setColumnMinimumWidth(2, kGap);
    for (size_t i = 0; i < syncs.size(); ++i) {
        syncs[i]->setAutoExclusive(false);  // or they couldn't all be empty
        grid->addWidget(syncs[i], int(i), 3);
        connect(syncs[i], &QRadioButton::clicked, this, [this, i] {
            newSlave = nullptr;
            session.devices.SetSync(CSaDevices::Sync(i));
        });
    }
    grid->addWidget(SaForm::HelpButton(Help::MasterSlave), 1, 4);
    SaForm::Centre(this, grid);

    Form::OnChosen(role, this, [this](int isSlave) {
        // The address only marks which configuration was given a role; ShowRoles compares it and
        // never reads through it.
        newSlave = &session.devices.Config();
        session.devices.SetSlave(isSlave);
    });
    for (const auto &[box, field] :
         {std::pair(noRelease, &CSaConfig::msNoRelease), std::pair(ethernet, &CSaConfig::msActive)}) {
        connect(box, &QCheckBox::clicked, this, [this, field = field](bool on) {
            session.devices.Config().*field = on;
            session.SetModified();
        });
    }
    session.Follow(this, [this] { ShowRoles(); });
}

void CSaDeviceMSTab::ShowRoles() {
    CSaDevices &devices = session.devices;
    CSaConfig &config = devices.Config();
    // The mark lapses as soon as Config() refers to another configuration.
    newSlave = newSlave == &config ? newSlave : nullptr;
    const bool isOffered = devices.HasSettings();
    const bool mayKeepPlaying = config.slave && (config.msDesynchro || config.msLtp || newSlave);
    // Showing also corrects the data: an interface that turns master, for example, loses
    // msNoRelease here, so a setting that is no longer offered can't stay on.
    config.msNoRelease = config.msNoRelease && mayKeepPlaying;

    SaForm::Show(role, isOffered && !config.msLtp, config.slave);
    SaForm::Show(syncs[0], isOffered, !config.msDesynchro && !config.msLtp);
    SaForm::Show(syncs[1], isOffered, config.msDesynchro);
    SaForm::Show(syncs[2], isOffered && session.host.AreaEnds().size() == 1, config.msLtp);
    SaForm::Show(noRelease, isOffered && mayKeepPlaying, config.msNoRelease);
    // A master is offered Ethernet in any sync mode, a slave only with LTP.
    SaForm::Show(ethernet, isOffered && HasEthernetRole(devices.Current()) && (!config.slave || config.msLtp),
                 config.msActive);
}
