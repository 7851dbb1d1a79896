import { now } from '#contract/clock.ts';
import type { DataOwner } from '#contract/company/module-keys.ts';
import { type Noun, notFound, type TableName } from '#contract/record-names.ts';
import type { Stamps } from '#contract/record-stamps.ts';
import { isRequired } from '#contract/wording.ts';
import type { MemberContext, Services, TenantContext } from '../context.ts';
import { refuse } from '../refuse.ts';
import { newId } from './ids.ts';
import { keepLanguages } from './kept-languages.ts';
import type { ListOptions, Match, Page, Where as Filter } from './query.ts';
import {
  countRecords,
  defineFieldIndex,
  defineOrderedIndex,
  pageOfRecords,
  placesOfRecords,
  recordsAt,
  selectFields,
  selectRecords,
} from './record-table.ts';

export type Stored<Row> = Row & Stamps;

/** A record before it is stored. Its id is generated and its branch filled in, unless given. */
export type Draft<Row, Id extends string> = {
  [Field in keyof Row as Exclude<Field, Id | 'branchId' | keyof Stamps>]: Row[Field];
} & { [Field in Id | 'branchId']?: string | undefined };

/** A field set to `undefined` is removed. */
export type Changes<Row> = { [Field in keyof Row]?: Row[Field] | undefined };

/** A collection's filter, which may also test the stamps. */
export type Where<Row> = Filter<Row> & Filter<Omit<Stamps, keyof Row>>;

export type ListOptionsOf<Row> = ListOptions<keyof Stored<Row> & string>;

interface CollectionOptions<Row, Id> {
  /** Unique on the server, such as `inventory-items`. A new one is named in `contract/record-names.ts`. */
  name: string;
  /** Whose records these are; a backup lists them under it. */
  module: DataOwner;
  /** What one record is called in messages and error codes, by the same list: `item` gives `item_not_found`. */
  noun: Noun;
  idField: Id;
  /** Defaults to the noun. */
  idPrefix?: string;
  /** Records carry a `branchId`, and members see only those of their branches. */
  byBranch?: boolean;
  /** Fields that are often looked up. */
  indexes?: readonly (keyof Row & string)[];
  /** Lists of one `group` are read in the order of `by`, which holds days, without the rest. */
  ordered?: { group: keyof Row & string; by: keyof Row & string; holds: readonly (keyof Row & string)[] };
  /** False for what a restore must never bring back: a credential, a member's access, a spent credit. */
  inBackups?: boolean;
}

export interface Collection<Row, Id extends string> {
  name: string;
  module: DataOwner;
  noun: Noun;
  idField: Id;
  byBranch: boolean;
  inBackups: boolean;
  /**
   * Set by a module that keeps some records from a member: answers such a record as the member may see it, and any
   * other one as it is. Lists show the answer, and a record that differs from it does not open.
   */
  veil?: (context: MemberContext) => (record: Stored<Row>) => Stored<Row>;
  /** The company's records outside the trash, oldest first, whatever their branch. */
  list(context: TenantContext, where?: Where<Row>, options?: ListOptionsOf<Row>): Stored<Row>[];
  /** Only these fields, in no order: for sums over tens of thousands of records. */
  listFields<Field extends keyof Row & string>(
    context: TenantContext,
    fields: readonly Field[],
    where?: Where<Row>,
  ): Pick<Row, Field>[];
  /** Like `list`, with the number of matches beyond the `limit`. */
  page(context: TenantContext, where: Where<Row>, options: ListOptionsOf<Row>): Page<Stored<Row>>;
  /** Where the records of a long list lie, to be read portion by portion with `at`. */
  places(context: TenantContext, where: Where<Row>, options: ListOptionsOf<Row>): number[];
  at(context: TenantContext, places: readonly number[]): Stored<Row>[];
  /** The newest few, newest first. */
  latest(context: TenantContext, limit: number, where?: Where<Row>): Stored<Row>[];
  count(context: TenantContext, where?: Where<Row>): number;
  findBy(context: TenantContext, match: Match<Row>): Stored<Row> | undefined;
  find(context: TenantContext, id: string | undefined): Stored<Row> | undefined;
  /** Like `find`, but refuses with 404. */
  get(context: TenantContext, id: string): Stored<Row>;
  insert(context: TenantContext, draft: Draft<Row, Id>): Stored<Row>;
  /** Merges top-level fields. */
  update(context: TenantContext, id: string, changes: Changes<Row> | Draft<Row, Id>): Stored<Row>;
  trash(context: TenantContext, id: string): Stored<Row>;
  listTrash(context: TenantContext, where?: Where<Row>): Stored<Row>[];
  findInTrash(context: TenantContext, id: string): Stored<Row> | undefined;
  /** Changes what would come back, and leaves it in the trash. */
  updateInTrash(context: TenantContext, id: string, changes: Partial<Row>): Stored<Row>;
  restore(context: TenantContext, id: string): Stored<Row>;
  /** Deletes for good, in the trash or not. */
  remove(context: TenantContext, id: string): void;
  /** Only for sign-in and public links, which must find out the company. */
  acrossTenants(services: Services, match: Match<Row>): Stored<Row>[];
}

