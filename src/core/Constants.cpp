/*
 * Defines the one conversion stream that the header only declares.
 */
#include "core/Constants.h"

std::stringstream dk::streamforconvert;
