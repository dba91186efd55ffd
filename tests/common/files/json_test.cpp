/*
 * JSON text is escaped, split at its delimiters, parsed into trees of JsonNode and written again,
 * compact or laid out. Texts are handled as bytes, so a UTF-8 character of two bytes is escaped as
 * two units. Bad input yields a Null node instead of an error, and much of the tests is about
 * which input counts as bad. Nodes behave as values: changing one handle leaves its copies alone.
 */
#include <gtest/gtest.h>

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

#include "common/files/json_node.h"
#include "common/files/json_text.h"

namespace {

// The name of a node is written by the object around it, so tests that look at names wrap the
// member first.
JsonNode Message(const JsonNode &member) {
    JsonNode message(JsonNode::Object);
    message.AppendChild(member);
    return message;
}

// A missing member is noted as a failure, and the static Null node lets the test go on without a
// null pointer. The reference is to be used while the node lives; a temporary one lasts until the
// end of the full expression.
const JsonNode &Member(const JsonNode &node, const char *name) {
    static const JsonNode kNone;
    const JsonNode *const member = node.FindChild(name);
    EXPECT_TRUE(member) << name;
    return member ? *member : kNone;
}

}  // namespace

TEST(JsonText, EscapesAndUnescapesBytes) {
    const struct {
        QByteArray plain, escaped;
    } both[] = {{"\"/\\", R"(\"\/\\)"},
                {"\t\b\f\r\n", R"(\t\b\f\r\n)"},
                {"\x01\x7f", R"(\u0001\u007F)"},
                {"é", R"(\u00C3\u00A9)"},
                {"a ~", "a ~"}};
    for (const auto &c : both) {
        // The plus sign shows that the function appends and does not replace.
        QByteArray output = "+";
        JsonEscapeString(c.plain, true, output);
        EXPECT_EQ(output, '+' + c.escaped);
        JsonEscapeString(c.plain, false, output);
        EXPECT_EQ(output, '+' + c.escaped + c.plain);
    }
    // The texts are what follows a backslash. Of u20AC just the low byte 0xAC is kept, and 101 is
    // octal for 65, an A. Escapes cut short give one zero byte, an unknown letter stands for
    // itself, and nothing gives nothing.
    const std::pair<QByteArray, QByteArray> reading[] = {
        {"u20AC", "\xac"},        {"x41", "A"}, {"101", "A"}, {"x4", QByteArray(1, 0)}, {"u00", QByteArray(1, 0)},
        {"10", QByteArray(1, 0)}, {"q", "q"},   {"v", "\v"},  {"\x01", "\""},           {"", ""}};
    for (const auto &[escape, byte] : reading) {
        QByteArray output;
        const char *cursor = escape.constData();
        JsonUnescapeChar(cursor, cursor + escape.size(), output);
        EXPECT_EQ(output, byte) << escape.constData();
    }
}

TEST(JsonText, FindsTheDelimitersOfItsLevel) {
    // The colon at 2 lies within the braces, so the one at 5 is found.
    EXPECT_EQ(JsonFindNextColon("{a:1}:2", 0), 5);
    EXPECT_EQ(JsonFindNextComma("[1,2],3", 0), 5);
    // The bracket inside the quotes must not close the list, or the comma at 4 would be taken.
    EXPECT_EQ(JsonFindNextComma("[\"]\",2],3", 0), 7);
    EXPECT_EQ(JsonFindNextComma("1,2", 2), -1);
    // A closing bracket ends the search, and so does the end of a text whose quotes or brackets
    // are still open.
    for (const char *const text : {"1]", "\"a,b\"", "\"a,", "[1,2", "{[}", "", "}"}) {
        EXPECT_EQ(JsonFindNextComma(text, 0), -1) << text;
    }
}

