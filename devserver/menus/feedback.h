#pragma once

#include <string>

// Where players' feedback goes for a developer to read, one line of JSON each. Without a file it is only heard.
void keepFeedbackIn(std::string path);
