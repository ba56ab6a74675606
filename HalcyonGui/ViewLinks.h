#pragma once

/// Moves the 3D camera over the middle of the 2D map; its height and direction stay.
void show2DPositionIn3D();
/// Shows the ground under the 3D camera on the 2D map.
void show3DPositionIn2D();
