/*
 * Holds the rules and wording shared by the location screens: what counts as active, the order of
 * the lists, what blocks a deletion and how a refusal reads. These functions send nothing and
 * change none of their arguments, so they can run on every render. Whether a location is active is
 * decided by the contract's `activeLocations` throughout, and the deletion block reuses the
 * server's refusal texts, so a button's hint and a server error say the same thing.
 */
import { activeLocations, type Branch, type Warehouse } from '#contract/company/location.ts';
import { lang } from '#core/language.ts';
import { type Failure, failureText } from '#core/requests/request.ts';
import { refusedOrRetry } from '../frame/network-wording.ts';

/**
 * Wraps the single location in a list so that the contract's own filter decides, instead of a
 * second test on the status that could drift from it.
 */
export const isActive = (location: Branch | Warehouse) => activeLocations([location]).length > 0;

/**
 * Head office first, then by name. With the head office as `first` and another branch as `second`
 * the flags give 0 - 1 = -1, which puts it ahead; equal flags give 0 and fall through to the
 * names. `toSorted` returns a copy, so the caller's loaded list keeps its order.
 */
export function sortedBranches(branches: Branch[]): Branch[] {
  return branches.toSorted(
    (first, second) =>
      Number(Boolean(second.isHq)) - Number(Boolean(first.isHq)) || first.name.localeCompare(second.name),
  );
}

/** By branch, the default shop first, then by name. Shops of an unknown branch come last. */
export function sortedShops(shops: Warehouse[], branches: Branch[]): Warehouse[] {
  // Maps each branch id to its place in the sorted branches, so the shops follow the same order as
  // the branch list.
  const positions = new Map(sortedBranches(branches).map(({ branchId }, position) => [branchId, position]));
  // Known branches hold positions from 0 to size - 1, so size itself sorts behind them: with three
  // branches, a shop of an unknown one gets 3. With no branches at all, every shop gets 0 and only
  // the default flag and the name decide.
  const positionOf = ({ branchId }: Warehouse) => positions.get(branchId) ?? positions.size;
  return shops.toSorted(
    (first, second) =>
      positionOf(first) - positionOf(second) ||
      Number(Boolean(second.isDefault)) - Number(Boolean(first.isDefault)) ||
      first.name.localeCompare(second.name),
  );
}

export function locationMessages() {
  const gone = lang('That location no longer exists. Reload the page.', 'Eneo hilo halipo tena. Pakia ukurasa upya.');
  return {
    branch_name_already_used: lang('Another branch already has that name.', 'Tawi lingine tayari lina jina hilo.'),
    cannot_delete_hq_branch: lang('The head office cannot be deleted.', 'Makao makuu hayawezi kufutwa.'),
    cannot_delete_last_warehouse: lang(
      'A branch needs one active shop or warehouse. Add another first.',
      'Tawi linahitaji duka au ghala moja linalotumika. Ongeza lingine kwanza.',
    ),
    branch_not_found: gone,
    warehouse_not_found: lang(
      'That shop or warehouse no longer exists. Reload the page.',
      'Duka au ghala hilo halipo tena. Pakia ukurasa upya.',
    ),
    warehouse_in_use: lang(
      'A default shop, or one with records or staff, cannot move to another branch.',
      'Duka la msingi, au lenye kumbukumbu au wafanyakazi, haliwezi kuhamia tawi lingine.',
    ),
    destination_required: lang('Choose where its records should go.', 'Chagua kumbukumbu zake ziende wapi.'),
    location_changed: lang(
      'The locations changed in the meantime. Please try again.',
      'Maeneo yamebadilika. Tafadhali jaribu tena.',
    ),
    not_in_trash: lang('It is no longer in Trash.', 'Haipo tena Tupioni.'),
    location_already_exists: lang('That location is already there.', 'Eneo hilo tayari lipo.'),
  };
}

/** The words for a refusal's code, else its reason, else the fallback. */
export function locationError(failure: Failure, fallback: string): string {
  // `error` falls back to an empty string so that the lookup below works for a failure without a
  // code.
  const { error = '', name } = failure.data;
  // These two codes need the name of the location to restore first, which the fixed table cannot
  // supply. Without a text `name` they take the general route below.
  if (typeof name === 'string' && ['restore_destination_in_trash', 'restore_branch_in_trash'].includes(error)) {
    return lang(
      `Restore "${name}" first. This one’s records moved on with it.`,
      `Rejesha "${name}" kwanza. Kumbukumbu za hii zilihamia pamoja nayo.`,
    );
  }
  return failureText(failure, { ...refusedOrRetry(fallback), codes: locationMessages() });
}

/** Why the location may not be deleted; empty when it may. */
export function deleteBlock(location: Branch | Warehouse, shops: Warehouse[]): string {
  // Only a shop or warehouse has `warehouseId`, so its absence marks a branch. A branch is held
  // back only for being the head office.
  if (!('warehouseId' in location)) return location.isHq ? locationMessages().cannot_delete_hq_branch : '';
  // The other shop must be active and in the same branch. If S1 is active and S2 inactive, S1 is
  // blocked because nothing active would remain, while S2 may go. An empty list blocks any shop.
  const hasOther = activeLocations(shops).some(
    ({ branchId, warehouseId }) => branchId === location.branchId && warehouseId !== location.warehouseId,
  );
  return hasOther ? '' : locationMessages().cannot_delete_last_warehouse;
}

/** What to add to the toast of a new location, given the list before it: empty unless it is the second. */
export function secondLocationNotice(level: 'branch' | 'shop', before: (Branch | Warehouse)[] = []): string {
  // Taking two entries is enough to tell none, one and several apart. Only exactly one active
  // location gives a notice; inactive ones in the list are not counted.
  const [first, second] = activeLocations(before);
  if (!first || second) return '';
  const unnamed = level === 'branch' ? lang('the main branch', 'tawi kuu') : lang('the main shop', 'duka kuu');
  const place = first.name ? `"${first.name}"` : unnamed;
  const all = level === 'branch' ? 'matawi yote' : 'maduka yote';
  return lang(
    `Existing staff stay on ${place}. Owners and admins keep every ${level}. To move someone, edit them in Team.`,
    `Wafanyakazi waliopo wanabaki ${place}. Wamiliki na wasimamizi wanaendelea kuona ${all}. Kumhamisha mtu, mhariri kwenye Timu.`,
  );
}
