/*
 * Gathers the hits for a typed text from the firm's records, its tasks and the web lists into one
 * result. Each source gives its full count and a short first slice, and collectSmartHits adds the
 * counts and joins the slices. That step reads only what is already loaded, so searchFirmRecords
 * fills the lists before it collects.
 */
import { plainLetters } from '#contract/search-text.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { present } from '#ui/present.ts';
import { searchRows } from '#ui/table/list-rules.ts';
import { mayOpen } from '../access.ts';
import { shownName } from '../labels/human-label.ts';
import { firmTasks, openTask, taskStatuses } from '../tasks/task-data.ts';
import { clientSearch, matterSearch, partySearch, type RecordSearch } from './record-search.ts';
import { loadWebRecords, webHits } from './web-hits.ts';

const MOST_OF_A_KIND = 8;

/** Only what the member's sections show. */
export function firmSearches(): RecordSearch[] {
  return present([
    mayOpen('clients') && clientSearch,
    mayOpen('matters') && matterSearch,
    mayOpen('parties') && partySearch,
  ]);
}

function taskHits(text: string) {
  const found = searchRows(firmTasks.data ?? [], text, ({ title }) => plainLetters(title));
  // keepsQuery tells the results card to leave the typed text alone when a task is opened.
  const first = found.slice(0, MOST_OF_A_KIND).map((task) => ({
    badge: lang('Tasks', 'Kazi'),
    title: shownName(task.title),
    sub: dotted(task.assignedToName, taskStatuses.label(task.status)),
    keepsQuery: true,
    open: () => openTask(task.taskId),
  }));
  return { total: found.length, first };
}

/** The first few hits of each kind, and how many there are in all. */
export function collectSmartHits(text: string): { total: number; hits: (SearchRecord & { keepsQuery?: boolean })[] } {
  // The order here is the order on screen. With 20 matching clients and 3 matching tasks, the
  // total is 23 and 11 hits are shown.
  const kinds = [
    ...firmSearches().map((records) => records.hits(text, MOST_OF_A_KIND)),
    taskHits(text),
    webHits(text, MOST_OF_A_KIND),
  ];
  return { total: kinds.reduce((sum, { total }) => sum + total, 0), hits: kinds.flatMap(({ first }) => first) };
}

/** For the search in the top bar. */
export async function searchFirmRecords(text: string): Promise<SearchRecord[]> {
  // The outcomes of the fills are not looked at, so a fill that reports a failure still leaves
  // hits from the rows at hand.
  await Promise.all([firmTasks.load(), loadWebRecords(), ...firmSearches().map((records) => records.fill(text))]);
  return collectSmartHits(text).hits;
}
