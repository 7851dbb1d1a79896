/*
 * The tests take a law firm's case from intake to invoice, trust money, hearings, documents and a
 * confidentiality wall. `mrishoCase` creates a client and a case through the API and returns links
 * to the tabs of the case file. That file is itself a dialog and its forms open on top of it, so
 * `record` waits for two dialogs and `saved` for one. Results are read from the page, and where a
 * message or a draft matters, from the server's stores as well.
 */
import type { Page } from '@playwright/test';
import type { Customer } from '#contract/accounting/party.ts';
import type { FirmClient } from '#contract/attorneys/firm.ts';
import type { Matter } from '#contract/attorneys/matter.ts';
import { addDays, addMonths, instantOf, startOfMonth, today } from '#contract/calendar-day.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { agree, openTab, press, rowAction, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose, fileOf } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { hireWithLogin } from '#server/hr-payroll/testing/staff.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';

const AT = '/api/attorneys';
/**
 * Turns the year-month-day text around into day/month/year, the form in which the date fields are
 * typed.
 */
const typedDay = (daysAhead: number) => addDays(today(), daysAhead).split('-').toReversed().join('/');

async function mrishoCase({ api }: SignedIn) {
  const client = { displayName: 'Asha Mrisho', clientKind: 'person', phone: '0754000111', email: 'asha@example.com' };
  const { clientId } = await api.post<FirmClient>(`${AT}/clients`, client);
  const { matterId } = await api.post<Matter>(`${AT}/matters`, { title: 'Mrisho v Bahari', clientId });
  return {
    matterId,
    file: `${AT}/matters/${matterId}`,
    link: (tab: string) => `/attorneys/?tab=matter&id=${matterId}&section=${tab}`,
  };
}

const caseFile = (page: Page) => page.locator('#attMatterFileWs');

/** Opens a form of the case file by its button, fills its fields by label and saves it. */
async function record(page: Page, button: string, typed: Record<string, string>, more?: () => Promise<unknown>) {
  await caseFile(page).getByRole('button', { name: button, exact: true }).first().click();
  // The case file counts as the first dialog. Waiting for the second keeps `topDialog` from
  // filling fields in the wrong one.
  await expect(page.getByRole('dialog')).toHaveCount(2);
  for (const [label, text] of Object.entries(typed)) await topDialog(page).getByLabel(label).fill(text);
  // Runs after the text fields and before saving, for what `fill` cannot do: ticking a box,
  // choosing from a list or attaching a file.
  await more?.();
  await topDialog(page).locator('button[type=submit]').click();
}

/**
 * The form has closed and only the case file is left. A refused form stays open, so this fails for
 * it.
 */
const saved = (page: Page) => expect(page.getByRole('dialog')).toHaveCount(1);

test('intake blocks an opposing party, reviews a similar name, and keeps no clearance', async ({ page, company }) => {
  const { file } = await mrishoCase(company);
  // Makes Bahari Ltd an opposing party on record, which is what the names screened below are
  // compared with.
  await company.api.post(`${file}/parties`, { partyName: 'Bahari Ltd', role: 'defendant' });
  await page.goto('/attorneys/?tab=matters&action=new-matter');
  const form = page.getByRole('dialog', { name: 'New case' });

  async function screen(name: string, verdict: string) {
    await form.getByLabel('Name to screen').fill(name);
    await press(form, 'Run conflict check');
    await expect(form).toContainText(verdict);
  }

  await form.getByLabel('Case title').fill('Lease advice');
  await screen('Bahari Ltd', 'Conflict blocked');
  await press(form, 'Open case');
  // The verdict stands twice: once from the check and once as the reason why the case was not
  // opened.
  await expect(form.getByText('Conflict blocked')).toHaveCount(2);
  await screen('Kilimo Ltd', 'Clear — safe to open the case.');
  // A new check clears both, so an old refusal does not stay beside a new verdict.
  await expect(form.getByText('Conflict blocked')).toHaveCount(0);
  // The clearance was given to another name, so it disappears as soon as the name is changed.
  await form.getByLabel('Name to screen').fill('Bahari');
  await expect(form).not.toContainText('Clear — safe');
  // Similar to the party on record but not the same, so the case can be opened and is marked for
  // review.
  await screen('Bahari Holdings', 'Potential conflict');
  await press(form, 'Open case');
  await expect(caseFile(page)).toContainText('Conflict review');

  await page.goBack();
  await expect(caseFile(page)).toBeHidden();
  await page.getByRole('main').getByRole('button', { name: 'New case' }).click();
  await form.getByLabel('Case title').fill('Another');
  await press(form, 'Open case');
  // The second case was opened without a check of its own, and must not inherit the result of the
  // first.
  await expect(page.getByText('No conflict check linked.')).toBeVisible();
});

