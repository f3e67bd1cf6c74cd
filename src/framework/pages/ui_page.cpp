/*
 * Opens, closes and remembers the pages of the menus. A show by name finds the registered page or
 * has its maker create it, stores the data, builds the object if there is none, then runs Active,
 * Refresh and PopNode. The registry m_allPages holds one page for each name, and
 * m_currentPageNodes holds the way back. Closing takes a page off that stack and, if it was on
 * top, shows the next one again through the same path. A PageObject on the built object tells the
 * page when the object is destroyed.
 */
#include "framework/pages/ui_page.h"

#include <algorithm>
#include <set>

#include "engine/core/app.h"
#include "engine/core/patch.h"
#include "framework/controls/effects.h"
#include "framework/looper/main_looper.h"
#include "framework/pages/ui_root.h"
#include "framework/resources/ab_manager.h"
#include "framework/resources/resource_mgr.h"
#include "framework/resources/tex_cache.h"
#include "framework/state/saved_context.h"

// Sits on a page's object: keeps the page alive as long as someone can tap it, and tells it when the object goes.
class PageObject : public Component {
public:
	UIPage::PagePtr page;

private:
	void OnDestroy() override {
		if (!page || page->gameObject.get() != &object()) return;  // it has a new one already
		// At least 1, because 0 stands for a page whose object hasn't been destroyed.
		page->m_destroyUtcMs = std::max<Milliseconds>(1, Clock::utcMs());
		page->isActived = false;
	}
};

UIPage::UIPage(UIType type, UIMode mode, UICollider collider, bool effect)
    : type(type), mode(mode), collider(collider), effect(effect) {}

UIPage::~UIPage() {
	// The static registry can release its last pages at program end, when there may be no App left
	// to ask.
	if (App::exists()) App::instance().stopRoutinesOf(*this);
}

// --- opening ---

void UIPage::beforeShow(std::string_view pageName) {
	// Every page but these two hides the invitation panel when it opens. The way back calls the
	// ShowPage that takes a page, which doesn't pass through here.
	if (pageName == "MainUIPage" || pageName == "RoomUIPrepare") return;
	if (UIPage* invitations = registered("PublicUIInvitePage")) invitations->Hide();
}

void UIPage::ShowPage(std::string_view pageName, PageData data) {
	PATCHABLE_OVERLOAD(void (*)(std::string_view, PageData), UIPage::ShowPage, pageName, data);
	beforeShow(pageName);
	PagePtr page;
	// A known page leaves this pointer null; the next overload finds it in the registry. The maker
	// runs only for a name that isn't registered.
	if (!registered(pageName)) {
		auto maker = makers().find(pageName);
		if (maker == makers().end()) return reportMissing(pageName);
		page = maker->second();
	}
	ShowPage(pageName, page, std::move(data));
}

void UIPage::ShowPage(std::string_view pageName, PagePtr page, PageData data) {
	// The registered page wins over the one passed in, which keeps a single page for each name.
	if (auto known = m_allPages.find(pageName); known != m_allPages.end()) page = known->second;
	if (!page || pageName.empty()) return logError("[UI] show page error with :{} maybe null instance", pageName);
	// True only at the first show: "StoreUIPage" then gets the id "StoreUIPage0".
	if (m_allPages.emplace(pageName, page).second) {
		page->name = pageName;
		page->m_pageID = page->name + "0";
	}
	// Must come before Show, since Refresh reads the data.
	page->m_data = std::move(data);
	Show(page);
}

void UIPage::reportMissing(std::string_view pageName) {
	static std::set<std::string, std::less<>> told;
	// The log gets each name once, but the toast comes with every try.
	if (told.emplace(pageName).second) logWarning("there is no page {} yet", pageName);
	if (UIRoot::Instance && UIRoot::Instance->popupRoot)
		showToast(*UIRoot::Instance->popupRoot, textOf("UIPage_notOpenYet", "This place isn't open yet"));
}

// A page with an empty uiPath goes on without an object. If the template can't be loaded, the page
// isn't activated and doesn't enter the back stack. PopNode comes last, so the pages below are
// hidden only after this one is active and filled.
void UIPage::Show(PagePtr page) {
	bool hasObject = page->gameObject && !page->gameObject->isDestroyed();
	if (!hasObject && !page->uiPath.empty() && !page->create(page)) return;
	page->Active();
	page->Refresh();
	PopNode(page);
}

