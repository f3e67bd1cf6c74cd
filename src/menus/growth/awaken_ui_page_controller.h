/*
 * Sends the awakening page's requests to the server and hands the answers back to it. Loading a
 * hero runs freely, numbered so that late answers can be dropped. What may cost something goes
 * through Begin, which tells the page that a choice is pending, and End lifts that on an answer, a
 * refusal or a loss. The handlers of such answers call End first, then update the page and ask for
 * fresh data where it is needed.
 */
#pragma once

#include "growth/awaken_ui_page.h"
#include "net/records/player.h"
#include "widgets/own_player.h"
#include "widgets/player_refresh.h"

// Every request says which hero it is for, and so does its answer. What costs something goes one at a time.
class AwakenUIPage::Controller : public PageController<AwakenUIPage> {
public:
	using PageController::PageController;

	void reqThirdHero(int hero) {
		PATCHABLE(AwakenUIPage::Controller::reqThirdHero, this, hero);
		// The count rises with each call and travels with the request: after calls 1 and 2, a late
		// answer to 1 finds asked at 2 and is dropped by OnHero. A refusal is passed over in
		// silence.
		request("/hero", ReqThirdHero {.sid = hero}, &Controller::OnHero, ++asked).onRefused([](int) {});
	}
	void reqThirdSelectSkill(int hero, int kind, int slot) {
		PATCHABLE(AwakenUIPage::Controller::reqThirdSelectSkill, this, hero, kind, slot);
		// slot isn't sent; it rides along with hero and kind so that OnOffer still knows what was
		// asked for.
		Begin(request("/choiceskills", ReqThirdSelectSkill {.sid = hero, .type = kind}, &Controller::OnOffer, hero,
		              kind, slot));
	}
	void reqThirdUpgrade(int hero, int option) {
		PATCHABLE(AwakenUIPage::Controller::reqThirdUpgrade, this, hero, option);
		Begin(request("/upgrade", ReqThirdUpgrade {.sid = hero, .index = option}, &Controller::OnUpgrade));
	}
	void reqThirdFate(int hero, int slot, int option) {
		PATCHABLE(AwakenUIPage::Controller::reqThirdFate, this, hero, slot, option);
		// lev counts from one, slot from zero: slot 0 goes out as 1.
		Begin(request("/fate", ReqThirdFate {.sid = hero, .index = option, .lev = slot + 1}, &Controller::OnFate))
		    .onRefused([this](int code) {
			    End();
			    if (code == Changes::stillWaiting) showText(codeText(code));
		    });
	}
	void reqThirdMeditation(int hero, int option) {
		PATCHABLE(AwakenUIPage::Controller::reqThirdMeditation, this, hero, option);
		Begin(request("/meditation", ReqThirdMeditation {.sid = hero, .index = option}, &Controller::OnMeditation));
	}
	void reqThirdGetData() {
		PATCHABLE(AwakenUIPage::Controller::reqThirdGetData, this);
		request("/getdata", ReqThirdGetData {.user = 1}, &Controller::OnData).onRefused([](int) {});
	}

private:
	PageRequest& Begin(PageRequest& request) {
		m_iview->Choosing(true);
		return request
		    .onRefused([this](int code) {
			    End();
			    showText(codeText(code));
		    })
		    .onLost([this] { End(); });
	}
	void End() { m_iview->Choosing(false); }

	// Only the newest: the player has gone on to another hero meanwhile, or this one has grown.
	void OnHero(const RespThirdHero& answer, int number) {
		if (number == asked) m_iview->Init(answer);
	}
	void OnOffer(const RespThirdSelectSkill& answer, int hero, int kind, int slot) {
		End();
		m_iview->Offer(hero, kind, slot, answer.choiceSkills);
		reqThirdGetData();
	}
	void OnUpgrade(const RespThirdHero&) {
		End();
		m_iview->Awakened();
	}
	void OnFate(const RespThirdFate&) {
		constexpr int done = 1054;
		End();
		SoundPlay::awaken_fate();
		if (m_iview->TalentSelect) m_iview->TalentSelect->object().destroy();
		reqThirdGetData();
		// HeroID is read now, not taken from the request, so the hero on show is the one reloaded.
		reqThirdHero(m_iview->HeroID);
		showText(codeText(done));
	}
	void OnMeditation(const RespThirdHero&) {
		End();
		m_iview->Meditated();
		reqThirdGetData();
		reqThirdHero(m_iview->HeroID);
	}
	void OnData(const RespThirdGetData& answer) { PlayerRefresh::Take(answer); }

	int asked = 0;
};
