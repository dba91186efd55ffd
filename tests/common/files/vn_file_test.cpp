/*
 * CVNFile holds an XML document and a cursor on one of its elements. Selecting or adding an
 * element moves the cursor, and the typed read and write functions work on the attributes of the
 * element it stands on. Save and Load choose the storage form by the file name, and a failed Load
 * keeps the document there was. The tests compare documents by their XML text, check reading
 * against Qt's own XML classes, and feed it damaged, huge and deeply nested input.
 */
#include "common/files/vn_file.h"

#include <gtest/gtest.h>

#include <QDomDocument>
#include <QFile>
#include <QTemporaryDir>
#include <QTextCodec>

namespace {

// Has the characters that XML must escape, line ends that a reader would otherwise turn into
// blanks, a character beyond 16 bits, and an &amp; that must not be decoded twice.
const QString kText = QStringLiteral("<a & \"b\" 'c'>\tdrei\nzeilen\r Süßes 灯 😀 &amp; 100%");

QByteArray Content(const QString &path) {
    QFile file(path);
    // An unreadable file thus differs from an empty one.
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray("missing");
}

void WriteContent(const QString &path, const QByteArray &content) {
    // The file is closed when the function returns, so what was written is there for the next
    // reader.
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(content);
}

/// A small show: pages with steps, in which texts have all that a user can type.
CVNFile SomeDocument() {
    CVNFile file(QStringLiteral("2.0"));
    file.NewDocument();
    for (int page = 0; page < 3; ++page) {
        const ElementRef pageElement = file.AddElement(file.RootElement(), "VNPage");
        // AddElement has put the cursor on the new page, so the name goes there.
        file.WriteString("VNName", kText);
        for (int step = 0; step < 4; ++step) {
            // The parent is named because the cursor stands on the previous step, which would
            // otherwise be the place to add to.
            file.AddElement(pageElement, "VNStep");
            file.WriteInt("VNTime", page * 10 + step);
        }
    }
    return file;
}

QByteArray Xml(const CVNFile &file) {
    return file.GetXml(1);
}

CVNFile Read(const QByteArray &xml) {
    CVNFile file(QStringLiteral("2.0"));
    QString error;
    // A failure is noted, but the test goes on with the file as it is.
    EXPECT_TRUE(file.LoadXml(xml, &error)) << error.toStdString();
    return file;
}

}  // namespace

TEST(VNFile, IsReadBackFromEveryStorageForm) {
    struct Case {
        const char *name;
        bool compress;
        ShowFileKind kind;
        // Turns the stored bytes back into XML without the help of CVNFile.
        QByteArray (*xmlOf)(const QByteArray &);
    };
    const auto unpack = [](const QByteArray &stored) { return qUncompress(stored); };
    const auto plain = [](const QByteArray &stored) { return stored; };
    const auto hexadecimal = [](const QByteArray &stored) { return QByteArray::fromHex(stored); };
    const auto shifted = [](const QByteArray &stored) {
        QByteArray xml = stored;
        for (char &byte : xml) {
            // XML begins with '<', so the first stored byte tells the shift: were it '=', each
            // byte would be one too high. It is taken from the stored bytes because the copy
            // changes in the first round.
            byte = char(byte - (stored[0] - '<'));
        }
        return xml;
    };
    // Case does not matter in a suffix, and the last one counts, so show.ol1.bak is an ordinary
    // packed file. The wish to compress has no effect on the hexadecimal and shifted forms.
    const Case cases[] = {
        {"show.ol3", true, kPackedFile, unpack},           {"show.ol3", false, kPackedFile, plain},
        {"noSuffix", false, kPackedFile, plain},           {"show.ol1.bak", true, kPackedFile, unpack},
        {"SHOW.OL1", true, kHexadecimalFile, hexadecimal}, {"show.olp", false, kHexadecimalFile, hexadecimal},
        {"show.vns", true, kShiftedFile, shifted},         {"show.VNP", false, kShiftedFile, shifted},
    };
    const QTemporaryDir folder;
    const QByteArray xml = Xml(SomeDocument());
    for (const Case &c : cases) {
        const QString path = folder.filePath(QLatin1String(c.name));
        EXPECT_EQ(GetShowFileKind(path), c.kind) << c.name;
        ASSERT_TRUE(SomeDocument().Save(path, c.compress)) << c.name;
        EXPECT_EQ(c.xmlOf(Content(path)), xml) << c.name;

        CVNFile loaded(QStringLiteral("2.1"));
        ASSERT_TRUE(loaded.Load(path)) << c.name;
        EXPECT_EQ(Xml(loaded), xml) << c.name;
        // The version comes from the file and not from the 2.1 given to the object.
        EXPECT_EQ(loaded.DocumentVersion(), QStringLiteral("2.0"));
        QString text;
        ASSERT_TRUE(loaded.SelectElement("VNPage", 2) && loaded.ReadString("VNName", text));
        EXPECT_EQ(text, kText);
    }
}

