#pragma once

#include <QVector>

class CDeskWindow;
class CFadingWindow;
class CFixturesWindow;
class CLevelsWindow;
class CPagesWindow;
class CPresetsWindow;
class CTimeLineWindow;

/// The windows that the desk has, in the order in which they hear of things. A window may be missing: what isn't listed
/// isn't asked.
class CDeskWindows {
public:
    void Add(CDeskWindow &window) { all.append(&window); }
    void Remove(CDeskWindow &window);

    /// Tells all of them: ForEach(&CDeskWindow::TimerTick, elapsedMs). One that is told may open or close another.
    template <class Function, class... Arguments>
    void ForEach(Function function, Arguments &&...arguments) const {
        for (int i = 0; i < all.size(); ++i) {
            (all[i]->*function)(arguments...);
        }
    }
    const QVector<CDeskWindow *> &All() const { return all; }
    /// The presets and the cursors, as far as they are there.
    QVector<CLevelsWindow *> LevelsWindows() const;

    CFixturesWindow *fixtures = nullptr;
    CPagesWindow *pages = nullptr;
    CFadingWindow *fading = nullptr;
    CTimeLineWindow *timeLine = nullptr;
    CPresetsWindow *presets = nullptr;
    CLevelsWindow *cursors = nullptr;
    CDeskWindow *monitor = nullptr;  ///< of the levels that go out

private:
    QVector<CDeskWindow *> all;
};
