/*
 * Checks the published pages and the QR route through real requests, with a visitor who has no
 * token.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { HOUR_MS } from '#contract/durations.ts';
import { testCompany, testVisitor } from '#server/platform/testing/test-company.ts';

test('a published document opens without a token, runs no script, and expires', async () => {
  const [{ api }, visitor] = [await testCompany(), await testVisitor()];
  const { downloadUrl } = await api.post<{ downloadUrl: string }>('/api/messaging/document-html', {
    fileName: 'a.html',
    html: '<p>Hati</p>',
  });

  const page = await visitor.send('GET', `/api${downloadUrl}`);
  expect(await page.text()).toBe('<p>Hati</p>');
  // The policy must begin with sandbox, and the lookahead fails if allow-scripts or
  // allow-same-origin follows anywhere.
  expect(page.headers.get('content-security-policy')).toMatch(/^sandbox(?!.*allow-(?:scripts|same-origin))/);

  // Registered before the clock moves, so real time returns even when the last expectation fails.
  onTestFinished(() => void vi.useRealTimers());
  // Two hours is past the one-hour lifetime of a page.
  vi.setSystemTime(Date.now() + 2 * HOUR_MS);
  expect((await visitor.send('GET', `/api${downloadUrl}`)).status).toBe(404);
});

test.each([
  ['INVOICE', 200],
  ['', 400],
  ['x'.repeat(3000), 400],
])('a QR code is drawn only for a text that fits one (%#)', async (payload, status) => {
  const visitor = await testVisitor();
  expect((await visitor.send('GET', `/api/messaging/document-qr?payload=${payload}`)).status).toBe(status);
});
