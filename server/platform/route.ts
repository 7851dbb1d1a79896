import * as v from 'valibot';
import type { ParamNames } from '#contract/requests.ts';
import { memberContext, requireGrant } from './company/authenticate.ts';
import type { AccessRule } from './company/rights.ts';
import { SESSION, type TokenGrant } from './company/tokens.ts';
import { type MemberContext, type Services } from './context.ts';
import type { Portal } from './portal.ts';
import { validate } from './validate.ts';

type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

/** A method and a path below `/api`: `POST /inventory/items/:itemId/archive`. */
export type Address = `${Method} /${string}`;

export interface RequestParts<Path = string, Body = unknown> {
  params: Record<ParamNames<Path>, string>;
  query: Partial<Record<string, string>>;
  body: Body;
  request: Request;
}

export interface RouteOptions<Body> extends AccessRule {
  /** Without a schema the handler gets the body as `unknown`. */
  body?: v.GenericSchema<unknown, Body>;
  /** The body is a form whose files, of up to 500 MiB, are streamed to the disk: see `spooledFile`. */
  spoolsFiles?: boolean;
  /** Pages of other sites may read the reply. For public routes alone. */
  anyOrigin?: boolean;
}

/** A plain object is sent as JSON with status 200; see `reply` for another status. Files and streams are a `Response`. */
export type Answer = object & { then?: never };

interface IncomingParts extends RequestParts {
  params: Record<string, string>;
}

/** A caller whose token has been checked, and the work that is waiting for the body. */
interface Admission {
  grant?: TokenGrant;
  member?: MemberContext['member'];
  run(parts: IncomingParts): object;
}

export interface Route extends AccessRule {
  address: Address;
  /** The address is a whole one, not below `/api`. */
  isFile?: boolean;
  spoolsFiles?: boolean;
  anyOrigin?: boolean;
  /** The kind of token that the route needs; absent for a public one. */
  tokenKind: string | undefined;
  portal?: Portal | undefined;
  admit(services: Services, request: Request): Admission;
}

export class Reply<Body extends object = object> {
  readonly status: number;
  readonly body: Body;

  constructor(status: number, body: Body) {
    this.status = status;
    this.body = body;
  }
}

/** An answer with a status of its own. Unlike `refuse`, it keeps what the route wrote, such as a failed attempt. */
export function reply<Body extends object>(status: number, body: Body): Reply<Body> {
  return new Reply(status, body);
}

/** Does a named step of long work in a transaction of its own. A repeated request gets the step's first outcome. */
export type DoOnce = <Outcome extends object>(step: string, work: () => Outcome) => Promise<Outcome>;

/**
 * An answer that takes long, and lets others in between. It is made after the request's own transaction, so what it
 * writes belongs in another: what must not be done twice is a step, done by `once`.
 */
export class LongAnswer<Body extends object = object> {
  readonly make: (once: DoOnce) => Promise<Body>;

  constructor(make: (once: DoOnce) => Promise<Body>) {
    this.make = make;
  }
}

type Handler<Context, Path, Body> = (context: Context & RequestParts<Path, Body>) => Answer | Record<string, unknown>;

export interface RouteMaker<Context> {
  <Path extends Address>(address: Path, handle: Handler<Context, Path, unknown>): Route;
  <Path extends Address, Body = unknown>(
    address: Path,
    options: RouteOptions<Body>,
    handle: Handler<Context, Path, Body>,
  ): Route;
}

type AnyHandler<Context> = (context: Context & IncomingParts) => object;
type Identify<Context> = (services: Services, request: Request) => Context & Omit<Admission, 'run'>;

export function routeMaker<Context>(
  tokenKind: string | undefined,
  identify: Identify<Context>,
  portal?: Portal,
): RouteMaker<Context> {
  return (address: Address, ...rest: [AnyHandler<Context>] | [RouteOptions<unknown>, AnyHandler<Context>]): Route => {
    const { body = v.unknown(), ...access }: RouteOptions<unknown> = rest.length === 2 ? rest[0] : {};
    const handle = rest.length === 2 ? rest[1] : rest[0];
    return {
      ...access,
      address,
      tokenKind,
      portal,
      admit(services, request) {
        const context = identify(services, request);
        return { ...context, run: (parts) => handle({ ...context, ...parts, body: validate(body, parts.body) }) };
      },
    };
  };
}

/** A route for signed-in members. An area uses `serve`, which holds it to the tables. */
export const route = routeMaker<MemberContext>(SESSION, (services, request) =>
  memberContext(services, requireGrant(services, request, SESSION), request.headers),
);

/** A route that anyone may call. An area uses `servePublic`. */
export const publicRoute = routeMaker<Services>(undefined, (services) => services);
