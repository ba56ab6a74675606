#pragma once

// What nearly every file with Qt in it uses. Precompiled once for each library.

#include <QtCore/QtCore>

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#ifdef QT_WIDGETS_LIB
#include <QtWidgets/QtWidgets>
#endif
