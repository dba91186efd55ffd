/*
 * Shows the serial line settings and the usable ports in widgets that are filled from the manager
 * when the box is built. The manager stays as it is until Apply writes the values back, notes
 * which ports ought to open, and restarts the manager only if something differs. The outcome of
 * opening comes by a signal, so a one-time listener waits for it and names the ports that stayed
 * closed.
 */
#include "common/windows/options/links/serial_box.h"

#include <QApplication>
#include <QScrollArea>

#include "common/serial/rs232_manager.h"
#include "common/widgets/modal_boxes.h"

namespace {

constexpr int kListHeight = 100;
constexpr int kPortsInRow = 4;

// The number itself is the item's data, so Take gets back exactly what was shown. For a stored
// value that isn't offered, such as 14400 baud, findData gives -1 and the list starts without a
// choice.
QComboBox *NumberList(std::initializer_list<int> numbers, int current) {
    auto *list = new QComboBox;
    for (const int number : numbers) {
        list->addItem(QString::number(number), number);
    }
    list->setCurrentIndex(list->findData(current));
    return list;
}

QComboBox *WordList(const QStringList &words, int current) {
    auto *list = new QComboBox;
    for (const QString &word : words) {
        // The count before the insertion is the item's position, so the data run 0, 1, 2: a
        // stopBits setting of 1 shows as "1.5".
        list->addItem(word, list->count());
    }
    list->setCurrentIndex(current);
    return list;
}

/// True when the value changed. One that the list doesn't offer stays until the user chooses another.
bool Take(const QComboBox *list, int &value) {
    const int chosen = list->currentIndex() < 0 ? value : list->currentData().toInt();
    // exchange returns the former value, so one step both stores the choice and tells whether it
    // differs.
    return std::exchange(value, chosen) != chosen;
}

QString PortName(int number) {
    return QStringLiteral("COM%1 (%2)").arg(number).arg(SerialDeviceName(number));
}

void ReportClosedPorts(CRS232Manager &serial, const QVector<int> &expected) {
    // The manager owns the listener, and the slot uses nothing of the box, so the answer may come
    // when the box is gone.
    auto *listener = new QObject(&serial);
    QObject::connect(&serial, &CRS232Manager::portsChanged, listener, [&serial, expected, listener] {
        // deleteLater acts only once control is back in the event loop; without the disconnect,
        // another portsChanged before that would report twice.
        serial.disconnect(listener);
        listener->deleteLater();
        QString closed;
        for (const Rs232Port &port : serial.ports) {
            if (port.enabled && !port.open && expected.contains(port.number)) {
                closed += QStringLiteral("\n- ") + PortName(port.number);
            }
        }
        if (!closed.isEmpty()) {
            PostInformation(Translate(Text::Error), Translate(Text::CannotOpenSerialPorts) + closed);
        }
    });
}

}  // namespace

// The reference is declared before the lists in the class, so it is bound by the time they read
// their current values through it.
CSerialBox::CSerialBox(CRS232Manager &manager)
    : serial(manager),
      baudRates(NumberList(
          {50, 110, 134, 150, 200, 300, 600, 1200, 1800, 2400, 4800, 9600, 19200, 38400, 57600, 115200, 230400},
          serial.settings.baud)),
      dataSizes(NumberList({4, 5, 6, 7, 8}, serial.settings.dataBits)),
      parities(WordList({Translate(Text::None), Translate(Text::Odd), Translate(Text::Even), "Mark", "Space"},
                        serial.settings.parity)),
      stopBits(WordList({"1", "1.5", "2"}, serial.settings.stopBits)) {
    auto *lines = new QGridLayout;
    Form::AddRow(lines, Text::BaudRate, baudRates);
    Form::AddRow(lines, Text::DataSize, dataSizes);
    lines->addWidget(Form::Label(Text::Parity), 0, 2);
    lines->addWidget(parities, 0, 3);
    lines->addWidget(Form::Label(Text::StopBits), 1, 2);
    lines->addWidget(stopBits, 1, 3);
    QHBoxLayout *centred = Form::Row({nullptr, nullptr});
    centred->insertLayout(1, lines);

    auto *column = new QVBoxLayout;
    column->addLayout(centred);
    if (serial.ports.isEmpty()) {
        column->addWidget(new QLabel(Translate(Text::NoComPorts)), 0, Qt::AlignCenter);
    } else {
        column->addWidget(new QLabel(Translate(Text::AvailableComPorts) + " :"), 0, Qt::AlignCenter);
        column->addWidget(NewPortList());
    }
    Form::MakeGroup(this, "RS232", column);
}

QWidget *CSerialBox::NewPortList() {
    auto *list = new QWidget;
    auto *grid = new QGridLayout(list);
    grid->setAlignment(Qt::AlignTop);
    for (const Rs232Port &port : serial.ports) {
        // The size before the insertion is the place in the grid: the fifth port has place 4 and
        // goes to row 1, column 0.
        const int place = int(portBoxes.size());
        portBoxes.push_back(Form::CheckBox(PortName(port.number), port.enabled));
        grid->addWidget(portBoxes.back(), place / kPortsInRow, place % kPortsInRow);
    }
    auto *area = new QScrollArea;
    area->setWidget(list);
    area->setWidgetResizable(true);
    area->setFixedHeight(kListHeight);
    return area;
}

void CSerialBox::Apply() {
    SerialSettings &settings = serial.settings;
    bool isChanged = Take(baudRates, settings.baud);
    // The operator |= evaluates its right side even if isChanged is already true; with || the
    // settings after the first change wouldn't be stored.
    isChanged |= Take(dataSizes, settings.dataBits);
    isChanged |= Take(parities, settings.parity);
    isChanged |= Take(stopBits, settings.stopBits);

    // Many computers list sockets that they don't have: only those count that worked, or that the user asks for now.
    QVector<int> expected;
    // The boxes date from the constructor, while the manager's list may have another length by
    // now; the smaller count keeps the index valid in both.
    for (int i = 0; i < std::min(int(portBoxes.size()), serial.ports.size()); ++i) {
        Rs232Port &port = serial.ports[i];
        const bool isWanted = portBoxes[size_t(i)]->isChecked();
        // This has to be read before the exchange below overwrites enabled. A port that was
        // enabled but not open, and stays ticked, isn't expected and causes no message.
        if (isWanted && (port.open || !port.enabled)) {
            expected += port.number;
        }
        isChanged |= std::exchange(port.enabled, isWanted) != isWanted;
    }
    if (isChanged) {
        // The listener must be connected before Start, or a portsChanged sent during that call
        // would be missed.
        ReportClosedPorts(serial, expected);
        serial.Start();
    }
}
