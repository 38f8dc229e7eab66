// CMake wants a source file for every target, also for one whose code all comes from the libraries that are
// linked into it whole.
