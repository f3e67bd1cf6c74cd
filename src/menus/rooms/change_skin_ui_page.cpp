#include "rooms/change_skin_ui_page.h"

#include "framework/framework.h"
#include "net/page_controller.h"
#include "tables/global_configure_table.h"
#include "widgets/models.h"
#include "widgets/own_player.h"

namespace {

constexpr int outfits = 44;  // the collection's type

bool isPieceOf(const DateVal& material, int skin) {
	constexpr int outfitPieces = 7;  // a hero's own pieces may bear the same number
	return material.type == outfitPieces && material.rel == skin;
}

int heroAtHand() {
	auto* lineup = OwnPlayer::lineup();
	return lineup ? wearerOf(lineup->sid) : 0;
}

}  // namespace

// --- an outfit ---

void ChangeSkinItems::Awake() {
	PATCHABLE(ChangeSkinItems::Awake, this);
	auto* panel = object().getInParents<ChangeSkinUIPage>();
	::onClick(object(), "btn/btn_use_off", [this, panel] { panel->Use(skin); });
	::onClick(object(), "btn/btn_hecheng",
	          [this, panel] { panel->Make(skin, object().at<Button>("btn/btn_hecheng")); });
}

void ChangeSkinItems::Show(const ValCollect& row, State state, int owned) {
	PATCHABLE(ChangeSkinItems::Show, this, row, state, owned);
	if (std::exchange(skin, row.id) != row.id) showModel(object().at("role"), skin);
	setText(object(), "text_title", row.name);
	std::vector<Image*> pictures;
	object().at("role").collect(pictures);
	for (auto* picture : pictures) picture->setGrey(state > HeroMissing);
	object().at("btn/btn_use_on").setActive(state == Worn);
	object().at("btn/btn_use_off").setActive(state == Owned);
	object().at("btn/btn_hecheng").setActive(state == Ready);
	object().at("btn/ban_suipian").setActive(state == HeroMissing || state == InPieces);
	setText(object(), "btn/btn_hecheng/price", std::to_string(row.gold));
	bool comesWithHero = state == HeroMissing || row.sum == 0;  // his first outfit has no pieces of its own
	setText(object(), "btn/ban_suipian/count",
	        comesWithHero ? textOf("ChangeSkinItems_72") : fmt::format("{}/{}", owned, row.sum));
	object().at<Image>("btn/ban_suipian/fill").setFillAmount(comesWithHero ? 1 : float(owned) / float(row.sum));
}

// --- the panel ---

class ChangeSkinUIPage::Controller : public PageController<ChangeSkinUIPage> {
public:
	using PageController::PageController;

	PageRequest& reqThirdcollect(Object& shown) {
		constexpr int everything = 5;
		return request("/collect", ReqThirdCollect {.type = everything}, &Controller::OnCollect)
		    .whileShown(shown)
		    // It isn't shown yet.
		    .onRefused([this](int code) { showToast(*m_iview->object().parent(), codeText(code)); });
	}
	void reqThirdsynthetize(int material, Button& tapped) {
		constexpr int skin = 2;
		request("/synthetize", ReqThirdSynthetize {.gsid = material, .ishero = skin}, &Controller::OnSynthetized,
		        material)
		    .lock(tapped);
	}

private:
	void OnCollect(const RespThirdCollect& answer) {
		auto owned = Utils::partOf<std::vector<Data>>(answer.data);
		if (int hero = heroAtHand()) m_iview->InitHeroID(hero, std::move(owned));
	}
	void OnSynthetized(const RespThirdSynthetize& answer, int material) {
		OwnPlayer::setBalances(answer);
		m_iview->SynthesisOk(material, answer.exp);
	}
};

ChangeSkinUIPage& ChangeSkinUIPage::under(Object& page, SkinOwner& owner) {
	constexpr std::string_view path = "NoHotFix/privateRes/prefabs/HeroUI/HeroUIhuanfu";
	Object* made = ResourceMgr::Instance().CreateGameObject(path, page);
	auto& panel = (made ? *made : page.addChild("HeroUIhuanfu")).getOrAdd<ChangeSkinUIPage>();
	panel.owner = &owner;
	panel.object().setActive(false);
	return panel;
}

void ChangeSkinUIPage::Awake() {
	PATCHABLE(ChangeSkinUIPage::Awake, this);
	m_controller = std::make_shared<Controller>(this);
	cards.bind(object().at("ban/rows/pifu/pifu_01"));
	::onClick(object(), "return_btn", [this] { object().setActive(false); });
	::onClick(object(), "shade", [this] { object().setActive(false); });
}