type AnyCollection = Pick<
  Collection<object, string>,
  'name' | 'module' | 'noun' | 'idField' | 'inBackups' | 'list' | 'find' | 'trash' | 'remove'
>;

const collections = new Map<string, AnyCollection>();

export function definedCollections(): AnyCollection[] {
  return [...collections.values()];
}

export function refuseAsMissing(noun: Noun): never {
  refuse(404, `${noun.replaceAll(/\W/g, '_')}_not_found`, notFound(noun));
}

/** A missing value would drop its condition, and a missing token would then find everybody's records. */
function complete(match: object): object {
  for (const [field, value] of Object.entries(match)) {
    if (value === undefined || typeof value === 'object')
      refuse(400, 'invalid_request', isRequired([field, field]), { field });
  }
  return match;
}

/**
 * Declares a company's records of one kind: `defineCollection<Customer, 'customerId'>({ … })`. What a backup lists has a
 * name in both languages.
 */
export function defineCollection<Row extends object, Id extends keyof Row & string>(
  options: CollectionOptions<Row, Id> & { inBackups: boolean },
): Collection<Row, Id>;
export function defineCollection<Row extends object, Id extends keyof Row & string>(
  options: CollectionOptions<Row, Id> & { name: TableName },
): Collection<Row, Id>;
export function defineCollection<Row extends object, Id extends keyof Row & string>(
  options: CollectionOptions<Row, Id>,
): Collection<Row, Id> {
  const { name, noun, idField, idPrefix = noun.replaceAll(' ', '-'), byBranch = false, inBackups = true } = options;
  if (collections.has(name)) throw new Error(`Two collections are named "${name}".`);
  options.indexes?.forEach(defineFieldIndex);
  if (options.ordered) defineOrderedIndex(options.ordered.group, options.ordered.by, options.ordered.holds);

  const live = ({ tenantId }: TenantContext) => ({ collection: name, tenantId, trashed: false });
  const trashed = ({ tenantId }: TenantContext) => ({ collection: name, tenantId, trashed: true });
  const select = selectRecords<Stored<Row>>;

  const inOrder = (context: TenantContext, where: Where<Row>, listed: ListOptionsOf<Row>) => {
    const isIndexed = listed.orderBy !== undefined && listed.orderBy === options.ordered?.by;
    return { ...listed, ...live(context), where, isIndexed };
  };
  const find = (context: TenantContext, id: string | undefined) =>
    id ? select(context.db, { ...live(context), id })[0] : undefined;
  const findInTrash = (context: TenantContext, id: string) => select(context.db, { ...trashed(context), id })[0];
  const get = (context: TenantContext, id: string) => find(context, id) ?? refuseAsMissing(noun);

  function insert(context: TenantContext, draft: Draft<Row, Id>): Stored<Row> {
    const id = draft[idField] || newId(idPrefix);
    const createdAt = now().toISOString();
    const record = {
      createdByUserId: context.userId,
      ...draft,
      ...(byBranch && { branchId: draft.branchId || context.homeBranchId }),
      [idField]: id,
      tenantId: context.tenantId,
      createdAt,
      updatedAt: createdAt,
      deletedAt: undefined,
    };
    const data = JSON.stringify(record);
    const added = context.db.run(
      'INSERT OR IGNORE INTO records (collection, tenant_id, id, data) VALUES (?, ?, ?, ?)',
      name,
      context.tenantId,
      id,
      data,
    );
    if (added === 0)
      refuse(409, 'duplicate_id', [`Another ${noun} has this id.`, 'Namba hii ya utambulisho tayari inatumika.']);
    return JSON.parse(data);
  }

  function rewrite({ db, tenantId }: TenantContext, id: string, record: Stored<Row>): Stored<Row> {
    // A page names the version that it has read, so no two of them share one.
    const updatedAt = new Date(Math.max(now().getTime(), Date.parse(record.updatedAt) + 1 || 0)).toISOString();
    const next = { ...record, [idField]: id, tenantId, updatedAt };
    db.run(
      'UPDATE records SET data = ?, trashed = ? WHERE collection = ? AND tenant_id = ? AND id = ?',
      JSON.stringify(next),
      Number(next.deletedAt !== undefined),
      name,
      tenantId,
      id,
    );
    return next;
  }

  const collection: Collection<Row, Id> = {
    name,
    module: options.module,
    noun,
    idField,
    byBranch,
    inBackups,
    find,
    findInTrash,
    get,
    insert,
    list: (context, where, listed) => select(context.db, { ...listed, ...live(context), where }),
    listFields: (context, fields, where) =>
      selectFields<Row, (typeof fields)[number]>(context.db, { ...live(context), where }, fields),
    page: (context, where, listed) => pageOfRecords(context.db, inOrder(context, where, listed)),
    places: (context, where, listed) => placesOfRecords(context.db, inOrder(context, where, listed)),
    at: ({ db }, places) => recordsAt(db, places),
    latest: (context, limit, where) => select(context.db, { ...live(context), where, limit, descending: true }),
    count: (context, where) => countRecords(context.db, { ...live(context), where }),
    findBy: (context, match) => select(context.db, { ...live(context), where: complete(match), limit: 1 })[0],
    listTrash: (context, where) => select(context.db, { ...trashed(context), where }),
    acrossTenants: ({ db }, match) =>
      select(db, { collection: name, tenantId: null, trashed: false, where: complete(match) }),
    update(context, id, changes) {
      const record = get(context, id);
      const next = { ...record, ...keepLanguages(record, changes) };
      return rewrite(context, id, { ...next, createdAt: record.createdAt, deletedAt: undefined });
    },
    trash(context, id) {
      const deletedAt = now().toISOString();
      return rewrite(context, id, { ...get(context, id), deletedAt, deletedByUserId: context.userId });
    },
    updateInTrash: (context, id, changes) =>
      rewrite(context, id, { ...(findInTrash(context, id) ?? refuseAsMissing(noun)), ...changes }),
    restore(context, id) {
      const record = findInTrash(context, id) ?? refuseAsMissing(noun);
      return rewrite(context, id, { ...record, deletedAt: undefined, deletedByUserId: undefined });
    },
    remove({ db, tenantId }, id) {
      const sql = 'DELETE FROM records WHERE collection = ? AND tenant_id = ? AND id = ?';
      if (db.run(sql, name, tenantId, id) === 0) refuseAsMissing(noun);
    },
  };
  collections.set(name, collection);
  return collection;
}
