/*
 * Finds out which colliders touch, tells the listeners on their objects, and answers overlap and
 * cast queries. Once per Contacts phase, step brings the search tree up to date, compares what
 * moved with its neighbours, and makes the calls only when all comparing is done. Colliders come
 * and go through OnEnable and OnDisable; contacts cut off that way wait in ended for the next
 * step, or are told at once by farewell when one is destroyed. Queries refresh the same tree, and
 * what they find moved stays marked for the next step.
 */
#include "engine/contacts/contacts.h"

#include <box2d/b2_dynamic_tree.h>

#include <algorithm>

#include "engine/core/app.h"

// The colliders of the running game that are shown and switched on, in a search tree.
class ContactWorld {
public:
	explicit ContactWorld(App& app) {
		app.onPhase(Phase::Contacts, [this] { step(); });
	}

	void add(Collider& c) {
		c.index = all.size();
		// Makes the next refresh place it; until then it has no leaf and can't be found.
		c.changed();
		all.push_back(&c);
	}

	void remove(Collider& c) {
		// The last collider fills the gap, so the list needs no search but keeps no order. This
		// also works when c is the last one itself.
		all[c.index] = all.back();
		all[c.index]->index = c.index;
		all.pop_back();
		if (c.leaf >= 0) tree.DestroyProxy(c.leaf);
		c.leaf = -1;
		if (std::exchange(c.moved, false)) std::erase(moved, &c);
		for (Collider* other : c.touching) {
			std::erase(other->touching, &c);
			// Both touching lists forget the pair here, so settle later lets it through without
			// looking.
			ended.push_back({c, *other});
		}
		c.touching.clear();
	}

	// What still waits to be told of one that is about to go.
	void farewell(Collider& c) {
		std::vector<Pair> last;
		for (auto& p : ended)
			if (p.a == &c || p.b == &c) last.push_back(p);
		// Taken out before anyone is told, since a handler may switch off another collider and so
		// add to ended.
		std::erase_if(ended, [&](auto& p) { return p.a == &c || p.b == &c; });
		for (auto& p : last) tell(p);
	}

	// Brings the tree up to date with what moved since.
	void refresh() {
		for (Collider* c : all) {
			Object& o = c->object();
			// Comes before placing: when look finds that listening changed, it resets seenPlace,
			// and the next line has the collider placed and compared again.
			if (c->seenParts != o.components().size()) look(*c);
			if (c->seenPlace != o.placeVersion()) place(*c);
		}
	}

	template <class F>
	void around(Rect area, F visit) const {
		struct Query {
			const ContactWorld& world;
			F& visit;
			bool QueryCallback(int32 leaf) {
				auto& c = *static_cast<Collider*>(world.tree.GetUserData(leaf));
				if (!c.object().isDestroyed()) visit(c);
				return true;
			}
		} query {*this, visit};
		tree.Query(&query, box(area));
	}

private:
	enum class News {
		Touch,  // both still have to be told, and to take note
		Part,
		Ended  // noted already, when one was hidden or switched off
	};
	struct Pair {
		Ref<Collider> a, b;
		News news = News::Ended;
	};

	static b2AABB box(Rect r) { return {{r.min.x, r.min.y}, {r.max.x, r.max.y}}; }

	// Most colliders have nobody who listens: two such are never compared.
	void look(Collider& c) {
		auto& parts = c.object().components();
		c.seenParts = parts.size();
		bool before = std::exchange(c.listening, std::any_of(parts.begin(), parts.end(), [](auto& p) {
			                            return dynamic_cast<ContactListener*>(p.get()) != nullptr;
		                            }));
		if (c.listening != before) c.changed();
	}

	void place(Collider& c) {
		c.placed = c.place();
		c.seenPlace = c.object().placeVersion();
		auto area = box(c.placed.bounds());
		if (c.leaf < 0)
			c.leaf = tree.CreateProxy(area, &c);
		else
			tree.MoveProxy(c.leaf, area, {0, 0});
		// The flag keeps a collider from being listed twice when several queries refresh between
		// two steps.
		if (!std::exchange(c.moved, true)) moved.push_back(&c);
	}

	static bool touch(const Collider& a, const Collider& b) {
		return (a.listening || b.listening) && a.meetsLayerOf(b) && b.meetsLayerOf(a) && a.placed.touches(b.placed);
	}

	void step() {
		refresh();
		news.clear();
		// What ended since the last step comes first in the news. The list left empty collects
		// what the handlers called below switch off, to be told next time.
		std::swap(news, ended);
		for (Collider* c : moved) compare(*c);
		moved.clear();
		for (auto& p : news)
			if (settle(p)) tell(p);
	}

	void compare(Collider& c) {
		c.moved = false;
		for (Collider* other : c.touching)
			if (!touch(c, *other)) news.push_back({c, *other, News::Part});
		// The tree only compares boxes, and with some margin, so touch decides. Contacts already
		// known were dealt with above.
		around(c.placed.bounds(), [&](Collider& other) {
			if (&other.object() == &c.object() || std::count(c.touching.begin(), c.touching.end(), &other)) return;
			if (touch(c, other)) news.push_back({c, other, News::Touch});
		});
	}