void ChangeSkinUIPage::Open(Button& asked) {
	PATCHABLE(ChangeSkinUIPage::Open, this, asked);
	m_controller->reqThirdcollect(asked.object()).lock(asked);
}

void ChangeSkinUIPage::CatchUp() {
	PATCHABLE(ChangeSkinUIPage::CatchUp, this);
	if (object().isActive()) m_controller->reqThirdcollect(object());
}

void ChangeSkinUIPage::InitHeroID(int heroId, std::vector<Data> items) {
	PATCHABLE(ChangeSkinUIPage::InitHeroID, this, heroId, items);
	object().setActive(true);
	object().setAsLastSibling();
	hero = heroId;
	owned = std::move(items);
	if (auto* row = GlobalConfigureTable::EnchanterDic.find(hero))
		setText(object(), "ban/zs_title/text_jieshao", row->text);
	Build();
}

int ChangeSkinUIPage::count(int surface, int item) const {
	int sum = 0;
	for (auto& one : owned)
		if (one.surface == surface && one.gsid == item) sum += one.num;
	return sum;
}

// The hero's own look first, then the others in the table's order.
void ChangeSkinUIPage::Build() {
	PATCHABLE(ChangeSkinUIPage::Build, this);
	std::vector<const ValCollect*> skins;
	bool hasFirst = false;
	for (auto& row : GlobalConfigureTable::collectDic)
		if (row.type == outfits && row.rel == hero && !(row.isOrigSkin == 1 && std::exchange(hasFirst, true)))
			skins.push_back(&row);
	std::ranges::stable_sort(skins, std::greater(), &ValCollect::isOrigSkin);

	bool isSameHero = skins == cards.list();
	cards.show(
	    std::move(skins),
	    [this](ChangeSkinItems& card, const ValCollect* skin) { card.Show(*skin, stateOf(*skin), piecesOf(skin->id)); },
	    isSameHero);
}

int ChangeSkinUIPage::piecesOf(int skin) const {
	int have = 0;
	for (auto& material : GlobalConfigureTable::globalmaterials)
		if (isPieceOf(material, skin)) have += count(ItemKind::Materials, material.id);
	return have;
}

ChangeSkinItems::State ChangeSkinUIPage::stateOf(const ValCollect& skin) const {
	auto* mine = OwnPlayer::hero(hero);
	bool isOwned = skin.isOrigSkin == 1 ? mine != nullptr : count(ItemKind::Collection, skin.id) > 0;
	if (mine && (mine->skin ? mine->skin == skin.id : skin.isOrigSkin == 1)) return ChangeSkinItems::Worn;
	if (isOwned) return mine ? ChangeSkinItems::Owned : ChangeSkinItems::HeroMissing;
	return skin.sum > 0 && piecesOf(skin.id) >= skin.sum ? ChangeSkinItems::Ready : ChangeSkinItems::InPieces;
}

// Every kind of pieces that makes it is offered.
void ChangeSkinUIPage::Make(int skin, Button& tapped) {
	PATCHABLE(ChangeSkinUIPage::Make, this, skin, tapped);
	for (auto& material : GlobalConfigureTable::globalmaterials)
		if (isPieceOf(material, skin)) m_controller->reqThirdsynthetize(material.id, tapped);
}

// The panel may be closed by then, or about somebody else.
void ChangeSkinUIPage::UsingSkinOk(int skin) {
	PATCHABLE(ChangeSkinUIPage::UsingSkinOk, this, skin);
	int wearer = wearerOf(skin);
	if (auto* mine = OwnPlayer::hero(wearer)) mine->skin = skin;
	Changes::all().madeElsewhere();
	if (hero) Build();
	if (wearer == heroAtHand()) owner->SetNewPfs(skin);
}

void ChangeSkinUIPage::SynthesisOk(int material, int exp) {
	PATCHABLE(ChangeSkinUIPage::SynthesisOk, this, material, exp);
	auto* piece = GlobalConfigureTable::GetGlobalById(ItemKind::Materials, material);
	auto* skin = piece ? GlobalConfigureTable::collectDic.find(piece->rel) : nullptr;
	if (!skin) return;
	owned.push_back({.gsid = skin->id, .num = 1, .surface = ItemKind::Collection});
	owned.push_back({.gsid = material, .num = -skin->sum, .surface = ItemKind::Materials});
	Build();
	auto& level = object().at<CollectLvMove>("ban/ban_exp");
	for (size_t i = 0; i < cards.list().size(); ++i)
		if (auto* card = cards.rowOf(i); card && card->skin == skin->id) JingYanTX::Fly(card->object(), level.object());
	level.Gain(exp, *object().parent());
}
