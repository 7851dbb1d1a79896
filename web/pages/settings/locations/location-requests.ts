/*
 * Changes the standing of branches and shops on the server and keeps the lists that show them up
 * to date. The three request functions hand their question, call and wording to `runRequest`, and
 * turn a refusal into words through `locationError`. None of them refreshes a list itself: that is
 * left to `reloadLocations`, which is registered here for changes under the two location paths and
 * which the trash dialog also calls directly.
 */
import type { Branch, Warehouse } from '#contract/company/location.ts';
import { lang } from '#core/language.ts';
import { onChanges } from '#core/requests/changes.ts';
import { companyInQuery } from '#core/session/company-data.ts';
import { branches, warehouses } from '#core/session/locations.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { locationError } from './location-rules.ts';

export const locationTrash = companyInQuery.list('GET /tenants/branches/trash', 'entries');

/** Reading the lists renews the top bar's pickers too. Staff are pinned and moved along with locations. */
export function reloadLocations(): void {
  void branches.reload();
  void warehouses.reload();
  locationTrash.invalidate();
  teamMembers.invalidate();
}

// Registered once, when the module is first loaded. The PUT calls below go to paths under these
// two, so a new location call outside them would need its own entry here.
onChanges(['/tenants/branches', '/tenants/warehouses'], reloadLocations);

export function setBranchStatus(branch: Branch, status: Branch['status']) {
  const name = branch.name || branch.branchId;
  const closing = status === 'inactive';
  const question = lang(
    `Deactivate branch "${name}"? Its records stay as they are, but it can no longer be picked for staff or new stock.`,
    `Sitisha tawi "${name}"? Kumbukumbu zake zinabaki, lakini halitaweza kuchaguliwa kwa wafanyakazi au bidhaa mpya.`,
  );
  // Only deactivating carries a question; for activating, `confirm` is undefined.
  return runRequest({
    confirm: closing ? question : undefined,
    // `params` gets the whole branch to fill `:branchId`, while the body holds the status alone,
    // so no other field of a possibly older row is sent back.
    request: () => companyInQuery.call('PUT /tenants/branches/:branchId', { params: branch, body: { status } }),
    success: closing
      ? lang(`Branch "${name}" deactivated.`, `Tawi "${name}" limesitishwa.`)
      : lang(`Branch "${name}" is active again.`, `Tawi "${name}" limerejeshwa.`),
    failure: (failure) =>
      locationError(failure, lang('Could not update the branch.', 'Imeshindikana kubadilisha tawi.')),
  });
}

export function setShopStatus(shop: Warehouse, status: Warehouse['status']) {
  const name = shop.name || shop.warehouseId;
  const closing = status === 'inactive';
  const question = lang(
    `Deactivate "${name}"? Its stock records stay, but it can no longer be picked for sales, stock or staff.`,
    `Sitisha "${name}"? Kumbukumbu za bidhaa zake zinabaki, lakini halitaweza kuchaguliwa kwa mauzo, bidhaa au wafanyakazi.`,
  );
  return runRequest({
    confirm: closing ? question : undefined,
    request: () => companyInQuery.call('PUT /tenants/warehouses/:warehouseId', { params: shop, body: { status } }),
    success: `"${name}"${closing ? lang(' deactivated.', ' limesitishwa.') : lang(' is active again.', ' limerejeshwa.')}`,
    failure: (failure) => locationError(failure, lang('Could not update it.', 'Imeshindikana kubadilisha.')),
  });
}

export function makeDefaultLocation(shop: Warehouse) {
  return runRequest({
    // Only the new default is sent. No call here clears the flag on the former one, so the client
    // relies on the lists being read again to show which shop is the default.
    request: () =>
      companyInQuery.call('PUT /tenants/warehouses/:warehouseId', { params: shop, body: { isDefault: true } }),
    success: `"${shop.name}"${lang(' is now the branch’s default shop.', ' sasa ndilo duka la msingi la tawi.')}`,
    failure: (failure) =>
      locationError(failure, lang('Could not change the default shop.', 'Imeshindikana kubadilisha duka la msingi.')),
  });
}