TEST(VNFile, WritesAndReadsWhatAnotherXmlLibraryDoes) {
    const QByteArray xml = Xml(SomeDocument());
    QDomDocument other;
    QString error;
    ASSERT_TRUE(other.setContent(xml, true, &error)) << error.toStdString();
    EXPECT_EQ(other.documentElement().childNodes().size(), 3);
    EXPECT_EQ(other.documentElement().lastChildElement().attribute("VNName"), kText);

    // The text as the other library writes it must lead to the same document.
    EXPECT_EQ(Xml(Read(other.toByteArray(1))), xml);
    for (const char *const encoding : {"UTF-8", "UTF-16LE", "UTF-16BE"}) {
        // The byte order mark goes through the codec as well, and so becomes the bytes that
        // announce each encoding.
        const QString text = QChar(QChar::ByteOrderMark) + QString::fromUtf8(xml);
        EXPECT_EQ(Xml(Read(QTextCodec::codecForName(encoding)->fromUnicode(text))), xml) << encoding;
    }
    // In this encoding 0xfc is ü and 0x80 is the euro sign. Single quotes and blanks around the
    // equals sign are allowed too.
    EXPECT_EQ(Xml(Read("<?xml version='1.0' encoding = 'windows-1252'?><VNFile a='\xfc\x80'/>")),
              "<VNFile a=\"ü€\"/>\n");
}

TEST(VNFile, PassesOverWhatItDoesNotKnow) {
    CVNFile file = Read(
        "<!-- first --><VNFile Version='1.7'>text &amp; more<![CDATA[ <x> ]]><?go on?>"
        "<New:Thing a = '1'\n\tb=\"x&#x41;&#66;\n\r\ny\" /><!-- <VNPage> --><VNPage VNNew='5'></VNPage ></VNFile>\n");
    // Version 1.7 is not the old form; a later test shows that 1.0 is.
    EXPECT_FALSE(file.IsOldForm());
    QString text;
    ASSERT_TRUE(file.SelectElement("New:Thing") && file.ReadString("b", text));
    // The character references give A and B. The line feed becomes one blank, and the pair of
    // return and line feed after it a single one.
    EXPECT_EQ(text, "xAB  y");
    // A search looks among the children of the cursor, so it has to go up before the next sibling
    // can be found by name. The empty page then has no page inside.
    ASSERT_TRUE(file.SelectElement("..") && file.SelectElement("VNPage"));
    EXPECT_FALSE(file.SelectElement("VNPage"));
}

