#pragma once

#include <string_view>

#include "engine/core/component.h"
#include "engine/core/object.h"

class LoadingPanel;
class StartCS;

// The client's only way between scenes, behind SceneSwitch::Load. It shows the loading page, tears the old scene
// down, loads the bundles that the new one needs while the page keeps drawing, starts it and hides the page.
class LoadSceneController : public Component {
public:
	// Makes the loading page and the update page. Before the first switch.
	void CreatGame();
	void Load(int fromSecendId, int toSceneId);
	Object* GetLoad1() const { return loadP1.get(); }

private:
	void Awake() override;
	void OnDestroy() override;
	void tearDown(int scene);
	void endMatch();  // at once: another one begins
	Routine LoadBundles(bool forMatch);
	void LoginToOther();
	void LoadNext();
	void Hide(float num, float jd);
	void finish();
	void cover(bool on);  // the loading page hides the next scene while that is painted
	void setProgress(float part);
	bool isMissing(int scene) const;

	Ref<Object> loadP1, loadP2;  // the loading page and the update page
	Ref<LoadingPanel> loadingPanel;
	Ref<StartCS> startCS;
	int toId = 0;
	uint64_t ending = 0;  // the delayed end of the switch under way
};
