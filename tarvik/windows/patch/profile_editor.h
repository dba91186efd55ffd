#pragma once

#include <QWidget>

/// The tab in which the CEditedProfile is edited, as the dialog for adding fixtures speaks to it.
class CProfileEditor : public QWidget {
public:
    using QWidget::QWidget;

    /// Whether the dialog may be left. Asks about changes that aren't saved.
    virtual bool MaybeSave() = 0;
    /// The tab is left, and the profile may be patched: what only its controls know goes into it.
    virtual void CommitEdits() = 0;
    virtual void Retranslate() = 0;
};
