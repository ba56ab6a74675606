#pragma once

/// Gives the application its look: style, colours, icon sizes, program icon. Call it once, right
/// after the application object exists; it also makes the icons (":/icons/NAME.svg") available.
void installLook();
