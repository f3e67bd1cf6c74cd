/*
 * Builds a tree of objects, or a table of animation states, from the XML of a template.
 * readTemplate runs one Reader, which parses the text and goes down the elements: build handles
 * repeats, buildOne makes an object, and buildInside turns to its children. Attributes pass
 * through ObjectFiller, which also keeps the references until the tree is complete. Used templates
 * are fetched through the caller's function and kept by path for the length of the read. Mistakes
 * leave as exceptions with file and line, so stand() has to be called when the work moves to
 * another element.
 */
#include "engine/assets/template_reader.h"

#include <fmt/format.h>

#include <pugixml.hpp>

#include "engine/assets/field_text.h"
#include "engine/assets/names.h"
#include "engine/assets/object_filler.h"
#include "engine/classes.h"
#include "engine/motion/animator.h"

namespace {

// What an element brings along: its components, and attributes it has unless told otherwise.
struct Widget {
	std::string_view element;
	std::vector<std::string_view> classes;
	std::vector<std::pair<std::string_view, std::string_view>> defaults;
	bool label = false;  // shows its words on a text inside
};

const Widget widgets[] {
    {"object", {}, {}},
    {"page", {}, {{"anchor", "stretch"}}},
    {"image", {"Image"}, {}},
    {"text", {"Text"}, {{"size", "200,40"}, {"hit", "false"}}},
    {"button", {"Image", "Button"}, {{"size", "180,64"}, {"style", "primary"}}, true},
    {"toggle", {"Image", "Toggle"}, {{"size", "48,48"}, {"style", "toggle"}}, true},
    {"slider", {"Image", "Slider"}, {{"size", "300,28"}, {"style", "bar"}}},
    {"input", {"Image", "InputField"}, {{"size", "320,56"}, {"style", "input"}}, true},
    {"scroll", {"Image", "ScrollView", "Mask"}, {}},
    {"mask", {"Mask"}, {}},
    {"list", {"Layout"}, {{"direction", "vertical"}}},
    {"grid", {"Layout"}, {{"direction", "grid"}}},
};

// The file an element stands in, and the round of the repeat around it.
struct Place {
	// Views only: the text must outlive the read, since the lines of mistakes are counted in it.
	std::string_view file, xml;
	int number = 0;          // {n}
	std::string_view value;  // {v}
	int depth = 0;           // of templates in templates
};

struct Attribute {
	std::string_view name;
	std::string text;
};

struct Attributes : std::vector<Attribute> {
	const std::string* find(std::string_view name) const {
		for (auto& a : *this)
			if (a.name == name) return &a.text;
		return nullptr;
	}
	std::string take(std::string_view name) {
		auto found = std::find_if(begin(), end(), [&](auto& a) { return a.name == name; });
		if (found == end()) return {};
		std::string text = std::move(found->text);
		erase(found);
		return text;
	}
};

std::string filled(std::string_view text, const Place& place) {
	std::string out;
	// Both marks are three characters long, hence the 3: in round 3, "cell_{n}_a" gives "cell_3"
	// and goes on with "_a".
	for (size_t at; (at = text.find('{')) != text.npos; text.remove_prefix(at + 3)) {
		out += text.substr(0, at);
		auto mark = text.substr(at, 3);
		if (mark == "{n}")
			out += std::to_string(place.number);
		else if (mark == "{v}")
			out += place.value;
		else
			return out.append(text.substr(at));
	}
	return out.append(text);
}

Attributes attributesOf(pugi::xml_node node, const Place& place) {
	Attributes out;
	for (auto a : node.attributes()) {
		std::string_view name = a.name();
		// These three steer build() and don't describe the object, so they are kept away from the
		// filler.
		if (name != "repeat" && name != "from" && name != "step") out.push_back({name, filled(a.value(), place)});
	}
	return out;
}

class Reader {
public:
	Reader(const FindFragment& find, TemplateUse& use) : findFragment(find), use(use) {}

