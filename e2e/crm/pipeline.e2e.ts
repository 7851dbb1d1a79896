/*
 * Follows leads through the CRM: adding and converting them, writing to them, and finding the
 * outcome in the list, the funnel and the mail history. Leads are laid down through the API or
 * typed into the add dialog, and a change made in a dialog is then looked for on the page behind
 * it or on another page. The last test writes an activity straight into the server's store, which
 * it imports.
 */
import { press, rowAction, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { activities, NO_LEAD } from '#server/crm/pipeline-routes.ts';

test('a lead is added, converted, priced and moved, and the dashboard follows', async ({ page, company }) => {
  const leads = ['lead', 'qualified', 'won', 'lost'].map((status) => ({ fullName: `Mtu ${status}`, status }));
  await company.api.post('/api/crm/leads/import', { leads });
  await page.goto('/crm/?tab=contacts&action=add-lead');
  await press(topDialog(page), 'Lead');
  await page.getByLabel('Full name').fill('Buyer');
  await press(topDialog(page), 'Add lead');
  await expect(topDialog(page)).toContainText('Name, company and phone are required for a lead.');
  await topDialog(page).getByLabel('Company').fill('Kilimo Ltd');
  await topDialog(page).getByLabel('Phone').fill('0712345678');
  await press(topDialog(page), 'Add lead');

  await press(rowOf(page, 'Buyer'), 'Open');
  await press(topDialog(page), 'Convert to Opportunity');
  const card = page.locator('.stage-card', { hasText: 'Buyer – Kilimo Ltd' });
  await card.click();
  await press(topDialog(page), 'Edit');
  await topDialog(page).getByLabel('Amount').fill('2500000');
  await press(topDialog(page), 'Save');
  // Saving closes the edit dialog, which lies over the card's own. Waiting until one is left makes
  // topDialog find the lower one, which must be closed before the card can be dragged.
  await expect(page.getByRole('dialog')).toHaveCount(1);
  await press(topDialog(page), 'Close dialog');
  await card.dragTo(page.getByRole('region', { name: 'Proposal Sent' }));
  await expect(toastOf(page)).toHaveText('Moved to proposal');

  await page.goto('/crm/');
  // Four leads were imported and Buyer makes five. Buyer and Mtu lead count as new, 2 of 5 or 40%,
  // and the one won is 20%: moving the opportunity did not move the lead.
  await expect(page.locator('#crm-funnel')).toContainText(/New Lead2 · 40%.*Won1 · 20%/);
  await page.locator('#crm-monthly-chart svg rect[rx]').last().hover({ force: true });
  await expect(page.locator('#crm-monthly-chart .chart-tooltip')).toContainText('TSh 2,500,000');
});

test('a lead without an address is written to at a typed one, with an SMS copy, and moves on', async ({
  page,
  company,
}) => {
  await company.api.post('/api/crm/leads', { fullName: 'Buyer', phoneNumber: '0712345678' });
  await page.goto('/crm/?tab=contacts');
  await rowAction(rowOf(page, 'Buyer'), 'Send email');
  // Labels match by part and regardless of case, so a loose "To" would also find "Move the lead to
  // Qualified".
  await page.getByLabel('To', { exact: true }).fill('buyer@kilimo.test');
  await page.getByLabel('Subject').fill('Bei');
  await page.getByRole('textbox', { name: 'Message' }).fill('Karibu');
  await page.getByLabel('Also send as SMS').check();
  await page.getByLabel('Move the lead to Qualified').check();
  await press(topDialog(page), 'Send email');
  await expect(toastOf(page)).toHaveText('Sent 1 email · SMS copies: 1 sent, 0 failed');
  await expect(rowOf(page, 'Buyer')).toContainText('Qualified');
});

test('an e-mail keeps its link and colours, and shows on the lead from both pages', async ({ page, company }) => {
  await company.api.post('/api/crm/leads', { fullName: 'Buyer', emailAddress: 'buyer@kilimo.test' });
  await page.goto('/crm/?tab=contacts');
  await press(rowOf(page, 'Buyer'), 'Open');
  await choose(topDialog(page).getByLabel('Stage'), 'Qualified');
  await expect(rowOf(page, 'Buyer')).toContainText('Qualified');
  await press(topDialog(page), 'Send email');
  await page.getByLabel('Subject').fill('Bei');
  await page.getByRole('textbox', { name: 'Message' }).fill('Karibu');
  // The colours and the link are put on the selection, so the whole text is selected first.
  await page.keyboard.press('ControlOrMeta+a');
  for (const [column, colour] of [
    ['Text colour', '#e53935'],
    ['Background', '#fff9c4'],
  ] as const) {
    await press(page, column);
    await press(page.getByRole('group', { name: column }), colour);
  }
  await press(page, 'Link');
  await page.locator('.overlay-question').getByRole('textbox').fill('https://kilimo.test');
  await page.keyboard.press('Enter');
  await page.getByLabel('Move the lead to Proposal').check();

  // The wait starts before the click and is awaited after it; started later, it could miss the
  // request.
  const sending = page.waitForRequest('**/email/send-marketing');
  await press(topDialog(page), 'Send email');
  const { bodyHtml } = (await sending).postDataJSON();
  // The quote before color ties the match to the start of an attribute, so a background-color
  // cannot pass for the text colour.
  for (const kept of ['"color:#e53935', 'background-color:#fff9c4', 'href="https://kilimo.test"'])
    expect(bodyHtml).toContain(kept);
  await expect(rowOf(page, 'Buyer')).toContainText('Proposal');

  await page.goto('/messaging/?tab=email');
  await page.waitForFunction(() => 'VexlaLead360' in window);
  await page.getByText('buyer@kilimo.test').first().click();
  // An array also fixes the number of items, so the mail must be the one entry in the history.
  await expect(page.locator('#vx360History').getByRole('listitem')).toHaveText([/^Bei/]);
});

test('an activity that came under older names shows what it was changed to', async ({ page, company }) => {
  // The row is stored under the names type and description, without passing through the API. After
  // the edit the list must show the new values and not go on reading these.
  activities.insert(company.context, { leadId: NO_LEAD, type: 'call', description: 'Asked for cement' });
  await page.goto('/crm/?tab=activities');
  await rowAction(rowOf(page, 'Asked for cement'), 'Edit');
  await topDialog(page).getByLabel('Summary').fill('Asked for steel');
  await choose(topDialog(page).getByLabel('Type'), 'Meeting');
  await press(topDialog(page), 'Save');
  await expect(rowOf(page, 'Asked for steel')).toContainText('Meeting');
});