test('an invoice that reaches nobody is not called sent', async ({ page, company: { api } }) => {
  // The phone number is one digit short and there is no email address, so no way to reach the
  // client remains.
  const client = { displayName: 'Asha Mrisho', clientKind: 'person', phone: '075400011' };
  const { clientId } = await api.post<FirmClient>(`${AT}/clients`, client);
  const { matterId } = await api.post<Matter>(`${AT}/matters`, { title: 'Lease', clientId });
  const expense = { matterId, description: 'Stamp duty', amountTzs: 90_000, billable: true };
  await api.post(`${AT}/expenses`, { ...expense, incurredAt: instantOf(`${today()}T09:00`) });
  await api.post(`${AT}/matters/${matterId}/invoices/draft`, {});
  await page.goto(`/attorneys/?tab=matter&id=${matterId}&section=finance`);
  await rowAction(rowOf(page, '90,000'), 'Send');
  await expect(toastOf(page).last()).toContainText('reached nobody: The phone number is not valid');
});

test('time and an expense are invoiced, sent and paid from trust', async ({ page, company }) => {
  const { link } = await mrishoCase(company);
  await page.goto(link('time'));
  await record(page, 'Add time', { When: typedDay(0), Narrative: 'Drafted the plaint', Minutes: '90' }, () =>
    page.getByRole('checkbox', { name: 'Billable' }).check(),
  );
  await saved(page);
  await openTab(page, 'Finance');
  await record(page, 'Add expense', { When: typedDay(0), Description: 'Court fee', Amount: '40000' });
  await saved(page);

  await press(caseFile(page), 'Draft invoice');
  // The 90 minutes and the 40,000 court fee on one invoice: 305,500 in all, of which 265,500 is
  // for the time.
  const invoice = rowOf(page, '305,500');
  await expect(invoice).toContainText('Draft');
  await press(caseFile(page), 'Draft invoice');
  // What is already on a draft is not billed again, so a second draft finds nothing.
  await expect(toastOf(page).last()).toContainText('No billable time or expenses');
  // The client's brother pays.
  const { api, context } = company;
  const payer = { displayName: 'Juma Mrisho', phone: '0765000777' };
  const { customerId } = await api.post<Customer>('/api/accounting/customers', payer);
  const [draft] = documents.list(context);
  // The phone and email on the invoice itself are left empty, so the number has to come from the
  // payer's customer record.
  const madeOut = { customerId, customerName: payer.displayName, customerPhone: '', customerEmail: '' };
  await api.put(`/api/accounting/invoices/${draft?.invoiceId}`, madeOut);
  await rowAction(invoice, 'Send');
  await expect(invoice).toContainText('Sent');
  // The payer's 0765000777 in international form, with 255 in place of the leading zero. The
  // client's own number would end in 0111.
  await expect.poll(() => context.outbox.messages().at(-1)?.to).toBe('255765000777');

  const trust = (kind: string, Amount: string) =>
    record(page, 'Trust movement', { Amount }, () => choose(topDialog(page).getByLabel('Type'), kind));
  await trust('Deposit', '500000');
  await expect(rowOf(page, 'Trust deposit')).toBeVisible();
  await trust('Apply to invoice', '100000');
  await expect(invoice).toContainText('Part paid');
  // Sending again must not set a partly paid invoice back to Sent.
  await rowAction(invoice, 'Send');
  await expect(toastOf(page).last()).toContainText('Invoice sent');
  await expect(invoice).toContainText('Part paid');
  // The deposit of 500,000 less the 100,000 applied leaves 400,000, so this refund asks for one
  // shilling too many.
  await trust('Refund', '400001');
  await expect(topDialog(page)).toContainText('holds only TSh 400,000');
});

