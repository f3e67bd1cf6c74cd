#pragma once

// Crumb & Daughter: the shop, the exchange, the travelling merchant, lucky bags and gift packs. Call before any prefab
// loads.
void registerShop();
