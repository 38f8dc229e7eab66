#include "storage/DataSave.h"

void CDataSave::parsePuzzleAvatarData() {}

void CDataSave::refreshPuzzleAvatarData(const std::vector<std::string>&) {}

void CDataSave::addPuzzleAvatarData(const std::string&) {}
