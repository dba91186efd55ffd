#pragma once

/// From now on the wheel scrolls the page under the mouse, and never changes a list, a number or a slider that happens
/// to lie there. It only turns the one that the user has clicked.
void LeaveWheelToPages();
