/*
 * Times typing in two places of the mail page: the search over 2,000 letters, and a long reply
 * with large files. The letters of the search exist only in the browser's routes, while the one
 * replied to is delivered to a hosted mailbox. Both tests slow the processor only after the page
 * is ready.
 */
import { SEEN } from '#contract/mail/letter.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { letterRows, openMail, press } from '#e2e/mail/mail-page.ts';
import { hostedCompany } from '#server/mail/testing/hosted-company.ts';
import { deliverLetter } from '#server/outside/hosting/letters.ts';
import { slowProcessor, timeTyping } from './measure.ts';

/**
 * Newest first, in conversations of three: letter 0 refers to 1, letter 1 to 2, and letter 2
 * starts the conversation without a Re. All three share the subject Order 0. Every ninth letter is
 * unread.
 */
const messages = Array.from({ length: 2000 }, (_, index) => ({
  uid: 2000 - index,
  from: `Supplier ${index % 97} <orders@supplier${index % 97}.test>`,
  subject: `${index % 3 === 2 ? '' : 'Re: '}Order ${Math.floor(index / 3)}`,
  messageId: `<${index}@supplier.test>`,
  references: index % 3 === 2 ? [] : [`<${index + 1}@supplier.test>`],
  preview: 'Please confirm the delivery day for this order.',
  date: new Date(Date.now() - index * 3_600_000).toISOString(),
  flags: index % 9 === 0 ? [] : [SEEN],
}));

test('searching 2,000 loaded letters', async ({ page, company }) => {
  const { info, tokenOf } = hostedCompany(company.context);
  await page.route('**/api/mail/messenger/messages?*', (route) => route.fulfill({ json: { messages, total: 2000 } }));
  // The server has none of these letters, and would have the page load them again and again.
  await page.route('**/api/mail/messenger/stream?*', (route) => route.abort());
  // Must agree with the total given with the messages.
  await page.route('**/api/mail/messenger/snapshot?*', (route) => route.fulfill({ json: { exists: 2000 } }));
  await openMail(page, tokenOf(info));
  await expect(letterRows(page).first()).toBeVisible();
  await page.getByLabel('Search in mail').focus();
  await slowProcessor(page);
  await timeTyping(page, 'a search keystroke', 'order 42');
});

test('typing a reply that quotes 200 kB and holds 20 MB of files', async ({ page, company }) => {
  const { info, tokenOf } = hostedCompany(company.context);
  const line = '<p style="margin:4px">Roofing sheets, <b>640 pieces</b>, to be delivered to the site on Monday.</p>';
  // The line has 99 characters, so 2,050 of them make about 203 kB.
  deliverLetter(company.context, info, { from: 'a@supplier.test', subject: 'Order', bodyHtml: line.repeat(2050) });
  await openMail(page, tokenOf(info));
  await letterRows(page).locator('.mail-opener').click();
  await press(page, 'Reply');
  const scan = { name: 'Scan.pdf', mimeType: 'application/pdf', buffer: Buffer.alloc(10 * 1024 * 1024) };
  await page.locator('#cFiles').setInputFiles([scan, scan]);
  // Both files must be listed before typing starts, or adding them would be timed too.
  await expect(page.getByText(scan.name)).toHaveCount(2);
  await page.locator('#cBody').focus();
  await slowProcessor(page);
  // These are exactly 20 keys, enough for one round. A shorter text would start again, which
  // empties the whole field in focus.
  await timeTyping(page, 'a keystroke in a reply', 'We confirm the order');
});
