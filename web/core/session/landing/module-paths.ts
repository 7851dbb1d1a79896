import { MODULE_KEYS, type ModuleKey } from '#contract/company/module-keys.ts';

/** `hr_payroll` lives at `/hr-payroll/`. The server calls the AI CPA module `ai`. */
export function modulePath(key: string): string {
  return `/${(key === 'ai' ? 'ai_cpa' : key).replaceAll('_', '-')}/`;
}

/** The module that an address lies under. Settings, portals and the sign-in pages lie under none. */
export function moduleOfPath(path: string): ModuleKey | undefined {
  return MODULE_KEYS.find((key) => `${path}/`.startsWith(modulePath(key)));
}
