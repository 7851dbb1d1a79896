/** Every module, in the order in which a member with no better home is offered them. */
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
] as const;

/** Those that deal with outsiders. A member who holds none of them writes to nobody in the company's name. */
export const OUTREACH_MODULES = MODULE_KEYS.filter((key) => key !== 'teamwork' && key !== 'dashboard');

/** `ai` is the server's name for `ai_cpa`. */
export type ModuleKey = (typeof MODULE_KEYS)[number] | 'ai';

/** Whom stored records belong to: a module, or a part of the platform that no module owns. */
export type DataOwner = ModuleKey | 'tenant' | 'auth' | 'audit' | 'ai_agent' | 'mail' | 'portals' | 'referrals';

type Hyphenated<Key> = Key extends `${infer First}_${infer Rest}` ? `${First}-${Hyphenated<Rest>}` : Key;

/** A module as an address spells it: `hr-payroll`. */
export type ModuleSlug = Hyphenated<(typeof MODULE_KEYS)[number]>;