test('an adjourned proceeding hands over its reminders, and its next date stands once in every calendar', async ({
  page,
  company,
  signInAs,
}) => {
  const { file, link } = await mrishoCase(company);
  const { login } = await hireWithLogin(company, { fullName: 'Neema Advocate' });
  await company.api.post(`${file}/assignments`, { userId: login.member.userId, role: 'lead' });
  await page.goto(link('hearings'));
  await record(page, 'Schedule proceeding', { 'Scheduled at': typedDay(10) });
  const log = page.getByRole('region', { name: 'Client reminders' });
  // One proceeding plans two reminders; the counts below are measured against this pair.
  await expect(log.getByText('Planned', { exact: true })).toHaveCount(2);

  await rowAction(rowOf(page, 'Mention'), 'Update');
  const form = page.getByRole('dialog', { name: 'Update proceeding' });
  await choose(form.getByLabel('Status'), 'Adjourned');
  await form.getByLabel('Next date').fill(typedDay(30));
  await press(form, 'Save');
  await expect(toastOf(page).last()).toContainText('Saved. The next date is now its own proceeding.');
  // The counts after the reload come from stored data: the two old reminders are cancelled and two
  // new ones planned for the next date.
  await page.reload();
  await expect(log.getByText('Cancelled')).toHaveCount(2);
  await expect(log.getByText('Planned', { exact: true })).toHaveCount(2);

  const nextDate = addDays(today(), 30);
  // Pages forward from the current month until the month of the next date. Thirty days ahead can
  // mean no press, one, or two when February is skipped, so the number is worked out and not
  // fixed.
  async function expectOnceInCalendar() {
    const day = page.locator(`[data-day="${nextDate}"]`);
    for (let month = startOfMonth(today()); month < startOfMonth(nextDate); month = addMonths(month, 1))
      await press(page, 'Next month');
    // Exactly one entry: the adjourned proceeding's next date and the new proceeding on that day
    // must not both be drawn.
    await expect(day.getByText('Mrisho v Bahari')).toHaveCount(1);
  }
  await page.goto('/attorneys/?tab=calendar');
  await expectOnceInCalendar();
  await page.goto('/hr-payroll/?tab=leave');
  await openTab(page, 'Calendar');
  await expectOnceInCalendar();

  await signInAs(login);
  await page.goto('/employee-portal/');
  await openTab(page, 'Legal work');
  const upcoming = page.getByRole('list', { name: 'Upcoming hearings' }).getByRole('listitem');
  // Only the new proceeding is upcoming for the assigned advocate; the adjourned one is no longer
  // listed.
  await expect(upcoming).toHaveCount(1);
  await expect(upcoming).toContainText(formatCalendarDate(nextDate));
});

