#pragma once

#include <QVariant>
#include <QWidget>

#include "common/widgets/later_question.h"
#include "sorvane/link/store/customs.h"

namespace sorvane {

class CChoice;
class CIconList;
class CSwitchIconCtrl;
class CZuLineEdit;

/// What all editors ask for: a name and an icon, and for some a picture file in its place.
class CLookPanel : public QWidget {
    Q_OBJECT

public:
    /// `pictureFolder` is where the user looked last.
    CLookPanel(QString &pictureFolder, QWidget *parent);

    /// Without a picture, not even an empty one, none can be chosen.
    void Load(const QString &name, const IconRef &icon, const std::optional<QString> &picture);
    QString Name() const;
    IconRef ChosenIcon() const;
    /// All of it, to compare.
    QVariantList Held() const { return {Name(), ChosenIcon().set, ChosenIcon().index, PicturePath()}; }
    QString PicturePath() const { return picturePath; }

signals:
    void edited();

private:
    void OnPictureStateChanged(bool on);
    bool AskPicture();

    QString &pictureFolder;
    QString picturePath;
    CZuLineEdit *nameEdit;
    CSwitchIconCtrl *pictureSwitch;
    CChoice *sets;
    CIconList *icons;
    CLaterQuestion question;
};

}  // namespace sorvane