TEST(VNFile, RefusesBadFilesAndKeepsItsDocument) {
    const QByteArray xml = Xml(SomeDocument());
    QByteArray damaged = qCompress(xml);
    // One flipped bit in the middle is enough for unpacking to fail.
    damaged[damaged.size() / 2] = char(damaged[damaged.size() / 2] ^ 0x10);
    // The message has to match just at its start. Columns count from 1: in the case with &a; the
    // second line has a blank, the tag and the opening quote before the ampersand, which is
    // therefore at 8.
    const struct {
        QByteArray content;
        const char *message;
    } cases[] = {
        {"", "Parse error at line 1, column 1:\n"},
        {"\n" + xml, "Parse error at line 1, column 1:\n"},
        {damaged, "Parse error at line 1, column 1:\n"},
        {qCompress(xml).left(50), "Parse error"},
        {qCompress("<Patch3D/>"), "Bad file format."},
        {qCompress("<!DOCTYPE x [<!ENTITY a 'b'>]>\n<VNFile/>"), "Parse error at line 1, column 1:\n"},
        {"<VNFile>\n <a b='&a;'/></VNFile>", "Parse error at line 2, column 8:\n"},
        {"<VNFile><a></b></VNFile>", "Parse error"},
        {"<VNFile><a b='1' c></a></VNFile>", "Parse error"},
        {"<VNFile><a b='1'c='2'/></VNFile>", "Parse error"},
        {"<VNFile/><VNFile/>", "Parse error"},
        {"<VNFile/>more", "Parse error"},
        {"<VNFile></VNFileX>", "Parse error"},
        {"<VNFile a='1' b='2' a='3'/>", "Parse error"},
        {"<VNFile a='\xfc'/>", "Parse error at line 1, column 12:\n"},
        {"<VNFile a='\xc3'/>", "Parse error"},
        {QByteArray("<VNFile/>\0<", 11), "Parse error"},
        {"<VNFile>" + QByteArray("<a>").repeated(2'000'000) + QByteArray("</a>").repeated(2'000'000) + "</VNFile>",
         "Parse error"},
        {"<VNFile a='<'/>", "Parse error"},
        {"<VNFile a='&#0;'/>", "Parse error"},
        {"<VNFile a='&#xffffffffff;'/>", "Parse error"},
    };
    const QTemporaryDir folder;
    const QString path = folder.filePath(QStringLiteral("show.ol3"));
    // One object goes through all the cases, so a bad file that changed it would show in the
    // comparison with its first XML.
    CVNFile file = SomeDocument();
    for (const auto &c : cases) {
        WriteContent(path, c.content);
        QString error;
        EXPECT_FALSE(file.Load(path, &error)) << c.content.left(80).constData();
        EXPECT_TRUE(error.startsWith(c.message)) << error.toStdString() << "\nfor " << c.content.left(80).constData();
        EXPECT_EQ(Xml(file), xml);
    }
    QString error;
    EXPECT_FALSE(file.Load(folder.filePath(QStringLiteral("missing.ol3")), &error));
    EXPECT_EQ(error, QStringLiteral("File not found!"));
    // The device delivers zeros for ever, so loading has to give up by itself.
    EXPECT_FALSE(file.Load(QStringLiteral("/dev/zero"))) << "a file without an end";
}

TEST(VNFile, SurvivesEveryCutAndEveryChangedByte) {
    const QByteArray xml = "<VNFile Version=\"2.0\"><!-- c --><A b=\"1&amp;2\" c='&#x41;'><B/></A><?p i?></VNFile>";
    CVNFile file(QStringLiteral("2.0"));
    for (int i = 0; i < xml.size(); ++i) {
        // Without its last byte the end tag is not closed, so even the longest cut is an error.
        EXPECT_FALSE(file.LoadXml(xml.left(i))) << i;
        for (const char byte : {'\0', '<', '>', '&', '"', '/', '!', '\xff'}) {
            QByteArray changed = xml;
            changed[i] = byte;
            // Some changes leave a valid document, so the result is not checked; the call just has
            // to return.
            file.LoadXml(changed);
        }
    }
    QByteArray deep;
    // None of the elements is closed. The depth must lead to an error and not to a stack overflow.
    for (int i = 0; i < 200'000; ++i) {
        deep += "<VNFile>";
    }
    EXPECT_FALSE(file.LoadXml(deep));
    // The byte just behind the data is the missing '>'. A parser that read one too far would find
    // a complete document and succeed.
    EXPECT_FALSE(file.LoadXml(QByteArray::fromRawData(xml.constData(), xml.size() - 1))) << "bytes without a closing 0";
}

