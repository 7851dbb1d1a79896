/*
 * Checks how the desktop application takes up a new web bundle while it runs and after a restart.
 * `publishNewEdition` copies the built site, adds a marker file and publishes the result to the
 * data folder; whether that marker can be fetched tells which edition is being served. Both tests
 * go through `startAndListen` first, so the publication meets an application that is already
 * connected to the feed.
 */
import { cpSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { publishBundle } from '#desktop/web-bundle/publish-bundle.ts';
import { expect, WEB_DIR } from '#e2e/harness/test.ts';
import { type Computer, test } from './host/desktop-test.ts';

const VERSION = '1.0.1-ota.20261221T1805.abc+1.0.0';

function publishNewEdition({ folder, dataDir }: Computer): void {
  const edition = folder('edition');
  cpSync(WEB_DIR, edition, { recursive: true });
  writeFileSync(path.join(edition, 'edition.txt'), 'new');
  publishBundle(edition, dataDir, VERSION);
}

async function startAndListen(computer: Computer) {
  const application = await computer.start();
  await application.page.getByLabel('Email or phone number').fill('half typed');
  // Publishing before the first check is over could let that check find the bundle, and the
  // announcement over the open stream would go untested.
  await expect.poll(() => computer.feed).toMatchObject({ streams: 1, checks: 1 });
  return application;
}

const stateOf = ({ system }: Computer) =>
  JSON.parse(readFileSync(path.join(system.paths.userData, 'web-ota/state.json'), 'utf8'));

const servesNewEdition = async ({ system }: Computer) => (await fetch(`${system.appOrigin}/edition.txt`)).ok;

test('a published bundle is offered without a reload, and is active and confirmed after a restart', async ({
  computer,
}) => {
  const { page, run } = await startAndListen(computer);
  publishNewEdition(computer);

  await expect(page.getByText('An update is ready.')).toBeVisible({ timeout: 60_000 });
  await expect(page.getByLabel('Email or phone number')).toHaveValue('half typed');
  expect(await servesNewEdition(computer)).toBe(false);

  // A page that opens after the announcement makes the offer too.
  await page.reload();
  await page.getByRole('button', { name: 'Restart now' }).click();
  await expect.poll(() => run.askedToRestart).toBe(true);

  const restarted = await computer.start();
  await expect(restarted.page.getByLabel('Email or phone number')).toBeVisible();
  expect(await servesNewEdition(computer)).toBe(true);
  expect(stateOf(computer)).toMatchObject({ active: { version: VERSION, confirmed: true }, pending: null });
});

test('a bundle with a wrong digest changes nothing', async ({ computer, shellLog }) => {
  const { page } = await startAndListen(computer);
  const stateBefore = stateOf(computer);
  // It has the length of a SHA-256 digest in hex, so the bundle is turned down for its content and
  // not for a malformed offer.
  computer.feed.offerChanges = { fileSha256: '0'.repeat(64) };
  publishNewEdition(computer);

  await expect.poll(() => shellLog.join('\n')).toContain('push check failed (checksum mismatch');
  await expect(page.getByText('An update is ready.')).toBeHidden();
  // A restart is when a waiting bundle would become active, so only now is it certain that nothing
  // was left behind.
  await computer.start();
  expect(await servesNewEdition(computer)).toBe(false);
  expect(stateOf(computer)).toEqual(stateBefore);
});
