import * as v from 'valibot';
import type { Right } from '#contract/auth/permissions.ts';
import { auditChange } from './audit.ts';
import { branchOf, getInScope, inView, requireBranch } from './company/branch-scope.ts';
import type { MemberContext } from './context.ts';
import { reply, route, type RequestParts, type Route } from './route.ts';
import type { StatusAction } from './status-actions.ts';
import type { Collection, Draft, Stored } from './store/collection.ts';
import { validate } from './validate.ts';

type Context = MemberContext & RequestParts;
type Operation = 'list' | 'read' | 'create' | 'update' | 'delete';

export interface CommonOptions<Row> {
  /** Below `/api`: `/accounting/customers`. */
  path: `/${string}`;
  /** The list's key in its reply: `{ customers: [...] }`. */
  listKey: string;
  /** A single record's key in its reply; without it the record is the reply. */
  recordKey?: string;
  /** Fields that the list can be narrowed by in the query: `?status=open`. */
  filters?: readonly (keyof Row & string)[];
  /** Lists are newest first unless this says otherwise. */
  sort?: (first: Stored<Row>, second: Stored<Row>) => number;
  /** Operations to leave out, because they are not offered or are written by hand. */
  omit?: readonly Operation[];
  /** Deleting moves to the trash, which has routes of its own. */
  trash?: 'served apart';
  /** What each operation needs. `write` also serves creating, deleting and actions, where they name nothing. */
  permissions?: Partial<Record<'read' | 'write' | 'create' | 'delete', Right>>;
  /** Status moves by name, each a `statusAction`: `approve` serves `POST path/:id/approve`. */
  actions?: Record<string, StatusAction<NoInfer<Row>>>;
  /** The record as pages get it, with whatever is looked up or computed. */
  present?: (context: Context, record: Stored<Row>) => object;
  /** Further keys of the list's reply, such as a summary. */
  listExtras?: (context: Context, records: Stored<Row>[]) => object;
  /** After a create or an update. May refuse, which undoes the write. */
  afterSave?: (context: Context, record: Stored<Row>, previous: Stored<Row> | undefined) => void;
  beforeDelete?: (context: Context, record: Stored<Row>) => void;
}

/** `body` describes a whole record; an update is merged over the stored one and then checked by it. */
export type BodyOptions<Row, Id extends string, Input> =
  | { body: v.GenericSchema<unknown, NoInfer<Draft<Row, Id>>>; prepare?: undefined }
  | {
      body: v.GenericSchema<unknown, Input>;
      /** Checks the rules and adds the server's own fields, such as a number or a first status. */
      prepare: (context: Context, input: Input, previous: Stored<Row> | undefined) => NoInfer<Draft<Row, Id>>;
    };

const anyFields = v.looseObject({});

function changedFields(previous: object, next: object): string[] {
  const before = new Map(Object.entries(previous));
  return Object.entries(next)
    .filter(([field, value]) => field !== 'updatedAt' && JSON.stringify(value) !== JSON.stringify(before.get(field)))
    .map(([field]) => field);
}

/** List, read, create, merge (PUT or PATCH) and delete for a collection, with branch scope and audit records. */
export function collectionRoutes<Row extends object, Id extends keyof Row & string, Input>(
  collection: Collection<Row, Id>,
  options: CommonOptions<Row> & BodyOptions<Row, Id, Input>,
): Route[] {
  const { path, listKey, recordKey, filters = [], omit = [], permissions = {}, actions = {} } = options;
  const read = { permission: permissions.read };
  const writing = (permission = permissions.write) => ({ permission });

  const present = (context: Context, record: Stored<Row>) => options.present?.(context, record) ?? record;
  const one = (context: Context, record: Stored<Row>) =>
    recordKey ? { [recordKey]: present(context, record) } : present(context, record);
  const idIn = ({ params }: Context) => v.parse(v.object({ id: v.string() }), params).id;

  function many(context: Context, all: Stored<Row>[]) {
    const { query } = context;
    const visible = collection.byBranch ? inView(context, all, query.branchId) : all;
    const records = visible
      .filter((record) => filters.every((field) => !query[field] || String(record[field]) === query[field]))
      .toReversed();
    if (options.sort) records.sort(options.sort);
    return { [listKey]: records.map((record) => present(context, record)), ...options.listExtras?.(context, records) };
  }

  function audit(context: Context, action: string, record: Stored<Row>, previous?: Stored<Row>): void {
    auditChange(context, collection, action, record, previous && changedFields(previous, record));
  }

  function draftFrom(context: Context, previous?: Stored<Row>): Draft<Row, Id> {
    const fields = { ...previous, ...validate(anyFields, context.body) };
    const draft = options.prepare
      ? options.prepare(context, validate(options.body, fields), previous)
      : validate(options.body, fields);
    if (!collection.byBranch) return draft;
    return { ...draft, branchId: requireBranch(context, branchOf(draft) || (previous && branchOf(previous))) };
  }

  function saved(context: Context, action: string, record: Stored<Row>, previous?: Stored<Row>) {
    options.afterSave?.(context, record, previous);
    audit(context, action, record, previous);
    return one(context, collection.get(context, String(record[collection.idField])));
  }

  function create(context: Context) {
    return reply(201, saved(context, 'created', collection.insert(context, draftFrom(context))));
  }

  function update(context: Context) {
    const id = idIn(context);
    const previous = getInScope(context, collection, id);
    return saved(context, 'updated', collection.update(context, id, draftFrom(context, previous)), previous);
  }

  function remove(context: Context) {
    const id = idIn(context);
    const record = getInScope(context, collection, id);
    options.beforeDelete?.(context, record);
    if (options.trash) collection.trash(context, id);
    else collection.remove(context, id);
    audit(context, 'deleted', record);
    return { ok: true };
  }

  const actionRoutes = Object.entries(actions).map(([name, action]) =>
    route(`POST ${path}/:id/${name}`, writing(action.permission), (context) => {
      const { record, previous, status } = action.run(context, collection, idIn(context));
      audit(context, status, record, previous);
      return one(context, record);
    }),
  );

  const offered = (operation: Operation, ...routes: Route[]) => (omit.includes(operation) ? [] : routes);

  return [
    ...offered(
      'list',
      route(`GET ${path}`, read, (context) => many(context, collection.list(context))),
    ),
    ...offered(
      'read',
      route(`GET ${path}/:id`, read, (context) => one(context, getInScope(context, collection, idIn(context)))),
    ),
    ...offered('create', route(`POST ${path}`, writing(permissions.create), create)),
    ...offered('update', route(`PUT ${path}/:id`, writing(), update), route(`PATCH ${path}/:id`, writing(), update)),
    ...offered('delete', route(`DELETE ${path}/:id`, writing(permissions.delete), remove)),
    ...actionRoutes,
  ];
}
