import { lang } from '#core/language.ts';
import { companyApps, type RoleCatalog } from '#features/team/role-catalogs.ts';
import { readableKey } from '#features/team/role-keys.ts';
import { appCatalogue } from '#shell/apps/app-catalogue.ts';

const SWAHILI_NAMES_IN_BUNDLES: Record<string, string> = { reporting: 'Ripoti', messaging: 'SMS kwa Wingi' };

/** The server names apps in English. The launcher knows the Swahili, except for the halves of a bundle. */
function inBothLanguages(key: string, name: string): string {
  const listed = appCatalogue.find((app) => app.appKey === key && !app.otherHalf);
  return lang(name, listed?.swahiliName ?? SWAHILI_NAMES_IN_BUNDLES[key] ?? name);
}

export function appName(key: string): string {
  return inBothLanguages(key, companyApps.data?.find((app) => app.key === key)?.label ?? readableKey(key));
}

/** What an app calls its roles; its own name, unless its catalog says otherwise. */
export function catalogLabel({ app, labelEn, labelSw = labelEn }: RoleCatalog): string {
  return labelEn ? lang(labelEn, labelSw ?? labelEn) : inBothLanguages(app.key, app.label);
}
