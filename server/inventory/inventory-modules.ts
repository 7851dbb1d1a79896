import type { ModuleKey } from '#contract/company/module-keys.ts';
import type { Caller } from '#server/platform/company/module-roles.ts';
import type { MemberContext } from '#server/platform/context.ts';

/** The modules whose screens pick items. */
export const CATALOG_MODULES: ModuleKey[] = [
  'inventory',
  'accounting',
  'procurement',
  'pos',
  'ecommerce',
  'manufacturing',
  'contract_farming',
  'tarvolt360',
  'hotel',
];

/** Of these, whoever may write in the module adds items and describes them. */
export const ITEM_MAKERS: ModuleKey[] = [
  'inventory',
  'accounting',
  'procurement',
  'pos',
  'ecommerce',
  'contract_farming',
];

/** Further modules that read items with their costs. */
export const COST_READERS: ModuleKey[] = ['dashboard', 'reporting', 'ai_cpa', 'tra_vfd'];

export const INVENTORY_ONLY = { modules: ['inventory'] } as const;

/** What a module outside these tables lets its members do with items. Each registers its own while the server loads. */
interface ItemShare {
  /** Adding what a form of theirs needs and does not find. */
  adds?: (context: Caller) => boolean;
  seesCosts?: (context: MemberContext) => boolean;
}

const shares: ItemShare[] = [];

export function shareItems(share: ItemShare): void {
  shares.push(share);
}

export const addsItemsInForms = (context: Caller): boolean => shares.some(({ adds }) => adds?.(context));
export const seesCostsElsewhere = (context: MemberContext): boolean =>
  shares.some(({ seesCosts }) => seesCosts?.(context));
