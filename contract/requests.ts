/**
 * Every request that the pages send, by method and path without `/api`. It is what a production server must serve.
 * Each area adds its own in a file named `*-requests.ts`, which nothing needs to import:
 *
 *     declare module '#contract/requests.ts' {
 *       interface Requests {
 *         'POST /mf/payments/:paymentId/reverse': { body: OfTenant & { reason: string } };
 *       }
 *     }
 *
 * An entry has whichever of these apply:
 * - `query`, and `body` (JSON) or `form` (an upload). A field sent only sometimes is optional; several bodies are a union.
 * - `reply`, with only the fields that the server promises, or `Blob` for a file. Without it, only success counts.
 * - `updates: boolean` where the method doesn't tell whether a request changes a stored record or adds something: each
 *   call then says it.
 * - `sends: true` for a request that only sends what is stored. Once that was corrected, the same request is another
 *   letter.
 * - `own: true` where the path is our own choice, which a production server must add.
 * - `sandbox: true` where the local server plays an outside service, so that production needs no such path.
 *
 * Production: every request names its reader's language in `Accept-Language`, `en` or `sw`. What a reply words for the
 * reader, such as the `message` of a refusal, is in that language, whoever made the record.
 */
export interface Requests {}

export type Address = keyof Requests;

type Part<Entry, Name extends string, Otherwise> = Entry extends Record<Name, infer Type> ? Type : Otherwise;

export type QueryOf<At extends Address> = Part<Requests[At], 'query', {}>;
export type BodyOf<At extends Address> = Part<Requests[At], 'body', Part<Requests[At], 'form', undefined>>;
export type ReplyOf<At extends Address> = Part<Requests[At], 'reply', unknown>;

/** `POST /loans/:loanId/notes/:noteId` has `loanId` and `noteId`. */
export type ParamNames<Path> = Path extends `${string}:${infer Rest}`
  ? Rest extends `${infer Name}/${infer Tail}`
    ? Name | ParamNames<Tail>
    : Rest
  : never;

type Starts<Path, Before extends string = ''> = Path extends `${infer First}/${infer Rest}`
  ? `${Before}/${First}` | Starts<Rest, `${Before}/${First}`>
  : `${Before}/${Path & string}`;

type StartsOf<At> = At extends `${string} /${infer Path}` ? Starts<Path> : never;

/** A path of the tables, or its first segments: `/mf`, `/mf/loans`. */
export type PathStart = StartsOf<Address>;

/** The company, as many queries and bodies name it. */
export interface OfTenant {
  tenantId: string;
}

/** Only what belongs to one branch, where a page shows no more. */
export interface PerBranch {
  branchId?: string;
}

/** A list under its key. As `'loans?'` it may be absent, which counts as none. */
export type Listed<Key extends string, Row> = Key extends `${infer Name}?`
  ? { [Field in Name]?: Row[] }
  : { [Field in Key]: Row[] };

/**
 * Production: `offset` and `search` are our own server's, as is `limit` where it stands here. It repeats `offset` in the
 * reply. One that does not has ignored them.
 */
export interface PageQuery {
  limit?: number;
  offset?: number;
  /**
   * Each word is looked for in all that a row says, a sum or a phone number however it is written. In quotes they are
   * one text.
   */
  search?: string;
}

/** Of a list that was asked for in pages: `total` counts all that match. */
export interface PageFacts {
  total?: number;
  offset?: number;
  outside?: OutsidePeriod;
}

/** What the period of a list leaves out. */
export interface OutsidePeriod {
  count: number;
  /** What of it is still owed, in shillings. */
  unpaid?: number;
}

/** For a list that may also be the reply itself. */
export type ListedOrBare<Key extends string, Row> = Listed<Key, Row> | Row[];

type KeyedLists<Reply> = {
  [Key in keyof Reply & string]-?: NonNullable<Reply[Key]> extends readonly unknown[]
    ? Reply[Key] extends readonly unknown[]
      ? Key
      : `${Key}?`
    : never;
}[keyof Reply & string];

/** The keys of a reply's lists, spelt as for `Listed`. */
export type ListKey<Reply> = Reply extends readonly unknown[] ? never : KeyedLists<Reply>;

export type RowOf<Reply, Key> = Key extends `${infer Name}?`
  ? RowOf<Reply, Name>
  : Reply extends unknown
    ? NonNullable<Reply[Key & keyof Reply]> extends readonly (infer Row)[]
      ? Key extends keyof Reply
        ? Row
        : never
      : never
    : never;

interface RecordSet {
  path: `/${string}`;
  /** The row's id field, which also names the path's parameter. */
  id: string;
  row: object;
  /** The list's key, as for `Listed`. */
  list: string;
  /** The list's query. */
  query?: object;
  /** The query of a read and of a delete. */
  recordQuery?: object;
  /** One record's key in a reply; without it the record is the reply. */
  record?: string;
  /** What a create sends. */
  body?: object;
  /**
   * What an update sends, where that differs.
   * Production: a write may name the `updatedAt` that the page has read, in the header `X-Record-Version`. When the
   * record that the address ends with has another one by now, refuse with 409 and the code `outdated`, and the page
   * joins its changes with what stands. This holds for every update in these tables.
   */
  changes?: object;
  /** `PUT` unless given. */
  updateBy?: 'PATCH';
  /** Those that are never sent, or that differ and have an entry of their own. */
  omit?: 'list' | 'read' | 'create' | 'update' | 'delete';
}

type OneRecord<Set extends RecordSet> = Set extends { record: infer Key extends string }
  ? Record<Key, Set['row']>
  : Set['row'];

interface RecordEntries<Set extends RecordSet, One extends string = `${Set['path']}/:${Set['id']}`> {
  list: [`GET ${Set['path']}`, { query: Part<Set, 'query', {}>; reply: Listed<Set['list'], Set['row']> }];
  read: [`GET ${One}`, { query: Part<Set, 'recordQuery', {}>; reply: OneRecord<Set> }];
  create: [`POST ${Set['path']}`, { body: Set['body']; reply: OneRecord<Set> }];
  update: [
    `${Set extends { updateBy: 'PATCH' } ? 'PATCH' : 'PUT'} ${One}`,
    { body: Part<Set, 'changes', Set['body']> },
  ];
  delete: [`DELETE ${One}`, { query: Part<Set, 'recordQuery', {}> }];
}

/** The five usual entries of one kind of record: `interface Requests extends RecordRequests<{ … }> {}`. */
export type RecordRequests<Set extends RecordSet & Record<Exclude<keyof Set, keyof RecordSet>, never>> = {
  [
    Name in Exclude<keyof RecordEntries<Set>, Part<Set, 'omit', never>> as RecordEntries<Set>[Name][0]
  ]: RecordEntries<Set>[Name][1];
};

/** Marks every entry of a set as our own choice. */
export type Own<Entries> = { [At in keyof Entries]: Entries[At] & { own: true } };
