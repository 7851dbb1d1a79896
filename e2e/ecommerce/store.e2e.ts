/*
 * Takes an online shop through its life from both sides: the owner's screens under /ecommerce/ and
 * the shop page a visitor sees in a pop-up. The first test is one long chain, in which the
 * product, shipping zone and coupon made early on decide the order's total, and the order feeds
 * the coupon count, the review and the order list. The others cover themes, AI texts and
 * customers. Where the screen alone would not prove a result, the server's records are read
 * directly.
 */
import { randomUUID } from 'node:crypto';
import type { Page } from '@playwright/test';
import {
  agree,
  openTab,
  popupOf,
  press,
  rowAction,
  rowOf,
  screenAction,
  toastOf,
  topDialog,
} from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { payDocument } from '#server/accounting/documents/payments.ts';
import { products, shippingZones } from '#server/ecommerce/store-records.ts';
import { addRice, openRiceStore } from '#server/ecommerce/testing/rice-store.ts';
import { paintPng } from '#server/outside/plain-picture.ts';

const open = (page: Page, tab: string) => page.goto(`/ecommerce/?tab=${tab}`);

/**
 * Types into whatever has the focus, so the question must be on screen first. An empty text leaves
 * the suggested answer as it is and accepts it with Enter.
 */
async function answer(page: Page, text: string) {
  await page.keyboard.insertText(text);
  await page.keyboard.press('Enter');
}

/**
 * Fills the fields that the order and review forms share and returns the form, so the caller can
 * add its own field. Both are sent under the same name and phone number.
 */
async function visitorForm(shop: Page, name: string) {
  const form = shop.getByRole('form', { name });
  await form.getByLabel('Name').fill('Asha Juma');
  await form.getByLabel('Phone').fill('0712 345 678');
  return form;
}

