#pragma once

#include <functional>
#include <optional>

#include "common/profiles/profile.h"

class QWidget;

/// Opens and saves profiles for an editor. It asks the user, and tells him when something fails.
class CProfileFiles {
public:
    CProfileFiles(QWidget &window, const ProfilePolicy &policy, const QString &homeFolder);

    /// `folder` is where the question begins, and follows the answer.
    std::optional<CProfile> Open(const QString &title, QString &folder);
    /// Asks for the file. False as well when the user cancels, and for a profile without channels.
    bool SaveAs(CProfile &profile, const QString &name);
    bool Write(CProfile &profile, const QString &path);
    /// Asks whether to save a modified profile. False when the user cancels or `save` fails.
    bool MayLeave(const CProfile &profile, const QString &productName, const std::function<bool()> &save) const;

    /// Where a profile of that name belongs.
    QString PathFor(const QString &name) const;
    /// The file that was read or written last.
    QString LastPath() const { return lastPath; }

    bool modified = false;  ///< until the profile is written

private:
    QWidget &window;
    const ProfilePolicy &policy;
    const QString homeFolder;
    QString lastPath;
};
