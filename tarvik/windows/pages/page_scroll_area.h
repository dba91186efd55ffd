#pragma once

#include <QScrollArea>

#include "tarvik/windows/pages/page_wnd.h"

/// Holds the page window; where there is more or less room its buttons are laid out again.
class CPageScrollArea : public QScrollArea {
    Q_OBJECT

public:
    using QScrollArea::QScrollArea;

protected:
    void resizeEvent(QResizeEvent *event) override {
        QScrollArea::resizeEvent(event);
        if (auto *page = qobject_cast<CPageWnd *>(widget())) {
            page->LayoutButtons();
        }
    }
};
