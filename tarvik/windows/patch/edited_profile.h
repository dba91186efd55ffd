#pragma once

#include <QObject>

class CFixtureProfileData;
class CPatchCopy;
class CProfile;

/// The profile that is open in the dialog for adding fixtures: its editor changes it, and the patch tab can patch it.
/// The working copy of the patch owns it, and all that were open before.
class CEditedProfile : public QObject {
    Q_OBJECT

public:
    explicit CEditedProfile(CPatchCopy &patch) : patch(patch) {}

    CFixtureProfileData *Get() const { return profile; }  // null for none
    /// A copy of it is open from now on, under the name of its file.
    void Open(const CProfile &original);
    /// The first change was made while none was open. The name stays.
    void Create(const CProfile &blank);
    void Close();
    /// Call it before every change: fixtures that were patched with the profile keep it as it is, and a copy goes on.
    /// It has no tables until it is refreshed.
    CFixtureProfileData &ForChange();

    /// Both tabs have a field for it.
    QString Name() const { return name; }
    void SetName(const QString &newName);

signals:
    void opened();  // another one, or none
    void created();
    void nameChanged();

private:
    CPatchCopy &patch;
    CFixtureProfileData *profile = nullptr;
    QString name;
};
