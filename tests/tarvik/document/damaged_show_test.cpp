#include <gtest/gtest.h>

#include <QFile>
#include <random>

#include "tarvik/document/tarvik_file.h"
#include "tests/tarvik/document/full_show.h"

namespace {

/// Damages the text of a show in one to four places, so that most of it can still be read.
class CDamage {
public:
    explicit CDamage(unsigned seed) : random(seed) {}

    QByteArray Apply(QByteArray xml) {
        for (int i = 1 + Below(4); i > 0; --i) {
            (this->*kKinds[size_t(Below(int(std::size(kKinds))))])(xml);
        }
        return xml;
    }

private:
    int Below(int end) { return int(random() % unsigned(std::max(end, 1))); }

    /// Another number in the place of a value, or of one in a list.
    void ChangeNumber(QByteArray &xml) {
        static const char *const kNumbers[] = {"-1",   "0",           "1",     "2",          "127",         "512",
                                               "1000", "4",           "65536", "2147483647", "-2147483648", "",
                                               "x",    "99999999999", "-1|",   "1|2|3",      "1;2;3;4",     "1000000"};
        int start = xml.indexOf('"', Below(xml.size()));
        while (start >= 0 && !IsNumber(xml, start + 1)) {
            start = xml.indexOf('"', start + 1);
        }
        if (start < 0) {
            return;
        }
        int end = ++start;
        while (IsNumber(xml, end)) {
            ++end;
        }
        xml.replace(start, end - start, kNumbers[Below(int(std::size(kNumbers)))]);
    }
    static bool IsNumber(const QByteArray &xml, int at) {
        return at < xml.size() && (xml[at] == '-' || (xml[at] >= '0' && xml[at] <= '9'));
    }

    void RemoveLine(QByteArray &xml) {
        const int start = xml.indexOf('\n', Below(xml.size())) + 1;
        const int end = xml.indexOf('\n', start);
        // Only elements without children: the text stays a document.
        if (end > 0 && xml.mid(start, end - start).endsWith("/>")) {
            xml.remove(start, end - start);
        }
    }
    void RepeatLine(QByteArray &xml) {
        const int start = xml.indexOf('\n', Below(xml.size())) + 1;
        const int end = xml.indexOf('\n', start);
        if (end > 0 && xml.mid(start, end - start).endsWith("/>")) {
            xml.insert(start, xml.mid(start, end - start));
        }
    }
    void RemoveAttribute(QByteArray &xml) {
        const int start = xml.indexOf(" VN", Below(xml.size()));
        const int end = xml.indexOf("\" ", start);
        if (start > 0 && end > 0) {
            xml.remove(start, end + 1 - start);
        }
    }
    void ChangeByte(QByteArray &xml) { xml[Below(xml.size())] = char('0' + Below(75)); }

    static constexpr void (CDamage::*kKinds[])(QByteArray &) = {
        &CDamage::ChangeNumber, &CDamage::ChangeNumber,    &CDamage::ChangeNumber, &CDamage::ChangeNumber,
        &CDamage::RemoveLine,   &CDamage::RemoveAttribute, &CDamage::RepeatLine,   &CDamage::ChangeByte};

    std::mt19937 random;
};

/// Whoever reads a bad index would use it here.
void UseShow(ShowBuilder &desk) {
    desk.show.StartSavedScenes();
    for (const auto &page : desk.show.Content().pages) {
        for (const auto &scene : page->scenes) {
            page->StartScene(scene.get());
        }
    }
    desk.Tick(25, 3);
    desk.Tick(5000, 2);
}

}  // namespace

TEST(DamagedShow, IsRefusedOrOpensToAShowThatPlays) {
    FullShow desk;
    desk.show.saver.Save(desk.Path("whole.ol3"), {}, {});
    ASSERT_TRUE(desk.show.saver.Wait().ok);
    CTarvikFile file;
    ASSERT_TRUE(file.Load(desk.Path("whole.ol3")));
    const QByteArray whole = file.GetXml(0);

    int opened = 0;
    constexpr int kShows = 2000;
    for (int seed = 0; seed < kShows; ++seed) {
        SCOPED_TRACE(seed);
        QFile damaged(desk.Path("damaged.ol3"));
        ASSERT_TRUE(damaged.open(QIODevice::WriteOnly));
        damaged.write(CDamage(unsigned(seed)).Apply(whole));
        damaged.close();
        if (!desk.show.LoadFromFile(damaged.fileName()).ok) {
            continue;
        }
        ++opened;
        UseShow(desk);
        if (seed % 20) {
            continue;
        }
        desk.show.saver.Save(desk.Path("again.ol3"), {}, {});
        EXPECT_TRUE(desk.show.saver.Wait().ok);
    }
    EXPECT_GT(opened, kShows / 2);
}
