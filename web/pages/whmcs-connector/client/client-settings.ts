import type { Settings } from '#contract/hosting/records.ts';
import { lang } from '#core/language.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const clientSettings = vocabulary({
  lateFees: ['Late fees', 'Faini za kuchelewa'],
  overdueNotices: ['Overdue notices', 'Taarifa za kuchelewa'],
  taxExempt: ['Tax exempt', 'Amesamehewa kodi'],
  separateInvoices: ['Separate invoices', 'Ankara tofauti'],
  marketingEmails: ['Marketing emails', 'Barua za matangazo'],
  singleSignOn: ['Single sign-on', 'Kuingia mara moja'],
});
const ON_BY_DEFAULT = new Set(['lateFees', 'overdueNotices', 'singleSignOn']);

/** A setting that is not reported shows its default, never "off". */
export const switchesOf = (reported: Settings = {}): Settings =>
  Object.fromEntries(clientSettings.values.map((key) => [key, reported[key] ?? ON_BY_DEFAULT.has(key)]));

export function settingsWarning(report?: { rejected?: string[] }, error?: string): string {
  if (error) return lang(` Settings were not applied: ${error}`, ` Mipangilio haikuwekwa: ${error}`);
  const labels = report?.rejected
    ?.map((key) => clientSettings.options().find(({ value }) => value === key)?.label ?? key)
    .join(', ');
  return labels ? lang(` WHMCS would not change: ${labels}.`, ` WHMCS haikubadilisha: ${labels}.`) : '';
}
