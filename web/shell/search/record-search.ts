import { ClipboardList } from 'lucide-preact';
import { moduleLink } from '#core/page-navigation.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { hasPage } from '../apps/member-apps.ts';
import { currentPage } from '../current-page.ts';
import { leaveBy, leaveFor } from '../links/leaving.ts';
import { goToSection, shownSectionId } from '../sections/section-navigation.ts';
import { matchRecords, type RecordSource, recordSources, recordsOfReply } from './record-sources.ts';
import { isNameOf } from './search-list.ts';
import { searchesOtherModules, type SearchRow } from './search-targets.ts';

/** So that one kind of record cannot crowd out the others. */
const MOST_OF_A_KIND = 5;

export interface RecordHits {
  rows: SearchRow[];
  /** False when a list could not be read, so that no hit does not mean no such record. */
  isComplete: boolean;
}

function openRecord({ module, tab, kind }: RecordSource, id: string): unknown {
  const page = currentPage.peek();
  if (page.module !== module) return leaveFor(moduleLink(module, { tab, [kind]: id }));
  const open = () => page.recordOpeners?.[kind]?.(id);
  if (shownSectionId.peek() === tab) return open();
  return leaveBy(() => {
    goToSection(tab);
    return open();
  });
}

async function ownRecords(query: string): Promise<SearchRow[] | undefined> {
  try {
    const records = (await currentPage.peek().searchRecords?.(query)) ?? [];
    return records.map(({ title, ...record }) => ({ ...record, label: title, icon: ClipboardList }));
  } catch {
    return undefined;
  }
}

function sourceSearch(source: RecordSource) {
  // Read once for each opening of the search, and then matched here at every keystroke.
  const list = createResource(async () => mapResult(await source.read(), recordsOfReply));
  return async (query: string): Promise<SearchRow[] | undefined> => {
    const result = await list.load();
    if (!result.ok) return result.status === 403 ? [] : undefined;
    return matchRecords(source, result.data, query, MOST_OF_A_KIND).map(({ id, title, sub }) => ({
      label: title,
      sub,
      badge: source.badge(),
      icon: ClipboardList,
      open: () => openRecord(source, id),
    }));
  };
}

/** The page's own records first, then the lists that every page offers to a member who may open their module. */
export function createRecordSearch(): (query: string) => Promise<RecordHits> {
  const isOwn = (source: RecordSource) => Number(source.module === currentPage.peek().module);
  const sources = (searchesOtherModules() ? recordSources : [])
    .filter(({ module }) => hasPage(`/${module}/`) && hasAppAccess(module.replaceAll('-', '_')))
    .filter((source) => !isOwn(source) || !source.pageSearches)
    .toSorted((first, second) => isOwn(second) - isOwn(first));
  const searches = [ownRecords, ...sources.map(sourceSearch)];

  return async (query) => {
    const found = await Promise.all(searches.map((search) => search(query)));
    const rank = ({ label }: SearchRow) => Number(!isNameOf(label, query));
    const rows = found.flatMap((some) => some ?? []).toSorted((first, second) => rank(first) - rank(second));
    return { rows, isComplete: !found.includes(undefined) };
  };
}
