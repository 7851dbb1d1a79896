import { fieldsOf } from '#contract/fields.ts';
import type { Address, ListKey, ParamNames, ReplyOf, Requests, RowOf } from '#contract/requests.ts';
import {
  type ApiOptions,
  createRequest,
  type Method,
  type Query,
  type RequestOptions,
  type Result,
  withQuery,
} from './request.ts';

/** Fields that a module adds to each of its requests, and where. */
export interface Supply {
  fields: string;
  alwaysInQuery: boolean;
}

type Section = 'query' | 'body' | 'form';
type Without<Fields, Names> = { [Key in keyof Fields as Exclude<Key, Names>]: Fields[Key] } & {};
type Named<Name extends Section, Fields> = { [Key in Name]: Fields };
type OptionalIfEmpty<Name extends Section, Fields> = {} extends Fields
  ? { [Key in Name]?: Fields }
  : Named<Name, Fields>;

type SuppliedSection<At extends Address, Own extends Supply> = Own['alwaysInQuery'] extends true
  ? 'query'
  : At extends `${'GET' | 'DELETE'} ${string}`
    ? 'query'
    : Requests[At] extends { form: unknown }
      ? 'form'
      : 'body';

type Written<Entry, Name extends Section> =
  Entry extends Named<Name, infer Fields>
    ? Name extends 'query'
      ? OptionalIfEmpty<Name, Fields>
      : Named<Name, Fields>
    : unknown;

type AllWritten<Entry> = Written<Entry, 'query'> & Written<Entry, 'body'> & Written<Entry, 'form'>;

interface Bare {
  /** This entry does not take the fields that the module supplies, so the request goes without them. */
  bare: true;
}

type Sections<Entry, Supplied extends Section, Names> = [Names] extends [never]
  ? AllWritten<Entry>
  : Entry extends Named<Supplied, infer Fields>
    ? [Names] extends [keyof Fields]
      ? OptionalIfEmpty<Supplied, Without<Fields, Names>> &
          AllWritten<Omit<Entry, Supplied>> &
          (undefined extends Fields[Names] ? Partial<Bare> : unknown)
      : AllWritten<Entry> & Bare
    : AllWritten<Entry> & Bare;

type Params<At> = [ParamNames<At>] extends [never] ? unknown : { params: Record<ParamNames<At>, string | number> };
type Flat<Fields> = { [Key in keyof Fields]: Fields[Key] } & {};
type Transport = Omit<RequestOptions, 'query' | 'body' | 'as' | 'updates' | 'sends'>;

type Input<At extends Address, Own extends Supply> = Flat<
  Params<At> &
    Sections<Requests[At], SuppliedSection<At, Own>, Own['fields']> &
    (Requests[At] extends { reply: Blob } ? { as: 'file' | 'page' } : unknown) &
    (Requests[At] extends { updates: boolean } ? { updates: boolean } : unknown) &
    (Requests[At] extends { sends: true } ? { sends: true } : unknown)
> &
  Transport;

/** What a call takes after its address; it may be left out when the entry requires nothing. */
export type Inputs<At extends Address, Own extends Supply> = Address extends At
  ? [input?: object]
  : {} extends Input<At, Own>
    ? [input?: Input<At, Own>]
    : [input: Input<At, Own>];

export interface Calls<Own extends Supply> {
  /** Sends one request of the tables. Like every call, it never rejects. */
  call<At extends Address>(address: At, ...input: Inputs<At, Own>): Promise<Result<ReplyOf<At>>>;
  /** Reads one list of a reply. A missing list is a failure, unless its entry and `key` (`'loans?'`) make it optional. */
  rows<At extends Address, Key extends ListKey<ReplyOf<At>>>(
    address: At,
    key: Key,
    ...input: Inputs<At, Own>
  ): Promise<Result<RowOf<ReplyOf<At>, Key>[]>>;
}

export interface CallOptions<Field extends string, InQuery extends boolean> extends Omit<
  ApiOptions,
  'query' | 'afterWrite'
> {
  /** Added to the query of a read or a delete, and to the body of any other request. */
  supplies?: () => Record<Field, string>;
  /** Puts what is supplied in the query of every request. */
  alwaysInQuery?: InQuery;
}

export interface AnyInput extends RequestOptions {
  params?: Record<string, string | number>;
  form?: object;
  bare?: boolean;
}

const METHODS: readonly Method[] = ['GET', 'POST', 'PUT', 'PATCH', 'DELETE'];

export function splitAddress(address: string): { method: Method; path: string } {
  const [name, path = ''] = address.split(' ');
  return { method: METHODS.find((method) => method === name) ?? 'GET', path };
}

function fillPath(path: string, params: NonNullable<AnyInput['params']>): string {
  return path.replaceAll(/:(\w+)/g, (_, name: string) => encodeURIComponent(params[name] ?? ''));
}

/** The path's parameters and the query that an entry takes. */
export type Place<At extends Address> = Flat<Params<At> & Written<Requests[At], 'query'>>;

/** The whole address of an entry, for what `call` cannot do: a link, a stream, or a transfer that shows its progress. */
export function addressOf<At extends Address>(address: At, place: Place<At>): string;
export function addressOf(address: string, { params = {}, query = {} }: AnyInput): string {
  return withQuery(`/api${fillPath(splitAddress(address).path, params)}`, query);
}

/** A list of files or values repeats its field; an absent value is left out. */
export function toFormData(fields: object): FormData {
  const form = new FormData();
  for (const [name, values] of Object.entries(fields)) {
    for (const value of [values].flat()) {
      if (value != null) form.append(name, value instanceof Blob ? value : String(value));
    }
  }
  return form;
}

export function pickRows(result: Result, key: string): Result<unknown[]> {
  if (!result.ok) return result;
  const isOptional = key.endsWith('?');
  const reply = result.data;
  const fields = fieldsOf(reply);
  const named = fields[isOptional ? key.slice(0, -1) : key];
  // Production may also name a list `items` or `data`.
  const rows = [reply, named, fields.items, fields.data].find(Array.isArray);
  if (rows) return { ...result, data: rows };
  // A refusal may come under a status of success.
  if (named == null && isOptional && !fields.error) return { ...result, data: [] };
  return { ok: false, status: result.status, data: { error: 'incomplete_reply' } };
}

/** Some servers refuse a read under a status of success, with nothing but an `error`. */
function refusalIn(reply: Result): Result {
  const { error, ...rest } = fieldsOf(reply.data);
  const isRefused = reply.ok && typeof error === 'string' && Object.keys(rest).length === 0;
  return isRefused ? { ok: false, status: reply.status, data: { error } } : reply;
}

/** Sends an address of the tables, with the fields that the module supplies. The types of `Calls` stand in front of it. */
export function createSender({ supplies, alwaysInQuery, ...page }: CallOptions<string, boolean>) {
  const request = createRequest({ ...page, afterWrite: () => {} });

  return (address: string, { params = {}, form, bare, ...options }: AnyInput = {}): Promise<Result> => {
    const { method, path } = splitAddress(address);
    const supplied: Query | undefined = bare ? undefined : supplies?.();
    const isInQuery = alwaysInQuery || method === 'GET' || method === 'DELETE';
    const inBody = isInQuery ? undefined : supplied;
    const json = inBody ? { ...inBody, ...fieldsOf(options.body) } : options.body;

    const reply = request(method, fillPath(path, params), {
      ...options,
      query: { ...(isInQuery && supplied), ...options.query },
      body: form ? toFormData({ ...inBody, ...form }) : json,
    });
    return method === 'GET' ? reply.then(refusalIn) : reply;
  };
}
