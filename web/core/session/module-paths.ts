/** In the order in which a member with no better home is offered them. */
export const MODULE_KEYS = [
  'dashboard',
  'accounting',
  'inventory',
  'procurement',
  'hr_payroll',
  'microfinance',
  'attorneys',
  'contract_farming',
  'manufacturing',
  'hotel',
  'tarvolt360',
  'solvane',
  'crm',
  'messaging',
  'social_media',
  'ads_manager',
  'ecommerce',
  'payments',
  'tra_vfd',
  'filing_pro',
  'reporting',
  'ai_cpa',
  'teamwork',
  'whmcs_connector',
  'web_hosting',
  'pos',
];

/** `hr_payroll` lives at `/hr-payroll/`. The server calls the AI CPA module `ai`. */
export function modulePath(key: string): string {
  return `/${(key === 'ai' ? 'ai_cpa' : key).replaceAll('_', '-')}/`;
}

/** The module that an address lies under. Settings, portals and the sign-in pages lie under none. */
export function moduleOfPath(path: string): string | undefined {
  return MODULE_KEYS.find((key) => `${path}/`.startsWith(modulePath(key)));
}
