#pragma once

// OpenGL 2.1 with its functions declared, for files that also use Qt. Files with GLEW don't
// include this.
#include <QtGui/qopengl.h>

#include <GL/glu.h>
