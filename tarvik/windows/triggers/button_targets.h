#pragma once

#include <QTabWidget>

#include "tarvik/windows/triggers/targets_model.h"

class QLabel;

/// A tab for each page of the show, in which the user ticks the scenes and the other buttons that a trigger button
/// starts or stops. The ticks wait here for Store.
class CButtonTargets : public QTabWidget {
public:
    explicit CButtonTargets(CTriggerButtonData &button);

    /// What is ticked, in the order of the show. They get their parents from their layout.
    QWidget *SceneSummary() const { return scenes.summary; }
    QWidget *ButtonSummary() const { return buttons.summary; }

    bool IsChanged() const;
    void Store();
    void SceneGone(const CScene &scene);

    QSize sizeHint() const override { return minimumSize(); }

private:
    /// All about the targets of one kind.
    template <class Target>
    struct Kind {
        Kind(Text title, const typename CTargetsModel<Target>::Links &links);
        QWidget *NewTable(CPage &page, const OwnedList<Target> &targets, const Target *leftOut);
        void UpdateSummary();

        const Text title;
        typename CTargetsModel<Target>::Links links;
        std::vector<CTargetsModel<Target> *> models;  // one for each page; their tables own them
        QLabel *lines;
        QWidget *summary;
    };

    CTriggerButtonData &button;
    Kind<CScene> scenes;
    Kind<CTriggerButtonData> buttons;
};
