/*
 * Registers one test for each built section that declares reads. The test holds back every script
 * of the page, waits until at least as many early requests are listed as the section declares,
 * then lets the scripts run and expects the list to empty.
 */
import { expect, test, WEB_DIR } from '#e2e/harness/test.ts';
import { builtSections } from '#tooling/build/built-sections.ts';

for (const { address, reads } of builtSections(WEB_DIR).filter((section) => section.reads.length > 0)) {
  test(`${address} asks for its data before its code has come, and uses those replies`, async ({
    page,
    demo: _demo,
  }) => {
    const { promise: codeMayCome, resolve: letCodeCome } = Promise.withResolvers<void>();
    await page.route('**/assets/*.js', (route) => codeMayCome.then(() => route.continue()));
    // Waiting for the load event would hang, since the scripts are held until letCodeCome is
    // called.
    await page.goto(address, { waitUntil: 'commit' });
    await expect
      .poll(() => page.evaluate(() => globalThis.__vexlaEarlyReads?.size))
      .toBeGreaterThanOrEqual(reads.length);

    // A write drops the replies that are left. Here they stay, or nothing would tell that no screen takes them.
    await page.evaluate(() => Object.assign(globalThis.__vexlaEarlyReads!, { clear() {} }));
    letCodeCome();
    const unused = () => page.evaluate(() => [...(globalThis.__vexlaEarlyReads?.keys() ?? [])]);
    await expect.poll(unused, { message: 'firstReads that the section does not make', timeout: 10_000 }).toEqual([]);
  });
}
