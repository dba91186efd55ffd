/*
 * Asks for the name of a new scene and, in its longer form, for what goes into it: live levels and
 * running effects. The first constructor builds the name row and a stretch at the end; the second
 * calls it and inserts its boxes between the two. AddEffects records each box with its effect in
 * `choices`, from which the answers are read. Many static effects can be ticked, but one dynamic
 * effect at most.
 */
#include "tarvik/windows/pages/dialogs/add_scene_dlg.h"

#include <QCheckBox>
#include <QLabel>
#include <QLineEdit>
#include <QVBoxLayout>

#include "common/base/texts.h"
#include "common/widgets/bars/title_strip.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/access.h"
#include "tarvik/model/pages/page.h"

CAddSceneDlg::CAddSceneDlg(const QString &name, QWidget *parent)
    : CEntryDlg(Translate(Text::AddScene), parent), nameEdit(new QLineEdit(name)) {
    auto *row = new QHBoxLayout;
    row->addWidget(new QLabel(Translate(Text::Name) + " :"));
    row->addWidget(nameEdit);
    Content().addLayout(row);
    Content().addStretch();
    nameEdit->setMinimumWidth(180);
    nameEdit->selectAll();
    nameEdit->setFocus();
}

// Needs a current page, whose scenes it counts for the name: with three of them it suggests "Scene
// 4".
CAddSceneDlg::CAddSceneDlg(const CEffectScene *ticked, QWidget *parent)
    : CAddSceneDlg(QStringLiteral("Scene %1").arg(GetShow()->Content().currentPage->scenes.Count() + 1), parent) {
    liveBox = new QCheckBox(Translate(Text::AddLiveLevels));
    liveBox->setChecked(GetShow()->layers.HasLiveLevels());
    // Index 1 is right below the name row.
    Content().insertWidget(1, liveBox);
    AddEffects(true, Translate(Text::StaticEffects), ticked);
    AddEffects(false, Translate(Text::DynamicEffects), ticked);
}

void CAddSceneDlg::AddEffects(bool isStatic, const QString &title, const CEffectScene *ticked) {
    bool hasTitle = false;
    for (const auto &effect : GetShow()->Content().runningEffectScenes) {
        if (effect->IsPresetEffect() != isStatic) {
            continue;
        }
        if (!hasTitle) {
            // One before the end, so the stretch stays last. The title is added with the first
            // effect of its kind, so an empty group shows none.
            Content().insertWidget(Content().count() - 1, new CTitleWnd(title));
            hasTitle = true;
        }
        // Qt takes a single & as the mark of a shortcut key, so it is doubled to be shown.
        auto *box = new QCheckBox(QString(effect->name).replace('&', QLatin1String("&&")));
        box->setChecked(effect.get() == ticked);
        choices.append({box, effect.get(), isStatic});
        Content().insertWidget(Content().count() - 1, box);
        if (!isStatic) {
            connect(box, &QCheckBox::toggled, this, [this, box](bool on) {
                if (on) {
                    KeepOneDynamic(box);
                }
            });
        }
    }
}

void CAddSceneDlg::KeepOneDynamic(const QCheckBox *ticked) {
    for (const Choice &choice : choices) {
        if (!choice.isStatic && choice.box != ticked) {
            // This emits toggled(false), which the handler ignores, so the boxes don't set each
            // other off.
            choice.box->setChecked(false);
        }
    }
}

QString CAddSceneDlg::Name() const {
    return nameEdit->text();
}

bool CAddSceneDlg::WithLiveLevels() const {
    // The form with just a name makes no such box, and the answer is no.
    return liveBox && liveBox->isChecked();
}

QVector<CEffectScene *> CAddSceneDlg::Ticked(bool isStatic) const {
    QVector<CEffectScene *> ticked;
    for (const Choice &choice : choices) {
        if (choice.isStatic == isStatic && choice.box->isChecked() &&
            GetShow()->Content().runningEffectScenes.IndexOf(choice.effect) >= 0) {
            ticked.append(choice.effect);
        }
    }
    return ticked;
}

CEffectScene *CAddSceneDlg::DynamicEffect() const {
    // Null when no dynamic effect is ticked.
    return Ticked(false).value(0, nullptr);
}

QVector<CEffectScene *> CAddSceneDlg::StaticEffects() const {
    return Ticked(true);
}
