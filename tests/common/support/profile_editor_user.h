/*
 * Helpers that let a test work the profile editor with clicks, drops and button presses, and
 * compare the profiles that come out. Cards and channel types are reached through the viewport of
 * their list, at the place where they are at that moment. Describe and ContentOf turn a profile
 * into text or bytes that a test can compare.
 */
#pragma once

#include <QAction>
#include <QDirIterator>
#include <QMimeData>
#include <QTemporaryDir>
#include <QTest>

#include "common/profiles/profile.h"
#include "common/profiles/profile_policy.h"
#include "common/windows/profiles/channels/channels_list.h"
#include "common/windows/profiles/channels/profile_channels_wnd.h"
#include "tests/common/support/form_user.h"

// Works the profile editor of either program.

/// "Pan+ u Pan- Speed>1": a coarse and a fine half, and a channel that acts on the first. Fails the test where a link
/// and its index disagree.
inline QString Describe(const CProfile &profile) {
    QStringList words;
    for (const auto &channel : *profile.Mode()) {
        // The words so far are the channels before this one, so their number is its index.
        EXPECT_EQ(channel->index, words.size());
        EXPECT_EQ(channel->target, profile.GetChannel(channel->targetIndex));
        EXPECT_EQ(channel->pair, profile.GetChannel(channel->pairIndex));
        // A pair has to point back, and one half is the coarse one where the other is the fine
        // one.
        EXPECT_TRUE(!channel->pair || (channel->pair->pair == channel.get() && channel->pair->msb == channel->lsb));
        // Counts from 1: a target with index 0 is written as ">1".
        words += channel->name + (channel->msb ? "+" : "") + (channel->lsb ? "-" : "") +
                 (channel->target ? ">" + QString::number(channel->targetIndex + 1) : QString());
    }
    return words.join(", ");
}

// The programs lie in "bin" beside the folder of the test: from /build/tests, "Profiles" becomes
// /build/bin/Profiles.
inline QString ProgramFile(const QString &path) {
    return QDir::cleanPath(QCoreApplication::applicationDirPath() + "/../bin/" + path);
}

inline QStringList ShippedProfiles() {
    QStringList paths;
    for (QDirIterator files(ProgramFile("Profiles"), {"*.op1"}, QDir::Files, QDirIterator::Subdirectories);
         files.hasNext();) {
        paths += files.next();
    }
    // A wrong or empty folder fails here; otherwise a test that loops over the paths would pass
    // without checking one.
    EXPECT_GE(paths.size(), 10);
    return paths;
}

/// What a profile file holds, whichever program wrote it and wherever it lies.
inline QByteArray ContentOf(const QString &path) {
    CProfile profile;
    const QTemporaryDir folder;
    EXPECT_TRUE(profile.Load(path, kDeskProfiles)) << path.toStdString();
    QFile file(folder.filePath("Profiles/Same.op1"));
    // Loading and saving again under one fixed name removes differences of layout and file name.
    // The order matters: the folder must exist before saving, and the file is opened only once it
    // is written.
    EXPECT_TRUE(QDir(folder.path()).mkdir("Profiles") && profile.Save(file.fileName(), kDeskProfiles) &&
                file.open(QIODevice::ReadOnly));
    return file.readAll();
}

/// The first visible one with these words.
inline void Trigger(QWidget &window, const QString &words) {
    QAbstractButton &button = Button(window, words);
    ASSERT_TRUE(button.isEnabled()) << words.toStdString();
    button.click();
}

// Sends the events straight to the viewport, so no real drag has to run. The enter event comes
// first, as in a real drag. Unlike Select, this doesn't scroll to the card.
inline void DropOn(CCardList &list, int card, const QMimeData &data, Qt::KeyboardModifiers keys = {}) {
    const QPoint point = list.CardRect(card).center();
    QDragEnterEvent enter(point, Qt::MoveAction, &data, Qt::LeftButton, keys);
    QDropEvent drop(point, Qt::MoveAction, &data, Qt::LeftButton, keys);
    QApplication::sendEvent(list.viewport(), &enter);
    QApplication::sendEvent(list.viewport(), &drop);
}

inline void Select(CCardList &list, int card, Qt::KeyboardModifiers keys = {}) {
    // Scrolling moves the cards, so the rectangle is asked for only afterwards.
    list.ScrollToCard(card);
    QTest::mouseClick(list.viewport(), Qt::LeftButton, keys, list.CardRect(card).center());
}

inline QWidget &CardOf(CCardList &list, int card) {
    list.ScrollToCard(card);
    // A card is recognised by its place: the direct child of the viewport that fills exactly the
    // rectangle of that card.
    return Visible<QWidget>(*list.viewport(), [&](const QWidget &widget) {
        return widget.parent() == list.viewport() && widget.geometry() == list.CardRect(card);
    });
}

// Finds the row by its tooltip; a name that no row has clicks nothing.
inline void ChooseType(QWidget &editor, const QString &name) {
    QListWidget &types = Part<CChannelsList>(editor);
    for (int row = 0; row < types.count(); ++row) {
        if (types.item(row)->toolTip() == name) {
            QTest::mouseClick(types.viewport(), Qt::LeftButton, {}, types.visualItemRect(types.item(row)).center());
        }
    }
}

// Presses "Add" once for each name, in their order, so a name given twice is added twice.
inline void AddChannels(QWidget &editor, const QStringList &names) {
    for (const QString &name : names) {
        ChooseType(editor, name);
        Trigger(editor, "Add");
    }
}

/// The tests of an editor write into a folder of their own.
class CProfilesFolder {
public:
    CProfilesFolder() { QDir::setCurrent(folder.path()); }
    // Leaves the folder before the members are destroyed, so that it isn't the current one when it
    // is deleted.
    ~CProfilesFolder() { QDir::setCurrent(former); }

    QString Path(const QString &name) const { return folder.filePath(name); }

private:
    // Initialised before the body of the constructor changes the current folder, so it holds the
    // one from before.
    const QString former = QDir::currentPath();
    QTemporaryDir folder;
};
