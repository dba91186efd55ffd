/*
 * Shows a check box for each port that the manager reports, and carries the ticks back to it.
 * Refresh builds the rows from the manager, and Apply hands them back by position, so box i and
 * port i have to mean the same port. After the manager's list has changed, Refresh therefore has
 * to run before Apply.
 */
#include "common/windows/devices/midi_ports_wnd.h"

#include <QBoxLayout>
#include <QCheckBox>
#include <QLabel>
#include <QScrollArea>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"

CMidiPortsWnd::CMidiPortsWnd(const Ports &midiPorts, QWidget *parent)
    : QWidget(parent), ports(midiPorts), titleLabel(new QLabel), head(new QHBoxLayout), area(new QScrollArea) {
    head->addWidget(titleLabel, 1);
    area->setWidgetResizable(true);
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(6);
    column->addLayout(head);
    column->addWidget(area);
    Refresh();
}

void CMidiPortsWnd::Refresh() {
    auto *list = new QWidget;
    auto *rows = new QVBoxLayout(list);
    rows->setContentsMargins(10, 10, 10, 10);
    // The old boxes go with the old list when the area gets the new one, so no pointer to them may
    // stay.
    boxes.clear();
    for (int i = 0; i < ports.count(); ++i) {
        const QString state = ports.isHere(i) ? QString() : QStringLiteral(" (%1)").arg(Translate(Text::Disconnected));
        auto *box = new QCheckBox(ports.name(i) + state);
        box->setChecked(ports.isWanted(i));
        rows->addWidget(box);
        boxes.push_back(box);
    }
    if (boxes.empty()) {
        rows->addWidget(new QLabel(emptyNotice), 0, Qt::AlignCenter);
    } else {
        // Takes the spare height, so that a few rows stay together at the top.
        rows->addStretch();
    }
    area->setWidget(list);  // deletes the one before
}

void CMidiPortsWnd::SetEmptyNotice(const QString &notice) {
    emptyNotice = notice;
    Refresh();
}

void CMidiPortsWnd::SetTitle(const QString &title) {
    titleLabel->setText(title + " :");
}

QStringList CMidiPortsWnd::Apply() {
    QStringList closed;
    for (int i = 0; i < Count(); ++i) {
        // Asked before setOpen, so that a port counts as new by what the manager wanted until now.
        const bool isWanted = boxes[size_t(i)]->isChecked(), isNew = isWanted && !ports.isWanted(i);
        ports.setOpen(i, isWanted);
        if (isNew && !ports.isOpen(i)) {
            closed += ports.name(i);
        }
    }
    return closed;
}

void ApplyMidiPorts(CMidiPortsWnd &inputs, CMidiPortsWnd &outputs) {
    // Both lists are applied before the box appears, so a failing input doesn't hold up the
    // outputs.
    QStringList closed = inputs.Apply();
    closed += outputs.Apply();
    if (!closed.isEmpty()) {
        ShowWarning(&inputs, Translate(Text::Error),
                    Translate(Text::CannotOpenMidiDevices) + "\n- " + closed.join("\n- "));
    }
}
