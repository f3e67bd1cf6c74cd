/*
 * Wraps a request's JSON into a form post and gets the JSON text back out of an answer's body.
 * post() escapes on the way out. decode() first undoes that escaping and then takes off one
 * enclosing pair of quotes.
 */
#include "net/api_wire.h"

#include "engine/platform/settings.h"

namespace {

bool staysPlain(char c) {
	return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '-' || c == '_' ||
	       c == '.' || c == '*';
}

int hexDigit(char c) {
	if (c >= '0' && c <= '9') return c - '0';
	if (c >= 'a' && c <= 'f') return c - 'a' + 10;
	if (c >= 'A' && c <= 'F') return c - 'A' + 10;
	return -1;
}

}  // namespace

std::string ApiWire::escape(std::string_view text) {
	static constexpr char digits[] = "0123456789ABCDEF";
	std::string out;
	out.reserve(text.size() * 3 / 2);
	for (char c : text) {
		// The cast in the last branch matters where char is signed: the byte 0xC3 would index
		// before the digits, but as uint8_t it becomes %C3.
		if (staysPlain(c))
			out += c;
		else if (c == ' ')
			out += '+';
		else
			(out += '%') += {digits[uint8_t(c) >> 4], digits[uint8_t(c) & 15]};
	}
	return out;
}

std::string ApiWire::unescape(std::string_view text) {
	std::string out;
	out.reserve(text.size());
	for (size_t i = 0; i < text.size(); ++i) {
		// A percent sign without two hex digits behind it is kept as it stands, so "100%"
		// survives.
		if (text[i] == '%' && i + 2 < text.size()) {
			int high = hexDigit(text[i + 1]), low = hexDigit(text[i + 2]);
			if (high >= 0 && low >= 0) {
				out += char(high << 4 | low);
				i += 2;
				continue;
			}
		}
		out += text[i] == '+' ? ' ' : text[i];
	}
	return out;
}

WebRequest::Options ApiWire::post(std::string_view json) {
	WebRequest::Options options;
	options.connectSeconds = 8;
	options.totalSeconds = Settings::getInt("api.timeout", 15);
	options.postBody = "params=" + escape(json);
	options.contentType = "application/x-www-form-urlencoded";
	options.maxBytes = size_t(16) << 20;
	return options;
}

std::optional<std::string> ApiWire::decode(std::string_view body) {
	std::string text = unescape(body);
	if (!text.starts_with('"') || !text.ends_with('"')) return text;
	// A lone quote both starts and ends the text, and size() - 2 would wrap around.
	if (text.size() < 2) return std::nullopt;
	return text.substr(1, text.size() - 2);
}
