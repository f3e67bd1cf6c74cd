#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/object.h"
#include "framework/looper/handler_message.h"
#include "framework/pages/binding.h"
#include "framework/pages/page_data.h"

class MainLooper;
class TexCache;
class ValTableCache;

enum class UIType { Normal, Fixed, PopUp, None };  // the root that a page's object goes under
// HideOther and NeedBack pages are kept on the back stack; HideOther hides those below it.
enum class UIMode { DoNothing, HideOther, NeedBack, NoNeedBack };
enum class UICollider { None, Normal, WithBg };

// A screen of the menus. Derive from it, say in the constructor where the template is, find widgets in Awake and
// fill them in Refresh:
//
//	StoreUIPage::StoreUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
//		uiPath = "storeui/StoreUIMain";
//		isAssetBundle = true;
//	}
//
// There is at most one page of a class. Its object is made when it is first shown and hidden, not destroyed, when
// it closes; when a scene switch destroys the object, the next show makes a new one and runs Awake again.
class UIPage : public Trackable {
public:
	using PagePtr = std::shared_ptr<UIPage>;

	UIPage(UIType type, UIMode mode, UICollider collider, bool effect = false);
	~UIPage() override;

	// --- opening and closing ---
	template <class T>
	static void ShowPage(PageData data = {}) {
		constexpr std::string_view name = component_detail::nameOf<T>();
		beforeShow(name);
		ShowPage(name, registered(name) ? nullptr : std::make_shared<T>(), std::move(data));
	}
	// Pages of other folders are opened by name. One that isn't in this build yet says so in a toast.
	static void ShowPage(std::string_view pageName, PageData data = {});
	static void ShowPage(std::string_view pageName, PagePtr page, PageData data);

	static void ClosePage();  // the top of the back stack; the last page always stays
	static void ClosePage(UIPage* target);
	static void ClosePage(std::string_view pageName);
	template <class T>
	static void ClosePage() {
		if (UIPage* page = registered(component_detail::nameOf<T>())) ClosePage(page);
	}
	static void ClearNodes();  // empties the back stack

	// Makes a page available by name. Each folder does this for its own at start.
	template <class T>
	static void registerPage(std::string_view pageName = component_detail::nameOf<T>()) {
		makers()[std::string(pageName)] = [] { return std::make_shared<T>(); };
	}

	// Whether this build has the page, for those that open unasked.
	static bool exists(std::string_view pageName) { return makers().contains(pageName); }

	// --- those there are ---
	static const std::map<std::string, PagePtr, std::less<>>& allPages() { return m_allPages; }
	static const std::vector<PagePtr>& currentPageNodes() { return m_currentPageNodes; }  // the last is the top
	static UIPage* registered(std::string_view pageName);
	template <class T>
	static T* registered() {
		return dynamic_cast<T*>(registered(component_detail::nameOf<T>()));
	}
	// Forgets all pages and the way back. They live on until what runs now has returned.
	static void forgetAll();

	// --- what a page is ---
	std::string name;  // its class
	int id = -1;
	UIType type;
	UIMode mode;
	UICollider collider;
	bool effect;                      // widens when it opens
	std::string uiPath;               // of the template
	bool isAssetBundle = false;       // uiPath is "bundle/asset" instead of a resource path
	Ref<Object> gameObject;           // none until first shown
	std::string m_pageID;             // names it to the caches
	Milliseconds m_destroyUtcMs = 0;  // when its object was destroyed; 0 while it has one
	FIELDS(UIPage, NoBase, name, id, uiPath, isAssetBundle, gameObject, m_pageID)  // for patches

	const PageData& data() const { return m_data; }  // of this show
	bool isActive() const { return isActived; }
	bool hasDestroy() const { return m_destroyUtcMs != 0; }
	bool CheckIfNeedBack() const;  // takes part in the back stack
	static bool CheckIfNeedBack(const UIPage* page) { return page && page->CheckIfNeedBack(); }

	virtual std::string ToString() const;
	virtual void Awake(Object& go) { (void)go; }  // once for each object: find widgets, bind buttons
	virtual void Refresh() {}                     // on every show: read data()
	virtual void Active();
	virtual void Hide();
	// While it is open: what it shows may be out of date, because an answer got lost or a day began. Asks for the
	// figures, and leaves alone what the player has chosen, opened or typed.
	virtual void CatchUp();
	static void CatchUpAll();

	// --- what there is one of for all pages ---
	static TexCache* getTexCache();
	static ValTableCache* getValTableCache();
	static MainLooper* getMainLooper();

	// --- messages from the looper ---
	virtual void onHandleMsg(HandlerMessage& msg) { (void)msg; }
	void handleMsgDispatch(HandlerMessage& msg);  // the handler to send to; drops what comes too late
	void postShowWaitDialogMessage();             // shows the wait dialog in 0.2 s, unless removed before
	void removeShowWaitDialogMessage();
	virtual void looper_ShowWaitDialog(HandlerMessage& msg) { (void)msg; }

	// A short message that rises over the page.
	class Toast {
	public:
		void InitToast(Object& parent) { parentObj = &parent; }
		void showToast(std::string_view text);

	private:
		Ref<Object> parentObj;
	};
	Toast& toast() { return m_toast; }

protected:
	// --- short forms for Awake and Refresh; paths start at the page's object ---
	template <class T>
	T& at(std::string_view path) const {
		return gameObject->at<T>(path);
	}
	Object& at(std::string_view path) const { return gameObject->at(path); }
	void setText(std::string_view path, std::string text) const { ::setText(*gameObject, path, std::move(text)); }
	void onClick(std::string_view path, Delegate<> handler) { ::onClick(*gameObject, path, std::move(handler)); }
	template <class T, class B, class R>
	void onClick(std::string_view path, T* self, R (B::*method)()) {
		onClick(path, Delegate<>(self, method));
	}
	// Runs while the page is shown; 0 when it has no object.
	RoutineId start(Routine routine, std::string_view name = {});
	void stopRoutine(std::string_view name);

private:
	friend class PageObject;
	static void beforeShow(std::string_view pageName);
	static std::map<std::string, std::function<PagePtr()>, std::less<>>& makers();
	static void PopNode(const PagePtr& page);
	static void showTopInsteadOf(UIPage& closed);
	static void reportMissing(std::string_view pageName);
	static void Show(PagePtr page);
	bool create(const PagePtr& self);
	Object& parentRoot() const;

	static inline std::map<std::string, PagePtr, std::less<>> m_allPages;
	static inline std::vector<PagePtr> m_currentPageNodes;
	bool isActived = false;
	PageData m_data;
	Toast m_toast;
};