TEST(VNFile, KeepsTheControlCharactersOfSerialMessages) {
    QString message;
    // Most of these characters are not allowed in plain XML text, so they need a form that both
    // readers take back.
    for (int character = 1; character < 0x20; ++character) {
        message += QChar(character);
    }
    CVNFile file(QStringLiteral("2.0"));
    file.NewDocument();
    // The zero character at the end is dropped, and the message comes back without it.
    file.WriteString("VNRS232Trigger", message + QChar(0));
    QString text;
    ASSERT_TRUE(Read(Xml(file)).ReadString("VNRS232Trigger", text));
    EXPECT_EQ(text, message);
    QDomDocument other;
    ASSERT_TRUE(other.setContent(Xml(file), true));
    EXPECT_EQ(other.documentElement().attribute("VNRS232Trigger"), message);
}

TEST(VNFile, WritesNoTextThatItWouldNotRead) {
    CVNFile huge = SomeDocument();
    huge.WriteString("VNName", QString(20'000'001, '='));
    // A document that could not be read again gives an empty text.
    EXPECT_EQ(Xml(huge), QByteArray());

    const QTemporaryDir folder;
    const QString path = folder.filePath(QStringLiteral("show.ol3"));
    WriteContent(path, "old");
    QString error;
    // Without NewDocument there is no root. The save must fail before it touches the file that is
    // already there.
    EXPECT_FALSE(CVNFile(QStringLiteral("2.0")).Save(path, true, &error)) << "nothing to save";
    EXPECT_FALSE(error.isEmpty());
    EXPECT_EQ(Content(path), "old");
}

TEST(VNFile, ASmallFileCannotFillTheMemoryButWhatWasSavedOpens) {
    // Blanks pack extremely well, so the file on disk stays small.
    const QByteArray blanks(90'000'000, ' ');
    const QTemporaryDir folder;
    const QString path = folder.filePath(QStringLiteral("show.ol3"));
    CVNFile loaded(QStringLiteral("2.0"));
    WriteContent(path, qCompress("<VNFile>" + blanks + "</VNFile>"));
    EXPECT_FALSE(loaded.Load(path));

    for (const bool asData : {false, true}) {
        CVNFile file = SomeDocument();
        asData ? file.WriteData("x", blanks) : file.WriteString("x", blanks);
        // SomeDocument leaves the cursor on the last step of the last page, which is where x is
        // written; hence the indexes 2 and 3.
        const auto readsBack = [&] {
            QByteArray data;
            QString text;
            return loaded.Load(path) && loaded.SelectElement("VNPage", 2) && loaded.SelectElement("VNStep", 3) &&
                   (asData ? loaded.ReadData("x", data) && data == blanks
                           : loaded.ReadString("x", text) && text.size() == blanks.size());
        };
        ASSERT_TRUE(file.Save(path, true));
        EXPECT_TRUE(readsBack()) << asData;
        // The same XML packed by plain qCompress is refused, so what opens a file this large is
        // something that Save puts into it.
        WriteContent(path, qCompress(Xml(file)));
        EXPECT_FALSE(readsBack()) << asData;
    }
}

TEST(VNFile, DataThatIsMadeWhileItIsSavedGivesTheSameFile) {
    const QByteArray blanks(90'000'000, ' ');
    const auto saved = [&blanks](bool isLate) {
        CVNFile document = SomeDocument();
        // The function is called later to make the data, so what it refers to must live until Save
        // is done.
        isLate ? document.WriteData("x", [&blanks] { return blanks; }) : document.WriteData("x", blanks);
        // An attribute after the late one shows that the order is kept.
        document.WriteInt("y", 1);
        const QTemporaryDir folder;
        QFile file(folder.filePath("show.ol3"));
        EXPECT_TRUE(document.Save(file.fileName(), true) && file.open(QIODevice::ReadOnly));
        return file.readAll();
    };
    // Compared within EXPECT_TRUE, since EXPECT_EQ would print both files on failure.
    EXPECT_TRUE(saved(true) == saved(false));
}