	std::shared_ptr<Asset> read(std::string_view name, const Place& place) {
		pugi::xml_document document;
		auto top = parse(document, place);
		std::shared_ptr<Asset> made;
		if (std::string_view(top.name()) == "animator")
			made = readAnimation(top, place);
		else {
			Object& object = build(top, nullptr, place);
			// A name in the file wins over the template's own. A "use" on top has already named
			// its object in buildFragment.
			if (std::string_view(top.name()) != "use" && !top.attribute("name")) object.setName(std::string(name));
			// Only now does every object exist, so a path may also lead to one that stands later
			// in the file.
			filler.resolveReferences();
			auto page = std::make_shared<Template>();
			page->root = std::move(root);
			page->bytes = objects * 600;
			made = page;
		}
		made->name = name;
		use.unknownClasses = std::move(filler.unknownClasses);
		return made;
	}

private:
	pugi::xml_node parse(pugi::xml_document& document, const Place& place) {
		auto result = document.load_buffer(place.xml.data(), place.xml.size());
		// Set before the check, so that a parse error is reported at the point where pugixml
		// stopped.
		stand(place, result.offset);
		if (!result) filler.fail(result.description());
		return document.document_element();
	}

	// Mistakes found from here on are reported for this line.
	void stand(const Place& place, ptrdiff_t offset) { filler.where = {place.file, place.xml, offset}; }
	void stand(const Place& place, pugi::xml_node node) { stand(place, node.offset_debug()); }

	// One object, or one for each round of its repeat. Answers the last.
	Object& build(pugi::xml_node node, Object* parent, const Place& place) {
		stand(place, node);
		auto repeat = node.attribute("repeat");
		if (!repeat) return buildOne(node, parent, place);

		auto values = split(repeat.value(), ',');
		float count = 0;
		// "3" means three rounds, while "a,b" or a lone "a" gives one round for each value. In a
		// counted repeat {v} keeps the value of the round outside.
		bool counted = values.size() == 1 && readNumber(values[0], count);
		if (!counted) count = float(values.size());
		Vec2 step;
		// Without a parent there is room for one root only, so the top element can't repeat. An
		// empty repeat ends here too, with a count of 0.
		if (count < 1 || count > 1000 || !parent)
			filler.fail("repeat is a number, or a list of values, of inner objects");
		if (auto a = node.attribute("step"); a && !readVector(a.value(), step)) filler.fail("step is \"x,y\"");

		Object* last = nullptr;
		for (int i = 0; i < int(count); ++i) {
			Place round = place;
			round.number = node.attribute("from").as_int(1) + i;
			if (!counted) round.value = values[size_t(i)];
			last = &buildOne(node, parent, round);
			// Added to the position that the element itself asks for: with step "0,-50" three
			// rounds stand 0, -50 and -100 below it.
			last->setPosition(last->position() + step * float(i));
		}
		return *last;
	}

	Object& buildOne(pugi::xml_node node, Object* parent, const Place& place) {
		std::string_view element = node.name();
		if (element == "use") return buildFragment(node, parent, place);
		auto* widget =
		    std::find_if(std::begin(widgets), std::end(widgets), [&](auto& w) { return w.element == element; });
		if (widget == std::end(widgets)) filler.fail(fmt::format("<{}> isn't known", element));

		auto attributes = attributesOf(node, place);
		// Text between the tags counts as a "text" attribute and, standing last, wins over one
		// given in the tag.
		if (auto text = trimmed(node.child_value()); !text.empty()) attributes.push_back({"text", filled(text, place)});
		// Defaults go to the front, so that what the file says is applied after them: a sprite
		// given to a button comes after the default style.
		for (auto& [name, text] : widget->defaults)
			if (!attributes.find(name)) attributes.insert(attributes.begin(), {name, std::string(text)});
		// A scroll view needs a picture to feel the finger, but shows one only when asked.
		bool bare = !attributes.find("sprite") && !attributes.find("style") && !attributes.find("color");
		if (element == "scroll" && bare) attributes.push_back({"color", "#FFFFFF00"});

		Object& object = create(parent, element);
		for (auto name : widget->classes) filler.addComponent(object, name);
		// Has to come before apply(), or attributes meant for the text inside would be refused.
		if (widget->label) filler.expectLabel(object);
		apply(object, attributes);
		// A default size counts as given, so this reaches an image but not a button, which has
		// 180,64 by default.
		if (!attributes.find("size") && attributes.find("sprite")) takeSizeOfSprite(object);
		// Working out the argument creates the text inside, so an input has one even without
		// words.
		if (element == "input" && !attributes.find("label")) filler.set(object, "label", filler.labelOf(object).name());
		// With a "bar" attribute the template brings its own parts, so neither bar nor knob is
		// added.
		if (element == "slider" && !attributes.find("bar")) addSliderParts(object);
		buildInside(node, object, place);
		return object;
	}

