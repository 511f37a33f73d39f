/*
 * Each function takes the fields of a link as flat arguments, gathers them into the structure that
 * the box's insert method takes, and returns the component it gets back.
 */
#pragma once

#include "gui/richtext/rich_editbox.h"
#include "script/values.h"

// Scripts spell out what a link points at.

namespace gui::script {

inline RichEditboxTipsLinkComponent* insertTipsLink(RichEditbox* box, const String& name, const String& font,
                                                    int64_t roleId, int type, int key, int baseId, int64_t shopId,
                                                    int counter, int bind, int64_t loseEffTime, const Colour& colour)
{
    // Values are matched by position: neighbours of one type, such as key and baseId, would still
    // compile if swapped.
    return box->InsertTipsLinkInCarat(name, font, {roleId, type, key, baseId, shopId, counter, bind, loseEffTime},
                                      colour);
}

inline RichEditboxLinkTextComponent* insertFamilyRecruit(RichEditbox* box, int id, const String& name, int64_t leaderId,
                                                         const String& leader, int rank, int level, const String& aim)
{
    return box->InsertFamilyRecruitInCarat({id, name, leaderId, leader, rank, level, aim});
}

} // namespace gui::script
