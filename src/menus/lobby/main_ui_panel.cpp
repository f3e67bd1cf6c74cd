/*
 * Fills in the main page's fixed words once, and draws the player's name and portrait whenever the
 * component is enabled. Awake finds the two controls and then hands the table of labels to
 * fillLabels. ShowPlayer reads the own player afresh each time, and the page calls it too when a
 * new state has come. It uses both references unchecked, so Awake has to run before it.
 */
#include "lobby/main_ui_panel.h"

#include "framework/framework.h"
#include "widgets/own_player.h"

void MainUIPanel::Awake() {
	PATCHABLE(MainUIPanel::Awake, this);
	uiheadadd = object().at("btn_head/head").add<UIHeadAdd>();
	nickname = object().at<Text>("btn_head/main_text_nickname");
	nickname->setPlain(true);
	// Each row pairs a path below this object with the key of its text, so a new fixed label needs
	// only a row here. The words of main_other are filled in on every platform, even where
	// BindButtons leaves that menu without a way to open it.
	static constexpr Label labels[] = {
	    {"btn_head/main_ban_expdi/main_text_exp", "mainUIPage_expTxt"},
	    {"lefticons/main_btn_7day/main_text_qitianmofashi", "MainUIPanel_main_btn_7day_main_text_qitianmofashi"},
	    {"lefticons/bigpack/btn_bigpack/text_bigpack", "MainUIPanel_btn_bigpack_text_bigpack"},
	    {"lefticons/firstpay/btn_firstpay/tx_firstpay", "MainUIPanel_btn_firstpay_tx_firstpay"},
	    {"lefticons/zaixianjiangli/text_bigpack", "MainUIPanel_50"},
	    {"lefticons/zaixianjiangli/text_tips", "PublicUIActivityPage_286"},
	    {"btn_enchanter/text", "MainUIPanel_btn_enchanter_text"},
	    {"btn_awaken/text", "MainUIPanel_btn_awaken_text"},
	    {"btn_talent/text", "MainUIPanel_qianghua"},
	    {"btn_astrology/text", "MainUIPanel_btn_astrology_text"},
	    {"btn_friends/text", "MainUIPanel_btn_friends_text"},
	    {"btn_store/text", "MainUIPanel_btn_store_text"},
	    {"btn_liveness/text", "MainUIPanel_huoyuedu"},
	    {"btn_up/text", "mainUIplane_54"},
	    {"group_sidebar/bg_email/img_tx", "MainUIPanel_group_sidebar_bg_email_img_tx"},
	    {"group_sidebar/bg_signin/img_tx", "MainUIPanel_group_sidebar_bg_signin_img_tx"},
	    {"group_sidebar/bg_activity/img_tx", "MainUIPanel_group_sidebar_bg_activity_img_tx"},
	    {"group_sidebar/btn_luckybox/img_tx", "MainUIPanel_btn_luckybox_img_tx"},
	    {"group_sidebar/bg_quest/img_tx", "quest_renwu"},
	    {"group_sidebar/btn_other/img_tx", "MainUIPage_other"},
	    {"btn_main/btn_rongyaoduijue/shousheng/text_01", "main_shoushengshuangbei"},
	    {"btn_main/btn_rongyaoduijue/text", "BeginGameBtn_142"},
	    {"btn_main/btn_mofashouwangzhe/text_mofashouwangzhe", "BeginGameBtn_145"},
	    {"btn_main/btn_mofashouwangzhe/main_dh_suoding/Text", "main_shouWangjs"},
	    {"btn_main/btn_yishichuancang/text_yishichuancang", "BeginGameBtn_144"},
	    {"btn_main/btn_longxizhidi/text_yishichuancang", "BeginGameBtn_146"},
	    {"btn_main/btn_xunlianchang/text", "RoomUIPrepare_xunlianchang"},
	    {"btn_main/btn_duihuan/text", "StoreUIPage_duihuan"},
	    {"btn_main/btn_duanwei/text", "duanWei"},
	    {"btn_main/bg_rank/text", "MainUIPanel_group_sidebar_bg_rank_img_tx"},
	    {"main_other/btn_01/text", "MainUIPage_other1"},
	    {"main_other/btn_02/text", "MainUIPage_other2"},
	    {"main_other/btn_03/text", "MainUIPage_other3"},
	    {"main_other/btn_04/text", "MainUIPage_other4"},
	    {"main_other/btn_05/text", "MainUIPage_other5"},
	};
	fillLabels(object(), labels);
	// Five en spaces keep a gap between the two halves of the sentence. The numbers aren't part of
	// this label: ShowWinBox writes text_num2 and AddExp writes text_num, which together read like
	// 2/10.
	constexpr auto roomForTheNumber = "\u2002\u2002\u2002\u2002\u2002";
	setText(object(), "main_btn_goldbox/text_jinri",
	        textOf("giftuipage_shengyu") + roomForTheNumber + textOf("PublicUIActivityPage_305ci"));
}

// Nothing is cached here: a name or portrait changed on another page shows as soon as this object
// is enabled again.
void MainUIPanel::ShowPlayer() {
	PATCHABLE(MainUIPanel::ShowPlayer, this);
	auto& user = OwnPlayer::user();
	uiheadadd->SetDate(user.m_headframe, user.m_head);
	nickname->setText(user.m_nickname);
}