TEST(JsonNode, ReadsMessages) {
    const JsonNode node = JsonNode::Parse(
        R"( { "typ" : 7, "content": {"scn": [ {"n":"A \"b\", [c]: \\", "s":true}, {"n":"\u00C3\u00A9"} ], "e":[], "x":null} } )");
    EXPECT_EQ(Member(node, "typ").ToInt(), 7);
    const JsonNode &content = Member(node, "content");
    EXPECT_EQ(content.Children().size(), 3);
    const QVector<JsonNode> &scenes = Member(content, "scn").Children();
    ASSERT_EQ(scenes.size(), 2);
    // Quotes, brackets, colon and comma within the text must not be taken for structure.
    EXPECT_EQ(Member(scenes[0], "n").ToText(), R"(A "b", [c]: \)");
    EXPECT_TRUE(Member(scenes[0], "s").ToBool());
    EXPECT_EQ(Member(scenes[1], "n").ToText(), "é");
    EXPECT_EQ(Member(content, "e").GetKind(), JsonNode::Array);
    EXPECT_EQ(Member(content, "x").ToText(), "null");
    // Names are compared with regard to case.
    EXPECT_EQ(content.FindChild("N"), nullptr);
}

TEST(JsonNode, TellsTheKindsOfValues) {
    // A leading zero does not mean octal: 017 is 17, yet 089 is no number at all. The flag does
    // not follow the integer either, since .5 is true although it is cut to 0. A string gives its
    // leading digits as a number.
    const struct {
        const char *text;
        JsonNode::Kind kind;
        int number;
        bool flag;
    } cases[] = {
        {"12", JsonNode::Number, 12, true},
        {"-1.9", JsonNode::Number, -1, true},
        {".5", JsonNode::Number, 0, true},
        {"1e3", JsonNode::Number, 1000, true},
        {"0x1F", JsonNode::Number, 31, true},
        {"017", JsonNode::Number, 17, true},
        {"0", JsonNode::Number, 0, false},
        {"0.000001", JsonNode::Number, 0, false},
        {"089", JsonNode::Null, 0, false},
        {"1e", JsonNode::Null, 0, false},
        {"-", JsonNode::Null, 0, false},
        {"True", JsonNode::Null, 0, false},
        {"true", JsonNode::Boolean, 1, true},
        {"false", JsonNode::Boolean, 0, false},
        {"\"12abc\"", JsonNode::String, 12, false},
        {"{}", JsonNode::Object, 0, false},
        {"[1]", JsonNode::Array, 0, false},
        {"", JsonNode::Null, 0, false},
    };
    for (const auto &c : cases) {
        // The blank and the second value show that a bad first value does not swallow what follows
        // it.
        const JsonNode list = JsonNode::Parse(QByteArray("[") + c.text + " ,2]");
        ASSERT_EQ(list.Children().size(), 2) << c.text;
        const JsonNode &value = list.Children()[0];
        EXPECT_EQ(value.GetKind(), c.kind) << c.text;
        EXPECT_EQ(value.ToInt(), c.number) << c.text;
        EXPECT_EQ(value.ToBool(), c.flag) << c.text;
    }
    EXPECT_EQ(JsonNode::Parse("[1e300]").Children()[0].ToInt(), qint64(9.2e18)) << "too large for an integer";
}

TEST(JsonNode, SurvivesBadTexts) {
    // The outermost value has to be an object or a list, and nothing may follow its end, not even
    // a comment.
    for (const char *const text : {"", "x", "1", "\"a\"", "{", "{\"a\":1]", "[1] // end", "[1/2]x"}) {
        EXPECT_EQ(JsonNode::Parse(text).GetKind(), JsonNode::Null) << text;
        EXPECT_EQ(JsonNode::Parse(text).ToText(), "") << text;
    }
    // Here the brackets match but a member is wrong. The whole node becomes Null and keeps none of
    // the members read before the mistake.
    for (const char *const text : {"{1}", "{\"a\":1,2}", "[\"a\":1]", "{,}"}) {
        const JsonNode node = JsonNode::Parse(text);
        EXPECT_TRUE(node.Children().isEmpty()) << text;
        EXPECT_EQ(node.GetKind(), JsonNode::Null) << text;
    }
    // Such depth has to be refused; following it by recursion could exhaust the stack.
    EXPECT_EQ(JsonNode::Parse(QByteArray(100'000, '[') + QByteArray(100'000, ']')).GetKind(), JsonNode::Null);

    const QByteArray good = R"({"a\"":[1,{"b":"\u0041\\"}],/*c*/"d":-1.5e3,"e":true})";
    // Nothing is compared here: each cut and each changed byte just has to be survived. Writing
    // the result makes the code walk through whatever tree came out.
    for (int i = 0; i < good.size(); ++i) {
        JsonNode::Parse(good.left(i)).WriteFormatted();
        for (const char byte : {'"', '\\', ',', ':', '[', '}', '/', '\x01', '\0'}) {
            QByteArray changed = good;
            changed[i] = byte;
            JsonNode::Parse(changed).WriteFormatted();
        }
    }
}

