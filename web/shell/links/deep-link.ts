export interface DeepLink {
  tab?: string | undefined;
  action?: string | undefined;
}

function tabOfFragment(hash: string): string {
  const [tab = ''] = hash.replace(/^#\/?/, '').split(/[?&]/, 1);
  try {
    return decodeURIComponent(tab);
  } catch {
    return tab;
  }
}

/** The tab comes from `?tab=`, else from a fragment such as `#/employees?x=1`. */
export function readDeepLink({ search, hash }: { search: string; hash: string }): DeepLink {
  const query = new URLSearchParams(search);
  return { tab: query.get('tab') || tabOfFragment(hash) || undefined, action: query.get('action') || undefined };
}

/** `/CRM/` gives `crm`. */
export function moduleSlug(module: string): string {
  return module.replaceAll(/^\/+|\/+$/g, '').toLowerCase();
}

export function moduleLink(module: string, { tab, action }: DeepLink = {}): string {
  const query = [tab && `tab=${encodeURIComponent(tab)}`, action && `action=${encodeURIComponent(action)}`]
    .filter(Boolean)
    .join('&');
  // Each segment is encoded so that no module name can turn the link into an address of another host.
  const path = moduleSlug(module).split('/').map(encodeURIComponent).join('/');
  return query ? `/${path}/?${query}` : `/${path}/`;
}
