/*
 * Lets the user choose whose stock the inventory page shows: the shop chosen at the top of the
 * screen, or a branch. The choice goes to showPlace, which stores it and restarts the catalog and
 * the low-stock alerts.
 */
import { lang } from '#core/language.ts';
import { getActiveWarehouseId } from '#core/session/active-location.ts';
import { warehouses } from '#core/session/locations.ts';
import { BranchSelect, hasBranchChoice } from '#features/branch-select.tsx';
import { keepsStockByShop, showPlace, shownPlace } from './inventory-data.ts';

/** The shop chosen at the top of the screen, from which the view can be widened. */
function chosenShop() {
  // Where balances name no shop, this is false and no shop is offered. The same goes while the
  // list of warehouses has not loaded.
  const chosenId = keepsStockByShop.value && getActiveWarehouseId();
  return chosenId ? warehouses.data?.find(({ warehouseId }) => warehouseId === chosenId) : undefined;
}

export const hasPlaceChoice = () => hasBranchChoice() || !!chosenShop();

export const isPlaceChosen = () => Boolean(shownPlace.value.branchId || shownPlace.value.warehouseId);

export const wholeBranch = (name: string) =>
  lang(`${name}: all shops of this branch together`, `${name}: maduka yote ya tawi hili pamoja`);

export function BranchFilter() {
  const { branchId, warehouseId } = shownPlace.value;
  const shop = chosenShop();
  // The shop's id sets both branch and shop; another id is taken as a branch and clears the shop.
  return (
    <BranchSelect
      id="invBranchFilter"
      value={warehouseId || branchId}
      nameOf={keepsStockByShop.value ? undefined : wholeBranch}
      shop={shop && { value: shop.warehouseId, label: shop.name }}
      onChange={(id) =>
        showPlace(
          shop?.warehouseId === id ? { branchId: shop.branchId, warehouseId: id } : { branchId: id, warehouseId: '' },
        )
      }
    />
  );
}
