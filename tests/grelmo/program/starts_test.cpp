#include <QRegularExpression>
#include <QSettings>

#include "tests/grelmo/program/mapper_program.h"

namespace {

constexpr QPoint kTitleBar(700, 8);  // of the maximised window

}  // namespace

TEST_F(MapperProgram, TenStartsMoveNeitherADockNorThePictureBehindTheMatrices) {
    QImage hall(40, 20, QImage::Format_RGB32);
    hall.fill(Qt::darkGreen);
    ASSERT_TRUE(hall.save(mapper.Home() + "/hall.png"));
    WriteProject("Hall.ol4", [this](CTestProject &made) {
        ViewBackground &background = made.project.content.view.background;
        background.shown = true;
        background.fit = false;
        background.file = mapper.Home() + "/hall.png";
        background.rect = {150, 120, 400, 200};
    });
    Configure([](COptionsStore &options) {
        options.wizard = {false, false};
        options.dmx.artNet = false;  // it would ask for a network card
    });
    const QFileInfo project(mapper.Home() + "/Hall.ol4");
    const auto places = [&] {
        QSettings layout(mapper.Folder() + "/Live.lay3", QSettings::IniFormat);
        QStringList all;
        for (int i = layout.beginReadArray("docks"); i > 0; i--) {
            layout.setArrayIndex(i - 1);
            const QSize size = layout.value("docksize").toSize();
            all << QString("%1 x %2").arg(size.width()).arg(size.height());
        }
        CTestProject opened;
        EXPECT_TRUE(opened.project.files.Open(project.filePath()).ok);
        const QRect picture = opened.project.content.view.background.rect;
        return all.join(", ") +
               QString(" / %1 %2 %3 %4").arg(picture.x()).arg(picture.y()).arg(picture.width()).arg(picture.height());
    };
    QString first;
    for (int start = 1; start <= 10; ++start) {
        mapper.Start({"Hall.ol4"});
        ASSERT_NE(mapper.WaitForWindow("^Grelmo - Hall"), 0u);
        const QDateTime before = QFileInfo(project.filePath()).lastModified();
        ASSERT_TRUE(Until([&] { return QFileInfo(project.filePath()).lastModified() != before; },
                          [this] { mapper.Display().Key("ctrl+s"); }));
        ASSERT_EQ(mapper.Close(), 0);
        first = start == 1 ? places() : first;
        EXPECT_EQ(places(), first) << start;
    }

    mapper.Start({"Hall.ol4"});
    const qulonglong window = mapper.WaitForWindow("^Grelmo - Hall");
    mapper.Display().DoubleClick(kTitleBar);
    EXPECT_TRUE(Until([&] {
        const QString place = mapper.Display().Tool({"getwindowgeometry", "--shell", QString::number(window)});
        return QRegularExpression("Y=(-?[0-9]+)").match(place).captured(1).toInt() > 20;
    })) << "its title can be reached";
    EXPECT_EQ(mapper.Close(), 0);
}

TEST_F(MapperProgram, AWarningAboutMissingFilesHasTheKeyboardWhenTheProjectOpens) {
    WriteProject("Hall.ol4", [](CTestProject &made) {
        ViewBackground &background = made.project.content.view.background;
        background.shown = true;
        background.file = "nowhere/hall.png";
    });
    Configure([](COptionsStore &options) {
        options.wizard = {false, false};
        options.dmx.artNet = false;
    });
    mapper.Start({"Hall.ol4"});
    ASSERT_TRUE(Until([&] { return IsShown("^Warning"); }));
    EXPECT_TRUE(Until([&] {
        return mapper.Display().Tool({"getwindowfocus", "getwindowname"}).startsWith("Warning");
    }));
    mapper.Display().Key("Return");
    EXPECT_TRUE(Until([&] { return !IsShown("^Warning"); }));
    EXPECT_EQ(mapper.Close(), 0);
}
