// CMake wants a source file for every library; all code of libsorbelmatch.so comes from the rooms
// that are linked into it whole.
