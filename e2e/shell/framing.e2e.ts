/*
 * Answers for a made-up host with a page that frames Settings and Mail, strips the content
 * security policy from the framed pages, and expects each frame to hold only the sentence that
 * offers a window of its own.
 */
import { expect, test } from '#e2e/harness/test.ts';

test('in a frame of another site, staff pages and Mail show nothing but a way out', async ({ page, server }) => {
  await page.route('**/*', async (route) => {
    const { hostname } = new URL(route.request().url());
    if (hostname === 'other.test') {
      const frames = ['/settings/', '/mail/'].map((path) => `<iframe src="${server.url}${path}"></iframe>`).join('');
      return route.fulfill({ contentType: 'text/html', body: frames });
    }
    // Scripts, styles and data pass untouched; only the framed documents need their headers
    // changed.
    if (!route.request().isNavigationRequest()) return route.continue();
    // A server that forbids nothing.
    const response = await route.fetch();
    const { 'content-security-policy': _policy, ...headers } = response.headers();
    return route.fulfill({ response, headers });
  });
  await page.goto('http://other.test/');
  for (const frame of [0, 1]) {
    const body = page.frameLocator('iframe').nth(frame).locator('body');
    await expect(body).toHaveText('Open this page in a window of its own');
  }
});
