/*
 * Shows a blinking tool bar icon for each connection type that has an error. The flags live in the
 * options, Error() changes them and Tick() drives a blink phase that all icons share.
 */
#include "tarvik/shell/error_icons.h"

#include <QAction>
#include <QToolBar>
#include <algorithm>

#include "tarvik/model/access.h"
#include "tarvik/model/options_store.h"
#include "tarvik/shell/main_actions.h"
#include "tarvik/widgets/skin_manager.h"

static constexpr int kBlinkMs = 500;

struct ErrorRow {
    int icon;
    const char *connection;
};
// The position is the error type, which also indexes the flags and icons, so the three must keep
// the same order.
static constexpr ErrorRow kErrors[CErrorIcons::kTypes] = {
    {106, "USB"}, {55, "Network"}, {59, "ArtNet"}, {57, "3D"}, {53, "Smartphones"}};

void CErrorIcons::Build(CMainActions &actions) {
    QToolBar &bar = actions.ToolBar();
    auto *spacer = new QWidget(&bar);
    // Takes up the free width and so pushes the icons to the far end of the bar.
    spacer->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    bar.addWidget(spacer);
    for (size_t i = 0; i < icons.size(); i++) {
        icons[i] = bar.addAction(QString::fromLatin1(kErrors[i].connection));
        // Picks up errors that were raised before the icons existed, when Error() could only set
        // the flag.
        icons[i]->setVisible(GetOptions()->errorFlags[i]);
    }
    Draw();
}

void CErrorIcons::Draw() {
    QPixmap blank(32, 32);
    blank.fill(Qt::transparent);
    for (size_t i = 0; i < icons.size(); i++) {
        if (icons[i] && icons[i]->isVisible()) {
            // In the dark phase the action stays visible with a transparent picture, so it keeps
            // its place in the bar.
            icons[i]->setIcon(isBlank ? blank : CSkinManager::Icon32(kErrors[i].icon));
        }
    }
}

void CErrorIcons::Error(int type, bool on) {
    auto &flags = GetOptions()->errorFlags;
    if (type < 0 || type >= kTypes || flags[size_t(type)] == on) {
        return;
    }
    flags[size_t(type)] = on;
    if (icons[size_t(type)]) {
        icons[size_t(type)]->setVisible(on);
        // Restarts the blinking in the lit phase, so a new error is seen at once.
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
        // Keeps the remainder: 480 ms plus a tick of 50 gives 530, so the phase flips and 30 ms
        // count towards the next.
        blinkMs %= kBlinkMs;
        isBlank = !isBlank;
        Draw();
    }
}
