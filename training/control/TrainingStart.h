#pragma once

#include "training/control/Training.h"

/// A training that has its riders and has not started. None when the lists differ in length, have
/// no or too many entries, name a device that the factory does not give, or the course is empty.
std::optional<Training> prepareTraining(const std::vector<SLUser *> &users,
                                        const std::vector<DeviceBase *> &devices, int courseType,
                                        SLPath *course, bool studio);

/// Starts the riders' devices and records, with \a previous as the first part of the ride when it
/// is given. When a device refuses, those before it are ended again and nothing is stored.
bool startRiders(Training &training, const SLTraining *previous);
