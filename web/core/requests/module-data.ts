import type { Address, ListKey, PathStart, ReplyOf, RowOf } from '#contract/requests.ts';
import {
  type AnyInput,
  type CallOptions,
  type Calls,
  createSender,
  type Inputs,
  pickRows,
  splitAddress,
  type Supply,
} from './call.ts';
import { announceChanges, announceDoubt, areaOf, follow, isUnder } from './changes.ts';
import { isNetworkFailure, type Result } from './request.ts';
import { createResource, type Resource, useFollow, useResource } from './resource.ts';

type ReplyResource<Own extends Supply> = <At extends Address>(
  address: At,
  ...input: Inputs<At, Own>
) => Resource<ReplyOf<At>>;

type ListResource<Own extends Supply> = <At extends Address, Key extends ListKey<ReplyOf<At>>>(
  address: At,
  key: Key,
  ...input: Inputs<At, Own>
) => Resource<RowOf<ReplyOf<At>, Key>[]>;

export interface ModuleData<Own extends Supply> extends Calls<Own> {
  /** A page-wide resource of a whole reply. */
  resource: ReplyResource<Own>;
  /** A page-wide resource of one list, with `key` as for `rows`. */
  list: ListResource<Own>;
  /** These two live as long as their component, and start afresh when the input changes. */
  useResource: ReplyResource<Own>;
  useList: ListResource<Own>;
}

interface ModuleOptions<Field extends string, InQuery extends boolean> extends CallOptions<Field, InQuery> {
  /**
   * A write outdates all that was read from its area (`/mf`). Name the paths where it changes more or less than that;
   * the longest that fits counts: `{ '/mf/payments': ['/mf', '/accounting'], '/mf/calculator': [] }`.
   */
  changes?: { [Written in PathStart]?: readonly PathStart[] };
  /** Words the failures of the lists and resources, where the server sends codes. */
  worded?: <Data>(reply: Promise<Result<Data>>) => Promise<Result<Data>>;
}

/** Whatever module sends an SMS, it is paid with the company's credits. */
const SENDS = /send|remind|notify|invite$|confirmation$|\bsms\b/;

function changedBy(path: string, changes: Partial<Record<string, readonly string[]>>): readonly string[] {
  const [longest] = Object.keys(changes)
    .filter((start) => isUnder(path, start))
    .sort((first, second) => second.length - first.length);
  const changed = (longest && changes[longest]) || [areaOf(path)];
  return changed.length > 0 && SENDS.test(path) ? [...changed, '/sms-credits'] : changed;
}

/** A module's calls and resources. After a write, whatever it changed is read again: at once if shown, else when wanted. */
export function createModuleData<Field extends string = never, InQuery extends boolean = false>(
  options?: ModuleOptions<Field, InQuery>,
): ModuleData<{ fields: Field; alwaysInQuery: InQuery }>;
export function createModuleData({
  changes = {},
  worded = (reply) => reply,
  ...options
}: ModuleOptions<string, boolean> = {}): object {
  const send = createSender(options);
  const pathOf = (address: string) => splitAddress(address).path;
  const rows = async (address: string, key: string, input?: AnyInput) => pickRows(await send(address, input), key);

  async function call(address: string, input?: AnyInput) {
    const { method, path } = splitAddress(address);
    const result = await send(address, input);
    // A conflict or a missing record tells that what is shown is out of date.
    const isTelling = result.ok || result.status === 409 || result.status === 404;
    if (method === 'GET') return result;
    if (isTelling) announceChanges(...changedBy(path, changes));
    else if (isNetworkFailure(result)) announceDoubt(...changedBy(path, changes));
    return result;
  }

  return {
    call,
    rows,
    resource: (address: string, input?: AnyInput) =>
      follow(
        createResource(() => worded(send(address, input))),
        pathOf(address),
      ),
    list: (address: string, key: string, input?: AnyInput) =>
      follow(
        createResource(() => worded(rows(address, key, input))),
        pathOf(address),
      ),
    useResource: (address: string, input?: AnyInput) =>
      useFollow(
        useResource(() => worded(send(address, input)), [address, JSON.stringify(input)]),
        pathOf(address),
      ),
    useList: (address: string, key: string, input?: AnyInput) =>
      useFollow(
        useResource(() => worded(rows(address, key, input)), [address, key, JSON.stringify(input)]),
        pathOf(address),
      ),
  };
}
