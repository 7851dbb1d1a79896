import type { EntityKind } from '#contract/farming/manage/activity-flow.ts';
import { type FarmRecord, live } from '#contract/farming/manage/farm-records.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { farmStore } from '../store/farm-store.ts';
import { openEntity } from './open.ts';
import { FARM_WORDS } from './terms.ts';

const MOST_OF_A_KIND = 5;

export async function searchFarms(query: string): Promise<SearchRecord[]> {
  const loaded = await farmStore.load();
  if (!loaded.ok) return [];
  const { farms, plots, subPlots, plants } = loaded.data;

  const find = (kind: EntityKind, records: (FarmRecord & { name?: string })[]) =>
    live(records)
      .filter(({ name }) => name?.toLowerCase().includes(query))
      .slice(0, MOST_OF_A_KIND)
      .map(({ id, name = '' }) => ({ title: name, badge: FARM_WORDS[kind](), open: () => openEntity(kind, id) }));

  return [...find('farm', farms), ...find('plot', plots), ...find('subplot', subPlots), ...find('plant', plants)];
}
