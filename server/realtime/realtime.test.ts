/*
 * Checks through the real routes that a stream carries one company's events on the chosen topic,
 * and that its pass stops working with the session.
 */
import { expect, it } from 'vitest';
import { revokeToken } from '../platform/company/tokens.ts';
import { announce } from '../platform/live-events.ts';
import { testCompany, testVisitor } from '../platform/testing/test-company.ts';

it('streams the chosen topics of one company, for as long as the session behind the pass lasts', async () => {
  const [own, other, visitor] = await Promise.all([testCompany(), testCompany(), testVisitor()]);
  // Only the `name=value` part is kept, as a browser would send it back.
  const pass = (await own.api.send('GET', '/api/realtime/pass')).headers.get('set-cookie')?.split(';')[0] ?? '';
  const open = (cookie: string) => visitor.withHeaders({ cookie }).send('GET', '/api/realtime/stream?topics=invoice');
  const stream = await open(pass);

  announce(other.context, 'invoice', 'foreign');
  announce(own.context, 'stock', 'moved');
  announce(own.context, 'invoice', 'paid');
  revokeToken(own.context, own.context.grant);
  announce(own.context, 'invoice', 'late');

  // 'foreign' fails on its company and 'moved' on its topic. 'late' finds the session gone, which
  // ends the stream and lets `text()` resolve.
  expect((await stream.text()).match(/events\.[\w.]+/g)).toEqual(['events.invoice.paid']);
  for (const cookie of ['', 'vexla-stream-pass=forged', pass]) expect((await open(cookie)).status).toBe(401);
});