test('the other tabs keep what their forms are given', async ({ page, company }) => {
  const { link } = await mrishoCase(company);
  const file = caseFile(page);
  await page.goto(link('overview'));
  await press(file, 'Add steps');
  // The repeated line is deliberate: each line becomes its own step, four in all. Ticking the
  // first and third gives 2 of 4, or 50%; with the duplicates merged the share would differ.
  await file.getByRole('textbox', { name: 'Progress steps' }).fill('Sign\nSign\nFile\nServe');
  await press(file, 'Save');
  for (const step of [0, 2]) await file.getByRole('checkbox').nth(step).check();
  await expect(file).toContainText('50%');
  await record(page, 'Edit case', { 'Case title': 'Mrisho v Bahari Ltd', Status: 'Awaiting  file' });
  await expect(file.getByText('Awaiting file')).toBeVisible();

  await openTab(page, 'Litigation');
  // An empty form is refused and stays open, so it has to be cancelled before the next one can be
  // used.
  await record(page, 'Add litigation', {});
  await expect(topDialog(page)).toContainText('Fill in at least one detail.');
  await press(topDialog(page), 'Cancel');
  await saved(page);

  // Each row names a tab, the button of its form, what is typed, and a text that appears only when
  // the entry was kept.
  const entries: [tab: string, button: string, typed: Record<string, string>, shown: string][] = [
    ['Parties', 'Link party', { Party: 'Omari Chande', Role: 'Guarantor' }, 'Guarantor'],
    ['Litigation', 'Add litigation', { 'Case number': 'Civil Case 41' }, 'Edit litigation'],
    ['Compliance', 'Add compliance', { 'Next renewal': typedDay(20) }, 'Remind client now'],
    ['Filings', 'Record filing', { Title: 'Reply', Due: typedDay(9) }, 'To file'],
    ['Activity', 'Log activity', { 'What was done': 'Met the client' }, 'Internal'],
  ];
  for (const [tab, button, typed, shown] of entries) {
    await openTab(page, tab);
    await record(page, button, typed);
    await saved(page);
    await expect(file).toContainText(shown);
  }

  await rowOf(page, 'Met the client').click();
  await press(page, 'Publish to client');
  await agree(page);
  await page.getByPlaceholder('Reply to the client…').fill('See you on Monday');
  await page.keyboard.press('Enter');
  await expect(topDialog(page).getByRole('log')).toContainText('See you on Monday');
  await page.keyboard.press('Escape');

  await openTab(page, 'Documents');
  // There is no text to fill in, so the file is attached in the step before saving.
  await record(page, 'Add document', {}, () =>
    topDialog(page).locator('input[type=file]').setInputFiles(fileOf('plaint.txt', 'Plaint')),
  );
  await expect(file).toContainText('plaint.txt');
  await openTab(page, 'Portal');
  await press(file, 'Send invite');
  await expect(toastOf(page).last()).toContainText('Progress link sent');
  await openTab(page, 'Timeline');
  // One entry for each of the two steps ticked at the start.
  await expect(file.getByText('Step done')).toHaveCount(2);
});

test('a partner behind the wall finds no case, and can do nothing with its invoice', async ({
  page,
  company,
  signInAs,
}) => {
  const { matterId, file, link } = await mrishoCase(company);
  const cost = { matterId, description: 'Court fee', amountTzs: 40_000, billable: true };
  await company.api.post(`${AT}/expenses`, { ...cost, incurredAt: instantOf(`${today()}T09:00`) });
  // The case, its cost and the invoice exist before the wall is raised, so the partner would
  // otherwise be able to find them all.
  await company.api.post(`${file}/invoices/draft`, {});
  const partner = company.addMember({ roles: ['attorneys_partner'] });
  await company.api.post(`${file}/ethical-walls`, { userId: partner.member.userId, reason: 'Acted for Bahari' });
  await signInAs(partner);
  await page.goto(link('finance'));
  // The direct link gives the same answer as a case that does not exist, and Escape leads back to
  // the list.
  await expect(caseFile(page)).toContainText('Case not found.');
  await page.keyboard.press('Escape');
  await expect(page).toHaveURL(/\?tab=matters$/);
  await expect(page.getByText('No cases yet.')).toBeVisible();

  await page.goto('/accounting/?tab=invoices');
  const invoice = rowOf(page, 'Confidential case');
  // In accounting the amount stays visible, while the case is shown only as confidential and the
  // row offers no actions.
  await expect(invoice).toContainText('40,000');
  await expect(invoice.getByRole('button')).toHaveCount(0);
  await invoice.click();
  await expect(topDialog(page)).toContainText('Confidential case');
  await expect(topDialog(page).getByRole('button')).toHaveCount(1);
});
