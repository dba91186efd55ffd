#pragma once

#include <QWidget>
#include <optional>

#include "common/profiles/profile.h"

class CEditedProfile;
class CFixtureProfileData;
class CPatchCopy;
class CProfilesList;
class QComboBox;
class QLabel;
class QLineEdit;
class QListWidgetItem;
class QPushButton;
class QRadioButton;

/// Which profile is to be patched: the edited one, or one from the folders of the makers.
class CProfileChooser : public QWidget {
    Q_OBJECT

public:
    CProfileChooser(CPatchCopy &patch, CEditedProfile &edited, QWidget *parent = nullptr);

    /// Null for none. Only to be looked at: fixtures get what PrepareProfile gives.
    const CProfile *Chosen() const;
    int ChannelCount() const;
    QString Name() const;  // that fixtures are named after
    bool CanPatch() const { return ChannelCount() > 0 && !Name().isEmpty(); }
    /// The chosen profile within the working copy; null unless it can be patched.
    CFixtureProfileData *PrepareProfile();

    void ChooseEdited() { Choose(currentRadio); }
    void ListFolder();
    void Retranslate();

signals:
    void changed();
    void doubleClicked();

private:
    QString Folder() const;
    void OnSelProfileChanged();
    void OnRadioList();
    void Choose(QRadioButton *source);
    void OnDoubleClicked(const QListWidgetItem *item);
    void ShowProfileMenu();
    void RemoveProfile();
    void ImportProfile();

    CPatchCopy &patch;
    CEditedProfile &edited;
    std::optional<CProfile> listProfile;
    CFixtureProfileData *listCopy = nullptr;  // all fixtures share it until another is chosen

    QRadioButton *currentRadio, *listRadio;
    QLabel *nameLabel, *makerLabel;
    QLineEdit *nameEdit;
    QPushButton *importButton;
    QComboBox *makerList;
    CProfilesList *list;
};
