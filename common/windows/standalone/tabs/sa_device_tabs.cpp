/*
 * Builds the tabs for the current interface around one shared session. Two of them are created
 * ahead of the others and kept as public members, so that a program can reach them; Add takes
 * these and the rest alike, and is open to a program's own tabs.
 */
#include "common/windows/standalone/tabs/sa_device_tabs.h"

#include "common/widgets/form.h"
#include "common/windows/standalone/sa_session.h"
#include "common/windows/standalone/tabs/sa_device_clock_tab.h"
#include "common/windows/standalone/tabs/sa_device_config_tab.h"
#include "common/windows/standalone/tabs/sa_device_ms_tab.h"
#include "common/windows/standalone/tabs/sa_device_options_tab.h"
#include "common/windows/standalone/tabs/sa_device_triggers_tab.h"

CSaDeviceTabs::CSaDeviceTabs(CSaSession &session)
    : optionsTab(new CSaDeviceOptionsTab(session)), rolesTab(new CSaDeviceMSTab(session)) {
    const auto add = [this, &host = session.host](QWidget *tab, Text title, SaPic picture) {
        Add(tab, title, [&host, picture] { return host.Picture(picture); });
    };
    add(new CSaDeviceConfigTab(session), Text::InOutConfig, SaPic::ConfigTab);
    add(new CSaDeviceClockTab(session), Text::Clock, SaPic::ClockTab);
    add(optionsTab, Text::Options, SaPic::OptionsTab);
    add(rolesTab, Text::MasterSlave, SaPic::RolesTab);
    add(new CSaDeviceTriggersTab(session), Text::Triggers, SaPic::ContactTrigger);
}

void CSaDeviceTabs::Add(QWidget *tab, Text title, const std::function<QPixmap()> &picture) {
    // The index is kept for every later change of title or picture, so tabs may only be appended:
    // inserting, moving or removing one would send these to the wrong tab.
    const int index = addTab(tab, QString());
    Form::Follow(this, [=] {
        setTabText(index, Translate(title));
        setTabIcon(index, picture());
    });
}