test('a store is named, stocked and published, and takes an order', async ({ page, company }) => {
  await addRice(company);
  await open(page, 'setup');
  await page.getByLabel('Store name').fill('Duka la Mama');
  // A full address with capitals and a closing slash is typed to see it understood as a root
  // domain. The web address below still follows the store name.
  await page.getByLabel('Custom domain').fill('https://Duka.co.tz/');
  await expect(page.locator('#storeCustomDomainDnsBox')).toContainText('For a root/apex domain');
  await expect(page.getByLabel('Web address')).toHaveValue('duka-la-mama');
  await page.getByLabel('Custom domain').fill('wrong.duka.test');
  await press(page, 'Check DNS');
  await expect(page.getByText('points at another server')).toBeVisible();
  await page.getByLabel('Custom domain').fill('');
  // A random web address keeps this store from clashing with one left by another run.
  await page.getByLabel('Web address').fill(randomUUID());
  await press(page, 'Save Changes');
  await expect(toastOf(page)).toContainText('Store settings saved!');

  await open(page, 'products');
  await page.getByRole('button', { name: 'From Inventory' }).first().click();
  await press(rowOf(page, "Mama's Rice"), 'Add');
  // No AI key is saved in this test, so no text is written for the product. It is added all the
  // same and can be ordered later.
  await expect(toastOf(page)).toContainText('for 0 of 1 product');

  await open(page, 'shipping');
  // The first round stops at the rate question and must leave nothing behind; the second accepts
  // the suggested TSh 5,000. A count of one zone proves that the cancelled round saved none.
  for (const isCancelled of [true, false]) {
    await screenAction(page, 'Add Shipping Zone');
    // The label alone can match more than the input, so the match is narrowed to the text box.
    await page.getByLabel('Shipping zone (e.g.').and(page.getByRole('textbox')).fill('Ilala');
    await page.keyboard.press('Enter');
    await expect(page.getByText('Shipping rate (TSh):')).toBeVisible();
    await (isCancelled ? press(page, 'Cancel') : answer(page, ''));
  }
  await expect(page.getByRole('region', { name: 'Ilala' })).toContainText('TSh 5,000');
  expect(shippingZones.count(company.context)).toBe(1);

  await page.goto('/ecommerce/?tab=coupons&action=ecCreateCoupon');
  // Typed with spaces and in small letters, the code is stored as TEN, and the visitor's "ten"
  // still finds it.
  await topDialog(page).getByLabel('Code').fill(' ten ');
  await topDialog(page).getByLabel('Value').fill('10');
  await topDialog(page).getByLabel('Maximum uses').fill('1');
  await press(topDialog(page), 'Save');
  await expect(toastOf(page)).toContainText('Coupon created: TEN');

  await open(page, 'dashboard');
  const draft = await popupOf(page, () => screenAction(page, 'Preview Store'));
  await expect(draft.getByText('Draft: this store takes no orders')).toBeVisible();
  // A draft can be looked at but has no form, so neither an order nor a review can be sent from
  // it.
  await expect(draft.getByRole('form')).toHaveCount(0);
  const shop = await popupOf(page, () => screenAction(page, 'Publish Store'));
  await shop.getByLabel("Quantity of Mama's Rice").fill('3');
  await (await visitorForm(shop, 'Your order')).getByLabel('Coupon').fill('ten');
  await press(shop, 'Place order');
  // The total fits three bags at TSh 20,000: 60,000 less 10 percent is 54,000, and 5,000 for
  // shipping makes 59,000.
  await expect(shop.getByRole('status')).toContainText('TSh 59,000');
  await (await visitorForm(shop, 'Write a review')).getByLabel('Title').fill('Tamu sana');
  await press(shop, 'Send review');
  await expect(shop.getByRole('status')).toContainText('Your review');

  // The invoice is paid in the server's records, not on a screen, with the full total of the
  // order. The order list must then show it as Paid.
  for (const invoice of documents.list(company.context)) payDocument(company.context, invoice, { paidAmount: 59_000 });
  await open(page, 'coupons');
  await expect(rowOf(page, 'TEN')).toContainText('1 / 1');
  await open(page, 'reviews');
  await rowAction(rowOf(page, '✓ Verified'), 'Approve');
  await expect(rowOf(page, '✓ Verified')).toContainText('Approved');
  // The shop page was loaded before the approval, so it needs a reload to show the review.
  await shop.reload();
  await expect(shop.getByText('Tamu sana')).toBeVisible();
  await open(page, 'orders');
  await expect(rowOf(page, 'Asha Juma')).toContainText('Paid');
  await rowOf(page, 'Asha Juma').getByRole('checkbox').check();
  await press(page.getByRole('group', { name: 'Selected rows' }), 'Delete');
  await agree(page);
  await expect(toastOf(page)).toContainText('Deleted 1 of 1');
});

test('a theme is previewed before visitors see it', async ({ page, company }) => {
  const { home } = await openRiceStore(company);
  // Fetches the shop's home page afresh at each call, as raw HTML, so it shows what is published
  // and not what the editor previews.
  const visitorsSee = async () => (await page.request.get(home)).text();
  await open(page, 'appearance');
  await page.getByRole('button', { name: /^Retail/u }).click();
  const editor = topDialog(page);
  await editor.getByLabel('Primary').clear();
  // Typing key by key takes the field through unfinished colours such as "#1a", which a single
  // fill would skip. In the preview #1a8a5c reads as rgb(26, 138, 92), since 1a, 8a and 5c are 26,
  // 138 and 92.
  await editor.getByLabel('Primary').pressSequentially('#1a8a5c');
  await expect(editor.getByLabel('Accent')).toHaveValue('#8120c5');
  await expect(editor.getByLabel('Secondary')).toHaveValue('#9d2593');
  await openTab(page, 'Live preview');
  await expect(page.frameLocator('#themeEditorLiveFrame').locator('.hero')).toHaveCSS(
    'background-color',
    'rgb(26, 138, 92)',
  );
  // Checked after the preview has changed colour; any earlier, the old page would prove nothing.
  expect(await visitorsSee()).not.toContain('#1a8a5c');
  await press(editor, 'Save Theme');
  await expect(toastOf(page)).toContainText('Theme saved and applied!');
  expect(await visitorsSee()).toContain('#1a8a5c');
});

