/*
 * Feeds the log list page by page where the server joins SMS with the other channels, and falls
 * back to reading and joining everything where it does not. The first read decides: its reply
 * shows whether the server pages the joined log. Whichever way rows arrive, they pass through one
 * function that gives them keys and notes the time of reading, which the list uses to time its
 * status checks.
 */
import { signal } from '@preact/signals';
import { follow } from '#core/requests/changes.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { messagingData } from '#features/messaging-data.ts';
import { createGrowingList, MOST_IN_HAND } from '#ui/table/growing-list.ts';
import { pageQuery } from '#ui/table/page-query.ts';
import type { PageRequest, RowPage } from '#ui/table/paged-source.ts';
import { type LogRow, readLog } from './message-log.ts';

/**
 * The key is the row's place in the log, not an identity: the third row of a page at offset 50
 * gets `52`. New messages shift it.
 */
export type ListedRow = LogRow & { key: string };

/**
 * A plain variable, so a change to it redraws nothing by itself.
 */
let readAt = 0;

/** When the log was last read. */
export const lastRead = () => readAt;

/** Whether a part of it could not be read. */
export const isPartial = signal(false);

function listed(rows: readonly LogRow[], offset = 0): ListedRow[] {
  readAt = Date.now();
  return rows.map((row, index) => ({ ...row, key: String(offset + index) }));
}

function ask(request: PageRequest) {
  const { limit, offset, search } = pageQuery(request, []);
  const query = { limit, offset, search, channel: request.filters.channel, withSms: 1 } as const;
  return messagingData.call('GET /notifications', { query });
}

/**
 * A failed read clears the partial mark, since the failure is then reported as a whole.
 */
async function readWhole(inHand: Parameters<typeof readLog>[0]): Promise<Result<ListedRow[]>> {
  const log = await readLog(inHand);
  isPartial.value = log.ok && log.data.isPartial;
  return mapResult(log, ({ rows }) => listed(rows));
}

async function readNewest(): Promise<Result<RowPage<ListedRow>>> {
  const newest = await ask({ page: 1, offset: 0, limit: MOST_IN_HAND, search: '', filters: {} });
  // A server that repeats no offset has left out the SMS.
  if (!newest.ok || newest.data.offset === undefined)
    return mapResult(await readWhole(newest), (rows) => ({ rows, total: rows.length }));
  isPartial.value = false;
  return mapResult(newest, ({ deliveries = [], total }) => ({ rows: listed(deliveries), total }));
}

/** The messages of every channel, newest first. */
export const logPages = follow(
  createGrowingList<ListedRow>({
    newest: readNewest,
    page: async (request) =>
      mapResult(await ask(request), ({ deliveries = [], ...facts }) => ({
        ...facts,
        rows: listed(deliveries, request.offset),
      })),
    // Asks without `withSms`, because the SMS are read separately and joined afterwards.
    all: async () => readWhole(await messagingData.call('GET /notifications')),
  }),
  '/notifications',
  '/bulk-sms/messages',
);
