import { lang } from '#core/language.ts';
import { companyApps } from '#features/team/role-catalogs.ts';
import { readableKey } from '#features/team/role-keys.ts';
import { appCatalogue } from '#shell/apps/app-catalogue.ts';

/** The server names apps in English. The launcher knows the Swahili, except for the halves of a bundle. */
export function appName(key: string): string {
  const name = companyApps.data?.find((app) => app.key === key)?.label ?? readableKey(key);
  return lang(name, appCatalogue.find((app) => app.appKey === key && !app.otherHalf)?.swahiliName ?? name);
}
