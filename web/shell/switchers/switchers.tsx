/*
 * Draws the two top bar buttons that show the current company with its branch, and the current
 * shop. The labels come from the cached lists and the active ids, so they can be painted without
 * the panels. What opens under a button is loaded apart, through the load function given to its
 * Dropdown.
 */
import { useSignal } from '@preact/signals';
import { Building2, ChevronDown, Store } from 'lucide-preact';
import { LOGO_KEY } from '#core/brand/brand-keys.ts';
import { lang } from '#core/language.ts';
import { getActiveBranchId, getActiveWarehouseId } from '#core/session/active-location.ts';
import { isBranchScoped, ownBranches } from '#core/session/location-scope.ts';
import { actor, companyName } from '#core/session/session-store.ts';
import { readStored } from '#core/storage/storage.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { safeImageUrl } from '#documents/letterhead/safe-image-url.ts';
import { classNames } from '#ui/class-names.ts';
import { Dropdown } from '../top-bar/dropdown.tsx';
import { knownBranches, offeredWarehouses } from './scope-change.ts';

/**
 * Kept as a function so that the panels' code is fetched when a dropdown asks for it. Both
 * switchers use the same module, which the browser loads once.
 */
const loadPanels = () => import('./switcher-panels.tsx');

/** A member who is tied to one branch works in it without having chosen it. */
function workingBranch() {
  const member = actor.value ?? {};
  const own = ownBranches(knownBranches.value, member);
  // Exactly one branch is required: a scoped member with two branches and none active gets
  // undefined, and the label then reads 'All branches'.
  const only = isBranchScoped(member) && own.length === 1 ? own[0] : undefined;
  // The active id is looked up among the member's own branches, so an id outside them is not shown
  // as the working branch.
  return own.find((branch) => branch.branchId === getActiveBranchId()) ?? only;
}

/** The company's own logo, as last read from its settings. */
function CompanyMark() {
  const settings = tenantSettings.data;
  // Once the settings are loaded they decide, even when they hold no logo. The stored value serves
  // only until then, so that the mark can be drawn early.
  const logo = safeImageUrl(settings ? settings.logoUrl : readStored(LOGO_KEY));
  // The address that failed is kept, not a plain flag. A later logo with another address differs
  // from it and is tried afresh, while the failed one keeps showing the building icon.
  const broken = useSignal<string | null>(null);
  if (!logo || logo === broken.value) return <Building2 class="topbar-wide-only" size={16} aria-hidden="true" />;
  return <img class="tenant-avatar topbar-wide-only" src={logo} alt="" onError={() => (broken.value = logo)} />;
}

export function BusinessSwitcher() {
  const branch = workingBranch();
  const branchLabel = branch ? branch.name || branch.branchId : lang('All branches', 'Matawi yote');
  return (
    <Dropdown
      class="topbar-switcher topbar-branch-selector"
      align="start"
      label={`${companyName()} · ${branchLabel}`}
      load={async () => (await loadPanels()).BusinessPanel}
    >
      <CompanyMark />
      <span class={classNames('topbar-biz-branches-label truncate', branch && 'is-branch-scoped')}>
        <strong>{companyName()}</strong>
        <span aria-hidden="true"> · </span>
        <span>{branchLabel}</span>
      </span>
      <ChevronDown size={14} aria-hidden="true" />
    </Dropdown>
  );
}

export function WarehouseSwitcher() {
  const places = offeredWarehouses.value;
  // With fewer than two shops there is nothing to switch between.
  if (places.length < 2) return null;
  // An active id that is not among the offered shops finds nothing, and the button then reads 'All
  // shops' without the chosen look.
  const chosen = places.find((place) => place.warehouseId === getActiveWarehouseId());
  const name = chosen?.name ?? lang('All shops', 'Maduka yote');
  return (
    <Dropdown
      class={classNames('topbar-switcher topbar-warehouse-selector', chosen && 'is-chosen')}
      align="start"
      label={`${lang('Shop or warehouse', 'Duka au ghala')}: ${name}`}
      load={async () => (await loadPanels()).WarehousePanel}
    >
      <Store size={16} aria-hidden="true" />
      <span class={classNames('truncate', !chosen && 'topbar-wide-only')}>{name}</span>
      <ChevronDown class="topbar-wide-only" size={14} aria-hidden="true" />
    </Dropdown>
  );
}
