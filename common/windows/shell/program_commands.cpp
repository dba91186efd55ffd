#include "common/windows/shell/program_commands.h"

#include <QMenu>
#include <QProcess>

#include "common/base/texts.h"
#include "common/network/network_addresses.h"
#include "common/widgets/modal_boxes.h"

void ShowLocalAddresses(QWidget *parent, const QString &title) {
    const QString addresses = ListLocalAddresses();
    ShowInformation(parent, title, addresses.isEmpty() ? Translate(Text::Undefined) : addresses);
}

void StartSorvane(QWidget *parent) {
    const QString folder = QCoreApplication::applicationDirPath();
    if (!QProcess::startDetached(folder + QStringLiteral("/Sorvane"), {}, folder)) {
        ShowError(parent, QStringLiteral("Sorvane"), Translate(Text::NotInstalled).arg(QStringLiteral("Sorvane")));
    }
}

void FillRecentMenu(QMenu &menu, const QStringList &paths, QObject *receiver,
                    const std::function<void(const QString &)> &open) {
    menu.clear();
    menu.setEnabled(!paths.isEmpty());
    for (const QString &path : paths) {
        QAction *entry = menu.addAction(QString(path).replace('&', QLatin1String("&&")));
        QObject::connect(
            entry, &QAction::triggered, receiver, [open, path] { open(path); }, Qt::QueuedConnection);
    }
}
