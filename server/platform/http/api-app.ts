/*
 * Builds the handler that answers API requests from a table of routes. A request is first admitted
 * and checked for rights, then its body is read, and only then does the route run inside a
 * database transaction. Long work leaves that transaction and goes on in steps, each with its own.
 * Whatever is thrown on the way becomes an error reply in one place, in the language of the
 * request.
 */
import { Hono } from 'hono';
import { requireAccess } from '../company/rights.ts';
import { forTenant, type Services } from '../context.ts';
import { inLanguage, languageOf, say } from '../language.ts';
import { LongList } from '../long-list.ts';
import { withSpooledForm } from '../media/spooled-form.ts';
import { Refusal } from '../refuse.ts';
import { type DoOnce, LongAnswer, Reply } from '../route.ts';
import { isDiskFull } from '../store/database.ts';
import { oncePerKey } from './idempotency.ts';
import { errorResponse, jsonResponse, type JsonReply } from './json-response.ts';
import { longListResponse } from './long-list-response.ts';
import { withNamedToken } from './named-token.ts';
import { readBody } from './read-body.ts';
import { requireRecordVersion } from './record-version.ts';
import { routeTable, type MountedRoute } from './route-table.ts';

/**
 * Finished responses and long answers pass through untouched. Other answers become JSON text
 * already here, because `oncePerKey` stores text and gives the same text to a repeat.
 */
function serialise(answer: object, request: Request): JsonReply | Response | LongAnswer {
  if (answer instanceof Response || answer instanceof LongAnswer) return answer;
  if (answer instanceof LongList) return longListResponse(request, answer);
  const { status, body } = answer instanceof Reply ? answer : { status: 200, body: answer };
  return { status, json: JSON.stringify(body) };
}

async function serve(services: Services, route: MountedRoute, sent: Request, params: Record<string, string>) {
  const tokenField = route.portal?.tokenField;
  // Must come before `admit`, which is to see the named token as the bearer token.
  const request = tokenField ? await withNamedToken(sent, tokenField, params) : sent;
  const caller = route.admit(services, request);
  const { member, grant } = caller;
  // Done before the body is read, so a caller without the right is turned away before an upload is
  // taken in.
  if (member && grant) requireAccess({ ...forTenant(services, grant.tenantId), member }, route);

  // A name that is repeated keeps its last value: `?a=1&a=2` reads as `a: '2'`.
  const query = Object.fromEntries(new URL(request.url).searchParams);
  async function answerOnce(run: () => ReturnType<typeof serialise>) {
    if (route.method === 'GET') return services.db.transaction(run);
    await services.db.whenFree();
    // The write and its kept reply share one transaction, so neither is stored without the other.
    return services.db.transaction(() => oncePerKey(services, grant, request, run));
  }
  const handle = (body: unknown) =>
    answerOnce(() => {
      // Runs only when no reply is kept for the key. A repeated write thus gets its first reply,
      // and is not refused over a version that its own first run changed.
      if (grant) requireRecordVersion(forTenant(services, grant.tenantId), request);
      return serialise(caller.run({ params, query, body, request }), request);
    });
  const handled = route.spoolsFiles
    ? await withSpooledForm(request, services.mediaDir, handle)
    : await handle(await readBody(request));
  // Each step is committed by itself, and its outcome is kept under the key and the step: key `k7`
  // with step `20` is stored as `k7 20`. A repeat after a break therefore skips the steps already
  // done. Outcomes pass through JSON the first time too, so a fresh one and a kept one have the
  // same shape.
  const once: DoOnce = async (step, work) => {
    await services.db.whenFree();
    const write = (): JsonReply => ({ status: 200, json: JSON.stringify(work()) });
    return JSON.parse(services.db.transaction(() => oncePerKey<never>(services, grant, request, write, step)).json);
  };
  const made = handled instanceof LongAnswer ? await handled.make(once) : undefined;
  // Stores the joined outcome under the plain key, so a later repeat gets it without going through
  // the steps.
  const answer = made ? await answerOnce(() => serialise(made, request)) : handled;
  if (answer instanceof LongAnswer) throw new TypeError('A long answer cannot hold another.');
  const response = answer instanceof Response ? answer : jsonResponse(request, answer);
  if (route.anyOrigin) response.headers.set('access-control-allow-origin', '*');
  return response;
}

function failureResponse(failure: unknown): Response {
  // A refusal is an expected answer and is not logged. Other failures are logged in full, while
  // the caller gets only general words.
  if (failure instanceof Refusal) return errorResponse(failure.status, failure.error, failure.message, failure.details);
  console.error('[server]', failure);
  if (isDiskFull(failure))
    return errorResponse(
      507,
      'disk_full',
      say([
        'The disk of the server is full, so nothing was saved. Make room, then try again.',
        'Diski ya seva imejaa, kwa hiyo hakuna kilichohifadhiwa. Ongeza nafasi, kisha ujaribu tena.',
      ]),
    );
  return errorResponse(
    500,
    'server_error',
    say(['Something went wrong on the server.', 'Hitilafu imetokea kwenye seva.']),
  );
}

/** Answers the paths under `/api/` from the areas that have been loaded. */
export function createApiHandler(services: Services, table = routeTable()): (request: Request) => Promise<Response> {
  const app = new Hono();
  for (const route of table) {
    // The failure is caught inside `inLanguage`, so `say` still finds the reader's language. Hono
    // tries routes in the order of the table.
    app.on(route.method, route.path, ({ req }) => serve(services, route, req.raw, req.param()).catch(failureResponse));
  }
  app.notFound(({ req }) =>
    errorResponse(
      404,
      'unknown_path',
      say([`${req.method} ${req.path} is not known here.`, `${req.method} ${req.path} haijulikani hapa.`]),
    ),
  );
  return (request) => inLanguage(languageOf(request), async () => app.fetch(request));
}
