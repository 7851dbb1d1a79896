import { detailText } from '#contract/manufacturing/action.ts';
import { PASS_KEY, TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { nameKey } from '#contract/name-key.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { type Database, selectPlaces } from '#server/platform/store/database.ts';
import { defineRecordFigures } from '#server/platform/store/record-figures.ts';
import { type ActionRecord, actions } from '../action-records.ts';

// A busy quarry weighs thousands of loads, and each save looks through all of them.

/** What each paper of a load is found by: its own number, or that of the paper before it. */
const NUMBER = {
  [TYPE.ticket]: 'Ticket ID',
  [TYPE.pass]: 'Weighbridge ticket',
  [TYPE.delivery]: PASS_KEY,
} as const;

export type PaperType = keyof typeof NUMBER;

/** Every state of a record has a mark of its own, even one that was undone at once. */
defineRecordFigures({
  table: 'load_papers',
  of: actions,
  key: 'tenant_id, type, document',
  only: (record) => `${record}.data ->> '$.actionType' IN ('${Object.keys(NUMBER).join("', '")}')
    AND NOT ${record}.data ->> '$.isVoided'`,
  figures: (record) => ({
    'type TEXT NOT NULL': `${record}.data ->> '$.actionType'`,
    'state INTEGER NOT NULL': 'random() >> 11',
  }),
});

export interface LoadPaper {
  readonly record: Readonly<ActionRecord>;
  readonly number: string;
}

interface Read {
  byState: Map<number, LoadPaper>;
  papers: readonly LoadPaper[];
}

/** What was read last, by type, for the company that saved last. */
const lastRead = new WeakMap<Database, { tenantId: string; types: Map<PaperType, Read> }>();

function paperIn(data: string, type: PaperType): LoadPaper {
  const record: ActionRecord = JSON.parse(data);
  return { record, number: nameKey(detailText(record.details, NUMBER[type])) };
}

/** The live tickets, gate passes or deliveries, oldest first. Only what has changed since the last time is read. */
export function loadPapers({ db, tenantId }: TenantContext, type: PaperType): readonly LoadPaper[] {
  const last = lastRead.get(db);
  const company = last?.tenantId === tenantId ? last : { tenantId, types: new Map<PaperType, Read>() };
  lastRead.set(db, company);
  const known = company.types.get(type);
  const states = selectPlaces(
    db,
    'SELECT state AS place FROM load_papers WHERE tenant_id = ? AND type = ? ORDER BY document',
    tenantId,
    type,
  );
  const changed = states.filter((state) => !known?.byState.has(state));
  if (known && changed.length === 0 && states.length === known.papers.length) return known.papers;

  const fresh = new Map(
    db
      .all<{ state: number; data: string }>(
        `SELECT state, data FROM load_papers JOIN records ON position = document
         WHERE load_papers.tenant_id = ? AND type = ? AND state IN (SELECT value FROM json_each(?))`,
        tenantId,
        type,
        JSON.stringify(changed),
      )
      .map(({ state, data }) => [state, paperIn(data, type)]),
  );
  const byState = new Map<number, LoadPaper>();
  for (const state of states) {
    const paper = known?.byState.get(state) ?? fresh.get(state);
    if (paper) byState.set(state, paper);
  }
  const papers = [...byState.values()];
  company.types.set(type, { byState, papers });
  return papers;
}
