#include <filesystem>
#include <fstream>
#include <iterator>
#include <regex>
#include <set>
#include <sstream>

namespace {

namespace fs = std::filesystem;
using Folders = std::set<std::string>;

std::string textIn(const fs::path& file) {
	std::ifstream in(file);
	return {std::istreambuf_iterator<char>(in), {}};
}

template <class Visit>
void eachMatch(const std::string& text, const char* pattern, Visit visit) {
	std::regex regex(pattern);
	for (std::sregex_iterator it(text.begin(), text.end(), regex), end; it != end; ++it) visit(*it);
}

// The folders of src and what each may include, as CMakeLists.txt says: client_library(name folder what it stands on).
std::map<std::string, Folders> allowedIncludes(const fs::path& project) {
	std::map<std::string, Folders> allowed;
	eachMatch(textIn(project / "CMakeLists.txt"), R"(\nclient_library\((\w+) [\w/]+([^)]*)\))", [&](auto& line) {
		Folders& own = allowed[line[1]] = {line[1]};
		std::istringstream lower(line[2]);
		for (std::string name; lower >> name;)
			if (auto known = allowed.find(name); known != allowed.end())
				own.insert(known->second.begin(), known->second.end());
	});
	return allowed;
}

// Static libraries link even when one calls another that stands above it, so the includes are what tells.
TEST(Includes, PointOneWay) {
	auto project = fs::path(__FILE__).parent_path() / "../..";
	auto allowed = allowedIncludes(project);
	ASSERT_TRUE(allowed["lobby"].contains("widgets"));
	int checked = 0;
	for (auto& file : fs::recursive_directory_iterator(project / "src")) {
		auto way = file.path().lexically_relative(project / "src");
		if (!file.is_regular_file() || !way.has_parent_path()) continue;
		auto part = way.begin();
		if (*part == "fight" || *part == "menus") ++part;
		auto& own = allowed[*part];
		eachMatch(textIn(file.path()), R"re(#include "(\w+)/)re", [&](auto& include) {
			++checked;
			EXPECT_TRUE(own.contains(include[1])) << way << " includes " << include[1];
		});
	}
	EXPECT_GT(checked, 500);
}

}  // namespace
