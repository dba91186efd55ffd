/*
 * Checks the patch list as CSV, text and HTML, and its printing to a PDF file. The lists are built
 * straight from the show's content; printing works in the background and reports a failure in a
 * message box.
 */
#include "tarvik/shell/files/patch_export.h"

#include <gtest/gtest.h>

#include <QFile>
#include <QPrinter>
#include <QStringList>
#include <QTest>
#include <QThreadPool>
#include <QWidget>

#include "tests/harness/folder.h"
#include "tests/tarvik/shell/box_answers.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

const char kHeader[] = "ID;Name;Universe;Address;Channels;Profile;Mode\r\n";

}  // namespace

TEST(PatchExport, ListsFixturesInTheOrderOfTheirAddresses) {
    ShowBuilder desk;
    // An empty show still gives the heading.
    EXPECT_EQ(CPatchExport::ToCsv(desk.show.Content()), kHeader);
    desk.AddFixture(GenericProfile::Rgb, 1, 9).name = "Back";
    desk.AddFixture(GenericProfile::Dimmer, 0, 511).name = "A;\"B\"";
    desk.AddFixture(GenericProfile::Rgb, 0, 0).name = "Front";

    const QStringList rows = CPatchExport::ToCsv(desk.show.Content()).split("\r\n");
    // The heading, three fixtures, and the empty piece after the last line break.
    ASSERT_EQ(rows.size(), 5);
    EXPECT_TRUE(rows[1].contains(";Front;1;1;3;RGB;1"));
    // Addresses count from 0 inside and from 1 in the list, so 0 and 511 become 1 and 512. A field
    // with a semicolon or quotes is quoted and its quotes are doubled.
    EXPECT_TRUE(rows[2].contains(";\"A;\"\"B\"\"\";1;512;1;"));
    EXPECT_TRUE(rows[3].contains(";Back;2;10;3;"));

    const QStringList lines = CPatchExport::ToText(desk.show.Content()).split('\n');
    ASSERT_EQ(lines.size(), 6);
    EXPECT_EQ(lines[3], "") << "between universes";
    // The search starts at the name, so that a "1 " further left can't be taken for the universe.
    EXPECT_EQ(lines[0].indexOf("Universe"), lines[1].indexOf("1 ", lines[1].indexOf("Front")));

    EXPECT_TRUE(CPatchExport::ToHtml(desk.show.Content(), "<b>").contains("&lt;b&gt;"));
}

TEST(PatchExport, APdfIsThereWholeOrItsUserIsTold) {
    ShowBuilder desk;
    desk.AddFixture(GenericProfile::Rgb, 0, 0);
    const CTestFolder folder;
    QWidget window;
    CPatchExport patch(window);
    CBoxAnswers boxes;
    QPrinter printer;
    printer.setOutputFileName(folder.filePath("Patch.pdf"));
    patch.Print(printer);
    QThreadPool::globalInstance()->waitForDone();
    EXPECT_EQ(boxes.Said(), QStringList());
    QFile file(folder.filePath("Patch.pdf"));
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    const QByteArray pdf = file.readAll();
    EXPECT_TRUE(pdf.startsWith("%PDF") && pdf.endsWith("%%EOF\n"));

    // This folder was never made, so the file can't be written.
    const QString stick = folder.filePath("pulled stick/Patch.pdf");
    printer.setOutputFileName(stick);
    patch.Print(printer);
    EXPECT_TRUE(QTest::qWaitFor([&stick] {
        for (QWidget *each : QApplication::topLevelWidgets()) {
            const auto *box = qobject_cast<QMessageBox *>(each);
            if (box && box->text().contains(stick)) {
                // Closing the box returns true, which also ends the waiting.
                return each->close();
            }
        }
        return false;
    }));
}
