import { isAdministrator, rolesOf } from '#contract/auth/role-access.ts';
import { actor, tenantId } from '#core/session/session-store.ts';
import { readChoice } from '#core/storage/storage.ts';
import { addressQuery, requestedTab } from '#shell/links/page-address.ts';
import { declaredSections } from '#shell/modes/mode-rules.ts';
import { buildSectionTree, findSection } from '#shell/sections/section-tree.ts';
import type { PlantMode } from './plant-mode.ts';
import { isQuarryInUse, MODE_KEY, starredMode, startingMode } from './starting-mode.ts';

/** Sections that the other modes have too. Which mode shows them depends on where the member works. */
const SHARED_TABS = ['overview', 'costing', 'maintenance', 'actions', 'amendments'];

/** The built-in roles of the other modes. Custom ones begin with the mode's name. */
const OTHER_ROLES =
  'raw_material_receiver production warehouse_manager export_manager operations_in_charge assistant_in_charge ' +
  'quarry_supervisor crusher_operator weighbridge_officer gate_officer equipment_clerk crushing_production_manager';

const worksElsewhere = (role: string) => /^(coffee|crushing)_/.test(role) || OTHER_ROLES.split(' ').includes(role);

const wantedMode = () =>
  (addressQuery.peek().get('mode') ?? startingMode(readChoice(MODE_KEY + tenantId())))?.toLowerCase();

/** Fetches what the page of another mode opens on, while that mode's declaration still comes. */
export function fetchOtherOverview(): void {
  if (!['', 'overview'].includes(requestedTab.peek())) return;
  const mode = wantedMode();
  if (mode === 'coffee') void import('../coffee/overview/overview.tsx');
  if (mode === 'crushing-minerals') void import('../crushing/overview/overview.tsx');
}

/** Whether the page opens in one of the factory's own modes, whatever coffee and crushing would say once they load. */
export function opensInFactory(factoryModes: readonly PlantMode[]): boolean {
  const member = actor.peek();
  if (!isAdministrator(member) && rolesOf(member).some(worksElsewhere)) return false;
  const tab = requestedTab.peek();
  if (tab && !SHARED_TABS.includes(tab)) {
    return findSection(buildSectionTree(factoryModes.flatMap(declaredSections)), tab) !== undefined;
  }
  if (isQuarryInUse() && !starredMode.read()) return false;
  const mode = wantedMode();
  return !mode || factoryModes.some(({ id }) => id === mode);
}
