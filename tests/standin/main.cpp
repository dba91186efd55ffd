#include <QCommandLineParser>
#include <QCoreApplication>
#include <QTextStream>
#include <stdexcept>

#include "tests/standin/interface_rack.h"
#include "tests/standin/json_device.h"
#include "tests/standin/relay.h"

namespace {

const char kHelp[] =
    "Plays interfaces on the network, to try a desk without any.\n"
    "Each has an address of this machine, counted up from the first. Then type:\n"
    "  show              what each has on its outputs, and what it didn't understand\n"
    "  settings N        what a desk has set in interface N\n"
    "  memory N          its clock, and the stand-alone shows in its memory and on its card\n"
    "  card N BYTES      how much its card holds; 0 pulls it\n"
    "  refuse N 1|0      it refuses new settings, or takes them again\n"
    "  buttons N A B C   the three button bytes of interface N\n"
    "  text N WORD       a text from interface N\n"
    "  input N PORT LEVEL  all channels of an input\n"
    "  dead N | alive N  pull the plug, put it back\n"
    "  restart N MS      a moment without power\n"
    "  move N ADDRESS    it has another address\n"
    "  models            the models that --model takes\n"
    "  quit\n"
    "With --remote it plays a stand-alone device for Sorvane and Quorbel instead, until Return is pressed, and at the\n"
    "same address a relay that knows it: login \"crew\", password \"stage\".";

void Show(CInterfaceRack &rack) {
    QTextStream out(stdout);
    for (int number = 0; number < rack.Count(); ++number) {
        rack.With(number, [&](CWiredInterface &interface) {
            out << number << "  " << interface.settings.Address() << (interface.hasDesk ? "  has a desk" : "") << "\n";
            for (const QByteArray &output : interface.outputs) {
                if (!output.isEmpty()) {
                    out << "   " << output.left(24).toHex(' ') << " ...\n";
                }
            }
            for (const QString &complaint : interface.complaints) {
                out << "   ! " << complaint << "\n";
            }
            interface.complaints.clear();
        });
    }
}

/// False for a line that makes no sense.
bool Obey(CInterfaceRack &rack, const QStringList &words) {
    const QString verb = words.value(0);
    const int number = words.value(1).toInt();
    const auto byte = [&words](int word) { return quint8(words.value(word).toInt()); };
    if (verb == "show") {
        Show(rack);
        return true;
    }
    if (verb == "models") {
        for (const InterfaceModel &model : kInterfaceModels) {
            QTextStream(stdout) << model.name << "\n";
        }
        return true;
    }
    if (words.size() < 2 || number < 0 || number >= rack.Count()) {
        return false;
    }
    if (verb == "dead" || verb == "alive") {
        CableFaults faults;
        faults.isDead = verb == "dead";
        rack.SetFaults(number, faults);
        return true;
    }
    return rack.With(number, [&](CWiredInterface &interface) {
        if (verb == "buttons") {
            interface.SetButtons(byte(2), byte(3), byte(4));
        } else if (verb == "settings") {
            QTextStream(stdout) << interface.settings.Describe().join('\n') << "\n";
        } else if (verb == "memory") {
            QTextStream(stdout) << interface.memory.Describe(CInterfaceRack::NowUs() / 1000).join('\n') << "\n";
        } else if (verb == "card") {
            interface.memory.cardBytes = words.value(2).toInt();
            interface.memory.hasCard = interface.memory.cardBytes > 0;
        } else if (verb == "refuse") {
            interface.refusesSettings = byte(2) != 0;
        } else if (verb == "restart") {
            interface.restartMs = words.value(2).toInt();
            interface.Restart(CInterfaceRack::NowUs());
        } else if (verb == "move") {
            interface.settings.SetAddress(words.value(2));
        } else if (verb == "text") {
            interface.SendText(words.value(2).toLatin1());
        } else if (verb == "input" && byte(2) < interface.outputs.size()) {
            interface.SetInput(byte(2), QByteArray(512, char(byte(3))));
        } else {
            return false;
        }
        return true;
    });
}

void PlayForRemotes(const QString &address, const QString &searchAddress) {
    CJsonDevice device(address, searchAddress);
    RelayState state;
    state.accounts["crew"] = {"stage", {}, {device.State().serial}};
    const CRelay relay(address, state);
    device.RegisterAt(address);
    QTextStream(stdin).readLine();
}

}  // namespace

int main(int argc, char **argv) {
    QCoreApplication application(argc, argv);
    QCommandLineParser parser;
    parser.setApplicationDescription(kHelp);
    parser.addHelpOption();
    parser.addOptions(
        {{"search", "Where desks look for interfaces: the network's broadcast address.", "address", "127.0.0.1"},
         {"first", "Address of the first interface.", "address", "127.0.0.2"},
         {"remote", "A stand-alone device and a relay."},
         {"count", "How many interfaces.", "number", "1"},
         {"model", "What they are.", "name", kInterfaceModels[0].name}});
    parser.process(application);
    try {
        if (parser.isSet("remote")) {
            PlayForRemotes(parser.value("first"), parser.value("search"));
            return 0;
        }
        CInterfaceRack rack(parser.value("search"));
        const quint32 first = QHostAddress(parser.value("first")).toIPv4Address();
        for (int i = 0; i < parser.value("count").toInt(); ++i) {
            const int number = rack.Add(QHostAddress(first + quint32(i)).toString(),
                                        FindInterfaceModel(parser.value("model").toLatin1()));
            rack.With(number, [](CWiredInterface &interface) { interface.keepsFrames = false; });
        }
        Show(rack);
        QTextStream in(stdin);
        QString line;
        while (in.readLineInto(&line) && line != "quit") {
            if (!Obey(rack, line.split(' ', Qt::SkipEmptyParts))) {
                puts(kHelp);
            }
        }
    } catch (const std::runtime_error &error) {
        fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
