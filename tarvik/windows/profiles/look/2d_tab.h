#pragma once

#include <QWidget>

class CBeamsView;
class CProfileHost;
class QListWidget;

/// The shape of a profile's symbol, and where its beams lie.
class C2DTab : public QWidget {
public:
    C2DTab(CProfileHost &host, QWidget *parent);

    void Load();
    /// Gives the profile so many, in rows.
    void CreateBeams(int count);

private:
    CProfileHost &host;
    QListWidget *shapes;
    CBeamsView *beamsView;
};
