#pragma once

/// Gives all effect scenes new places, kind by kind: presets, colours, matrix effects, movements, others. Each kind
/// begins a row.
void ArrangeEffects(int columns);
