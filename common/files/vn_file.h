#pragma once

#include <QByteArray>
#include <QColor>
#include <QDate>
#include <QRect>
#include <QString>
#include <QStringList>
#include <QTime>
#include <QVector3D>
#include <QVector>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "common/files/xml/element_tree.h"

/// How a file of the suite stores its XML text. The suffix decides how it is written, and the content how it is read.
enum ShowFileKind {
    kShiftedFile = 1,      ///< ".vns", ".vnp": every byte shifted by a constant
    kHexadecimalFile = 2,  ///< ".ol1", ".olp": hexadecimal digits
    kPackedFile = 3,       ///< all others: packed, or the plain text when it begins with "<VNFile"
};
ShowFileKind GetShowFileKind(const QString &path);

/// The XML container of every show, project, trigger, effect and profile file: a tree of elements, a cursor on one of
/// them (the current element) and typed access to its attributes. Element and attribute names are case-sensitive.
///
/// Derived classes add ElementRef members for the elements that they come back to. The object isn't bound to a thread
/// and can be moved into a worker that saves it.
class CVNFile {
public:
    /// `version` is what NewDocument writes: "2.0" for the desk, "2.1" for the mapper.
    explicit CVNFile(const QString &version);

    // --- The document

    /// Empties the document and makes the root "VNFile" the current element.
    void NewDocument();
    /// The same with the root "Patch3D", version 1.0: the patch for the 3D view.
    void NewPatch3DDocument();

    /// On success the cursor is on the root. On failure the result is false, `error` holds a message for the user and
    /// the object keeps the document that it had.
    bool Load(const QString &path, QString *error = nullptr);
    /// Reads only as far as the start of the first element `last`, its attributes included; what follows is neither
    /// unpacked nor checked. A file without such an element is read whole. For lists of many files: a profile's
    /// properties stand before its "VNModes".
    bool LoadStart(const QString &path, std::string_view last, QString *error = nullptr);
    /// The same as Load for an XML text in memory.
    bool LoadXml(const QByteArray &xml, QString *error = nullptr);

    /// Replaces the file only when everything could be written. `compress` matters for kPackedFile alone.
    bool Save(const QString &path, bool compress, QString *error = nullptr) const;
    /// The document as UTF-8 text, one element a line, with so many spaces for each level.
    QByteArray GetXml(int indentation) const;

    /// The root's "Version"; empty when it has none.
    QString DocumentVersion() const;
    /// True for documents of version 1.0, whose data blocks are stored in another way (ReadData knows).
    bool IsOldForm() const;

    // --- The cursor

    /// Goes to the child `name` number `index` (other names don't count; -1 is the first, an empty name matches all),
    /// or for ".." to the parent. False, and the cursor stays, when there is none. Loops that count the index up, as
    /// ForEachElement does, take time in proportion to the list.
    bool SelectElement(std::string_view name, int index = -1);
    /// Goes to the next sibling with the same name as the current element.
    bool SelectNext();

    ElementRef CurrentElement() const { return current; }
    ElementRef RootElement() const { return tree.Root(); }
    /// Goes to an element that the caller remembered; false, and the cursor stays, for the empty one.
    bool GoTo(ElementRef element);
    /// The name of the current element.
    QString ElementName() const;

    void MarkElement() { marked = current; }
    bool SelectMarkedElement() { return GoTo(marked); }

    /// Adds `name` as the last child of `parent`, or of the root for the empty one, and goes there.
    ElementRef AddElement(ElementRef parent, std::string_view name);
    /// The same below the current element.
    ElementRef AddElement(std::string_view name) { return AddElement(current, name); }

    // --- Attributes of the current element
    // Writers set or replace. Readers return whether the attribute is there, and leave the target alone when it isn't.
    // A text that is no number, or one that the type can't hold, reads as 0.

    bool HasAttribute(std::string_view name) const;

    void WriteString(std::string_view name, const QString &value);
    bool ReadString(std::string_view name, QString &value) const;

    /// The path of a picture, a sound or a video, at the place where it is now (FindMediaFile). What isn't found keeps
    /// its path: its disk may come back. `isUsed`: then the user is told of it.
    bool ReadMediaPath(std::string_view name, QString &path, bool isUsed = true);
    QString LocateMedia(const QString &path, bool isUsed = true);
    /// For the user: which files that were read with these two are missing. Empty when all are there. GUI thread.
    QString MissingMediaNotice() const;

    void WriteBool(std::string_view name, bool value);
    bool ReadBool(std::string_view name, bool &value) const;

    /// Reading keeps the low 8 bits of a greater number.
    void WriteByte(std::string_view name, quint8 value);
    bool ReadByte(std::string_view name, quint8 &value) const;

    void WriteInt(std::string_view name, int value);
    bool ReadInt(std::string_view name, int &value) const;

    void WriteInt16(std::string_view name, qint16 value);
    bool ReadInt16(std::string_view name, qint16 &value) const;

    void WriteUInt16(std::string_view name, quint16 value);
    bool ReadUInt16(std::string_view name, quint16 &value) const;

