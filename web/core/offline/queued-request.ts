import { lang } from '#core/language.ts';
import { QUEUED_REPLY_HEADER } from '#core/requests/request.ts';
import { describeRequest } from '#core/session/fetch/describe-request.ts';
import { isOurOriginUrl } from '#core/session/fetch/own-origin.ts';
import { locationHeaders } from '#core/session/fetch/request-headers.ts';
import { token } from '#core/session/session-store.ts';
import { randomUuid } from '#core/uuid.ts';
import { VexlaNetError } from './net-error.ts';
import { online } from './net-state.ts';
import { addWrite, type Author, type MutationRecord } from './queue-store.ts';
import { currentAuthor, reviewQueue } from './replay.ts';
import { isPlainData, type PlainData, serialiseBody } from './stored-body.ts';

type NetRequestInit = Omit<RequestInit, 'body'> & { body?: BodyInit | PlainData | null };
type Write = ReturnType<typeof describeRequest> & { body: unknown };

const WRITE_METHODS = new Set(['POST', 'PUT', 'PATCH', 'DELETE']);
const SECRET_HEADERS = ['authorization', 'x-csrf-token'];

/** Writes that carry a secret, move money through a gateway, or are worthless without their answer. */
const ONLINE_ONLY_PATHS = [
  /^\/api\/(auth|backup|ai-agent|payments|sms-credits|tra-vfd)(\/|$)/,
  /^\/api\/tenants\/settings(\/|$)/,
];

function apiPath(address: string): string | undefined {
  const pathname = isOurOriginUrl(address) ? new URL(address, location.href).pathname : '';
  return pathname.startsWith('/api/') ? pathname : undefined;
}

/** A replay carries the session's token, so a write made with any other token cannot wait for one. */
function authorOf(headers: Headers): Author | undefined {
  const authorization = headers.get('authorization');
  return authorization === null || authorization === `Bearer ${token.peek()}` ? currentAuthor() : undefined;
}

function storedHeaders({ headers, body }: Write): MutationRecord['headers'] {
  // An empty branch header keeps an all-branches write from taking the branch that is active at its replay.
  const stored = new Headers({ 'X-Active-Branch': '', ...locationHeaders() });
  if (body instanceof URLSearchParams) stored.set('content-type', 'application/x-www-form-urlencoded');
  for (const [name, value] of headers) if (!SECRET_HEADERS.includes(name)) stored.set(name, value);
  return Object.fromEntries(stored);
}

async function queue(write: Write, author: Author, headers: MutationRecord['headers']): Promise<Response> {
  const mutationId = randomUuid();
  await addWrite({
    ...author,
    mutationId,
    url: write.address,
    method: write.method,
    headers,
    body: serialiseBody(write.body),
    idempotencyKey: write.headers.get('idempotency-key') ?? mutationId,
    attempts: 0,
    lastError: null,
  });
  await reviewQueue();

  const message = lang(
    'Kept on this device. It will be sent when the connection returns.',
    'Imehifadhiwa kwenye kifaa hiki. Itatumwa mtandao ukirudi.',
  );
  return Response.json(
    { queued: true, mutationId, error: 'queued_offline', message },
    { status: 202, headers: { [QUEUED_REPLY_HEADER]: '1' } },
  );
}

/**
 * Like `fetch`, but a write to the API gets an idempotency key, and waits on this device when the server
 * cannot be reached. The reply is then a 202 that `readResult` gives as the failure `queued_offline`.
 */
export async function request(input: RequestInfo | URL, init: NetRequestInit = {}): Promise<Response> {
  const { address, method, headers } = describeRequest(input, { method: init.method, headers: init.headers });
  const path = apiPath(address);
  if (isPlainData(init.body) && !headers.has('content-type')) headers.set('content-type', 'application/json');
  const body = isPlainData(init.body) ? JSON.stringify(init.body) : init.body;
  const send = () => fetch(input, { ...init, headers, body });
  if (!path || !WRITE_METHODS.has(method)) return send();

  if (!headers.has('idempotency-key')) headers.set('idempotency-key', randomUuid());
  const author = ONLINE_ONLY_PATHS.some((pattern) => pattern.test(path)) ? undefined : authorOf(headers);
  if (!author) {
    if (online.peek()) return send();
    const message = lang('This action needs an internet connection', 'Kitendo hiki kinahitaji intaneti');
    throw new VexlaNetError('online_required', message, { url: address, method });
  }

  const write = { address, method, headers, body: init.body ?? (input instanceof Request ? input.body : null) };
  // Taken now: the member may change branch while the request is still failing.
  const headersToStore = storedHeaders(write);
  try {
    if (online.peek()) return await send();
  } catch (error) {
    if (init.signal?.aborted) throw error;
  }
  return queue(write, author, headersToStore);
}
