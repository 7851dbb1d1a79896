export interface CaseLink {
  matterId: string;
  tab: string;
}

function decoded(text = ''): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** The case that an address names: `?tab=matter&id=M1&section=time`, its older spellings, or `#/matter/M1/time`. */
export function linkedCase({ search, hash }: { search: string; hash: string }): CaseLink | undefined {
  const [, fragmentId, fragmentTab] = /^#\/?matter\/([^/]*)\/?([^/]*)/.exec(hash) ?? [];
  if (fragmentId) return { matterId: decoded(fragmentId), tab: decoded(fragmentTab) || 'overview' };
  const query = new URLSearchParams(search);
  const matterId = query.get('id') || query.get('matter') || query.get('matterId');
  return matterId ? { matterId, tab: query.get('section') || query.get('matterTab') || 'overview' } : undefined;
}

/**
 * The section that an older spelling means: `?view=clients`, `?tab=report:wip` for one report, or
 * `?tab=settings&section=roles`. Other addresses name theirs as they do today.
 */
export function olderSection(search: string): [section: string, query: { section?: string }] | undefined {
  const query = new URLSearchParams(search);
  const tab = query.get('tab') || query.get('view') || '';
  const [, place, part = ''] = /^(matter|report|create-report):(.*)$/.exec(tab) ?? [];
  if (place === 'matter') return ['matters', {}];
  if (place) return [place === 'report' ? 'reports' : place, { section: part }];
  const section = query.get('section');
  if (tab === 'settings' && section) return [`settings:${section}`, {}];
  return tab && !query.get('tab') ? [tab, {}] : undefined;
}

const ROUTE_KEYS = ['tab', 'view', 'id', 'matter', 'matterId', 'section', 'matterTab'];

/** The query of a case's address. Keys that are no part of the route stay. */
export function caseQuery(search: string, { matterId, tab }: CaseLink): string {
  const others = [...new URLSearchParams(search)].filter(([key]) => !ROUTE_KEYS.includes(key));
  return `?${new URLSearchParams([...others, ['tab', 'matter'], ['id', matterId], ['section', tab]]).toString()}`;
}