TEST(JsonNode, PassesOnWhatWasNotLookedAt) {
    const QByteArray text = R"({"typ":8,"content":{"n":"\u20AC \"x\"","v":01}})";
    const JsonNode node = JsonNode::Parse(text);
    EXPECT_EQ(node.Write(), text);
    EXPECT_EQ(Member(node, "typ").ToInt(), 8);
    EXPECT_EQ(node.Write(), text);
    EXPECT_EQ(Member(node, "content").Write(), R"({"n":"\u20AC \"x\"","v":01})");
}

TEST(JsonNode, WritesTextsThatOthersCanRead) {
    const QByteArray name = "Süß \"A\\B/\" \n\x01";
    // With false the bytes beyond ASCII stay UTF-8, which Qt's reader understands. The escapes of
    // single bytes in the next check would be two characters to it, though this parser joins them
    // again.
    const JsonNode plain = Message(JsonNode("n", name, false));
    const QJsonDocument read = QJsonDocument::fromJson(plain.Write());
    EXPECT_EQ(read.object().value("n").toString(), QString::fromUtf8(name));
    EXPECT_EQ(Message(JsonNode("n", "é/\"")).Write(), R"({"n":"\u00C3\u00A9\/\""})");
    EXPECT_EQ(Member(JsonNode::Parse(plain.Write()), "n").ToText(), name);
    EXPECT_EQ(Member(JsonNode::Parse(Message(JsonNode("n", name)).Write()), "n").ToText(), name);
}

TEST(JsonNode, LaysOutItsText) {
    JsonNode list(JsonNode::Array);
    list.SetName("a/é");
    list.AppendChild(JsonNode("", 1));
    list.AppendChild(JsonNode("", -2));
    JsonNode message = Message(list);
    JsonNode empty(JsonNode::Object);
    empty.SetName("e");
    message.AppendChild(empty);
    message.SetName("root");
    EXPECT_EQ(message.WriteFormatted(), "{\n\t\"a\\/\\u00C3\\u00A9\" : [\n\t\t1,\n\t\t-2\n\t],\n\t\"e\" : {}\n}");
    // Counts the brackets, two line breaks, a tab, the quoted name, the colon between blanks and
    // the digit: 14 bytes.
    EXPECT_EQ(Message(JsonNode("typ", 1)).WriteFormatted().size(), 14);
    // A bare value is no document, so nothing is written.
    EXPECT_EQ(JsonNode("n", 5).WriteFormatted(), "");
    EXPECT_EQ(JsonNode(JsonNode::Object).WriteFormatted(), "{}");
    // Comments survive in the laid out text, each before the value it precedes; one of several
    // lines becomes a block.
    EXPECT_EQ(JsonNode::Parse("[//one\n1,/* two */2/*three\nfour*/,3]").WriteFormatted(),
              "[\n\t\n\t//one\n\t1,\n\t\n\t//two\n\t2,\n\t\n\t/*\n\t\tthree\n\t\tfour\n\t*/\n\t3\n]");
}

TEST(JsonNode, ChangesOnlyTheHandleThatIsChanged) {
    JsonNode child("n", 1);
    JsonNode first(JsonNode::Array);
    first.AppendChild(child);
    JsonNode second = first;
    child.SetName("other");
    second.AppendChild(child);
    // The list takes in its own state from before the call, [1,1], and so does not become a loop.
    second.AppendChild(second);
    EXPECT_EQ(first.Children().size(), 1);
    EXPECT_EQ(first.Children()[0].GetName(), "n");
    EXPECT_EQ(second.Write(), "[1,1,[1,1]]");
}
