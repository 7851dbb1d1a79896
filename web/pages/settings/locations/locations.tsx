/*
 * Shows the settings screen for branches, shops and warehouses, with the trash beneath them.
 * `View` asks for fresh data, and the two lists then read the shared `branches` and `warehouses`
 * resources, sorted by the location rules. Row actions are built from each location's current
 * state and lead to a dialog or a request. The lists keep no copy of their own, so a change
 * becomes visible when the shared resources are read again.
 */
import { Plus } from 'lucide-preact';
import type { Branch, Warehouse } from '#contract/company/location.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { branches, warehouses } from '#core/session/locations.ts';
import { kindLabel } from '#features/location-kind.ts';
import { Button } from '#ui/actions/button.tsx';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge, type BadgeLook } from '#ui/display/badge.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { TitledList } from '../frame/titled-list.tsx';
import { openDeleteLocation } from './delete-location.tsx';
import { openBranchDialog, openShopDialog } from './location-dialogs.tsx';
import { makeDefaultLocation, setBranchStatus, setShopStatus } from './location-requests.ts';
import { deleteBlock, isActive, sortedBranches, sortedShops } from './location-rules.ts';
import { LocationTrash } from './location-trash.tsx';

/**
 * An inactive location gets a label without a tone. `isActive` also decides the muted rows and the
 * status action, so the three agree.
 */
function statusOf(location: Branch | Warehouse): BadgeLook {
  return isActive(location)
    ? { label: lang('Active', 'Linatumika'), tone: 'success' }
    : { label: lang('Inactive', 'Limesitishwa') };
}

/**
 * Offers the opposite of the current state. `Place` ties the row to its setter, so a branch cannot
 * be passed to `setShopStatus` by mistake, and the setter's result is ignored.
 */
function statusAction<Place extends Branch | Warehouse>(
  place: Place,
  set: (place: Place, status: Branch['status']) => unknown,
): Action {
  return isActive(place)
    ? { label: lang('Deactivate', 'Sitisha'), run: () => set(place, 'inactive') }
    : { label: lang('Activate', 'Rejesha'), run: () => set(place, 'active') };
}

/** A location that may not go keeps its button, which says why. */
function deleteAction(location: Branch | Warehouse): Action {
  // The warehouses are needed only for a shop's rule. Until they are loaded the empty list makes
  // every shop count as the last one in its branch, so its deletion is blocked rather than wrongly
  // offered.
  const reason = deleteBlock(location, warehouses.data ?? []);
  const label = WORDS.delete();
  // The reason is given twice, as the hint and as a toast on pressing. This branch never opens the
  // delete dialog.
  if (reason) return { label, blocked: true, hint: reason, run: () => toast(reason, 'error') };
  return { label, danger: true, run: () => void openDeleteLocation(location) };
}

function BranchList() {
  return (
    <TitledList<Branch>
      id="branches-rows"
      title={lang('Branches', 'Matawi')}
      source={partOf(branches, sortedBranches)}
      rowKey={(branch) => branch.branchId}
      rowKind={(branch) => !isActive(branch) && 'muted'}
      empty={lang('No branches yet. Add your first branch.', 'Bado hakuna matawi. Ongeza tawi lako la kwanza.')}
      failed={lang(
        'Could not load branches. Reload the page to try again.',
        'Imeshindikana kupakia matawi. Pakia ukurasa upya ujaribu tena.',
      )}
      columns={[
        textColumn(WORDS.branch(), (branch) => branch.name, { strong: true }),
        textColumn(lang('Area', 'Eneo'), (branch) => branch.location),
        textColumn(lang('Manager', 'Meneja'), (branch) => branch.managerName || branch.managerEmail),
        badgeColumn(WORDS.status(), statusOf),
      ]}
      rowActions={(branch) => [
        { label: WORDS.edit(), run: () => void openBranchDialog(branch) },
        !branch.isHq && statusAction(branch, setBranchStatus),
        deleteAction(branch),
      ]}
    />
  );
}

function ShopList() {
  // The branches serve two purposes here, the order of the shops and the branch column. While they
  // are still loading the list is empty: the shops then sort by default flag and name alone, and
  // take their branch order once the branches arrive.
  const known = branches.data ?? [];
  return (
    <TitledList<Warehouse>
      id="warehouses-rows"
      title={lang('Shops & warehouses', 'Maduka na maghala')}
      source={partOf(warehouses, (shops) => sortedShops(shops, known))}
      rowKey={(shop) => shop.warehouseId}
      rowKind={(shop) => !isActive(shop) && 'muted'}
      empty={lang(
        'No shops or warehouses yet. Add your first shop.',
        'Bado hakuna maduka wala maghala. Ongeza duka lako la kwanza.',
      )}
      failed={lang(
        'Could not load shops and warehouses. Reload the page to try again.',
        'Imeshindikana kupakia maduka na maghala. Pakia ukurasa upya ujaribu tena.',
      )}
      actions={
        <Button size="small" icon={Plus} onClick={() => void openShopDialog()}>
          {lang('Add shop or warehouse', 'Ongeza duka au ghala')}
        </Button>
      }
      columns={[
        {
          header: lang('Shop / warehouse', 'Duka / ghala'),
          strong: true,
          cell: ({ name, isDefault }) => (
            <>
              {name} {isDefault && <Badge tone="info">{lang('Default', 'Msingi')}</Badge>}
            </>
          ),
        },
        textColumn(WORDS.type(), (shop) => kindLabel(shop.kind)),
        textColumn(lang('Code', 'Msimbo'), (shop) => shop.code),
        textColumn(WORDS.branch(), (shop) => known.find(({ branchId }) => branchId === shop.branchId)?.name),
        badgeColumn(WORDS.status(), statusOf),
      ]}
      rowActions={(shop) => [
        { label: WORDS.edit(), run: () => void openShopDialog(shop) },
        !shop.isDefault &&
          isActive(shop) && { label: lang('Make default', 'Fanya msingi'), run: () => makeDefaultLocation(shop) },
        !shop.isDefault && statusAction(shop, setShopStatus),
        deleteAction(shop),
      ]}
    />
  );
}

export function View() {
  // Both resources are requested here, in the parent, because `ShopList` needs the branches as
  // well as its own shops.
  useFresh(branches);
  useFresh(warehouses);
  return (
    <Screen
      title={lang('Branches & Shops', 'Matawi na Maduka')}
      description={lang('Where you sell and keep stock.', 'Mahali unapouza na kuhifadhi bidhaa.')}
      mainAction={{ label: lang('Add branch', 'Ongeza tawi'), run: () => void openBranchDialog() }}
    >
      <BranchList />
      <ShopList />
      <LocationTrash />
    </Screen>
  );
}
