/*
 * Works through the inbox as its reader does: archiving, paging, reading, deleting, and touch
 * gestures on a phone. Letters are delivered on the server before the page opens, and their
 * number, flags and folders decide the counts that are expected. Lists show one row for a
 * conversation while the counts and requests deal in single letters, so the two differ throughout.
 * Some steps hold back a request or repeat an action to test what happens between a click and its
 * result.
 */
import { SEEN } from '#contract/mail/letter.ts';
import { hostedCompany } from '#server/mail/testing/hosted-company.ts';
import { deliverLetter } from '#server/outside/hosting/letters.ts';
import { expect, PHONE, test } from '../harness/test.ts';
import { letterRow, letterRows, openMail, press, railLink } from './mail-page.ts';

// Set for the whole file, though it is the phone test that sends touch events.
test.use({ hasTouch: true });

const from = 'Supplier Ltd <orders@supplier.test>';

test('archives a whole conversation, keeps the count after a reload, and pages without a gap', async ({
  page,
  company,
}) => {
  const { info, tokenOf } = hostedCompany(company.context);
  for (let at = 1; at <= 115; at++)
    deliverLetter(company.context, info, { from, subject: `Note ${at}`, flags: [SEEN] });
  // These five are unread and follow 115 read ones, so they get numbers 116 to 120, with Order 42
  // and its replies at 118, 119 and 120.
  for (const subject of ['Rent', 'Fuel', 'Order 42', 'Re: Order 42', 'Re: Order 42'])
    deliverLetter(company.context, info, { from, subject });
  await openMail(page, tokenOf(info));
  // The first page loads 50 letters. The three of Order 42 share a row, which leaves 48.
  await expect(letterRows(page)).toHaveCount(48);
  await expect(railLink(page, 'Inbox')).toHaveText('Inbox5');

  const sent = page.waitForRequest('**/messages/archive');
  await letterRow(page, 'Order 42').getByRole('checkbox').check();
  await page.getByRole('group', { name: 'Selection' }).getByRole('button', { name: 'Archive' }).click();
  expect((await sent).postDataJSON()).toEqual({ mailbox: info, folder: 'INBOX', uids: [118, 119, 120] });
  await expect(railLink(page, 'Inbox')).toHaveText('Inbox2');
  await page.reload();
  // 120 less the three archived is 117. The count beside Inbox drops from 5 to 2 for the same
  // reason and must survive the reload.
  await expect(page.getByText('Showing 50 of 117')).toBeVisible();
  await expect(railLink(page, 'Inbox')).toHaveText('Inbox2');

  // The second page brings the list to 100 and the last adds the 17 that remain. A gap or a repeat
  // after archiving would upset these totals.
  for (const loaded of [100, 117]) {
    await press(page, 'Load older mail');
    await expect(page.getByText(`Showing ${loaded} of 117`)).toBeVisible();
  }

  // Closing a letter from far down the list returns to its row.
  const oldest = page.getByText('Note 1', { exact: true });
  // One press of End may not reach the bottom, so it is repeated, with a short wait each time,
  // until the oldest letter shows.
  await expect(async () => {
    await page.keyboard.press('End');
    await expect(oldest).toBeInViewport({ timeout: 500 });
  }).toPass();
  await oldest.click();
  await press(page, 'Back');
  await expect(oldest).toBeInViewport();
});

