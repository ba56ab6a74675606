#pragma once

/// Gives the application its look: style, colours, icon sizes, program icon. Call it once, right
/// after the application object exists; it also makes the icons (":/icons/NAME.svg") available.
void installLook();

/// A length that suits the usual letters, for those of this screen: between the toolkit's whole
/// steps of scaling only they grow.
int forLetters(int pixels);
