/*
 * Holds what the pages of the patch dialog share: the toolbar, the channel finder, the test bar,
 * and the current profile and start channel. SetProfile and SetStart carry a value from outside to
 * the subclass through TakeProfile and TakeStart; ShowProfile and ShowStart store it, update the
 * finder and emit the signal. A subclass calls Arrange to place its widgets between the shared
 * ones.
 */
#include "grelmo/windows/patch/patch_page.h"

#include <QBoxLayout>
#include <QToolBar>

#include "common/base/texts.h"
#include "common/widgets/popup_menu.h"
#include "grelmo/patch/test_output.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/patch/parts/patch_controls.h"
#include "grelmo/windows/patch/parts/test_play_bar.h"

// The subclass does not exist yet, so its virtual methods are only wired up here and not called.
// The page keeps a reference to the test output, which must outlive it.
CPatchPage::CPatchPage(PixelProfile firstProfile, int channel, CTestOutput &testOutput)
    : output(testOutput),
      tools(NewPatchToolBar()),
      finder(new CChannelFields(channel, channel / kUniverseChannels)),
      testBar(new CTestPlayBar([this] { return CountTestSteps(); })),
      profile(std::move(firstProfile)),
      start(channel) {
    finder->setObjectName("finder");
    finder->SetStep(ChannelsOf(*profile));
    connect(finder, &CChannelFields::changed, this, &CPatchPage::Find);
    connect(testBar, &CTestPlayBar::stepped, this, &CPatchPage::ShowTestStep);
    connect(testBar, &CTestPlayBar::playingChanged, this, [this](bool on) {
        // Runs at both start and stop, so no fixture stays lit from before.
        output.Darken();
        ShowTesting(on);
    });
}

void CPatchPage::Arrange(QWidget *left, QWidget *middle, QWidget *right) {
    auto *page = new QGridLayout(this);
    page->setContentsMargins(10, 10, 10, 10);
    page->setHorizontalSpacing(20);
    page->setVerticalSpacing(10);
    auto *top = new QHBoxLayout, *body = new QHBoxLayout;
    page->addLayout(top, 0, 0);
    page->addLayout(body, 1, 0);
    page->addWidget(testBar, 2, 0);
    page->setRowStretch(1, 1);
    page->setColumnStretch(0, 1);
    top->addWidget(tools, 1);
    top->addWidget(finder);
    body->setSpacing(0);
    if (left) {
        body->addWidget(left);
    }
    body->addWidget(middle, 1);
    if (right) {
        // Spans all three rows, beside the toolbar, the body and the test bar.
        page->addWidget(right, 0, 1, 3, 1);
    }
    SetTabOrderOf({tools, finder, left, middle, right, testBar});
}

QAction *CPatchPage::AddTool(QToolBar *bar, SkinPicture icon, const QString &text, const std::function<void()> &run) {
    return bar->addAction(CSkinManager::Picture(icon), text, this, run);
}

void CPatchPage::ShowIcon(QAction *tool, SkinPicture icon) {
    tool->setIcon(CSkinManager::Picture(icon));
}

QPoint CPatchPage::PlaceBelow(const QAction *tool) {
    // The tool must already be on a bar, because last() needs a non-empty list.
    const QWidget *button = tool->associatedWidgets().last();
    return button->mapToGlobal(button->rect().bottomLeft());
}

void CPatchPage::OfferBackground(const QAction *tool, bool hasPicture,
                                 const std::function<void(const QString &)> &set) {
    const auto browse = [this, set] {
        // Static, so the folder carries over to later calls and is shared by all pages. `set` is
        // captured by value, since the menu's action runs it later.
        static QString folder;
        if (const QString file = AskBackgroundPicture(this, folder); !file.isEmpty()) {
            set(file);
        }
    };
    if (!hasPicture) {
        browse();
        return;
    }
    QMenu *menu = NewPopupMenu(this);
    // Queued: the menu is gone before the file dialog opens.
    connect(menu->addAction(CSkinManager::Picture(Icon32::Open), Translate(Text::Open)), &QAction::triggered, this,
            browse, Qt::QueuedConnection);
    menu->addAction(CSkinManager::Picture(Icon32::Remove), Translate(Text::Remove), this, [set] { set({}); });
    PopUpBeside(*menu, PlaceBelow(tool));
}

bool CPatchPage::SetProfile(const PixelProfile &newProfile) {
    // An equal profile skips TakeProfile and succeeds. On a refusal the old profile stays, and no
    // signal is sent.
    if (newProfile != profile && !TakeProfile(newProfile)) {
        return false;
    }
    ShowProfile(newProfile);
    return true;
}

void CPatchPage::ShowProfile(const PixelProfile &newProfile) {
    // The new profile is stored before the signal, so listeners read it from Profile(). A repeated
    // call with the same one does nothing, even when TakeProfile has already shown it.
    if (std::exchange(profile, newProfile) != newProfile) {
        finder->SetStep(ChannelsOf(*profile));
        emit profileChanged();
    }
}

void CPatchPage::SetStart(int channel) {
    if (start != channel) {
        // Shown first, so that TakeStart finds the new channel in Start(). Unlike a profile, a
        // start cannot be refused.
        ShowStart(channel);
        TakeStart();
    }
}

void CPatchPage::ShowStart(int channel) {
    if (std::exchange(start, channel) != channel) {
        // The channel is absolute: with 512 to a universe, 1030 lies in universe 2, counted from
        // 0.
        finder->SetFirstUniverse(channel / kUniverseChannels);
        finder->SetChannel(channel);
        emit startChanged();
    }
}

void CPatchPage::EndTests() {
    testBar->Stop();
}
