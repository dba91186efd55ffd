/*
 * Builds the checkable menu entries and the small icon-only tool bars that several windows share.
 */
#include "common/windows/timeline/bars/small_parts.h"

#include <QToolBar>

#include "common/widgets/bars/tool_button_style.h"
#include "common/widgets/theme.h"

namespace {

constexpr QSize kSmallIcon(16, 16);

}  // namespace

void AddCheck(QMenu &menu, const QString &text, bool isChecked, const std::function<void()> &action) {
    QAction *const entry = menu.addAction(text, action);
    entry->setCheckable(true);
    entry->setChecked(isChecked);
}

QToolBar *NewSmallToolBar(const TimeLineLook &look, QWidget *parent) {
    auto *bar = new QToolBar(parent);
    bar->setIconSize(kSmallIcon);
    bar->setToolButtonStyle(Qt::ToolButtonIconOnly);
    UseToolButtonStyle(bar);
    // Holds `look` by reference, so the look has to outlive the bar. With the bar as its context,
    // the connection ends when the bar is deleted.
    const auto takeSheet = [bar, &look] { bar->setStyleSheet(look.ToolBarSheet()); };
    QObject::connect(&Theme(), &CTheme::changed, bar, takeSheet);
    takeSheet();
    return bar;
}
