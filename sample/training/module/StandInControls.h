#pragma once

/// What the stand-in driver exports beside a driver's entry points: with these a test plays the
/// device, which answers nothing while it is not connected. Only the one on port 1 pedals by
/// itself; those on other ports do what they are told.
extern "C" {

void standInSetData(int handle, int id, double value); ///< what getData answers
void standInSetInfo(int handle, int id, int value);    ///< what getInfo answers
void standInSetKey(int handle, int key, bool isDown);  ///< key 1 to 4

/// Tells \a listener of every setData from now on, and of every endTraining as the id 0.
void standInSetListener(void (*listener)(int handle, int id, double value));

/// Lets \a taker say which setData and endTraining is taken; the others are refused.
void standInSetTaker(bool (*taker)(int handle, int id, double value));
}
