/*
 * Turns nodes and their ports into one line of text for show files and back, and decides which
 * listed node an answer from the network belongs to. A port carries two numbers: its address on
 * the network, by which ports are compared, and the universe of the show that it gets, which a
 * change of the universe count may move. Names go through SetNames, whether they come from a file
 * or from the network, so both kinds compare alike. Nothing here locks; CArtNetManager calls it
 * for its lists under its own lock.
 */
#include "common/network/artnet_node.h"

#include <algorithm>

namespace {

// The node's text is split at the first, then each port's field at the second. A name may
// therefore hold the second, but not the first, which would shift all fields after it.
constexpr QChar kFieldSeparator = '|', kPartSeparator = ';';
constexpr int kFewestUniverses = 4;  // that a user can choose

/// Names come from the network and end in the node's text and in a show file, which can't hold all characters.
QString Storable(QString name) {
    for (QChar &letter : name) {
        if (letter == kFieldSeparator || letter.category() == QChar::Other_Control || letter.unicode() >= 0xFFFE) {
            letter = ' ';
        }
    }
    return name;
}

/// Whether the port was given its universe in place of its own, which the show didn't have. The number may have changed
/// several times since.
bool IsSubstitute(const CArtNetPort &port, int universes) {
    // A universe given by wrapping is address % count for some count, so the count divides the
    // distance and is greater than the universe. Address 20 with universe 4 of 8: the distance 16
    // is divisible by 8, so it was wrapped. With universe 5, neither 6, 7 nor 8 divides 15:
    // somebody chose it.
    const int distance = port.address - port.universe;
    for (int count = std::max(port.universe + 1, std::min(kFewestUniverses, universes)); count <= universes; ++count) {
        if (distance % count == 0) {
            return true;
        }
    }
    return false;
}

}  // namespace

QString ArtNetNibbleText(int number) {
    // One hexadecimal digit follows the fixed "0x0", so 12 gives "0x0C" and 16 would need another
    // digit.
    if (number < 0 || number > 15) {
        return QString();
    }
    return "0x0" + QString::number(number, 16).toUpper();
}

QStringList ArtNetNibbleTexts() {
    QStringList texts;
    for (int number = 0; number <= 15; ++number) {
        texts += ArtNetNibbleText(number);
    }
    return texts;
}

// Sub-net 1 and universe 4 give address 20, which gets universe 4 of 8. The universe is worked out
// from the member `address`, which must stay declared before it.
CArtNetPort::CArtNetPort(int subnet, int universeInSubnet, int universeCount)
    : address(subnet * 16 + universeInSubnet),
      universe(address % std::max(universeCount, 1)),
      universeText(ArtNetNibbleText(universeInSubnet)) {}

CArtNetPort CArtNetPort::FromText(const QString &text) {
    CArtNetPort port;
    const QStringList parts = text.split(kPartSeparator);
    // Another number of parts leaves the default port, and a number that can't be read counts as
    // 0.
    if (parts.size() == 3) {
        port.address = std::clamp(parts[0].toInt(), 0, 0x7FFF);
        port.universe = std::max(parts[1].toInt(), 0);
        port.universeText = parts[2];
    }
    return port;
}

QString CArtNetPort::ToText() const {
    return QString::number(address) + kPartSeparator + QString::number(universe) + kPartSeparator + universeText;
}

CArtNetNode::CArtNetNode(int subnet, const QHostAddress &address, const QString &shortName, const QString &longName,
                         bool isVirtual)
    : isVirtual(isVirtual), subnetText(ArtNetNibbleText(subnet)), address(address) {
    SetNames(shortName, longName);
}

CArtNetNode::CArtNetNode(const QString &text) {
    const QStringList fields = text.split(kFieldSeparator);
    // Five fields and at least one port are needed, so the text of a node without ports also ends
    // here.
    if (fields.size() < 6) {
        *this = CArtNetNode(0, QHostAddress(QStringLiteral("2.0.0.11")), QStringLiteral("Node"),
                            QStringLiteral("Virtual Node"), true);
        ports << CArtNetPort();
        return;
    }
    SetAddress(fields[0]);
    subnetText = fields[1];
    SetNames(fields[2], fields[3]);
    isVirtual = fields[4].toInt() == 1;
    for (int i = 5; i < fields.size(); ++i) {
        ports << CArtNetPort::FromText(fields[i]);
    }
}

// What was heard since the start isn't written: a node read back counts as not heard yet.
QString CArtNetNode::ToText() const {
    QStringList fields = {address.toString(), subnetText, shortName, longName, isVirtual ? "1" : "0"};
    for (const CArtNetPort &port : ports) {
        fields << port.ToText();
    }
    return fields.join(kFieldSeparator);
}

bool CArtNetNode::HasPort(int portAddress) const {
    return std::any_of(ports.begin(), ports.end(),
                       [portAddress](const CArtNetPort &port) { return port.address == portAddress; });
}

bool CArtNetNode::SharesPort(const CArtNetNode &other) const {
    return address == other.address && std::any_of(ports.begin(), ports.end(), [&other](const CArtNetPort &port) {
               return other.HasPort(port.address);
           });
}

bool CArtNetNode::IsTwin(const CArtNetNode &other) const {
    // Universes don't count, as they are the show's and not the node's, nor does the order of the
    // ports. The sizes must be compared first, since this form of is_permutation takes the second
    // list to be as long as the first.
    return isVirtual == other.isVirtual && subnetText == other.subnetText && shortName == other.shortName &&
           longName == other.longName && ports.size() == other.ports.size() &&
           std::is_permutation(ports.begin(), ports.end(), other.ports.begin(),
                               [](const CArtNetPort &a, const CArtNetPort &b) { return a.address == b.address; });
}

void CArtNetNode::TakeUniverses(const CArtNetNode &other) {
    for (CArtNetPort &port : ports) {
        // The first match counts. Given the node itself, ports with one address thus all get the
        // universe of the first: 20 with 4 and 20 with 7 both end at 4.
        const auto known = std::find_if(other.ports.begin(), other.ports.end(),
                                        [&port](const CArtNetPort &its) { return its.address == port.address; });
        port.universe = known != other.ports.end() ? known->universe : port.universe;
    }
}

bool CArtNetNode::SetAddress(const QString &text) {
    const QHostAddress parsed(text);
    if (parsed.protocol() != QAbstractSocket::IPv4Protocol) {
        return false;
    }
    address = parsed;
    return true;
}

void CArtNetNode::SetNames(const QString &newShortName, const QString &newLongName) {
    shortName = Storable(newShortName);
    longName = Storable(newLongName);
}

void CArtNetNode::WrapAnew(int universesBefore, int universesNow) {
    for (CArtNetPort &port : ports) {
        const bool hadOwn = port.address < universesBefore;
        // Below the old count, an untouched port has its own address as universe; above it, a
        // wrapped one.
        if (universesBefore <= 0 || (hadOwn ? port.universe != port.address : !IsSubstitute(port, universesBefore))) {
            continue;  // the user's choice
        }
        // One that shares a universe would be dark in another that isn't its own either.
        if (port.address < universesNow || port.universe >= universesNow) {
            // Address 20 with universe 4 of 8 gets 20 when there are 32 universes, and 0 when
            // there are 4. With 16 it keeps 4, which is why IsSubstitute tries smaller counts too.
            port.universe = port.address % std::max(universesNow, 1);
        }
    }
}
