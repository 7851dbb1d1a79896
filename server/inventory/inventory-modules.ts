import type { ModuleKey } from '#contract/company/module-keys.ts';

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
