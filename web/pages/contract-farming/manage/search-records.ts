/*
 * Answers a typed query with matching farms, plots, sub-plots, plants and workers, each carrying a
 * function that opens it. The farm records are loaded first and filtered here, while workers go
 * through the shared `searchList`.
 */
import type { EntityKind } from '#contract/farming/manage/activity-flow.ts';
import { type FarmRecord, live } from '#contract/farming/manage/farm-records.ts';
import { holdsTyped } from '#contract/search-text.ts';
import { lang } from '#core/language.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { searchList } from '#shell/search/search-list.ts';
import { workers } from '../labour/labour-data.ts';
import { openWorker } from '../labour/open.ts';
import { farmStore } from '../store/farm-store.ts';
import { openEntity } from './open.ts';
import { FARM_WORDS } from './terms.ts';

const MOST_OF_A_KIND = 5;

export async function searchFarms(query: string): Promise<SearchRecord[]> {
  const loaded = await farmStore.load();
  // Without the farm records the whole search comes back empty, workers included.
  if (!loaded.ok) return [];
  const { farms, plots, subPlots, plants } = loaded.data;

  // Trashed records are dropped before the cut, so they never use up one of the 5 places. The kind
  // doubles as a key of `FARM_WORDS`, so the two must keep the same names.
  const find = (kind: EntityKind, records: (FarmRecord & { name?: string })[]) =>
    live(records)
      .filter(({ name }) => holdsTyped(name, query))
      .slice(0, MOST_OF_A_KIND)
      .map(({ id, name = '' }) => ({ title: name, badge: FARM_WORDS[kind](), open: () => openEntity(kind, id) }));

  const hands = await searchList(query, {
    list: workers,
    badge: () => lang('Worker', 'Kibarua'),
    texts: ({ fullName, workerNumber, phoneNumber }) => [fullName, workerNumber, phoneNumber],
    open: ({ workerId }) => openWorker(workerId),
  });
  return [
    ...find('farm', farms),
    ...find('plot', plots),
    ...find('subplot', subPlots),
    ...find('plant', plants),
    ...hands,
  ];
}
