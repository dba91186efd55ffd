/*
 * Shows one tool in a dialog of its own. SetContent puts the tool in, sets the title by its kind
 * and brings the window to the front. Escape and the close button both end in closeEvent, which
 * only emits attach: the tool stays inside until TakeContent fetches it.
 */
#include "tarvik/widgets/tabs/tool_wnd.h"

#include <QCloseEvent>
#include <QHBoxLayout>

#include "common/base/texts.h"
#include "common/widgets/theme.h"
#include "tarvik/widgets/tabs/vn_scroll_area.h"

CToolWnd::CToolWnd(QWidget *parent)
    : QDialog(parent, Qt::Dialog | Qt::WindowTitleHint | Qt::WindowMinMaxButtonsHint | Qt::WindowCloseButtonHint),
      content(new CVNScrollArea(this)) {
    content->setWidgetResizable(true);
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(0, 0, 0, 0);
    row->addWidget(content);
    setMinimumSize(800, 382);
}

void CToolWnd::SetContent(QWidget *tool, Kind newKind, Qt::Alignment alignment, Qt::ScrollBarPolicy horizontalBar) {
    kind = newKind;
    ExchangeContent(*content, tool, alignment, horizontalBar);
    Retranslate();
    show();
    activateWindow();
}

QWidget *CToolWnd::TakeContent() {
    return ExchangeContent(*content, nullptr);
}

void CToolWnd::Retranslate() {
    // Kind serves as the index, so the titles must keep the order of the enum: kFading is 3 and
    // gives Text::Fade.
    constexpr Text kTitles[] = {Text::Presets, Text::Cursors, Text::Commands, Text::Fade, Text::Timeline};
    setWindowTitle(Translate(kTitles[kind]));
}

void CToolWnd::reject() {
    // Escape would only hide the window, and its tool with it.
    close();
}

void CToolWnd::closeEvent(QCloseEvent *event) {
    // QDialog's own handler isn't called: it would call reject, which leads back to close.
    event->accept();
    emit attach();
}
