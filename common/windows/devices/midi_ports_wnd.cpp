#include "common/windows/devices/midi_ports_wnd.h"

#include <QBoxLayout>
#include <QCheckBox>
#include <QLabel>
#include <QScrollArea>

CMidiPortsWnd::CMidiPortsWnd(const Ports &midiPorts, QWidget *parent)
    : QWidget(parent), ports(midiPorts), titleLabel(new QLabel) {
    auto *list = new QWidget;
    auto *rows = new QVBoxLayout(list);
    rows->setContentsMargins(10, 10, 10, 10);
    for (int i = 0; i < ports.count; i++) {
        auto *box = new QCheckBox(ports.name(i));
        box->setChecked(ports.isOpen(i));
        rows->addWidget(box);
        boxes.push_back(box);
    }
    rows->addStretch();
    auto *area = new QScrollArea;
    area->setWidget(list);
    area->setWidgetResizable(true);

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(6);
    column->addWidget(titleLabel);
    column->addWidget(area);
}

void CMidiPortsWnd::SetTitle(const QString &title) {
    titleLabel->setText(title + " :");
}

QStringList CMidiPortsWnd::Apply() {
    QStringList closed;
    for (int i = 0; i < ports.count; i++) {
        const bool isWanted = boxes[size_t(i)]->isChecked();
        ports.setOpen(i, isWanted);
        if (isWanted && !ports.isOpen(i)) {
            closed += ports.name(i);
        }
    }
    return closed;
}
