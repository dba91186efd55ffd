/*
 * Starts the desk with a show file that can't be read and expects an error window, then an empty
 * project and exit code 0.
 */
#include <gtest/gtest.h>

#include <QFile>

#include "tarvik/model/options_store.h"
#include "tests/harness/program.h"

TEST(DamagedShow, IsToldAndTheDeskStarts) {
    CProgramUnderTest desk("Tarvik");
    COptionsStore options(desk.Folder());
    options.wizard.showStartPage = options.wizard.showDevicesPage = false;
    ASSERT_TRUE(options.Save());
    QFile file(desk.Home() + "/Broken.ol3");
    ASSERT_TRUE(file.open(QFile::WriteOnly));
    // The first two bytes are a usual zlib header, but no compressed data follows.
    file.write("\x78\x9c This was a show once.");
    file.close();

    desk.Start({"Broken.ol3"});
    ASSERT_NE(desk.WaitForWindow("^Error"), 0u) << desk.Output().toStdString();
    EXPECT_NE(desk.WaitForWindow("^Tarvik - project1"), 0u);
    EXPECT_EQ(desk.Close(), 0);
}
