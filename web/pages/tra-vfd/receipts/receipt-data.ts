import type { FiscalReceipt, JoinedReceipt } from '#contract/fiscal/receipt.ts';
import type { QueryOf } from '#contract/requests.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { getActiveBranchId } from '#core/session/active-location.ts';
import { companyData } from '#core/session/company-data.ts';
import { EVERY_BRANCH } from '#features/branch-select.tsx';
import { createGrowingList, MOST_IN_HAND } from '#ui/table/growing-list.ts';
import { pageQuery } from '#ui/table/page-query.ts';
import { FISCAL_AREAS, readCaptureTasks, readInvoices } from '../fiscal-data.ts';
import { collectReceiptRows, joinedRow, type ReceiptRow, recordId, sumRow } from './receipt-rows.ts';

const captureTasks = follow(
  createResource(() => readCaptureTasks()),
  ...FISCAL_AREAS,
);

const fiscalInvoices = follow(
  createResource(async () => mapResult(await readInvoices(), ({ rows }) => rows)),
  ...FISCAL_AREAS,
);

async function read(query?: Omit<QueryOf<'GET /tra-vfd/receipts'>, 'tenantId'>, headers?: typeof EVERY_BRANCH) {
  const reply = await companyData.call('GET /tra-vfd/receipts', { query, headers });
  return mapResult(reply, (listed) => (Array.isArray(listed) ? { receipts: listed } : listed));
}

/** A record says enough by itself, so the rows still show when the tasks or the invoices cannot be read. */
async function joinHere(records: readonly FiscalReceipt[] = []): Promise<ReceiptRow[]> {
  const [tasks, invoices] = await Promise.all([captureTasks.load(), fiscalInvoices.load()]);
  return collectReceiptRows(records, tasks.ok ? tasks.data : [], invoices.ok ? invoices.data : []);
}

const rowsFrom = (joined: readonly JoinedReceipt[]) => joined.flatMap(joinedRow);

/** A server that joins nothing has sent every record. */
export async function readRows(query: Parameters<typeof read>[0]) {
  const reply = await read({ ...query, joined: 1 });
  if (!reply.ok) return reply;
  const { rows, receipts, items, ...facts } = reply.data;
  return succeed(rows ? { ...facts, rows: rowsFrom(rows) } : { rows: await joinHere(receipts ?? items) });
}

/** Each receipt with its invoice and its task, newest first, and the tasks that have none. */
export const listedReceipts = follow(
  createGrowingList<ReceiptRow>({
    newest: async () =>
      mapResult(await readRows({ limit: MOST_IN_HAND }), ({ rows, total = rows.length }) => ({ rows, total })),
    page(request) {
      const { limit, offset, search } = pageQuery(request, []);
      return readRows({ limit, offset, search, status: request.filters.status });
    },
    all: async () => mapResult(await readRows({}), ({ rows }) => rows),
  }),
  ...FISCAL_AREAS,
);

interface Overview {
  /** All receipts, of which one may stand for others of its status and month. */
  all: ReceiptRow[];
  recent: ReceiptRow[];
  /** The ids of those that can be sent again. */
  failed: string[];
}

const RECENT_COUNT = 5;

async function readOverview(headers?: typeof EVERY_BRANCH): Promise<Result<Overview>> {
  const reply = await read({ summed: 'month', limit: RECENT_COUNT }, headers);
  if (!reply.ok) return reply;
  const { sums, rows = [], failed = [], receipts, items } = reply.data;
  if (sums) return succeed({ all: sums.map(sumRow), recent: rowsFrom(rows), failed });
  const all = await joinHere(receipts ?? items);
  const queue = all.flatMap(({ record, status }) => (record && status === 'failed' ? [recordId(record)] : []));
  return succeed({ all, recent: all.slice(0, RECENT_COUNT), failed: queue.filter(Boolean) });
}

export const receiptOverview = follow(
  createResource(() => readOverview()),
  ...FISCAL_AREAS,
);

/** Whichever branch is chosen: the tax authority keeps one balance for the company. */
export const companyOverview = follow(
  createResource(() => (getActiveBranchId() ? readOverview(EVERY_BRANCH) : receiptOverview.load())),
  ...FISCAL_AREAS,
);
