#pragma once

#include <QHostAddress>
#include <QString>
#include <QStringList>
#include <QVector>

/// One port of an Art-Net node and the universe of the show that it gets.
struct CArtNetPort {
    CArtNetPort() = default;
    CArtNetPort(int subnet, int universe, int universeCount);
    static CArtNetPort FromText(const QString &text);
    QString ToText() const;

    int address = 0;   ///< Art-Net port address: net, sub-net and universe in one number
    int universe = 0;  ///< counted from 0
    QString universeText = QStringLiteral("0x00");
};

/// An Art-Net node that levels are sent to: found on the network, or virtual, which means entered by hand.
class CArtNetNode {
public:
    CArtNetNode(int subnet, const QHostAddress &address, const QString &shortName, const QString &longName,
                bool isVirtual);
    /// From the text that show files hold; a text that can't be read gives a virtual node with one port.
    explicit CArtNetNode(const QString &text);

    /// "address|subnet|short name|long name|virtual|port|port..."
    QString ToText() const;
    /// The same node again, which is known by its address, whatever it is called and however it was found. Large nodes
    /// are listed in several pieces with other ports.
    bool SharesPort(const CArtNetNode &other) const;
    bool HasPort(int portAddress) const;
    /// The same but for its address: perhaps the node has moved.
    bool IsTwin(const CArtNetNode &other) const;
    /// Of the ports that both have.
    void TakeUniverses(const CArtNetNode &other);
    /// It has left several polls unanswered.
    bool IsAway() const { return !isVirtual && silentPolls > kPatience; }
    void SetAway() { silentPolls = kPatience + 1; }
    /// It has answered one of the last polls.
    bool IsThere() const { return wasHeard && silentPolls <= 1; }
    /// False when the text is no address; the node then keeps its own.
    bool SetAddress(const QString &text);
    void SetNames(const QString &newShortName, const QString &newLongName);
    /// Ports that still have the universe of their own address, or share one for want of it, follow a new number.
    void WrapAnew(int universesBefore, int universesNow);

    int GetNbPorts() const { return ports.size(); }
    CArtNetPort &GetPort(int index) { return ports[index]; }
    const CArtNetPort &GetPort(int index) const { return ports[index]; }
    const QString &ShortName() const { return shortName; }
    const QString &LongName() const { return longName; }

    bool isVirtual = false;
    QString subnetText;
    QHostAddress address;
    QVector<CArtNetPort> ports;
    bool wasHeard = false;    ///< since it was listed: one from a show file may be elsewhere
    bool isReplaced = false;  ///< another one has answered from its address since
    int silentPolls = 0;
    QHostAddress formerAddress;  ///< before it moved, if it has: from there it may still answer
    int pollsSinceMove = 0;

private:
    static constexpr int kPatience = 3;

    QString shortName, longName;
};

/// "0x00" to "0x0F", empty for other numbers.
QString ArtNetNibbleText(int number);
QStringList ArtNetNibbleTexts();  ///< all sixteen
