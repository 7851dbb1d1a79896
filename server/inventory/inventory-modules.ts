/** The modules whose screens pick, create and describe items. */
export const CATALOG_MODULES = [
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

export const INVENTORY_ONLY = { modules: ['inventory'] };