	// False when it is no news any more: found from both sides, or a call before it hid or destroyed one of the two.
	static bool settle(const Pair& p) {
		if (!p.a || !p.b) return false;
		if (p.news == News::Ended) return true;
		Collider &a = *p.a, &b = *p.b;
		auto known = std::find(a.touching.begin(), a.touching.end(), &b);
		if (p.news == News::Part) {
			// When both colliders moved, the pair is in the news as a, b and as b, a. The first
			// settles it, and the second finds the entry gone.
			if (known == a.touching.end()) return false;
			a.touching.erase(known);
			std::erase(b.touching, &a);
			return true;
		}
		// Without this, a collider hidden by an earlier handler would enter the touching lists
		// after remove had cleared them.
		bool there = a.isRunning() && b.isRunning() && !a.object().isDestroyed() && !b.object().isDestroyed();
		if (known != a.touching.end() || !there) return false;
		a.touching.push_back(&b);
		b.touching.push_back(&a);
		return true;
	}

	static void tell(const Pair& p) {
		if (!p.a || !p.b) return;
		Collider &a = *p.a, &b = *p.b;
		using Call = void (ContactListener::*)(Collider&);
		static constexpr Call calls[2][2] = {{&ContactListener::OnCollisionExit, &ContactListener::OnCollisionEnter},
		                                     {&ContactListener::OnTriggerExit, &ContactListener::OnTriggerEnter}};
		// Both conditions serve as indices: a trigger that begins to touch gives calls[1][1],
		// OnTriggerEnter.
		Call call = calls[a.trigger || b.trigger][p.news == News::Touch];
		tell(a, b, call);
		tell(b, a, call);
	}

	static void tell(Collider& to, Collider& other, void (ContactListener::*call)(Collider&)) {
		// When one of the two is destroyed, only the other one hears of it.
		if (!to.listening || to.object().isDestroyed()) return;
		auto& parts = to.object().components();
		// By index and with the size read anew, since a handler may add components to the object.
		for (size_t i = 0; i < parts.size(); ++i)
			if (auto* listener = dynamic_cast<ContactListener*>(parts[i].get()); listener && parts[i]->isEnabled())
				guarded(parts[i]->className(), [&] { (listener->*call)(other); });
	}

	b2DynamicTree tree;
	std::vector<Collider*> all, moved;
	std::vector<Pair> ended;  // told after the next physics step
	std::vector<Pair> news;   // of this one
};

void Collider::OnEnable() {
	App::instance().part<ContactWorld>().add(*this);
}
void Collider::OnDisable() {
	App::instance().part<ContactWorld>().remove(*this);
}
void Collider::OnDestroy() {
	App::instance().part<ContactWorld>().farewell(*this);
}

// --- questions ---

namespace {
ContactWorld& upToDate() {
	auto& world = App::instance().part<ContactWorld>();
	world.refresh();
	return world;
}

bool isOn(const Collider& c, std::string_view layer) {
	return layer.empty() || c.object().layer() == layer;
}
}  // namespace

std::vector<Collider*> Contacts::overlapCircle(Vec2 center, float radius, std::string_view layer) {
	std::vector<Collider*> found;
	found.reserve(16);
	Vec2 reach {radius, radius};
	upToDate().around({center - reach, center + reach}, [&](Collider& c) {
		if (isOn(c, layer) && c.shape().nearest(center).distance <= radius) found.push_back(&c);
	});
	return found;
}

std::vector<Contacts::Hit> Contacts::castCircle(Vec2 from, float radius, Vec2 direction, float distance,
                                                std::string_view layer) {
	std::vector<Hit> hits;
	Vec2 way = direction.normalized() * distance, to = from + way, reach {radius, radius};
	// The box around the whole way, widened by the radius, picks the candidates.
	Rect area {Vec2 {std::min(from.x, to.x), std::min(from.y, to.y)} - reach,
	           Vec2 {std::max(from.x, to.x), std::max(from.y, to.y)} + reach};
	upToDate().around(area, [&](Collider& c) {
		if (!isOn(c, layer)) return;
		auto touched = c.shape().nearest(from);
		// Stays 0 for a collider that the circle touches at the start, which makes it a hit at
		// distance 0.
		float part = 0;
		// A thinner circle would slip past the search's tolerance when it starts right at the surface.
		if (touched.distance > std::max(radius, 0.0125f)) {
			part = way == Vec2() ? 1 : c.shape().sweep(from, radius, way);
			if (part >= 1) return;
			// Point and normal are taken from where the circle's centre stops. With radius 1, from
			// 0, 0 along 10, 0 to a wall at x = 5, part is about 0.4, the centre stops near 4, 0,
			// and the hit is at 5, 0 with distance 4.
			touched = c.shape().nearest(from + way * part);
		}
		hits.push_back({&c, touched.point, touched.normal, part * distance});
	});
	// Stable, so that hits at the same distance stay in the order the tree gave them.
	std::stable_sort(hits.begin(), hits.end(), [](auto& a, auto& b) { return a.distance < b.distance; });
	return hits;
}