TEST(VNFile, FindsTheElementsOfLongListsInAnyOrder) {
    QByteArray xml = "<VNFile>";
    for (int n = 0; n < 30; ++n) {
        // Each A is followed by text and a B. With a name just its own elements are counted;
        // without one all are, so index 24 is the A with 12.
        xml += "<A n='" + QByteArray::number(n) + "'/>text<B n='" + QByteArray::number(-n) + "'/>";
    }
    CVNFile file = Read(xml + "</VNFile>");
    // The indexes go forward, back and past the end, so a place remembered from the last search
    // must not mislead the next. After a failed search the cursor is on the root, which has no n,
    // and 99 stays.
    const std::tuple<const char *, int, int> cases[] = {{"A", 10, 10}, {"A", 11, 11}, {"B", 12, -12}, {"", 24, 12},
                                                        {"A", 25, 25}, {"A", 9, 9},   {"A", 30, 99},  {"A", 29, 29}};
    for (const auto &[name, index, expected] : cases) {
        int n = 99;
        file.GoTo(file.RootElement());
        file.SelectElement(name, index);
        file.ReadInt("n", n);
        EXPECT_EQ(n, expected) << name << index;
    }
}

TEST(VNFile, ReadsOnlyTheStartWhenAskedTo) {
    const QTemporaryDir folder;
    CVNFile profile(QStringLiteral("2.1"));
    profile.NewDocument();
    const ElementRef element = profile.AddElement("VNProfile");
    profile.AddElement(element, "VNProperties");
    profile.WriteInt("VNFixtType", 7);
    const ElementRef modes = profile.AddElement(element, "VNModes");
    profile.WriteInt("VNNbMode", 3);
    for (int i = 0; i < 1000; ++i) {
        profile.AddElement(modes, "VNMode");
        profile.WriteInt("VNNbChannel", i);
    }
    for (const bool compress : {false, true}) {
        const QString path = folder.filePath(QStringLiteral("lamp.op1"));
        ASSERT_TRUE(profile.Save(path, compress));
        const QByteArray content = Content(path);
        // Cutting the end makes a full load fail, while the part up to VNModes is still whole.
        WriteContent(path, content.left(content.size() - 10));

        CVNFile file(QStringLiteral("2.0"));
        EXPECT_FALSE(file.Load(path));
        ASSERT_TRUE(file.LoadStart(path, "VNModes")) << compress;
        int number = 0;
        ASSERT_TRUE(file.SelectElement("VNProfile") && file.SelectElement("VNModes"));
        EXPECT_TRUE(file.ReadInt("VNNbMode", number));
        EXPECT_EQ(number, 3);
        // The attributes of the named element are read, its children are not.
        EXPECT_FALSE(file.SelectElement(""));

        ASSERT_TRUE(profile.Save(path, compress));
        ASSERT_TRUE(file.LoadStart(path, "VNNothing"));
        EXPECT_EQ(Xml(file), Xml(profile)) << "without such an element the file is read whole";
    }
}

TEST(VNFile, WalksWithItsCursor) {
    CVNFile file = Read("<VNFile><A n='0'/><B n='1'/><A n='2'><C/></A><A n='3'/><B n='4'/></VNFile>");
    const auto number = [&file] {
        int n = -1;
        // An element without n leaves -1, which marks the root in the table below.
        file.ReadInt("n", n);
        return n;
    };
    EXPECT_FALSE(file.SelectElement("..")) << "the root has no parent";
    // Index -1 means the same as 0, while -2 finds nothing. An empty name stands for any element,
    // and the case of a name matters.
    const struct {
        const char *name;
        int index;
        int number;
    } cases[] = {{"A", 2, 3}, {"A", 3, -1}, {"A", 0, 0}, {"A", -1, 0}, {"B", 1, 4},  {"A", 1, 2},  {"", 1, 1},
                 {"", 4, 4},  {"", 5, -1},  {"B", 0, 1}, {"B", 2, -1}, {"b", 0, -1}, {"A", -2, -1}};
    for (const auto &c : cases) {
        const bool found = file.SelectElement(c.name, c.index);
        EXPECT_EQ(found, c.number >= 0) << c.name << c.index;
        EXPECT_EQ(number(), c.number) << c.name << c.index;
        // Going up works after a find, as the cursor is on a child then. After a failure it is
        // still on the root, which has no parent.
        EXPECT_EQ(file.SelectElement(".."), found) << "a failed search leaves the cursor on the root";
    }
    ASSERT_TRUE(file.SelectElement("A"));
    // SelectNext keeps to the name: it goes from 0 to 2 and 3, passing over the B between them,
    // and then ends although another B follows.
    EXPECT_TRUE(file.SelectNext() && file.SelectNext());
    EXPECT_EQ(number(), 3);
    EXPECT_FALSE(file.SelectNext());

    EXPECT_FALSE(file.SelectMarkedElement());
    file.MarkElement();
    CVNFile moved = std::move(file);
    moved.GoTo(moved.RootElement());
    ASSERT_TRUE(moved.SelectMarkedElement()) << "places stay valid when the object is moved";
    EXPECT_EQ(moved.ElementName(), QStringLiteral("A"));
    moved.AddElement(moved.RootElement(), "A");
    // Adding has moved the cursor to the new element, so it must return to the root before the
    // search. Index 3 is the fourth A.
    moved.SelectElement("..");
    EXPECT_TRUE(moved.SelectElement("A", 3)) << "an added element is found";
}

