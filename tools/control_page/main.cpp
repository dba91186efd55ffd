// Draws pages of controls in every skin into a folder: control_page FOLDER [LANGUAGE] [PAGE...]
// A language is its number in the menu: 2 is German, 14 Japanese.
// QT_SCALE_FACTOR=2 shows them as a high-resolution screen does.
#include <QApplication>
#include <QDir>
#include <QPainter>
#include <cstdio>
#include <memory>

#include "common/base/texts.h"
#include "pages.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/skin_theme.h"

namespace {

bool SavePage(const ControlPage &page, int skin, const QString &folder) {
    // Made anew for each skin and deleted on return, so no widget lives on into the next skin.
    const std::unique_ptr<QWidget> widget(page.make());
    widget->setAutoFillBackground(true);
    widget->show();
    // Lets the events that showing has queued be handled before the picture is taken.
    QApplication::processEvents();
    const QString path = QStringLiteral("%1/%2_skin%3.png").arg(folder, page.name).arg(skin);
    const bool saved = widget->grab().save(path);
    fprintf(saved ? stdout : stderr, "%s%s\n", saved ? "" : "Can't write ", qPrintable(path));
    return saved;
}

}  // namespace

int main(int argc, char **argv) {
    if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM")) {
        // Has to be set before QApplication is constructed, which picks the platform then. A value
        // from outside is kept.
        qputenv("QT_QPA_PLATFORM", "offscreen");
    }
    QApplication application(argc, argv);
    const QStringList arguments = application.arguments();
    if (arguments.size() < 2 || !QDir().mkpath(arguments[1])) {
        fprintf(stderr, "Use: control_page FOLDER [LANGUAGE] [PAGE...]\n");
        return 2;
    }
    SetTheme(&GetSkinTheme());
    LoadTranslations(QStringLiteral(":/Tarvik/Resources/"));
    QStringList wanted = arguments.mid(2);
    bool hasLanguage = false;
    // For "out 14 colors" this reads 14 and leaves "colors" as the only page. With a page name
    // first, or nothing, toInt fails and the list stays whole.
    const int language = wanted.value(0).toInt(&hasLanguage);
    if (hasLanguage) {
        SetLanguage(language);
        wanted.removeFirst();
    }
    bool saved = true;
    for (int skin = 1; skin <= 4; ++skin) {
        CSkinManager::Load(skin);
        for (const ControlPage &page : kControlPages) {
            if (wanted.isEmpty() || wanted.contains(page.name)) {
                // SavePage stands before the &&, so the remaining pages are still drawn after one
                // has failed.
                saved = SavePage(page, skin, arguments[1]) && saved;
            }
        }
    }
    // By now each page has been deleted, so no widget is left that could ask for the theme.
    SetTheme(nullptr);
    return saved ? 0 : 1;
}
