#pragma once

#include "base/singleton.h"
#include "game/battle/demo/magic/prints.h"
#include "game/battle/field/records.h"

#include <memory>

class CBattleMagic;
class CBattler;

/// Plays one demo of the demonstration by its magics. The live battle uses only the part for those who join.
class CBattleMagicControl : public CSingleton<CBattleMagicControl>, public BattlePrints {
public:
    CBattleMagicControl();
    ~CBattleMagicControl() noexcept override;

    // Of the current field.
    static CBattler* FindBattlerByID(int index);
    static int GetRoundNum();
    static void RemoveBattlerHpEffect(Lorivane::IEffect* effect);
    static void DeleteBattlerHpEffect(Lorivane::IEffect* effect);

    // Those who join and leave.
    /// In place of those of the last demo.
    void setNewBattlers(std::vector<stBattlerData> battlers);
    /// Puts them on the field, transparent.
    void AddNewBattler();
    /// Lets them fade in with their bars, and forgets them. Adds them first unless that has been done.
    void ShowNewBattler();
    void AddRemoveBattler(int index) { m_leavingBattlers.push_back(index); }
    void DeleteRemoveBattler();

    // The demo.
    /// Begins an attack or a catch. For any other demo a script follows with `BeginMagic`.
    void InitMagic(stBattleDemoScript& script);
    /// A script's magic stays the script's: it takes part for as long as it lives.
    void BeginMagic(CBattleMagic* magic, const stBattleDemoScript& script);
    void AddBattleMagic(CBattleMagic* magic);
    /// A magic that lives until `DeleteAllBattleMagic`. It is yet to be added or begun.
    template <class Magic>
    Magic& make()
    {
        return static_cast<Magic&>(*m_owned.emplace_back(std::make_unique<Magic>()));
    }
    /// Also forgets the new battlers.
    void DeleteAllBattleMagic();
    CBattleMagic* GetMainBattleMagic() const;
    int GetBattleMagicListSize() const { return static_cast<int>(m_magics.size()); }
    CBattler* GetDemoMagicSender() const;
    int GetDemoMagicSenderID() const;
    void SetAllMagicSenderNull();

    void Run(int now, int delta);
    bool IsCurrentDemoEnd() const;
    /// The demo has taken longer than any should.
    bool isOverdue() const { return m_elapsed > m_allowance; }
    bool IsFinished() const { return m_finished; }
    void SetFinished(bool finished) { m_finished = finished; }
    void SetMagicGeneNext();
    void GeneSpecialMagicResult(int index);
    void GeneAllResultQuickly();
    void ProcessAttackBuffChange();
    /// Logs what the magics are waiting for.
    void PrintLog();
    void ClearDemoUseTimeList() {}

    void SetTargetEffect(const std::wstring& name) { m_targetEffect = name; }
    const std::wstring& GetTargetEffect() const { return m_targetEffect; }
    void SetTargetEffectForEdit(const std::wstring& name) { m_targetEffectForEdit = name; }
    const std::wstring& GetTargetEffectForEdit() const { return m_targetEffectForEdit; }

private:
    void beginAttack(stBattleDemoScript& script);
    void forEachMagic(auto visit) const;
    bool allMagics(auto test) const;
    static bool isAtRest(const CBattler* battler);

    std::vector<stBattlerData> m_newBattlers;
    bool m_newBattlersAdded = false;
    std::vector<int> m_leavingBattlers;

    std::vector<std::unique_ptr<CBattleMagic>> m_owned;
    /// Scripts may end a demo from inside one of its magics, so these wait for the next frame.
    std::vector<std::unique_ptr<CBattleMagic>> m_retired;
    std::vector<base::Weak<CBattleMagic>> m_magics;
    base::Weak<CBattleMagic> m_current;
    bool m_finished = false;
    int m_elapsed = 0;
    int m_allowance = 0;
    int m_watchdog = -1;
    std::wstring m_targetEffect;
    std::wstring m_targetEffectForEdit;
};

/// Null outside the world.
inline base::Maybe<CBattleMagicControl> GetBattleMagicControl()
{
    return CBattleMagicControl::GetInstance();
}
