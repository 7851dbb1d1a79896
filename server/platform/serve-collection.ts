/*
 * Compares a collection's routes with the contract's tables while the code is type-checked; at run
 * time it just passes its arguments to `collectionRoutes`. Each helper type yields `never` when
 * all is well and a sentence when not. `Checked` gathers these into either `Route[]` or an object
 * that names the faults, so a mismatch shows up as a type error where the routes are used.
 */
import type * as v from 'valibot';
import type { Address, BodyOf, ReplyOf, RowOf } from '#contract/requests.ts';
import { type BodyOptions, collectionRoutes, type CommonOptions } from './collection-routes.ts';
import type { MemberContext } from './context.ts';
import type { RequestParts, Route } from './route.ts';
import type { UnfitFields } from './serve.ts';
import type { StatusAction } from './status-actions.ts';
import type { Collection, Stored } from './store/collection.ts';

type Context = MemberContext & RequestParts;
/**
 * A union of fields gives one sentence for each, and `never` gives none, which is how a passing
 * check disappears.
 */
type Report<At extends string, Fault extends string, Fields> = `${At}: ${Fault} ${Fields & string}`;

/**
 * An address that the tables lack passes silently here; `PathFault` and `OneActionFaults` report
 * those.
 */
type ReplyFaults<At extends string, Given> = At extends Address
  ? Report<At, 'the reply lacks', UnfitFields<Given, ReplyOf<At>>>
  : never;

/**
 * Checks in order that the reply has the list, that a row fits, and that the whole reply fits with
 * its extras. The brackets keep `never` from being distributed over, which would hide the first
 * fault.
 */
type ListFaults<At extends string, Key extends string, Shown, Extras> = At extends Address
  ? [RowOf<ReplyOf<At>, Key>] extends [never]
    ? Report<At, 'the entry has no list', Key>
    : Shown extends RowOf<ReplyOf<At>, Key>
      ? ReplyFaults<At, Record<Key, Shown[]> & Extras>
      : Report<At, 'a row lacks', UnfitFields<Shown, RowOf<ReplyOf<At>, Key>>>
  : never;

/**
 * The other way round from a reply: here the table's body is what is given, and the schema's input
 * is what it must satisfy.
 */
type BodyFaults<At extends string, Admitted> = At extends Address
  ? Report<At, 'the entry does not send', UnfitFields<BodyOf<At>, Admitted>>
  : never;

/** An update is merged over the stored record, so only the types of what it does send matter. */
type UpdateFaults<At extends string, Admitted, One> = BodyFaults<At, Partial<Admitted>> | ReplyFaults<At, One>;

/**
 * Needed because the other checks skip unknown addresses: a misspelt path would otherwise show no
 * faults. One `GET` or `POST` entry is enough.
 */
type PathFault<Path extends string> = [Extract<`${'GET' | 'POST'} ${Path}`, Address>] extends [never]
  ? `${Path}: the tables have no such path`
  : never;

/**
 * Unlike the standard operations, a declared action must have its entry in the tables.
 */
type OneActionFaults<At extends string, Admitted, One> = At extends Address
  ? BodyFaults<At, Admitted> | ReplyFaults<At, One>
  : `${At}: the tables have no such entry`;

/** `Bodies` holds what each action admits, by its name. */
type ActionFaults<RecordPath extends string, Bodies, One, Name = keyof Bodies> = Name extends keyof Bodies & string
  ? OneActionFaults<`POST ${RecordPath}/${Name}`, Bodies[Name], One>
  : never;

/**
 * With a record key of `item` the reply is `{ item: record }`; without one it is the record
 * itself.
 */
type Keyed<Key extends string, Shown> = [Key] extends [never] ? Shown : Record<Key, Shown>;
type Operation = NonNullable<CommonOptions<object>['omit']>[number];

/**
 * Keyed by operation, so that the return type can look up only those not omitted.
 */
interface Faults<Path extends string, Id extends string, ListKey extends string, Shown, One, Extras, Admitted> {
  list: ListFaults<`GET ${Path}`, ListKey, Shown, Extras>;
  read: ReplyFaults<`GET ${Path}/:${Id}`, One>;
  create: BodyFaults<`POST ${Path}`, Admitted> | ReplyFaults<`POST ${Path}`, One>;
  /**
   * Covers both methods; the one that the tables lack adds no fault.
   */
  update: UpdateFaults<`${'PUT' | 'PATCH'} ${Path}/:${Id}`, Admitted, One>;
  delete: ReplyFaults<`DELETE ${Path}/:${Id}`, { ok: true }>;
}

/** The routes, or else the faults in words, which no area accepts as routes. */
type Checked<Fault> = [Fault] extends [never] ? Route[] : { faults: Fault };

/**
 * `collectionRoutes`, held to the tables of `contract/`. `path` is the entries' whole path, and their parameter is
 * named after the collection's id field.
 */
export function serveCollection<
  Row extends object,
  Id extends keyof Row & string,
  Input,
  Path extends `/${string}`,
  ListKey extends string,
  Schema extends v.GenericSchema,
  RecordKey extends string = never,
  Omitted extends Operation = never,
  ActionBodies = object,
  Shown extends object = Stored<Row>,
  Extras extends object = object,
>(
  collection: Collection<Row, Id>,
  options: Omit<CommonOptions<Row>, 'present' | 'listExtras' | 'omit' | 'actions'> &
    BodyOptions<Row, Id, Input> & {
      path: Path;
      listKey: ListKey;
      recordKey?: RecordKey;
      omit?: readonly Omitted[];
      /**
       * Compared by its input type, which is what a client sends before the schema transforms it.
       */
      body: Schema;
      /**
       * `NoInfer` leaves `Row` to be settled by the collection, while each action's body type is
       * inferred under its name.
       */
      actions?: { [Name in keyof ActionBodies]: StatusAction<NoInfer<Row>, ActionBodies[Name]> };
      present?: (context: Context, record: Stored<Row>) => Shown;
      listExtras?: (context: Context, records: Stored<Row>[]) => Extras;
    },
): Checked<
  | PathFault<Path>
  | ActionFaults<`${Path}/:${Id}`, ActionBodies, Keyed<RecordKey, Shown>>
  | Faults<Path, Id, ListKey, Shown, Keyed<RecordKey, Shown>, Extras, v.InferInput<Schema>>[Exclude<Operation, Omitted>]
>;
/**
 * Callers see only the signature above. This looser one lets the body return plain routes without
 * proving the checks.
 */
export function serveCollection<Row extends object, Id extends keyof Row & string, Input>(
  collection: Collection<Row, Id>,
  options: CommonOptions<Row> & BodyOptions<Row, Id, Input>,
): object {
  return collectionRoutes(collection, options);
}
