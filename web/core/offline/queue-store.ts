import { type DBSchema, type IDBPDatabase, openDB } from 'idb';
import { lang } from '#core/language.ts';
import { VexlaNetError } from './net-error.ts';
import type { StoredBody } from './stored-body.ts';

/** A write is replayed only for the member who made it, in the company they made it in. */
export interface Author {
  tenantId: string;
  userId: string;
}

export interface MutationRecord extends Author {
  mutationId: string;
  url: string;
  method: string;
  /** With the branch and shop of the moment, and without any token. */
  headers: Record<string, string>;
  body: StoredBody | null;
  idempotencyKey: string;
  createdAt: number;
  attempts: number;
  lastError: string | null;
}

/** What is left of a write that the server refused, until its author has seen it. */
export interface RefusedWrite extends Author {
  mutationId: string;
  createdAt: number;
  reason: string;
}

interface QueueSchema extends DBSchema {
  mutations: { key: string; value: MutationRecord; indexes: { byCreatedAt: number } };
  refusals: { key: string; value: RefusedWrite };
}

type QueueDatabase = IDBPDatabase<QueueSchema>;

async function openDatabase(): Promise<QueueDatabase | undefined> {
  try {
    return await openDB<QueueSchema>('vexla-net', 1, {
      upgrade(database) {
        database.createObjectStore('mutations', { keyPath: 'mutationId' }).createIndex('byCreatedAt', 'createdAt');
        database.createObjectStore('refusals', { keyPath: 'mutationId' });
      },
    });
  } catch {
    console.warn('[vexla-net] IndexedDB unavailable — offline queue disabled');
    return undefined;
  }
}

let opening: Promise<QueueDatabase | undefined> | undefined;
const database = () => (opening ??= openDatabase());

export function isSameAuthor(first: Author, second: Author | undefined): boolean {
  return first.tenantId === second?.tenantId && first.userId === second.userId;
}

export async function addWrite(write: Omit<MutationRecord, 'createdAt'>): Promise<void> {
  const transaction = (await database())?.transaction('mutations', 'readwrite', { durability: 'strict' });
  if (!transaction) {
    throw new VexlaNetError('no_indexeddb', lang('IndexedDB unavailable', 'Hifadhi ya kifaa haipatikani'));
  }
  // `createdAt` is the order of replay, so it never repeats, nor follows a clock that was set back.
  const newest = await transaction.store.index('byCreatedAt').openKeyCursor(null, 'prev');
  const createdAt = Math.max(Date.now(), (newest?.key ?? 0) + 1);
  await Promise.all([transaction.store.add({ ...write, createdAt }), transaction.done]);
}

/** Oldest first. */
export async function listWrites(author: Author | undefined): Promise<MutationRecord[]> {
  const rows = (await (await database())?.getAllFromIndex('mutations', 'byCreatedAt')) ?? [];
  return rows.filter((row) => isSameAuthor(row, author));
}

export async function removeWrite({ mutationId }: MutationRecord): Promise<void> {
  await (await database())?.delete('mutations', mutationId);
}

export async function noteFailedAttempt(row: MutationRecord, lastError: string): Promise<void> {
  await (await database())?.put('mutations', { ...row, attempts: row.attempts + 1, lastError });
}

export async function refuseWrite(row: MutationRecord, reason: string): Promise<void> {
  const { mutationId, tenantId, userId, createdAt } = row;
  // In this order, a stop between the two steps repeats the refusal rather than hiding it.
  await (await database())?.put('refusals', { mutationId, tenantId, userId, createdAt, reason });
  await removeWrite(row);
}

export async function listRefusals(author: Author | undefined): Promise<RefusedWrite[]> {
  const refusals = (await (await database())?.getAll('refusals')) ?? [];
  return refusals
    .filter((refusal) => isSameAuthor(refusal, author))
    .toSorted((first, second) => first.createdAt - second.createdAt);
}

export async function removeRefusal({ mutationId }: RefusedWrite): Promise<void> {
  await (await database())?.delete('refusals', mutationId);
}
