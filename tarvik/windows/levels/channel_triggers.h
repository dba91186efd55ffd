#pragma once

class QWidget;
struct TriggerFollowers;

/// Lets the user edit the triggers of a channel's fader, and of the further channels that he names.
void EditChannelTriggers(int universe, int address, QWidget *parent);

/// Gives the further channels what the channel has, or takes from them what it hasn't. Its own record goes when nothing
/// fires it.
void SpreadChannelTriggers(int universe, int address, const TriggerFollowers &followers);
