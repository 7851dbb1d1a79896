/*
 * Lets a signed-in session fetch a cookie that holds its sealed token hash, then streams the
 * company's live events to whoever presents that cookie. The pass has to be fetched first, because
 * the stream route is public and learns who is asking from the cookie alone. The session is looked
 * up when the stream opens and again at each event, so a revoked token ends the stream at the next
 * event and not at the moment of revoking.
 */
import { generateCookie } from 'hono/cookie';
import { parse } from 'hono/utils/cookie';
import { topicOf } from '#contract/realtime-event.ts';
import { defineArea } from '../platform/area.ts';
import { members } from '../platform/company/members.ts';
import { type TokenGrant, tokenGrants } from '../platform/company/tokens.ts';
import { forTenant, type Services } from '../platform/context.ts';
import { eventStream } from '../platform/http/event-stream.ts';
import { refuse } from '../platform/refuse.ts';
import { serve, servePublic } from '../platform/serve.ts';

// A browser's event stream cannot carry a bearer header, and a token in its address would end up in logs.
// So a signed-in page first fetches a pass: a sealed cookie that names its session and opens only the stream.
const PASS_COOKIE = 'vexla-stream-pass';

function passOf(services: Services, request: Request): string {
  try {
    return services.secrets.open(parse(request.headers.get('cookie') ?? '')[PASS_COOKIE] ?? '');
  } catch {
    return '';
  }
}

/**
 * The search runs across companies because the company is known only once the grant is found. A
 * grant that has reached its expiry, or whose member is no longer found in that company, counts as
 * no session.
 */
function liveSession(services: Services, tokenHash: string): TokenGrant | undefined {
  const [grant] = tokenGrants.acrossTenants(services, { tokenHash });
  if (!grant || Date.parse(grant.expiresAt) <= Date.now()) return undefined;
  return members.find(forTenant(services, grant.tenantId), grant.subjectId) && grant;
}

const issuePass = serve('GET /realtime/pass', ({ secrets, grant }) => {
  const cookie = generateCookie(PASS_COOKIE, secrets.seal(grant.tokenHash), {
    path: '/api/realtime/stream',
    httpOnly: true,
    sameSite: 'Strict',
  });
  return Response.json({ ok: true }, { headers: { 'set-cookie': cookie, 'cache-control': 'no-store' } });
});

const openStream = servePublic('GET /realtime/stream', (context) => {
  const pass = passOf(context, context.request);
  const { tenantId } =
    liveSession(context, pass) ?? refuse(401, 'unauthorized', ['Sign in to continue.', 'Ingia ili kuendelea.']);
  // Without `topics` in the query every event of the company is sent; `topics=invoice,stock` lets
  // through those two alone.
  const topics = context.query.topics?.split(',');

  return eventStream((writer) =>
    context.events.subscribe(tenantId, (event) => {
      if (!liveSession(context, pass)) writer.end();
      else if (!topics || topics.includes(topicOf(event))) writer.send(event, { id: event.id });
    }),
  );
});

export const realtimeArea = defineArea({
  modules: 'any-member',
  routes: [issuePass, openStream],
});
