/*
 * Widens a list of module keys so that apps in one bundle are granted together, whichever of them
 * was named.
 */
import { normalKey } from '#contract/auth/role-access.ts';
import type { ModuleKey } from '#contract/company/module-keys.ts';

/** Apps that share one entry of the sidebar, and so are granted together. */
const BUNDLES: { label: string; swahiliLabel: string; keys: ModuleKey[] }[] = [
  { label: 'Bulk SMS & CRM', swahiliLabel: 'SMS kwa Wingi na CRM', keys: ['crm', 'messaging'] },
  { label: 'Tools', swahiliLabel: 'Zana', keys: ['reporting', 'ai'] },
];

export function bundleOf(key: string) {
  return BUNDLES.find(({ keys }) => keys.some((bundled) => bundled === key));
}

export function expandBundledModules(keys: readonly string[]): string[] {
  const normal = keys.map(normalKey).filter(Boolean);
  // The set drops repeats and keeps the given keys first: `ai, crm` becomes `ai, crm, reporting,
  // messaging`.
  return [...new Set([...normal, ...normal.flatMap((key) => bundleOf(key)?.keys ?? [])])];
}