TEST(VNFile, ReadsNumbersByTheirType) {
    // Numbers beyond the range of a 16-bit type become 0, but a byte takes the low eight bits: 300
    // - 256 = 44, and 40000 - 156 * 256 = 64.
    const struct {
        const char *text;
        int integer, int16, uint16, byte;
        bool flag;
    } cases[] = {
        {"12", 12, 12, 12, 12, true},       {"0", 0, 0, 0, 0, false},         {"-1", -1, -1, 0, 255, true},
        {" +7 ", 7, 7, 7, 7, true},         {"300", 300, 300, 300, 44, true}, {"40000", 40000, 0, 40000, 64, true},
        {"70000", 70000, 0, 0, 112, true},  {"12abc", 0, 0, 0, 0, false},     {"", 0, 0, 0, 0, false},
        {"99999999999", 0, 0, 0, 0, false}, {"true", 0, 0, 0, 0, false},      {"+-7", 0, 0, 0, 0, false},
    };
    CVNFile file(QStringLiteral("2.0"));
    file.NewDocument();
    for (const auto &c : cases) {
        file.WriteString("n", c.text);
        // The start values differ from the results, so a variable that is not written shows up.
        int integer = 5;
        qint16 int16 = 5;
        quint16 uint16 = 5;
        quint8 byte = 5;
        bool flag = !c.flag;
        // Reading succeeds as soon as the attribute exists, also when its text is no number.
        EXPECT_TRUE(file.ReadInt("n", integer) && file.ReadInt16("n", int16) && file.ReadUInt16("n", uint16) &&
                    file.ReadByte("n", byte) && file.ReadBool("n", flag));
        EXPECT_EQ(integer, c.integer) << c.text;
        EXPECT_EQ(int16, c.int16) << c.text;
        EXPECT_EQ(uint16, c.uint16) << c.text;
        EXPECT_EQ(byte, c.byte) << c.text;
        EXPECT_EQ(flag, c.flag) << c.text;
    }
    int kept = 5;
    EXPECT_FALSE(file.ReadInt("missing", kept));
    EXPECT_EQ(kept, 5);
}