test('reads a conversation, and applies a late reply to the folder it was sent for', async ({ page, company }) => {
  const { info, tokenOf } = hostedCompany(company.context);
  const bodyHtml = '<p>The quotation is attached.</p><div>On Monday, Asha wrote:</div><p>Please quote.</p>';
  deliverLetter(company.context, info, { from, subject: 'Rent' });
  deliverLetter(company.context, info, { from, subject: 'Prices', bodyText: 'Please quote.', flags: [SEEN] });
  deliverLetter(company.context, info, { from, subject: 'Re: Prices', bodyHtml });
  deliverLetter(company.context, info, { from, subject: 'Old letter', folder: 'Archive' });
  await openMail(page, tokenOf(info));

  await page.getByRole('button', { name: /Re: Prices/ }).click();
  const letter = page.frameLocator('#readFrame').locator('body');
  // The whole text is compared, so this passes only while the quoted part is hidden.
  await expect(letter).toHaveText('The quotation is attached.');
  // Rent and the reply were unread. Opening the reply leaves Rent.
  await expect(railLink(page, 'Inbox')).toHaveText('Inbox1');
  await press(page, 'Show quoted text');
  await expect(letter).toContainText('Please quote.');
  await page.goBack();

  // Holds the delete request until the test lets it go, so that its answer arrives when Archive is
  // already on screen.
  const held = Promise.withResolvers<void>();
  await page.route('**/messages/trash', (route) => held.promise.then(() => route.continue()));
  await letterRow(page, 'Rent').hover();
  await press(page, 'Delete');
  await railLink(page, 'Archive').click();
  await expect(letterRow(page, 'Old letter')).toBeVisible();
  held.resolve();
  await expect(page.getByText('Moved to the trash.')).toBeVisible();
  // The late answer concerns the inbox. It must lower that count to nothing without taking a row
  // from the folder now open.
  await expect(letterRow(page, 'Old letter')).toBeVisible();
  await expect(railLink(page, 'Inbox')).toHaveText('Inbox');

  // Home tells of the inbox while another of its folders is open.
  deliverLetter(company.context, info, { from, subject: 'Fuel' });
  await railLink(page, 'Home').click();
  await expect(page.getByRole('button', { name: /Fuel/ })).toBeVisible();
});

test('what is deleted in the trash is asked about first, with the whole conversation counted', async ({
  page,
  company,
}) => {
  const { info, tokenOf } = hostedCompany(company.context);
  for (const subject of ['Prices', 'Re: Prices'])
    deliverLetter(company.context, info, { from, subject, folder: 'Trash' });
  await openMail(page, tokenOf(info));
  await railLink(page, 'Trash').click();
  // Called first with Cancel and then with the real answer. The second call finds the same row and
  // the same count of 2, which proves that cancelling deleted nothing.
  const purge = async (answer: string) => {
    await letterRow(page, 'Prices').hover();
    await press(page, 'Delete for good');
    const question = page.getByRole('alertdialog');
    await expect(question).toContainText('Delete 2 messages for good?');
    await question.getByRole('button', { name: answer }).click();
  };
  await purge('Cancel');
  await purge('Delete for good');
  await expect(page.getByText('Deleted for good.')).toBeVisible();
  await expect(letterRows(page)).toHaveCount(0);
});

test('on a phone a swipe archives, a long press selects, and Back undoes one layer at a time', async ({
  page,
  company,
}) => {
  const { info, tokenOf } = hostedCompany(company.context);
  for (const subject of ['Rent', 'Fuel']) deliverLetter(company.context, info, { from, subject });
  await page.setViewportSize(PHONE);
  await openMail(page, tokenOf(info));
  // Sends one finger's touch at a fixed height, so just the sideways position varies.
  const touch = (subject: string, type: string, clientX: number) =>
    letterRow(page, subject).dispatchEvent(type, { touches: [{ identifier: 0, clientX, clientY: 200 }] });

  // The finger goes from 300 to 100, a 200-pixel swipe to the left.
  await touch('Rent', 'touchstart', 300);
  await touch('Rent', 'touchmove', 100);
  await touch('Rent', 'touchend', 100);
  await expect(letterRows(page)).toHaveCount(1);
  // No touchend follows, so the finger stays down and the long press can take effect.
  await touch('Fuel', 'touchstart', 100);
  await expect(letterRow(page, 'Fuel').getByRole('checkbox')).toBeChecked();

  await press(page, 'Home');
  await press(page, 'More');
  await expect(page.getByRole('dialog')).toBeVisible();
  await page.goBack();
  await expect(page.getByRole('dialog')).toBeHidden();
  await expect(page.getByRole('heading', { name: 'Home' })).toBeVisible();
  const hardwareBack = () => page.evaluate('__vexlaMailHardwareBack()');
  // The app's back function answers "consumed" when it had something to undo, here leaving Home
  // for the inbox, and "none" when nothing is left.
  expect(await hardwareBack()).toBe('consumed');
  await expect(letterRow(page, 'Fuel')).toBeVisible();
  expect(await hardwareBack()).toBe('none');
});