bool UIPage::create(const PagePtr& self) {
	AssetPtr<Template> source;
	if (isAssetBundle) {
		// "storeui/StoreUIMain" is asset "StoreUIMain" of bundle "storeui". Only the first slash
		// splits; without one the whole path serves as both names.
		auto cut = uiPath.find('/');
		source = ABManager::LoadResSingle<Template>(uiPath.substr(0, cut), uiPath.substr(cut + 1));
	} else
		source = ResourceMgr::Instance().Load<Template>(uiPath);
	if (!source) {
		logError("{} has no template at \"{}\"", name, uiPath);
		return false;
	}
	Object& made = instantiate(*source->root, &parentRoot());
	// All of this has to stand before Awake: the short forms look widgets up through gameObject,
	// start needs the PageObject, and a stamp other than 0 would make handleMsgDispatch drop
	// messages.
	gameObject = &made;
	m_destroyUtcMs = 0;
	made.add<PageObject>().page = self;
	if (effect) made.add<FadeInOutEffect>();
	Awake(made);
	return true;
}

// Pages of type None, and all pages while there is no UIRoot, go under the App's root.
Object& UIPage::parentRoot() const {
	UIRoot* ui = UIRoot::Instance.get();
	Object* parent = nullptr;
	if (ui && type == UIType::Normal) parent = ui->normalRoot.get();
	if (ui && type == UIType::Fixed) parent = ui->fixedRoot.get();
	if (ui && type == UIType::PopUp) parent = ui->popupRoot.get();
	return parent ? *parent : App::instance().root();
}

// --- the way back ---

bool UIPage::CheckIfNeedBack() const {
	return type == UIType::Normal && (mode == UIMode::HideOther || mode == UIMode::NeedBack);
}

void UIPage::PopNode(const PagePtr& page) {
	if (!page->CheckIfNeedBack()) return;
	auto& stack = m_currentPageNodes;
	// A page is on the stack at most once: with A, B, C on it, showing A again gives B, C, A.
	std::erase(stack, page);
	stack.push_back(page);
	if (page->mode != UIMode::HideOther) return;
	// Works on a copy, since Hide is virtual and could change the stack. The hidden pages stay on
	// the real one, so that closing can bring them back.
	auto below = stack;
	below.pop_back();
	for (; !below.empty(); below.pop_back())
		if (below.back()->isActived) below.back()->Hide();
}

// After the closed page has left the stack: the one that is now on top comes back without data.
void UIPage::showTopInsteadOf(UIPage& closed) {
	if (!m_currentPageNodes.empty()) {
		// A copy of the pointer, because PopNode takes the page off the stack and pushes it again
		// during this show.
		PagePtr top = m_currentPageNodes.back();
		ShowPage(top->name, top, {});
	}
	closed.Hide();
}

void UIPage::ClosePage() {
	PATCHABLE_OVERLOAD(void (*)(), UIPage::ClosePage);
	if (m_currentPageNodes.size() < 2) return;
	PagePtr closed = m_currentPageNodes.back();
	m_currentPageNodes.pop_back();
	showTopInsteadOf(*closed);
}

void UIPage::ClosePage(UIPage* target) {
	PATCHABLE_OVERLOAD(void (*)(UIPage*), UIPage::ClosePage, target);
	if (!target) return;
	auto& stack = m_currentPageNodes;
	auto at = std::find_if(stack.begin(), stack.end(), [&](auto& page) { return page.get() == target; });
	// Holds the page until the end of this call, as the stack may have had the last reference to
	// it. A page that isn't active only leaves the stack. Unlike the form without arguments, this
	// one also closes the last page, and then nothing takes its place.
	PagePtr keep = at == stack.end() ? nullptr : *at;
	bool wasTop = at != stack.end() && at + 1 == stack.end();
	if (at != stack.end()) stack.erase(at);
	if (!target->isActived) return;
	if (wasTop)
		showTopInsteadOf(*target);
	else
		target->Hide();
}

