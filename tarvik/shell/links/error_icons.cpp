/*
 * Shows failed connections as blinking icons at the end of the tool bar. A report changes a flag
 * in the options, and Build sets each icon's visibility from those flags, so a report that came
 * earlier isn't lost. Tick counts the time and swaps picture and blank for the visible icons
 * together.
 */
#include "tarvik/shell/links/error_icons.h"

#include <QAction>
#include <QToolBar>
#include <algorithm>

#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/shell/frame/main_actions.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kBlinkMs = 500;

struct ErrorRow {
    Icon32 icon;
    const char *connection;
};

// Indexed by the type that Error gets and clicked sends, so the rows must keep the order of the
// types: type 2 is Art-Net.
constexpr ErrorRow kErrors[CErrorIcons::kTypes] = {{Icon32::Usb, "USB"},
                                                   {Icon32::NetworkOff, "Network"},
                                                   {Icon32::ArtNetOff, "ArtNet"},
                                                   {Icon32::VisualiserOff, "3D"},
                                                   {Icon32::RemoteOff, "Smartphones"}};

}  // namespace

void CErrorIcons::Build(CMainActions &actions) {
    QToolBar &bar = actions.ToolBar();
    auto *spacer = new QWidget(&bar);
    spacer->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    bar.addWidget(spacer);
    for (size_t i = 0; i < icons.size(); i++) {
        icons[i] = bar.addAction(QString::fromLatin1(kErrors[i].connection), this, [this, i] { emit clicked(int(i)); });
        icons[i]->setVisible(GetOptions()->errorFlags[i]);
    }
    Draw();
}

void CErrorIcons::Draw() {
    QPixmap blank(32, 32);
    blank.fill(Qt::transparent);
    for (size_t i = 0; i < icons.size(); i++) {
        if (icons[i] && icons[i]->isVisible()) {
            icons[i]->setIcon(isBlank ? blank : CSkinManager::Picture(kErrors[i].icon));
        }
    }
}

void CErrorIcons::Error(int type, bool on) {
    auto &flags = GetOptions()->errorFlags;
    if (type < 0 || type >= kTypes || flags[size_t(type)] == on) {
        return;
    }
    flags[size_t(type)] = on;
    // Null until Build has run; the flag alone then keeps the report.
    if (icons[size_t(type)]) {
        icons[size_t(type)]->setVisible(on);
        // The blink starts again with the picture, so a new error is seen at once. The icon is
        // made visible before this, because Draw skips hidden ones.
        isBlank = false;
        blinkMs = 0;
        Draw();
    }
}

void CErrorIcons::Tick(int elapsedMs) {
    const auto &flags = GetOptions()->errorFlags;
    if (std::find(flags.begin(), flags.end(), true) == flags.end()) {
        return;
    }
    blinkMs += elapsedMs;
    if (blinkMs >= kBlinkMs) {
        // The rest counts towards the next swap: 480 ms and 40 ms more make one swap and leave 20
        // ms.
        blinkMs %= kBlinkMs;
        isBlank = !isBlank;
        Draw();
    }
}
