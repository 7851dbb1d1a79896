import { phonePlugins } from './surface.ts';

export type ProductId = 'business' | 'solvane' | 'portal' | 'pos' | 'mail';

export type PageSigns = { hostname: string; pathname: string; userAgent: string };

const PATH_PREFIXES = { solvane: '/solvane', portal: '/portal/customer', mail: '/mail' };
const PRODUCTS_WITH_SIGNS = ['solvane', 'portal', 'mail'] as const;

export function pageSigns(): PageSigns {
  return {
    hostname: location.hostname,
    pathname: location.pathname,
    userAgent: navigator.userAgent,
  };
}

/** Which installable product a shell is. The point of sale is known by its application id alone. */
export function resolveProductId(appId: string, page = pageSigns()): ProductId {
  const agent = page.userAgent.toLowerCase();
  return (
    (['solvane', 'portal', 'pos', 'mail'] as const).find((id) => appId.toLowerCase().includes(id)) ??
    PRODUCTS_WITH_SIGNS.find((id) => page.hostname.split('.')[0] === id) ??
    PRODUCTS_WITH_SIGNS.find((id) => page.pathname.startsWith(PATH_PREFIXES[id])) ??
    (['portal', 'solvane', 'mail'] as const).find((id) => agent.includes(`vexla${id}shell`)) ??
    'business'
  );
}

let knownAppId = '';

/** The phone app's application id and version; both empty elsewhere or when it will not say. */
export async function readAppInfo(): Promise<{ id: string; version: string }> {
  try {
    const info = await phonePlugins().App?.getInfo?.();
    knownAppId = info?.id ?? '';
    return { id: knownAppId, version: info?.version ?? '' };
  } catch {
    return { id: '', version: '' };
  }
}

/** Answers at once, from the application id once `readAppInfo` has learnt it. */
export function getProductId(): ProductId {
  return resolveProductId(knownAppId);
}
