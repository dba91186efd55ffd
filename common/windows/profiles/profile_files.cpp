#include "common/windows/profiles/profile_files.h"

#include <QDir>

#include "common/base/texts.h"
#include "common/widgets/message_box.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/program/end_signals.h"

CProfileFiles::CProfileFiles(QWidget &parent, const ProfilePolicy &programPolicy, const QString &folder)
    : window(parent), policy(programPolicy), homeFolder(folder) {}

std::optional<CProfile> CProfileFiles::Open(const QString &title, QString &folder) {
    const QString path = AskOpenFile(&window, title, folder, GetProfileFilter());
    if (path.isEmpty()) {
        return std::nullopt;
    }
    CProfile profile;
    QString error;
    if (!profile.Load(path, policy, &error)) {
        ShowWarning(&window, Translate(Text::Error),
                    Translate(Text::CannotOpen).arg(path) + '\n' + TranslateMessage(error));
        return std::nullopt;
    }
    lastPath = path;
    return profile;
}

QString CProfileFiles::PathFor(const QString &name) const {
    const QString file = QString(name).replace('/', '-');
    return homeFolder + '/' + (file.isEmpty() ? QStringLiteral("Untitled") : file) + GetProfileExtension();
}

bool CProfileFiles::SaveAs(CProfile &profile, const QString &name) {
    if (profile.GetChannelCount() == 0) {
        return false;
    }
    QString folder = homeFolder;
    QDir().mkpath(folder);
    const QString path = AskSaveFile(&window, Translate(Text::SaveProfile), folder, QFileInfo(PathFor(name)).fileName(),
                                     GetProfileFilter(), GetProfileExtension().mid(1));
    return !path.isEmpty() && Write(profile, path);
}

bool CProfileFiles::Write(CProfile &profile, const QString &path) {
    QDir().mkpath(homeFolder);
    if (!profile.Save(path, policy)) {
        ShowWarning(&window, Translate(Text::Error), Translate(Text::CannotSave));
        return false;
    }
    lastPath = path;
    modified = false;
    return true;
}

bool CProfileFiles::MayLeave(const CProfile &profile, const QString &productName,
                             const std::function<bool()> &save) const {
    if (!modified || profile.GetChannelCount() == 0) {
        return true;
    }
    if (IsRescuing()) {
        save();
        return true;  // what else its window holds is kept in any case
    }
    const CModalGuard guard;
    const auto answer = CMessageBox(QMessageBox::Warning, productName,
                                    Translate(Text::ProfileModified) + ' ' + Translate(Text::SaveChangesQuestion),
                                    QMessageBox::Save | QMessageBox::Discard | QMessageBox::Cancel, &window)
                            .Run();
    const bool isAlone = answer == QMessageBox::NoButton;  // what else its window holds is kept
    return answer == QMessageBox::Discard || isAlone || (answer == QMessageBox::Save && save());
}