TEST(VNFile, ReadsColorsRectanglesAndPoints) {
    CVNFile file = Read(
        "<VNFile c1='16711680' c2='0|128|255' c3='300|0|0' c4='255|0' r3='1|2|3' r4='10|20|30|40' "
        "far='2147483647|0|9|9' p='50|-125|12.5' "
        "p2='1|2'"
        " b3='1|2|3' b4='1|2|3|256' b6='1|2|3|4|5|6'/>");
    // In a single number red is the lowest byte: 16711680 is 0xff0000 and so blue. A part above
    // 255 makes the colour invalid, and a wrong count of parts gives black.
    const std::pair<const char *, QColor> colors[] = {
        {"c1", Qt::blue}, {"c2", {0, 128, 255}}, {"c3", {}}, {"c4", Qt::black}};
    for (const auto &[name, expected] : colors) {
        QColor color;
        EXPECT_TRUE(file.ReadColor(name, color));
        EXPECT_EQ(color.isValid(), expected.isValid()) << name;
        EXPECT_EQ(color.rgba(), expected.rgba()) << name;
    }
    QRect rect(1, 1, 1, 1);
    // A rectangle needs four parts, and its right edge must fit into an int. On failure the
    // variable keeps its value.
    EXPECT_FALSE(file.ReadRect("r3", rect) || file.ReadRect("far", rect) || file.ReadRect("missing", rect));
    EXPECT_EQ(rect, QRect(1, 1, 1, 1));
    EXPECT_TRUE(file.ReadRect("r4", rect));
    EXPECT_EQ(rect, QRect(10, 20, 30, 40));
    QVector3D point;
    EXPECT_FALSE(file.ReadPoint3D("p2", point));
    EXPECT_TRUE(file.ReadPoint3D("p", point));
    // Points are stored in hundredths, so 50 is read as 0.5.
    EXPECT_EQ(point, QVector3D(0.5f, -1.25f, 0.125f));

    // Three parts are too few and all values become 0. Four are taken over and the rest is zeroed;
    // 256 leaves 0 as its low byte.
    const std::pair<const char *, std::vector<int>> bytes[] = {
        {"b3", {0, 0, 0, 0, 0, 0}}, {"b4", {1, 2, 3, 0, 0, 0}}, {"b6", {1, 2, 3, 4, 5, 6}}};
    for (const auto &[name, expected] : bytes) {
        quint8 values[6] = {9, 9, 9, 9, 9, 9};
        EXPECT_TRUE(file.ReadByteValues(name, values, 6));
        EXPECT_EQ(std::vector<int>(values, values + 6), expected) << name;
    }
}

TEST(VNFile, KeepsEveryTypedValue) {
    CVNFile file(QStringLiteral("2.0"));
    file.NewDocument();
    const QColor color(1, 2, 3);
    const QRect rect(-5, 6, 700, 0);
    const QVector3D point(12345.67f, -0.01f, 0);
    const QVector<int> list = {4, -1, INT32_MIN, INT32_MAX};
    QByteArray bytes;
    // Covers each byte value, also zero and those that are no valid text.
    for (int i = 0; i < 256; ++i) {
        bytes += char(i);
    }
    const QVector<bool> flags = {true, false, true};
    const quint8 levels[] = {0, 255, 3, 4};
    file.WriteColor("color", color);
    file.WriteRect("rect", rect);
    file.WritePoint3D("point", point);
    file.WriteIntList("list", list);
    file.WriteDecimalBytes("bytes", bytes);
    file.WriteFlags("flags", flags);
    file.WriteData("data", bytes);
    file.WriteByteValues("levels", levels, 4);
    EXPECT_TRUE(Xml(file).contains("list=\"4|-1|"));
    EXPECT_TRUE(Xml(file).contains("bytes=\"000001002"));
    EXPECT_TRUE(Xml(file).contains("flags=\"101\""));
    // 1 + 2 * 256 + 3 * 65536 = 197121.
    EXPECT_TRUE(Xml(file).contains("color=\"197121\""));

    const CVNFile read = Read(Xml(file));
    QColor readColor;
    QRect readRect;
    QVector3D readPoint;
    QVector<int> readList;
    QByteArray readBytes, readData;
    QVector<bool> readFlags;
    quint8 readLevels[4] = {};
    EXPECT_TRUE(read.ReadColor("color", readColor) && readColor == color);
    EXPECT_TRUE(read.ReadRect("rect", readRect) && readRect == rect);
    // The point passes through decimal text, so it is compared with a tolerance.
    EXPECT_TRUE(read.ReadPoint3D("point", readPoint) && qFuzzyCompare(readPoint, point));
    EXPECT_TRUE(read.ReadIntList("list", readList) && readList == list);
    EXPECT_TRUE(read.ReadDecimalBytes("bytes", readBytes) && readBytes == bytes);
    EXPECT_TRUE(read.ReadFlags("flags", readFlags) && readFlags == flags);
    EXPECT_TRUE(read.ReadData("data", readData) && readData == bytes);
    EXPECT_TRUE(read.ReadByteValues("levels", readLevels, 4) && std::equal(levels, levels + 4, readLevels));
}