void UIPage::ClosePage(std::string_view pageName) {
	PATCHABLE_OVERLOAD(void (*)(std::string_view), UIPage::ClosePage, pageName);
	if (UIPage* page = registered(pageName))
		ClosePage(page);
	else
		logError("{} have not shwo yet !", pageName);
}

void UIPage::ClearNodes() {
	PATCHABLE(UIPage::ClearNodes);
	m_currentPageNodes.clear();
}

void UIPage::forgetAll() {
	if (App::exists())
		App::instance().root().delay(0, [pages = std::move(m_allPages), nodes = std::move(m_currentPageNodes)] {});
	m_allPages.clear();
	m_currentPageNodes.clear();
}

UIPage* UIPage::registered(std::string_view pageName) {
	auto found = m_allPages.find(pageName);
	return found == m_allPages.end() ? nullptr : found->second.get();
}

std::map<std::string, std::function<UIPage::PagePtr()>, std::less<>>& UIPage::makers() {
	static std::map<std::string, std::function<PagePtr()>, std::less<>> all;
	return all;
}

// --- a page's own part ---

std::string UIPage::ToString() const {
	// Indexed by the enum values, so these tables must follow the order of the enums and grow with
	// them.
	static constexpr const char* types[] = {"Normal", "Fixed", "PopUp", "None"};
	static constexpr const char* modes[] = {"DoNothing", "HideOther", "NeedBack", "NoNeedBack"};
	static constexpr const char* colliders[] = {"None", "Normal", "WithBg"};
	return fmt::format(">Name:{},ID:{},Type:{},ShowMode:{},Collider:{}", name, id, types[int(type)], modes[int(mode)],
	                   colliders[int(collider)]);
}

void UIPage::Active() {
	PATCHABLE(UIPage::Active, this);
	if (!gameObject) return;
	gameObject->setActive(true);
	isActived = true;
}

// Also forgets the data of this show. A page without an object keeps its state and data.
void UIPage::Hide() {
	PATCHABLE(UIPage::Hide, this);
	if (!gameObject) return;
	gameObject->setActive(false);
	isActived = false;
	m_data = {};
}

void UIPage::CatchUp() {}

void UIPage::CatchUpAll() {
	// Goes through a copy, so a CatchUp may open or forget pages without upsetting the loop.
	for (auto& [name, page] : std::map(m_allPages))
		if (page->isActived) page->CatchUp();
}

RoutineId UIPage::start(Routine routine, std::string_view name) {
	return gameObject ? gameObject->get<PageObject>()->start(std::move(routine), name, this) : 0;
}

void UIPage::stopRoutine(std::string_view name) {
	if (gameObject) gameObject->get<PageObject>()->stopRoutine(name);
}

TexCache* UIPage::getTexCache() {
	return SavedContext::s_texCache.get();
}
ValTableCache* UIPage::getValTableCache() {
	return SavedContext::s_valTableCache.get();
}
MainLooper* UIPage::getMainLooper() {
	return MainLooper::instance();
}

// Messages are dropped from the destruction of the object until create makes a new one. A page
// that never had an object still gets them.
void UIPage::handleMsgDispatch(HandlerMessage& msg) {
	PATCHABLE(UIPage::handleMsgDispatch, this, &msg);
	if (!hasDestroy()) onHandleMsg(msg);
}

void UIPage::postShowWaitDialogMessage() {
	PATCHABLE(UIPage::postShowWaitDialogMessage, this);
	// Bound to this page and method, because the removal below finds the message by an equal
	// handler. If it is removed within 200 ms, the dialog never shows.
	auto show = MainLooper::obtainMessage(MessageHandler(this, &UIPage::looper_ShowWaitDialog));
	MainLooper::instance()->postMessageDelay(std::move(show), 200);
}

void UIPage::removeShowWaitDialogMessage() {
	PATCHABLE(UIPage::removeShowWaitDialogMessage, this);
	MainLooper::instance()->removeMessagesByToExecute({this, &UIPage::looper_ShowWaitDialog});
}

void UIPage::Toast::showToast(std::string_view text) {
	if (parentObj) ::showToast(*parentObj, text);
}