    /// Opaque colours. A stored "r|g|b" with a part above 255 reads as the invalid colour.
    void WriteColor(std::string_view name, const QColor &value);
    bool ReadColor(std::string_view name, QColor &value) const;

    /// False also when the text doesn't hold four numbers, or huge ones.
    void WriteRect(std::string_view name, const QRect &value);
    bool ReadRect(std::string_view name, QRect &value) const;

    /// Stored in whole hundredths. False also when the text doesn't hold three numbers.
    void WritePoint3D(std::string_view name, const QVector3D &value);
    bool ReadPoint3D(std::string_view name, QVector3D &value) const;

    /// Four or six bytes, such as the colours of a fixture. Reading fills `count` bytes, with 0 where the file has
    /// fewer, and all with 0 when it holds neither four nor six.
    void WriteByteValues(std::string_view name, const quint8 *values, int count);
    bool ReadByteValues(std::string_view name, quint8 *values, int count) const;

    /// "4|-1|12"
    void WriteIntList(std::string_view name, const QVector<int> &list);
    bool ReadIntList(std::string_view name, QVector<int> &list) const;

    /// Three digits a byte: "001255"
    void WriteDecimalBytes(std::string_view name, const QByteArray &bytes);
    bool ReadDecimalBytes(std::string_view name, QByteArray &bytes) const;

    /// "0110". Flags beyond the stored text stay as they are; a longer text ends at `count`.
    void WriteFlags(std::string_view name, const quint8 *flags, int count);
    bool ReadFlags(std::string_view name, quint8 *flags, int count) const;
    void WriteFlags(std::string_view name, const QVector<bool> &flags);
    bool ReadFlags(std::string_view name, QVector<bool> &flags) const;

    /// Packed data in hexadecimal digits; in the old form raw. Unreadable data reads as empty.
    void WriteData(std::string_view name, const QByteArray &data);
    /// For what takes its time: `make` is called by Save and GetXml, on their thread, or by MakeLateData before them,
    /// which calls `breathe` after each.
    void WriteData(std::string_view name, std::function<QByteArray()> make);
    void MakeLateData(const std::function<void()> &breathe) const;
    bool ReadData(std::string_view name, QByteArray &data) const;
    /// The same for a text that the caller took out of an attribute or put together itself.
    QByteArray TextToData(const QString &text) const;

    // --- Small groups of elements that several files share

    /// "VNTrigger" below the current element. WriteDate and WriteTime add their element to it and come back to it.
    void AddTriggerElement();
    void WriteDate(std::string_view name, const QDate &date);
    void WriteTime(std::string_view name, const QTime &time);
    /// Read the child `name` of the current element; false, with the target unchanged, when there is none or it holds
    /// no valid date or time. The cursor stays.
    bool ReadDate(std::string_view name, QDate &date);
    bool ReadTime(std::string_view name, QTime &time);

    /// "VNArtNodes" below the current element, then one "VNArtNode" in it for each text.
    void AddArtNodesElement(int count);
    void AddArtNodeElement(const QString &text);

    /// "VNPanTiltPositions" below the current element, in it "VNPanTiltPos", in that "VNPanTiltFixt".
    void AddPanTiltPositionsElement(int count);
    void AddPanTiltPosElement();
    void AddPanTiltFixtElement(int id);

    void AddMatrixElement(int sizeX, int sizeY);

private:
    struct LateData {
        ElementRef element;
        std::string name;
        std::function<QByteArray()> make;
    };

    void StartDocument(std::string_view root, const QString &rootVersion);
    bool Parse(const QByteArray &xml, std::string_view last, qint64 room, QString *error);
    QByteArray UnpackData(const QByteArray &packed) const;
    template <typename Take>
    bool ReadText(std::string_view name, Take take) const;
    template <typename Number>
    bool ReadNumber(std::string_view name, Number &value) const;
    void WriteNumber(std::string_view name, qint64 value);
    void WriteText(std::string_view name, const QByteArray &text);

    QString version;
    QString folder;  ///< of the file that was loaded; empty for a text in memory
    QStringList missingMedia;
    CElementTree tree;
    mutable std::vector<LateData> lateData;
    mutable qint64 dataBytes = 0;                             ///< of the blocks that were written, unpacked
    mutable qint64 roomForData = CElementTree::kLongestText;  ///< what the blocks that are read may still unpack to
    ElementRef current;
    ElementRef marked;
    ElementRef trigger;
    ElementRef artNodes;
    ElementRef panTiltPositions;
    ElementRef panTiltPosition;
};

/// Calls read() on each child `name` of the current element. It leaves the cursor where it found it.
template <class Read>
void ForEachElement(CVNFile &file, std::string_view name, const Read &read) {
    for (int i = 0; file.SelectElement(name, i); ++i) {
        read();
        file.SelectElement("..");
    }
}

/// Packs or unpacks a file into a new one beside it, "name_cp.suffix" or "name_ucp.suffix".
bool CompressFile(const QString &path);
bool UncompressFile(const QString &path);
