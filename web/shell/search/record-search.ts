import { ClipboardList } from 'lucide-preact';
import type { PageFacts } from '#contract/requests.ts';
import { moduleLink } from '#core/page-navigation.ts';
import { mapResult } from '#core/requests/request.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { hasPage } from '../apps/member-apps.ts';
import { currentPage } from '../current-page.ts';
import { askAndLeave, askAndGoTo } from '../links/leaving.ts';
import { goToSection, shownSectionId } from '../sections/section-navigation.ts';
import { matchRecords, type RecordSource, recordSources, recordsOfReply } from './record-sources.ts';
import { isNameOf } from './search-list.ts';
import { searchesOtherModules, type SearchRow } from './search-targets.ts';
import { searchedList } from './searched-list.ts';

/** So that one kind of record cannot crowd out the others. */
const MOST_OF_A_KIND = 5;

export interface RecordHits {
  rows: SearchRow[];
  /** False when a list could not be read, so that no hit does not mean no such record. */
  isComplete: boolean;
  /** Some lists have yet to answer. */
  isWaiting: boolean;
}

function openRecord({ module, tab, kind }: RecordSource, id: string): unknown {
  const page = currentPage.peek();
  if (page.module !== module) return askAndGoTo(moduleLink(module, { tab, [kind]: id }));
  const open = () => page.recordOpeners?.[kind]?.(id);
  if (shownSectionId.peek() === tab) return open();
  return askAndLeave(() => {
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

interface Search {
  find: (query: string) => Promise<SearchRow[] | undefined>;
  /** It may send a request for each text. */
  asksForText?: boolean | undefined;
}

function sourceSearch(source: RecordSource): Search {
  const find = searchedList(async (page) =>
    mapResult(await source.read(page), (reply: object & PageFacts) => ({
      rows: recordsOfReply(reply),
      total: reply.total,
      offset: reply.offset,
    })),
  );
  const search: Search = {
    asksForText: source.isPaged,
    async find(query) {
      const result = await find(query);
      // What could not be read is asked for again with each text.
      search.asksForText ||= !result.ok;
      if (!result.ok) return result.status === 403 ? [] : undefined;
      return matchRecords(source, result.data, query, MOST_OF_A_KIND).map(({ id, title, sub }) => ({
        label: title,
        sub,
        badge: source.badge(),
        icon: ClipboardList,
        open: () => openRecord(source, id),
      }));
    },
  };
  return search;
}

/**
 * The page's own records first, then the lists that every page offers to a member who may open their module. `tell` gets
 * the hits anew as each list answers, so that a customer does not wait for the invoices. What sends a request for
 * each text waits until `isTyped` answers that this one stands.
 */
export function createRecordSearch() {
  const isOwn = (source: RecordSource) => Number(source.module === currentPage.peek().module);
  const sources = (searchesOtherModules() ? recordSources : [])
    .filter(({ module }) => hasPage(`/${module}/`) && hasAppAccess(module.replaceAll('-', '_')))
    .filter((source) => !isOwn(source) || !source.pageSearches)
    .toSorted((first, second) => isOwn(second) - isOwn(first));
  const searches: Search[] = [{ find: ownRecords, asksForText: true }, ...sources.map(sourceSearch)];

  return (query: string, isTyped: Promise<boolean>, tell: (hits: RecordHits) => void): void => {
    const found = searches.map((): SearchRow[] | undefined => []);
    let waiting = searches.length;
    const rank = ({ label }: SearchRow) => Number(!isNameOf(label, query));
    searches.forEach(async (search, place) => {
      if (search.asksForText && !(await isTyped)) return;
      found[place] = await search.find(query);
      waiting -= 1;
      const rows = found.flatMap((some) => some ?? []).toSorted((first, second) => rank(first) - rank(second));
      tell({ rows, isComplete: !found.includes(undefined), isWaiting: waiting > 0 });
    });
  };
}
