/*
 * Serves a page from a second local origin that frames whatever path of the app it is asked for,
 * and checks what the browser shows inside. The portal must work there. Settings and Mail must
 * not: the browser refuses Settings while its headers are whole, and once the content security
 * policy is stripped, each page itself may show only a link out.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import { expect, test } from '#e2e/harness/test.ts';

test('another site can frame a portal, but neither Settings nor Mail, even without the header that forbids it', async ({
  page,
  company: _company,
  server,
  faults,
}) => {
  faults.allow(/frame-ancestors/);
  const site = createServer(({ url }, reply) => {
    reply.setHeader('content-type', 'text/html');
    reply.end(`<iframe src="${server.url}${url}" width="900" height="600"></iframe>`);
  });
  // Port 0 lets the system pick a free port, so the address can be read only after listening has
  // begun.
  await once(site.listen(0, '127.0.0.1'), 'listening');
  const address = site.address();
  const framing = (path: string) => `http://localhost:${typeof address === 'object' && address?.port}${path}`;
  const frame = page.frameLocator('iframe');

  await page.goto(framing('/microfinance/portal/?embed=1'));
  await expect(frame.getByRole('button', { name: 'Sign In' })).toBeVisible();
  await page.goto(framing('/settings/'));
  expect(page.frames()[1]?.url()).toContain('chrome-error');

  for (const path of ['/settings/', '/mail/']) {
    await page.route(`${server.url}${path}`, async (route) => {
      const response = await route.fetch();
      const { 'content-security-policy': _policy, ...headers } = response.headers();
      await route.fulfill({ response, headers });
    });
    await page.goto(framing(path));
    await expect(frame.getByRole('link', { name: 'Open Vexla' })).toHaveAttribute('href', `${server.url}${path}`);
    await expect(frame.getByRole('button')).toHaveCount(0);
    // Needs a painted page, which visibility alone does not tell.
    await frame.getByRole('link').click({ trial: true });
  }
  site.close();
});
