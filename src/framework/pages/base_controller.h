#pragma once

#include <string>

#include "framework/pages/ui_page.h"
#include "framework/state/saved_context.h"

// The part of a page that talks to the servers. It belongs to its page and ends with it; what arrives later is
// dropped, since handlers are bound to the controller.
template <class T>
class BaseController : public Trackable {
public:
	explicit BaseController(T* page = nullptr) : m_iview(page) {}

protected:
	GameConnection* getTamberClient() const { return SavedContext::s_client.get(); }

	Ref<T> m_iview;
};
