#pragma once

#include "config/item.h"

#include <array>
#include <cstdint>

namespace rules {

/// What an attribute's value does, in words; empty for an attribute that has none.
std::wstring attributeDescription(int attribute, int value, bool isBaseValue);

/// The count of a gained item, in the large units of the player's account platform where it reaches one.
std::wstring countText(int count, const std::wstring& platform);

int64_t antiquePrice(int itemPrice, int grade);

int mostStarsOf(int equipment);
/// Stars count from 1.
int starValueOf(int equipment, int star);
/// The emoticons that draw a star level of 1 or more.
std::array<int, 8> starEmoticons(int starLevel);

/// The number at `position` in item `entry` of a score row; 0 where there is none.
int equipmentWeight(int scoreRow, int entry, int position);

/// The items that can be had for the points of one column, for example &CItemduihuan::wuxun.
std::vector<int> exchangeGoods(int kestal::gsp::item::CItemduihuan::*price);

/// Whether the player is reminded to use such an item.
bool hasUseReminder(int item, int itemType);

/// `itemType` is the equipment's `itemtypeid`.
bool gemFitsEquipment(int gem, int itemType);

/// Whether the bag warns of so little money.
bool isLowOnMoney(int64_t money);

} // namespace rules
