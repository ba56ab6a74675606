#pragma once

#include <gtest/gtest.h>

#include <string>

/// What \a action reports on standard error.
template <class Action>
std::string reported(Action action)
{
    testing::internal::CaptureStderr();
    action();
    return testing::internal::GetCapturedStderr();
}
