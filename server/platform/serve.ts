import type * as v from 'valibot';
import type { Address, BodyOf, ParamNames, QueryOf, ReplyOf } from '#contract/requests.ts';
import type { Services } from './context.ts';
import type { LongList } from './long-list.ts';
import type { SpooledFile } from './media/spooled-form.ts';
import {
  type Answer,
  type LongAnswer,
  publicRoute,
  type Reply,
  type RequestParts,
  route,
  type Route,
  type RouteMaker,
  type RouteOptions,
} from './route.ts';

type Field<Fields, Name> = Name extends keyof Fields ? Fields[Name] : undefined;

type UnfitOne<Given, Wanted> = {
  [Name in keyof Wanted]-?: Field<Given, Name> extends Wanted[Name] ? never : Name;
}[keyof Wanted];

/** The fields of `Wanted` that `Given` lacks, or holds with another type. Each member of a union must find its match. */
export type UnfitFields<Given, Wanted> = Given extends Wanted
  ? never
  : unknown extends Wanted
    ? never
    : Wanted extends unknown
      ? UnfitOne<Given, Wanted>
      : never;

/** An upload arrives as files and texts, and its files as `uploadedFile` or `spooledFile` says. */
type ReceivedFile = { name: string; bytes: Uint8Array<ArrayBuffer> } & SpooledFile;
type AsReceived<Body> = Body extends Blob ? ReceivedFile : Body;
export type Received<Body> = Body extends readonly unknown[] | undefined
  ? Body
  : { [Name in keyof Body]: AsReceived<Body[Name]> };

type SchemaCheck<Unfit> = [Unfit] extends [never] ? unknown : { needsFieldsThatTheEntryDoesNotSend: Unfit };

interface TypedParts<At extends Address, Body> {
  params: Record<ParamNames<At>, string>;
  query: { [Name in keyof QueryOf<At>]?: string };
  body: Body;
  request: Request;
}

type AnswerTo<Promised> = unknown extends Promised
  ? Answer | Record<string, unknown>
  : [Promised] extends [Blob]
    ? Response
    : Promised | Reply<(Promised & object) | { error: string }> | LongAnswer<(Promised & object) | LongList> | LongList;

/** A list that can be asked for as `format=csv` is then a file. */
type FileAnswerTo<Query> = 'format' extends keyof Query ? Response : never;

/** What the entry promises, at least: the local server may answer more, on which no page can rely. */
type Handler<Context, At extends Address, Body> = (
  context: Context & TypedParts<At, Body>,
) => Address extends At ? unknown : AnswerTo<ReplyOf<At>> | FileAnswerTo<QueryOf<At>>;

interface TypedOptions<At extends Address, Schema extends v.GenericSchema> extends Omit<RouteOptions<unknown>, 'body'> {
  /** Must admit whatever the entry sends. Without a schema the handler gets the body as `unknown`. */
  body?: Schema & NoInfer<SchemaCheck<UnfitFields<Received<BodyOf<At>>, v.InferInput<Schema>>>>;
}

interface TypedRouteMaker<Context> {
  <At extends Address>(address: At, handle: NoInfer<Handler<Context, At, unknown>>): Route;
  <At extends Address, Schema extends v.GenericSchema = v.GenericSchema>(
    address: At,
    options: TypedOptions<NoInfer<At>, Schema>,
    handle: NoInfer<Handler<Context, At, v.InferOutput<Schema>>>,
  ): Route;
}

/** Holds a kind of route to the tables of `contract/`: its address, the body that it admits and its reply. */
export function typedRoutes<Context>(make: RouteMaker<Context>): TypedRouteMaker<Context>;
export function typedRoutes(make: unknown): unknown {
  return make;
}

/** Serves an entry to signed-in members. The handler is synchronous; a write runs in one transaction. */
export const serve = typedRoutes(route);

/** Serves an entry to anyone. It has no tenant until it finds one: see `forTenant`. */
export const servePublic = typedRoutes(publicRoute);

/** Serves a public file at a whole address, which links and pictures name and no table lists. */
export function serveFile<Path extends `/${string}`>(
  path: Path,
  handle: (context: Services & RequestParts<`GET ${Path}`>) => Answer,
): Route {
  return { ...publicRoute(`GET ${path}`, handle), isFile: true };
}
