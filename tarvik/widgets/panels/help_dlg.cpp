/*
 * Provides the frame of a help dialog: a text, a picture, and two buttons that turn pages. The
 * buttons call GoTo, which checks the number, stores it and calls the virtual ShowPage, where a
 * subclass fills the labels. CScrollHelpDlg has a single page and does without all that.
 */
#include "tarvik/widgets/panels/help_dlg.h"

#include <QBoxLayout>
#include <QLabel>
#include <QPushButton>

#include "common/base/texts.h"
#include "common/widgets/theme_icon.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

QPushButton *NewPageButton(Icon52 icon) {
    auto *button = new QPushButton;
    button->setFlat(true);
    // Push buttons in a dialog are auto-default otherwise, and Return would turn the page.
    button->setAutoDefault(false);
    button->setFixedSize(32, 32);
    button->setIconSize({32, 32});
    button->setIcon(CSkinManager::Picture(icon));
    return button;
}

}  // namespace

// ShowPage isn't called here, because during this constructor the call would reach the empty
// version of the base class and not that of the subclass.
CHelpDlg::CHelpDlg(int width, int height, int textHeight, int pageCount, QWidget *parent)
    : QDialog(parent, Qt::Tool),
      textLabel(new QLabel),
      pictureLabel(new QLabel),
      previousButton(NewPageButton(Icon52::Previous)),
      nextButton(NewPageButton(Icon52::Next)),
      pageCount(pageCount) {
    textLabel->setFixedHeight(textHeight);
    textLabel->setWordWrap(true);
    OfferTip(previousButton, Text::Previous);
    OfferTip(nextButton, Text::Next);
    connect(previousButton, &QPushButton::pressed, this, [this] { GoTo(page - 1); });
    connect(nextButton, &QPushButton::pressed, this, [this] { GoTo(page + 1); });

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(10, 10, 10, 10);
    column->setSpacing(10);
    column->addWidget(textLabel);
    column->addWidget(pictureLabel);
    column->addStretch();
    auto *buttons = new QHBoxLayout;
    buttons->addStretch();
    buttons->addWidget(previousButton);
    buttons->addWidget(nextButton);
    column->addLayout(buttons);
    // This also sets the maximum size, which sizeHint returns.
    setFixedSize(width, height);
}

void CHelpDlg::GoTo(int newPage) {
    // Pages count from 0. With three of them, Next on page 2 asks for 3 and nothing happens. The
    // number is stored before ShowPage, so that Page() already gives the new one there.
    if (newPage >= 0 && newPage < pageCount) {
        page = newPage;
        ShowPage();
    }
}

// The labels are filled directly, as one page needs no ShowPage, and the buttons are hidden
// because they could lead nowhere.
CScrollHelpDlg::CScrollHelpDlg(QWidget *parent) : CHelpDlg(720, 620, 60, 1, parent) {
    textLabel->setText(TranslateHelp(Help::ScrollBars));
    pictureLabel->setPixmap(QPixmap(QStringLiteral(":/Tarvik/Images/Help/Scroll/MacHelp.png")));
    previousButton->hide();
    nextButton->hide();
}
