/*
 * Edits two port numbers that belong to the caller: the fields start from them, and Apply writes
 * them back through the references, so both must outlive the widget.
 */
#include "common/windows/options/links/server_ports.h"

#include <algorithm>

#include "common/network/sp_protocol.h"
#include "common/widgets/form.h"
#include "common/widgets/numbers/number_box.h"

namespace {

QSpinBox *NewPortField(int port, int highestPort) {
    auto *field = new CNumberBox;
    // The range comes before the value, because a spin box cuts values to its range. With a
    // highest port of 9999, a stored 20000 widens the range to 20000.
    field->setRange(1, std::max(highestPort, port));  // a higher one from the settings file stays
    field->setValue(port);
    return field;
}

}  // namespace

CServerPorts::CServerPorts(int &server, int &client, int highestPort)
    : serverPort(server),
      clientPort(client),
      portIn(NewPortField(server, highestPort)),
      portOut(NewPortField(client, highestPort)) {
    QPushButton *defaults = Form::Button(Text::Default);
    connect(defaults, &QPushButton::clicked, this, &CServerPorts::UseDefaults);
    setLayout(Form::Row(
        {nullptr, Form::Label(Text::PortIn), portIn, Form::Label(Text::PortOut), portOut, defaults, nullptr}));
}

// Unlike typed numbers, the defaults are stored at once.
void CServerPorts::UseDefaults() {
    portIn->setValue(kSpServerPort);
    portOut->setValue(kSpClientPort);
    Apply();
}

void CServerPorts::Apply() {
    serverPort = portIn->value();
    clientPort = portOut->value();
}
