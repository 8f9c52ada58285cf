// The forms in which a lobby is founded, and changed by its host.
#pragma once

#include "engine/controls/Dropdown.h"
#include "engine/controls/TextField.h"
#include "engine/controls/Toggle.h"
#include "src/client/session/levels/LevelView.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/shared/records/match/GameParams.h"

namespace Brastel {

enum class LobbyServiceResult : int32_t;

class LobbyFormUI : public BaseUI {
public:
    void OnCreate() override;
    void Open() override;

protected:
    DESCRIBED_PRIVATELY(LobbyFormUI)
    void OnClickSelectLevel();
    void OnClickSubmit();
    void UpdateUI();
    // Also to try again: what else the form says is read anew.
    void Submit(const std::string& name);
    std::shared_ptr<GameParams> GetGameParams() const;
    void SetGameParams(const GameParams& params);
    int GetMaxMemberCount() const;

    using Callback = std::function<void(LobbyServiceResult)>;
    virtual void Send(const std::string& name, Callback callback) = 0;
    virtual void Finish() = 0;              // after a success
    virtual const char* Event() const = 0;  // of the statistics
    virtual int GetFewestMembers() const;   // that can be chosen

    Ref<TextField> nameInputField;
    Ref<Toggle> privateToggle;
    Ref<Dropdown> memberCountDropdown, gameModeDropdown, durationDropdown, roundCountDropdown,
        roundDurationDropdown;
    Ref<Object> durationGo, roundCountGo, roundDurationGo;
    Ref<LevelView> levelView;

    std::string levelId;  // one for all modes; empty until one is chosen
    int32_t levelVersion = 0;
    int fewestMembers = 0;  // the first choice
};
DESCRIBE_DERIVED(
    LobbyFormUI, BaseUI, nameInputField, privateToggle, memberCountDropdown, gameModeDropdown,
    durationDropdown, roundCountDropdown, roundDurationDropdown, durationGo, roundCountGo, roundDurationGo,
    levelView, UpdateUI, OnClickSelectLevel, OnClickSubmit)

class CreateLobbyUI final : public LobbyFormUI {
public:
    static constexpr std::string_view VIEW = "views/create_lobby";
    void Open() override;  // with the settings of the last one

private:
    void Send(const std::string& name, Callback callback) override;
    void Finish() override;
    const char* Event() const override;
};
DESCRIBE_DERIVED(CreateLobbyUI, LobbyFormUI)

class UpdateLobbyUI final : public LobbyFormUI {
public:
    static constexpr std::string_view VIEW = "views/update_lobby";
    void Open() override;

private:
    void Send(const std::string& name, Callback callback) override;
    void Finish() override { Close(); }
    const char* Event() const override;
    int GetFewestMembers() const override;  // nobody loses their place
};
DESCRIBE_DERIVED(UpdateLobbyUI, LobbyFormUI)

}
