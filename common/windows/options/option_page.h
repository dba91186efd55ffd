#pragma once

#include <QVariant>
#include <QWidget>
#include <vector>

/// One page of the options dialog. Its texts follow the language by themselves.
class COptionPage : public QWidget {
    Q_OBJECT

public:
    /// Stores what doesn't act at once, and passes it to whatever runs.
    virtual void Apply() {}
    /// The parts whose fields Apply stores.
    virtual std::vector<const QWidget *> WaitingParts() const { return {}; }
    /// The page comes to the front: it shows how things stand now.
    virtual void Refresh() {}

    /// Whether the user has changed something that Apply has not stored yet.
    bool HasUnapplied() const;
    /// What the page shows now is what is stored.
    void MarkApplied();

signals:
    /// Something has begun, or ended, that the user must not walk away from.
    void lockDialog(bool locked);

protected:
    /// The fields in them wait for Apply.
    std::vector<const QWidget *> waiting;

private:
    QVariantList WaitingValues() const;

    QVariantList applied;
};