test('the AI writes for a product, a page, the search engines and the look', async ({ page, company }) => {
  await openRiceStore(company);
  await open(page, 'pages');
  await screenAction(page, 'AI Page');
  const wish = page.getByLabel('Instructions (optional)');
  // Written once only. The first attempt fails for want of a key, and the reopened dialog must
  // still hold the instructions for the second.
  await wish.fill('Twenty years in Moshi');
  await press(page, 'Generate');
  await expect(toastOf(page)).toContainText('AI page generation failed');
  await company.api.put('/api/ai-provider-auth/api-key', { provider: 'openrouter', apiKey: randomUUID() });
  await screenAction(page, 'AI Page');
  await expect(wish).toHaveValue('Twenty years in Moshi');
  await press(page, 'Generate');
  await expect(rowOf(page, 'About Us')).toContainText('Draft');

  await open(page, 'products');
  await rowAction(rowOf(page, 'Rice'), 'Edit');
  // With words already in the field, the rewrite asks before it replaces them, and agree answers
  // that question.
  await page.getByLabel('Short description').fill('Our own words');
  await press(page, 'Rewrite with AI');
  await agree(page);
  await expect(page.getByLabel('Short description')).toHaveValue(/from our range/u);
  const buffer = Buffer.from(paintPng(4, 4, () => [200, 180, 90]));
  await page.locator('#prodImageDropZone input').setInputFiles({ name: 'rice.png', mimeType: 'image/png', buffer });
  await expect(toastOf(page)).toContainText('Image uploaded');
  await press(topDialog(page), 'Save');
  await expect(rowOf(page, 'Rice').locator('img')).toBeVisible();

  await open(page, 'appearance');
  await press(page, 'Generate Design');
  await press(page, 'Apply Design');
  await expect(toastOf(page)).toContainText('AI design applied and saved!');

  await open(page, 'setup');
  await press(page, 'AI Generate SEO');
  await expect(page.getByLabel('SEO title')).toHaveValue(/^Duka la Mama/u);
});

test('what the AI writes for a new product while its editor is open is not saved over', async ({ page, company }) => {
  await addRice(company);
  await company.api.put('/api/ai-provider-auth/api-key', { provider: 'openrouter', apiKey: randomUUID() });
  // A gate for the AI request that adding the product sends off. It stays shut until the editor is
  // open and a title is typed, so the answer arrives in the middle of the editing. Opened sooner,
  // the text could be there before the editor and the clash would not happen.
  const held = Promise.withResolvers<void>();
  await page.route('**/enrich', (route) => held.promise.then(() => route.continue()));
  await open(page, 'products');
  await page.getByRole('button', { name: 'From Inventory' }).first().click();
  await press(rowOf(page, "Mama's Rice"), 'Add');
  await press(topDialog(page), 'Close');
  await rowAction(rowOf(page, "Mama's Rice"), 'Edit');
  await page.getByLabel('SEO title').fill('Our own title');
  held.resolve();
  await expect(page.getByLabel('Short description')).toHaveValue(/from our Food range/u);
  await press(topDialog(page), 'Save');
  await expect(toastOf(page)).toContainText('Product saved');
  // Both must survive the save: the description the AI wrote meanwhile and the title typed by
  // hand.
  expect(products.list(company.context)).toMatchObject([
    { shortDescription: expect.stringContaining('from our Food range'), seoTitle: 'Our own title' },
  ]);
});

test('leads stand in for customers, and cannot be changed', async ({ page, company }) => {
  await company.api.post('/api/crm/leads', { fullName: 'Neema Lyimo', phoneNumber: '0754 111 222' });
  await open(page, 'customers');
  await expect(rowOf(page, 'Neema Lyimo')).toBeVisible();
  // A count of zero also holds for a row that is missing, so the row is first seen to be visible.
  await expect(rowOf(page, 'Neema Lyimo').locator('button, input')).toHaveCount(0);
});
