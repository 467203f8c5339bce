#pragma once

#include <string>
#include <string_view>

#include "engine/data/Json.h"

namespace Corvalen::PromoSystem {

/// Reads a tree of questions in its older form, an XML record, as the JSON that is written today:
///
///     <DataNode>
///       <Entries> <DataNode>
///         <UserPropertyInfo type="IntUserPropertyInfo"> <Max>4</Max> <Min>0</Min> </UserPropertyInfo>
///         <Value type="string">promo_welcome</Value>
///       </DataNode> </Entries>
///       <MethodId>10</MethodId>
///       <PersistenceKey nil="true"/>
///       <Value type="string">offer_box</Value>
///     </DataNode>
///
/// Members that may hold anything name their type; items of a list are named after theirs. Null and a fault when it can't be read.
Json ReadDataAccessRecord(std::string_view xml, std::string& fault);

}  // namespace Corvalen::PromoSystem
