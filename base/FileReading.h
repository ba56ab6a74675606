#pragma once

#include <cstdio>

class C_Str;

/// The next line that says something: empty lines and those that begin with "#" are passed over.
/// It comes without leading blanks, with its line end, and in pieces of 499 characters when it is
/// longer. 0 at the end of the file, \a line is then left alone.
int readNextLine(FILE *file, C_Str &line);

/// Turns the order of all \a length bytes around.
void reverseBytes(char *data, int length);
/// Turns the bytes within each of \a count elements of \a size bytes around.
void reverseElementBytes(char *data, int size, int count);
