/*
 * Sums the five base values, each weighted by its factor in the attribute's row; a missing row has
 * zero factors and brings 0.
 */
#include "config/rules/attributes.h"

#include "base/numbers.h"
#include "config/role.h"

int rules::derivedAttribute(int attribute, const std::array<int, 5>& base)
{
    const auto& row = kestal::gsp::role::GetCAttrModDataTableInstance().getRecorder(attribute);
    return base::truncated(base[0] * row.consfactor + base[1] * row.iqfactor + base[2] * row.strfactor +
                           base[3] * row.endufactor + base[4] * row.agifactor);
}
