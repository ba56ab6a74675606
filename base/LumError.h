#pragma once

/// The process-wide error reporter of everything that has no window. A report is one text on
/// standard error (or in the file named by ERROUT); the caller then goes on with a neutral result.
///
/// Levels 0 to 2 are warnings, 3 to 5 errors, 6 to 8 fatal errors. A report is written from the
/// print threshold on (2, or ERRORLEVEL), waits for the return key from the wait threshold on (9)
/// and ends the process from the break threshold on (9). Reports may come from any thread.
///
/// \a where is the signature of the reporting operation, \a format a printf format: a text that
/// comes from elsewhere goes through "%s".
void LumError(int level, const char *where, const char *format, ...)
    __attribute__((format(printf, 3, 4)));

/// A value outside the accepted range is itself reported and changes nothing.
void LumError_setErrorLevelPrint(int level); ///< -1 to 9
void LumError_setErrorLevelWait(int level);  ///< 0 to 9
void LumError_setErrorLevelBreak(int level); ///< 0 to 9
int LumError_getErrorLevelPrint();
int LumError_getErrorLevelWait();
int LumError_getErrorLevelBreak();

/// Sends all later reports to the named file, which is emptied.
void LumError_setOutputFile(const char *name);
void LumError_printConfiguration();
/// Reads ERRORLEVEL and ERROUT; the first report does so by itself.
void LumError_init();
