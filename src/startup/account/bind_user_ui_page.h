#pragma once

#include <memory>
#include <string>

#include "framework/framework.h"

// Gives a guest a name and a password of their own.
class BindUserUIPage : public UIPage {
public:
	BindUserUIPage();

private:
	class Controller;

	void Awake(Object& go) override;
	void Bind();

	std::string m_uid, m_passwd, m_passwd2;  // as typed; never log them
	std::shared_ptr<Controller> m_controller;
};
