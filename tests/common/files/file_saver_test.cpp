/*
 * Documents are saved in the background and each outcome is reported through a callback. The
 * fixture's saver gets a function that builds a small document, and its Save collects the reports
 * in a list. A new save first waits for the one under way, so reports arrive in order.
 */
#include "common/files/file_saver.h"

#include <gtest/gtest.h>

#include <QFile>
#include <QTemporaryDir>
#include <QtTest>

#include "common/files/vn_file.h"

namespace {

struct SaverTest : testing::Test {
    void Save(const QString &path) {
        saver.Save(path, {}, [this](const FileReport &report) { reports.push_back(report); });
    }

    // As the first member the folder is destroyed last, after the saver that writes into it.
    QTemporaryDir folder;
    CFileSaver saver{[](const std::function<void()> &breathe) {
        const auto file = std::make_shared<CVNFile>("2.0");
        file->NewDocument();
        breathe();
        return CFileSaver::Document{file, true};
    }};
    std::vector<FileReport> reports;
};

}  // namespace

TEST_F(SaverTest, TheFileIsWrittenWhileTheDeskGoesOn) {
    const QString path = folder.filePath("show.ol3");
    Save(path);
    EXPECT_TRUE(saver.IsSaving());
    EXPECT_TRUE(reports.empty());  // comes through the event loop
    ASSERT_TRUE(QTest::qWaitFor([this] { return !reports.empty(); }));
    EXPECT_TRUE(reports[0].ok);
    EXPECT_FALSE(saver.IsSaving());
    EXPECT_TRUE(QFile::exists(path));
}

TEST_F(SaverTest, EverySaveReportsOnceAlsoWhenSomebodyWaits) {
    Save(folder.filePath("first.ol3"));
    Save(folder.filePath("missing/second.ol3"));  // waits for the first
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_TRUE(reports[0].ok);
    // Wait returns the outcome and also delivers it to the callback. The save fails because its
    // folder does not exist.
    EXPECT_FALSE(saver.Wait().ok);
    ASSERT_EQ(reports.size(), 2u);
    EXPECT_FALSE(reports[1].error.isEmpty());
    Save(folder.filePath("third.ol3"));
    ASSERT_TRUE(QTest::qWaitFor([this] { return reports.size() > 2; }));
    EXPECT_TRUE(reports[2].ok);
    // Gives the event loop time to deliver a report twice, if there were one.
    QTest::qWait(10);
    EXPECT_EQ(reports.size(), 3u);
}

TEST_F(SaverTest, OneThatBeginsWhenAnotherIsDoneAlsoReports) {
    // This callback records nothing itself, so the two reports expected below are those of the
    // second and third file.
    saver.Save(folder.filePath("first.ol3"), {}, [this](const FileReport &) { Save(folder.filePath("second.ol3")); });
    Save(folder.filePath("third.ol3"));
    EXPECT_TRUE(QTest::qWaitFor([this] { return reports.size() == 2; }));
    EXPECT_TRUE(QFile::exists(folder.filePath("third.ol3")));
}
