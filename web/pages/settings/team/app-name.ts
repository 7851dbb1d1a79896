import { lang } from '#core/language.ts';
import { companyApps } from '#features/team/role-catalogs.ts';
import { readableKey } from '#features/team/role-keys.ts';
import { appCatalogue } from '#shell/apps/app-catalogue.ts';

const SWAHILI_NAMES_IN_BUNDLES: Record<string, string> = { reporting: 'Ripoti', messaging: 'SMS kwa Wingi' };

/** The server names apps in English. The launcher knows the Swahili, except for the halves of a bundle. */
export function appName(key: string): string {
  const name = companyApps.data?.find((app) => app.key === key)?.label ?? readableKey(key);
  const listed = appCatalogue.find((app) => app.appKey === key && !app.otherHalf);
  return lang(name, listed?.swahiliName ?? SWAHILI_NAMES_IN_BUNDLES[key] ?? name);
}