TEST(VNFile, ReadsDataBlocksOfTheOldForm) {
    const QByteArray data = "step data";
    // The old form puts two bytes into one character, the first as the low half. The added zero
    // gives an odd last byte its partner; when the length was even, the loop leaves it out.
    const QByteArray packed = qCompress(data) + '\0';
    QString text;
    for (int i = 0; i + 1 < packed.size(); i += 2) {
        text += QChar(uchar(packed[i]), uchar(packed[i + 1]));
    }
    // The version is compared as text: 1.00 is not the old form, and its data cannot be read this
    // way.
    for (const auto &[version, expected] : {std::pair("1.0", data), std::pair("1.00", QByteArray())}) {
        CVNFile file = Read(QByteArray("<VNFile Version='") + version + "'/>");
        EXPECT_EQ(file.IsOldForm(), !expected.isEmpty());
        EXPECT_EQ(file.TextToData(text), expected);
    }
}

TEST(VNFile, BuildsTheSharedRecords) {
    CVNFile file(QStringLiteral("2.0"));
    file.NewPatch3DDocument();
    // The mark is on the root. Each record moves the cursor into itself, and returning to the mark
    // puts the next one beside it.
    file.MarkElement();
    file.AddTriggerElement();
    file.WriteDate("VNTStartDate", QDate(2024, 2, 29));
    file.WriteTime("VNTStartTime", QTime(13, 45, 30));
    file.WriteDate("VNTEndDate", QDate());
    // Goes to the trigger itself, so writing a date or time must have left the cursor there,
    // although each makes a child element.
    file.WriteBool("VNOn", true);
    QDate date(2000, 1, 1);
    QTime time;
    EXPECT_TRUE(file.ReadDate("VNTStartDate", date) && date == QDate(2024, 2, 29));
    EXPECT_FALSE(file.ReadDate("VNTEndDate", date)) << "an unset date stays unset";
    // Hour and minute are stored, the seconds are lost.
    EXPECT_TRUE(file.ReadTime("VNTStartTime", time) && time == QTime(13, 45));
    file.SelectMarkedElement();
    file.AddArtNodesElement(1);
    file.AddArtNodeElement(QStringLiteral("node"));
    file.SelectMarkedElement();
    file.AddPanTiltPositionsElement(2);
    file.AddPanTiltPosElement();
    file.AddPanTiltFixtElement(4);
    // The cursor is on the fixture inside the first position, yet the second position becomes its
    // neighbour and not its child.
    file.AddPanTiltPosElement();
    // Without indentation the line breaks stay. The root has its own version 1.0, whatever the
    // object was given.
    EXPECT_EQ(file.GetXml(0),
              "<Patch3D Version=\"1.0\">\n"
              "<VNTrigger VNOn=\"1\">\n"
              "<VNTStartDate VNTYear=\"2024\" VNTMonth=\"2\" VNTDay=\"29\"/>\n"
              "<VNTStartTime VNTHour=\"13\" VNTMin=\"45\"/>\n"
              "<VNTEndDate VNTYear=\"0\" VNTMonth=\"0\" VNTDay=\"0\"/>\n"
              "</VNTrigger>\n"
              "<VNArtNodes VNNumber=\"1\">\n<VNArtNode VNArtNodeData=\"node\"/>\n</VNArtNodes>\n"
              "<VNPanTiltPositions VNNumber=\"2\">\n"
              "<VNPanTiltPos>\n<VNPanTiltFixt VNId=\"4\"/>\n</VNPanTiltPos>\n<VNPanTiltPos/>\n"
              "</VNPanTiltPositions>\n"
              "</Patch3D>\n");
}

TEST(VNFile, PacksAndUnpacksFilesBesideThem) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(QStringLiteral("a.b.png"));
    WriteContent(path, "picture");
    ASSERT_TRUE(CompressFile(path));
    // The addition to the name goes before the last dot, so a.b.png becomes a.b_cp.png and then
    // a.b_cp_ucp.png. The original is not overwritten.
    ASSERT_TRUE(UncompressFile(folder.filePath(QStringLiteral("a.b_cp.png"))));
    EXPECT_EQ(Content(folder.filePath(QStringLiteral("a.b_cp_ucp.png"))), "picture");
    // The file holds plain bytes that were never packed.
    EXPECT_FALSE(UncompressFile(path));
}
