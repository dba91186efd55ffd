/*
 * Binds the clock to its detector, actions and window by reference, so these must outlive it; the
 * other methods defined here have empty bodies.
 */
#include "tarvik/shell/beat_clock.h"

CBeatClock::CBeatClock(CBeatDetector &beatDetector, CMainActions &mainActions, QWidget &mainWindow)
    : detector(beatDetector), actions(mainActions), window(mainWindow) {}
void CBeatClock::Start() {}
void CBeatClock::Tick(int) {}
void CBeatClock::OnNewBeat() {}
void CBeatClock::ApplyBpmMode() {}
void CBeatClock::ApplyBpm(bool) {}
void CBeatClock::OnThresholdChanged(qreal) {}
void CBeatClock::OnBpm() {}
void CBeatClock::OnBPMWnd() {}
void CBeatClock::CloseBPMWnd() {}
void CBeatClock::RefreshSoundLevel(qreal) {}
