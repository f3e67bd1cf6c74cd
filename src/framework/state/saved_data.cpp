#include "framework/state/saved_data.h"

#include <algorithm>

#include "engine/core/patch.h"

int SavedData::getNum(int gsid) {
	PATCHABLE(SavedData::getNum, this, gsid);
	auto found = m_gsidNum.find(gsid);
	return found == m_gsidNum.end() ? 0 : found->second;
}

int SavedData::somethingEnough(int gsid, int needNum) {
	PATCHABLE(SavedData::somethingEnough, this, gsid, needNum);
	return getNum(gsid) - needNum;
}

void SavedData::getSortedMyGsidList(std::vector<int>& outList) {
	outList.clear();
	for (auto& [gsid, num] : m_gsidNum) outList.push_back(gsid);
	std::sort(outList.begin(), outList.end());
}
