#pragma once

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

signals:
    /// Something has begun, or ended, that the user must not walk away from.
    void lockDialog(bool locked);
};
