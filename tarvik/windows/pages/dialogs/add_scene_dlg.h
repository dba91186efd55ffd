#pragma once

#include <QVector>

#include "common/widgets/bars/entry_dlg.h"
#include "tarvik/model/forward.h"

class QCheckBox;
class QLineEdit;

/// What a new scene is made of, or only the name of a copy. It changes nothing in the show.
class CAddSceneDlg : public CEntryDlg {
    Q_OBJECT

public:
    /// `ticked`: a running effect that is chosen from the start, or null.
    CAddSceneDlg(const CEffectScene *ticked, QWidget *parent);
    CAddSceneDlg(const QString &name, QWidget *parent);

    QString Name() const;
    bool WithLiveLevels() const;

    // Effects may end while the user thinks: only those that still run.
    CEffectScene *DynamicEffect() const;  // null for none
    QVector<CEffectScene *> StaticEffects() const;

private:
    struct Choice {
        QCheckBox *box;
        CEffectScene *effect;
        bool isStatic;
    };
    QVector<CEffectScene *> Ticked(bool isStatic) const;
    void AddEffects(bool isStatic, const QString &title, const CEffectScene *ticked);
    void KeepOneDynamic(const QCheckBox *ticked);

    QLineEdit *nameEdit;
    QCheckBox *liveBox = nullptr;  // null when only a name is asked for
    QVector<Choice> choices;
};