	void addSliderParts(Object& slider) {
		for (auto [name, field] : {std::pair {"bar", "bar"}, {"knob", "handle"}}) {
			Object& part = create(&slider, name);
			filler.addComponent(part, "Image");
			bool bar = std::string_view(name) == "bar";
			if (bar)
				apply(part, {{{"anchor", "stretch"}, {"style", "bar_gold"}, {"fill", "horizontal"}, {"hit", "false"}}});
			else
				apply(part, {{{"size", "46,46"}, {"style", "knob"}}});
			filler.set(slider, field, name);
		}
	}

	Object& create(Object* parent, std::string_view name) {
		++objects;
		if (parent) return parent->addChild(std::string(name));
		root = std::make_unique<Object>(std::string(name));
		return *root;
	}

	void apply(Object& object, const Attributes& attributes) {
		// Others are measured by these or look at what they add.
		static constexpr std::string_view first[] {"class", "label", "anchor", "pivot"};
		// Thus "margin" sees the final anchors and pivot wherever it stands in the tag, and fields
		// find the components that "class" added.
		for (auto name : first)
			if (auto* text = attributes.find(name)) filler.set(object, name, *text);
		for (auto& a : attributes)
			if (std::find(std::begin(first), std::end(first), a.name) == std::end(first))
				filler.set(object, a.name, a.text);
	}

	static void takeSizeOfSprite(Object& object) {
		// Between spread anchors the size holds margins, so the size of the sprite would mean
		// something else there.
		if (object.anchorMin() != object.anchorMax()) return;
		for (auto& c : object.components()) {
			auto* picture = ComponentClass::ofObject(*c).record->find("picture");
			if (!picture || picture->kind != FieldKind::AssetRef) continue;
			// The field is read in place through its offset, which holds only while "picture" is a
			// SpritePtr in the component itself.
			auto& sprite = *reinterpret_cast<SpritePtr*>(reinterpret_cast<char*>(c.get()) + picture->offset);
			if (sprite) object.setSizeDelta(sprite->size);
			return;
		}
	}

	void buildInside(pugi::xml_node node, Object& object, const Place& place) {
		for (auto child : node.children()) {
			if (child.type() != pugi::node_element) continue;
			stand(place, child);
			std::string_view element = child.name();
			if (element == "component")
				buildComponent(child, object, place);
			else if (element == "animator")
				buildAnimator(child, object, place);
			else if (element == "with")
				change(child, object, place);
			else
				build(child, &object, place);
		}
	}

	void buildComponent(pugi::xml_node node, Object& object, const Place& place) {
		auto attributes = attributesOf(node, place);
		std::string name = attributes.take("class");
		if (name.empty()) filler.fail("a component needs its class");
		Component* made = filler.addComponent(object, name);
		// The filler has noted the unknown class. Its fields can't be checked, so they are passed
		// over.
		if (!made) return;
		for (auto& a : attributes)
			if (!filler.setField(*made, a.name, a.text))
				filler.fail(fmt::format("{} has no field \"{}\"", name, a.name));
	}

	// --- templates in templates ---

	// <use template="common/item_cell" name="..."/>: its attributes and children come on top of the template's own.
	Object& buildFragment(pugi::xml_node node, Object* parent, const Place& place) {
		auto attributes = attributesOf(node, place);
		std::string path = attributes.take("template");
		// Depth grows by one with each template inside another, so one that uses itself stops here
		// instead of recursing until the stack is gone. A use at depth 20 still works, at 21 it
		// fails.
		if (place.depth > 20) filler.fail(fmt::format("\"{}\" uses itself", path));
		Used& used = fragment(path);
		Place inside {used.text.file, used.text.text, place.number, place.value, place.depth + 1};
		auto top = used.document.document_element();
		// Parsed on first use only; later uses build again from the same document, with their own
		// number and value.
		if (!top) top = parse(used.document, inside);
		Object& object = build(top, parent, inside);
		if (!top.attribute("name")) object.setName(std::string(lastPart(path)));
		// build() has moved the place into the other file, but mistakes in the attributes and
		// children below belong to this one.
		stand(place, node);
		apply(object, attributes);
		buildInside(node, object, place);
		return object;
	}

