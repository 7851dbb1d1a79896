import type { ModuleKey } from '#contract/company/module-keys.ts';
import type { ModuleRule } from './company/rights.ts';
import type { TenantContext } from './context.ts';
import type { Route } from './route.ts';

export interface Area {
  /** The member needs one of these modules. An area of public routes alone names none. */
  modules: ModuleRule;
  /** Further modules whose members may read, such as accounting for inventory's items. */
  readModules?: readonly ModuleKey[];
  /** Each route's own `closedToCashiers`, unless it says otherwise. */
  closedToCashiers?: boolean;
  routes: readonly (Route | readonly Route[])[];
  /**
   * Run by the scheduler for each company, twice a minute and at start-up. Each looks for what is due by `now()` or
   * `today()`, and notes that it is done: on the record, or with `onceFor`.
   */
  dueWork?: readonly ((context: TenantContext) => void)[];
  /** Prepares what a new company needs of this area, inside the transaction that founds it. */
  onCompanyCreated?: (context: TenantContext) => void;
}

const areas: Area[] = [];

/** Call this in a file named `*-area.ts`: the server finds and loads those by itself. */
export function defineArea(area: Area): Area {
  areas.push(area);
  return area;
}

export function definedAreas(): readonly Area[] {
  return areas;
}
