/*
 * Drives the profile editor as a user would, with clicks, keys and prepared answers for its boxes,
 * then compares the profile, the controls and the saved files. The fixture shows a fresh dialog
 * for each test, and a test queues its answers in boxes before the step that opens a box.
 */
#include "grelmo/windows/profiles/edit_profile_dlg.h"

#include <QCheckBox>

#include "common/base/texts.h"
#include "grelmo/widgets/skin_manager.h"
#include "tests/common/support/profile_editor_user.h"
#include "tests/tarvik/shell/box_answers.h"

namespace {

struct MapperProfiles : testing::Test {
    MapperProfiles() {
        LoadTranslations(QStringLiteral(":/Grelmo/Resources/"));
        CSkinManager::Load();
        dialog = std::make_unique<CEditProfileDlg>();
        dialog->show();
        EXPECT_TRUE(QTest::qWaitForWindowExposed(dialog.get()));
    }
    // The answers are checked once the test body has ended, so a test that queues more than the
    // dialog asks for fails here.
    ~MapperProfiles() override { EXPECT_TRUE(boxes.IsDone()); }

    CProfileChannelsWnd &Strip() { return Part<CProfileChannelsWnd>(*dialog); }
    QString Channels() const { return Describe(dialog->Profile()); }
    QComboBox &List(const char *name) { return Called<QComboBox>(*dialog, name); }

    CProfilesFolder folder;
    CBoxAnswers boxes;
    // Declared last, so it is destroyed before the boxes and the folder.
    std::unique_ptr<CEditProfileDlg> dialog;
};

TEST_F(MapperProfiles, EveryShippedProfileIsSavedAsItWasOpened) {
    for (const QString &path : ShippedProfiles()) {
        const QString copy = folder.Path("Copy.op1");
        // Without this, the copy of the previous profile could still be there and be compared.
        QFile::remove(copy);
        boxes.Choose(path).Choose(copy);
        Trigger(*dialog, "Open");
        Trigger(*dialog, "Save");
        EXPECT_TRUE(ContentOf(copy) == ContentOf(path)) << path.toStdString();
        const bool isMatrix = dialog->Profile().matrixProfile;
        EXPECT_EQ(List("columns").isEnabled(), isMatrix);
        EXPECT_EQ(List("beams").isEnabled(), !isMatrix);
    }
}

TEST_F(MapperProfiles, ACardBehindTheCellsOfAMatrixStandsForItsOwnChannel) {
    Trigger(*dialog, "Matrix");
    Choose(List("columns"), "2");
    AddChannels(*dialog, {"Dimmer", "Shutter"});
    Select(Strip(), 2);
    AddChannels(*dialog, {"Speed"});
    EXPECT_EQ(Channels(), "Red, Green, Blue, Red, Green, Blue, Speed>4, Dimmer, Shutter");
    // The strip shows the cells once: cards 0 to 2 are Red, Green and Blue, 3 is Speed, and 4 is
    // Dimmer, which is channel 7 of the two columns.
    Select(Strip(), 4);
    Trigger(*dialog, "Remove");
    Trigger(CardOf(Strip(), 4), "16 Bits");
    Choose(List("columns"), "1");
    EXPECT_EQ(Channels(), "Red, Green, Blue, Speed, Shutter+, u Shutter-");

    Choose(List("rows"), "100");
    // 100 rows of 3 channels and the 3 others make 303; a second column would make 603, so the
    // choice is refused.
    Choose(List("columns"), "2");
    EXPECT_EQ(boxes.Said(), QStringList{"A profile cannot have more than 512 channels."});
    EXPECT_EQ(List("columns").currentText(), "1");
    EXPECT_EQ(std::pair(dialog->Profile().GetChannelCount(), dialog->Profile().GetBeamCount()), std::pair(303, 100));
}

TEST_F(MapperProfiles, WorkIsNotLostToASaveThatDidNotHappen) {
    AddChannels(*dialog, {"RGB", "RGB"});
    EXPECT_EQ(List("beams").currentText(), "2");
    QTest::keyClicks(&Control<QLineEdit>(*dialog), "../Bar");

    boxes.Cancel();
    Trigger(*dialog, "Matrix");
    EXPECT_TRUE(Button(*dialog, "Standard").isChecked());

    // A plain file of this name stands where the save needs a folder.
    QFile obstacle("Profiles");
    ASSERT_TRUE(obstacle.open(QIODevice::WriteOnly));
    dialog->accept();
    EXPECT_EQ(boxes.Said().last(), "Cannot save...");
    boxes.Press(QMessageBox::Discard).Choose(folder.Path("Profiles"));  // is no profile
    Trigger(*dialog, "Open");
    obstacle.remove();
    EXPECT_TRUE(dialog->isVisible());
    EXPECT_EQ(dialog->Profile().GetChannelCount(), 6);

    dialog->accept();
    EXPECT_FALSE(dialog->isVisible());
    EXPECT_TRUE(QFileInfo::exists("Profiles/Tavron/..Bar.op1"));

    dialog->show();
    AddChannels(*dialog, {"Dimmer"});
    // Save is chosen, but the file is then cancelled, so the dialog must stay open.
    boxes.Press(QMessageBox::Save).Cancel();
    dialog->accept();
    EXPECT_TRUE(dialog->isVisible());
}

}  // namespace