	// Read once, however often a template uses it.
	struct Used {
		// Kept next to the document, since places and queued references hold views of it.
		TemplateText text;
		pugi::xml_document document;
	};

	Used& fragment(const std::string& path) {
		if (auto known = fragments.find(path); known != fragments.end()) return known->second;
		// Noted before the search, so the caller learns of the path even when the read fails here.
		use.fragments.insert(path);
		auto found = findFragment ? findFragment(path) : std::nullopt;
		if (!found) filler.fail(fmt::format("there is no template \"{}\"", path));
		// References to elements of an unordered_map survive later insertions; nested uses add
		// more while this one is still being built.
		Used& used = fragments[path];
		used.text = std::move(*found);
		return used;
	}

	// <with path="icon" sprite="..."/>: changes an object that a used template brought along.
	void change(pugi::xml_node node, Object& object, const Place& place) {
		auto attributes = attributesOf(node, place);
		std::string path = attributes.take("path");
		Object* target = object.find(path);
		if (!target) filler.fail(fmt::format("{} has nothing at \"{}\"", object.name(), path));
		apply(*target, attributes);
		buildInside(node, *target, place);
	}

	// --- animations ---

	void buildAnimator(pugi::xml_node node, Object& object, const Place& place) {
		Component* animator = filler.addComponent(object, "Animator");
		if (!animator) return;
		for (auto& a : attributesOf(node, place))
			if (!filler.setField(*animator, a.name, a.text))
				filler.fail(fmt::format("an animator has no \"{}\"", a.name));
		// States written inside make a table of their own, set after the attributes. Without them
		// the attributes have the last word.
		if (!node.child("state")) return;
		auto* table = ComponentClass::ofObject(*animator).record->find("table");
		table->setAsset(reinterpret_cast<char*>(animator) + table->offset, readAnimation(node, place));
	}

	std::shared_ptr<AnimationTable> readAnimation(pugi::xml_node node, const Place& place) {
		auto table = std::make_shared<AnimationTable>();
		for (auto child : node.children("state")) {
			auto& state = table->states.emplace_back();
			state.name = child.attribute("name").value();
			state.length = child.attribute("length").as_float(1);
			state.loop = child.attribute("loop").as_bool();
			for (auto e : child.children("event"))
				state.events.push_back({e.attribute("at").as_float(), e.attribute("call").value()});
			for (auto t : child.children("to"))
				state.transitions.push_back({t.attribute("state").value(), t.attribute("when").value(),
				                             t.attribute("value").as_int(1), t.attribute("atEnd").as_bool()});
			for (auto t : child.children("track"))
				state.tracks.push_back(
				    {t.attribute("path").value(), t.attribute("property").value(), readKeys(t, place)});
		}
		// Checked when all states are read, since a transition may lead to a later one.
		for (auto& state : table->states)
			for (auto& to : state.transitions)
				if (std::none_of(table->states.begin(), table->states.end(), [&](auto& s) { return s.name == to.to; }))
					filler.fail(fmt::format("there is no state \"{}\" to go to", to.to));
		return table;
	}

	// "0:1, 0.2:1.3, 0.4:1": seconds and value.
	std::vector<std::pair<float, float>> readKeys(pugi::xml_node track, const Place& place) {
		stand(place, track);
		std::vector<std::pair<float, float>> keys;
		for (auto key : split(track.attribute("keys").value(), ',')) {
			// "0.2:1.3" is cut at 3 into 0.2 and 1.3. Without a colon the second part is empty,
			// which readNumber refuses; the limit on its start keeps substr from throwing.
			size_t colon = std::min(key.find(':'), key.size());
			auto& [at, value] = keys.emplace_back();
			if (!readNumber(key.substr(0, colon), at) ||
			    !readNumber(key.substr(std::min(colon + 1, key.size())), value))
				filler.fail("keys are \"seconds:value, ...\"");
		}
		return keys;
	}

	const FindFragment& findFragment;
	TemplateUse& use;
	std::unordered_map<std::string, Used> fragments;
	std::unique_ptr<Object> root;
	ObjectFiller filler;
	size_t objects = 0;
};

}  // namespace

std::shared_ptr<Asset> readTemplate(std::string_view xml, const std::string& name, const std::string& file,
                                    const FindFragment& find, TemplateUse& use) {
	// The classes must be known before the Reader looks up the first component.
	registerEngineClasses();
	return Reader(find, use).read(lastPart(name), {file, xml});
}
