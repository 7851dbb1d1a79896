/*
 * Tests projects through the API of a fresh company per test, from priced work and claims to
 * costs, plans and roles. A small helper creates a project and returns shortcuts bound to its id,
 * and the claims group adds a second helper that starts from an already certified claim.
 * Assertions read results back through the API or straight from the document store and ledger, so
 * they also catch effects on invoices and account balances. Amounts are chosen so that each
 * deduction can be told apart in the totals.
 */
import { describe, expect, it } from 'vitest';
import { heldMoney } from '#contract/accounting/held-money.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import type { BoqItem, Claim, Variation } from '#contract/teamwork/project-money.ts';
import {
  type CostEntry,
  type OutlinedTask,
  type Project,
  type ProjectFigures,
  UNTAGGED,
} from '#contract/teamwork/project.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';

const API = '/api/teamwork';
/**
 * Carries no projectId, so a test adds one to tag the cost or leaves it out to have it untagged.
 */
const FUEL = { documentType: 'expense', status: 'paid', lines: [{ description: 'Fuel', unitPrice: 300_000 }] };

/**
 * The shortcuts act as the user who is passed in. A test about another member's rights must call
 * that member's own api with the returned path.
 */
async function startProject({ api }: SignedIn, fields: object = {}) {
  const { project } = await api.post<{ project: Project }>(`${API}/projects`, { name: 'Road works', ...fields });
  const { projectId } = project;
  const path = `${API}/projects/${projectId}`;
  return {
    projectId,
    path,
    // Reads the project anew on each call, so it can be compared before and after a change.
    figures: async () => (await api.get<{ figures: ProjectFigures }>(path)).figures,
    plan: async (task: object) => (await api.post<OutlinedTask>(`${API}/tasks`, { projectId, ...task })).taskId,
    price: async (item: object) => (await api.post<{ item: BoqItem }>(`${path}/boq`, item)).item.boqItemId,
    // Returns the address that approves the variation without calling it. The role test depends on
    // this: the owner creates the variation and the clerk posts the approval.
    vary: async (value: number) => {
      const { variation } = await api.post<{ variation: Variation }>(`${path}/variations`, {
        description: 'Culvert',
        value,
      });
      return `${API}/variations/${variation.variationId}/approve`;
    },
  };
}

it('certifies a claim once, invoices its net and its retention, and carries its quantities into the next', async () => {
  const owner = await testCompany();
  const { api, context } = owner;
  const { customerId } = await api.post('/api/accounting/customers', { displayName: 'TARURA' });
  const road = await startProject(owner, { customerId, retentionPercent: 10, whtPercent: 5 });
  const grading = await road.price({ description: 'Grading', quantity: 2.19, rate: 1_000_000 });
  const claim = async (quantityThisPeriod: number) => {
    const lines = [{ boqItemId: grading, quantityThisPeriod }];
    return `${API}/claims/${(await api.post<{ claim: Claim }>(`${road.path}/claims`, { lines })).claim.claimId}`;
  };
  await expect(claim(1e8)).rejects.toMatchObject({ error: 'amount_too_large' });
  await expect(road.price({ description: 'Paving', quantity: 1e8, rate: 1e8 })).rejects.toMatchObject({ status: 400 });
  // The array awaits its entries in turn, so the claim for 2 exists before the one for 0.19.
  const [first, second] = [await claim(2), await claim(0.19)];
  await api.post(`${first}/certify`, { raiseInvoice: true });

  // The refused repeat must not add invoices either: the list below has to hold exactly two
  // documents.
  await expect(api.post(`${first}/certify`, { raiseInvoice: true })).rejects.toMatchObject({ status: 409 });
  // The claim is worth 2 × 1,000,000. Ten percent retention, 200,000, gets an invoice of its own
  // and leaves 1,800,000 on the first. Five percent tax withheld on the full 2,000,000 takes
  // another 100,000 off what is outstanding.
  expect(documents.list(context)).toMatchObject([
    { totalAmount: 1_800_000, outstandingAmount: 1_700_000, projectId: road.projectId },
    { totalAmount: 200_000, outstandingAmount: 200_000, projectId: road.projectId },
  ]);
  expect(await api.get(first)).toMatchObject({ claim: { netPayable: 1_700_000, lines: [{ quantityPrevious: 0 }] } });
  // The second claim was made before the first was certified, yet counts its 2 as previous once
  // that is done.
  expect(await api.get(second)).toMatchObject({ claim: { lines: [{ quantityPrevious: 2, quantityToDate: 2.19 }] } });
  await expect(api.delete(road.path)).rejects.toMatchObject({ error: 'project_in_use' });
});

describe('a certified claim', () => {
  // Sets up a registered VAT payer with one certified claim of 100 × 10,000 = 1,000,000, certified
  // today. The tests below derive their amounts from these numbers.
  async function certified() {
    const owner = await testCompany();
    const { api, context } = owner;
    await api.patch('/api/tenants/settings', { vrn: '40-012345-A' });
    const { customerId } = await api.post('/api/accounting/customers', { displayName: 'TARURA' });
    const endDate = addDays(today(), 90);
    const road = await startProject(owner, { customerId, endDate, retentionPercent: 10, whtPercent: 5 });
    const boqItemId = await road.price({ description: 'Excavation', quantity: 180, rate: 10_000 });
    const lines = [{ boqItemId, quantityThisPeriod: 100 }];
    // Each call submits a further claim for the same 100 units and leaves it uncertified.
    const measure = async () => (await api.post<{ claim: Claim }>(`${road.path}/claims`, { lines })).claim;
    const path = `${API}/claims/${(await measure()).claimId}`;
    await api.post(`${path}/certify`, { raiseInvoice: true });
    const claim = async () => (await api.get<{ claim: Claim }>(path)).claim;
    // The ids are read once and kept, so invoices() goes on following these two documents after
    // the claim has gone back to submitted. The order is fixed: the main invoice first, then the
    // retention.
    const { invoiceId = '', retentionInvoiceId = '' } = await claim();
    const invoices = () => [invoiceId, retentionInvoiceId].map((id) => documents.find(context, id));
    return {
      ...owner,
      path,
      claim,
      measure,
      endDate,
      invoiceId,
      invoices,
      invoice: `/api/accounting/invoices/${invoiceId}`,
    };
  }

  it('follows a corrected rate until it is certified, and no longer', async () => {
    const { api, measure, claim, path } = await certified();
    const { claimId, lines = [] } = await measure();
    const correct = (rate: number) =>
      api.put(`${API}/boq/${lines[0]?.boqItemId}`, { description: 'Excavation', quantity: 180, rate });
    // The open claim is revalued at 100 × 1000 = 100,000. After its certification the rate of 5000
    // no longer reaches it, and the claim certified earlier keeps its 1,000,000 through both
    // corrections.
    await correct(1000);
    expect(await api.get(`${API}/claims/${claimId}`)).toMatchObject({ claim: { grossThisPeriod: 100_000 } });
    await api.post(`${API}/claims/${claimId}/certify`, { raiseInvoice: true });
    await correct(5000);
    expect(await api.get(`${API}/claims/${claimId}`)).toMatchObject({ claim: { grossThisPeriod: 100_000 } });
    expect([path, (await claim()).grossThisPeriod]).toEqual([path, 1_000_000]);
  });

  it('charges VAT, and asks for the retention at the project’s end', async () => {
    const { claim, invoices, endDate } = await certified();
    // VAT of 18 percent is charged on 900,000, the value less retention, which gives 162,000. The
    // invoice is then 1,062,000, and 50,000 of withheld tax leaves 1,012,000 payable. The
    // retention of 100,000 bears its own VAT, hence 118,000.
    expect(await claim()).toMatchObject({ vatAmount: 162_000, netPayable: 1_012_000 });
    expect(invoices()).toMatchObject([
      { status: 'sent', totalAmount: 1_062_000, outstandingAmount: 1_012_000 },
      { totalAmount: 118_000, outstandingAmount: 118_000, dueDate: endDate },
    ]);
  });

  // With 0 the later edit changes only the customer. With 9 it also moves the invoice back nine
  // days, and both cases must end up the same.
  it.each([0, 9])('is income, withheld tax and retention of its own day, typed %d days off', async (daysOff) => {
    const { api, context, measure } = await certified();
    const path = `${API}/claims/${(await measure()).claimId}`;
    const day = addDays(today(), -40);
    await api.post(`${path}/certify`, { raiseInvoice: true, invoiceDate: addDays(day, daysOff) });
    const { invoiceId: typed } = (await api.get<{ claim: Claim }>(path)).claim;
    const { customerId } = await api.post('/api/accounting/customers', { displayName: 'TANROADS' });
    // Only the main invoice is edited. The certificate's date, the withheld tax booked as its
    // payment, and the date and customer of the retention invoice have to follow.
    await api.put(`/api/accounting/invoices/${typed}`, { issueDate: day, customerId });
    const { claim } = await api.get<{ claim: Claim }>(path);
    expect(claim.certifiedAt).toBe(day);
    const invoices = [claim.invoiceId, claim.retentionInvoiceId].map((id) => documents.find(context, id));
    expect(invoices).toMatchObject([
      { issueDate: day, payments: [{ paymentDate: day }] },
      { issueDate: day, customerName: 'TANROADS' },
    ]);
  });

  it('awaits a decision again while its invoice is in the Trash, and comes back with it once', async () => {
    const { api, claim, measure, path, invoice, invoiceId, invoices } = await certified();
    await api.delete(invoice);
    expect(await claim()).toMatchObject({ status: 'submitted' });
    const { lines = [] } = await measure();
    // The new claim finds no previous quantity, because a claim whose invoice is in the Trash no
    // longer counts as certified.
    expect(lines).toMatchObject([{ quantityPrevious: 0 }]);
    expect(invoices()[1]).toMatchObject({ status: 'voided' });

    // The rate changes while the claim is undecided. Restoring the invoice must bring back the
    // certified 100 × 10,000 and not revalue it at 1,200,000.
    await api.put(`${API}/boq/${lines[0]?.boqItemId}`, { description: 'Excavation', quantity: 180, rate: 12_000 });
    await api.post(`${invoice}/restore`);
    expect(await claim()).toMatchObject({
      status: 'certified',
      invoiceId,
      grossThisPeriod: 1_000_000,
      lines: [{ valueThisPeriod: 1_000_000 }],
    });
    expect(invoices()[1]).toMatchObject({ status: 'sent', outstandingAmount: 118_000 });
    await api.delete(invoice);
    // Certifying again settles the claim with a new decision, so the old invoice can no longer be
    // restored on top of it.
    await api.post(`${path}/certify`, { raiseInvoice: true });
    await expect(api.post(`${invoice}/restore`)).rejects.toMatchObject({ error: 'certificate_decided' });
  });

  it('leaves nothing owed, held or withheld when its invoice is credited in full', async () => {
    const { api, context, claim, invoiceId, invoices } = await certified();
    const [{ customerId, lines } = {}] = invoices();
    const issueDate = addDays(today(), -40);
    // The credit note repeats the invoice's lines with their tax rates, so that it cancels the
    // full amount. It is first dated 35 days back and then moved to 40, which checks that the
    // entries it caused move along.
    const credit = await api.post<{ invoiceId: string }>('/api/accounting/invoices', {
      documentType: 'credit_note',
      linkedDocumentId: invoiceId,
      customerId,
      issueDate: addDays(issueDate, 5),
      lines: lines?.map(({ description, unitPrice, taxRate }) => ({ description, unitPrice, taxRate })),
    });
    await api.put(`/api/accounting/invoices/${credit.invoiceId}`, { issueDate });
    expect(await claim()).toMatchObject({ status: 'submitted' });
    expect(invoices()).toMatchObject([{ outstandingAmount: 0 }, { outstandingAmount: 0 }]);
    expect(sumBy(heldMoney(documents.list(context)), ({ left }) => left)).toBe(0);
    // Without a day this gives the balances over all entries, and with one only those up to that
    // day.
    const owed = (to?: string) => ['1200', '1420'].map((code) => accountBalance(context, code, { to }));
    expect(owed()).toEqual([0, 0]);
    // The invoices are dated today but the credit 40 days ago, so on that earlier day only the
    // reversal shows: 1,012,000 + 118,000 off the receivable and 50,000 off the withheld tax.
    expect(owed(issueDate)).toEqual([-1_130_000, -50_000]);

    // Voiding the credit undoes all of it: the claim is certified again with its old invoice, and
    // the backdated entries are gone.
    await api.put(`/api/accounting/invoices/${credit.invoiceId}`, { status: 'voided' });
    expect(await claim()).toMatchObject({ status: 'certified', invoiceId });
    expect(invoices()).toMatchObject([
      { status: 'sent', outstandingAmount: 1_012_000 },
      { outstandingAmount: 118_000 },
    ]);
    expect(owed(issueDate)).toEqual([0, 0]);
  });

  it('is rejected with its invoices, unless money came in on one', async () => {
    const { api, path, claim, invoice, invoices } = await certified();
    await api.post(`${invoice}/pay`, { paidAmount: 1000 });
    await expect(api.post(`${path}/reject`, { reason: '' })).rejects.toMatchObject({ error: 'certificate_paid' });
    await api.post(`${invoice}/delete-payments`);
    // Removing the payments takes away the 1000 but keeps the withheld tax. Otherwise 1,062,000
    // would be outstanding.
    expect(invoices()[0]).toMatchObject({ outstandingAmount: 1_012_000 });
    await api.post(`${path}/reject`, { reason: 'Typed wrong' });
    expect(await claim()).toMatchObject({ status: 'rejected' });
    expect(invoices()).toMatchObject([{ status: 'voided' }, { status: 'voided' }]);
  });
});

it('counts tagged expenses and issued stock as cost, and keeps a removed tag off', async () => {
  const owner = await testCompany();
  const { api } = owner;
  const { projectId, figures } = await startProject(owner, { contractValue: 1_000_000 });
  const expense = await api.post<{ invoiceId: string }>('/api/accounting/invoices', { ...FUEL, projectId });
  const { itemId } = await api.post('/api/inventory/items', { name: 'Cement', standardCost: 15_000, quantity: 20 });
  await api.post('/api/inventory/stock-movements', { itemId, movementType: 'project_issue', quantity: 10, projectId });
  // Fuel of 300,000 and 10 × 15,000 of cement make 450,000, which leaves 550,000 of the contract
  // as profit.
  expect(await figures()).toMatchObject({ actualCost: 450_000, profit: 550_000 });
  // Two units come back into stock from the project, so the account keeps 8 × 15,000 = 120,000.
  await api.post('/api/inventory/stock-movements', { itemId, movementType: 'adjustment_in', quantity: 2, projectId });
  expect(accountBalance(owner.context, '5200')).toBe(120_000);

  const tagged = await api.get<{ entries: CostEntry[] }>(
    `${API}/projects/cost-entries?projectId=${projectId}&search=general`,
  );
  const journalEntryIds = tagged.entries.map((entry) => entry.journalEntryId);
  await api.post(`${API}/projects/cost-entries/retag`, { journalEntryIds, projectId: null });
  // Editing the expense writes it anew at 310,000. The project must still show only the 120,000 of
  // cement, since the tag was taken off before the edit.
  await api.put(`/api/accounting/invoices/${expense.invoiceId}`, {
    ...FUEL,
    lines: [{ description: 'Fuel', unitPrice: 310_000 }],
  });
  expect(await figures()).toMatchObject({ actualCost: 120_000 });
  expect(await api.get(`${API}/projects/cost-entries?projectId=${UNTAGGED}&search=general`)).toMatchObject({
    total: 1,
  });

  await api.put(`${API}/projects/settings`, { settings: { requireProjectOnCost: true } });
  await expect(api.post('/api/accounting/invoices', FUEL)).rejects.toMatchObject({ error: 'project_required' });
});

it("takes a supplier's credit off the cost of the bill's project, also when the bill moves", async () => {
  const owner = await testCompany();
  const { api } = owner;
  // The two projects are created in turn, and costs reports them in this order: school, then
  // clinic.
  const [school, clinic] = [await startProject(owner, {}), await startProject(owner, {})];
  const costs = async () => [(await school.figures()).actualCost, (await clinic.figures()).actualCost];
  const walls = { description: 'Walls', accountCode: '6120', unitPrice: 7500 };
  const { invoiceId } = await api.post<{ invoiceId: string }>('/api/accounting/invoices', {
    documentType: 'bill',
    status: 'approved',
    customerName: 'Hassan',
    projectId: school.projectId,
    lines: [{ ...walls, quantity: 420 }],
  });
  await api.post(`/api/accounting/invoices/${invoiceId}/pay`, { paidAmount: 3_150_000 });
  // The credit names no project and takes it from the linked bill: 420 × 7500 less 40 × 7500
  // leaves 2,850,000.
  const credit = await api.post<{ invoiceId: string }>('/api/accounting/invoices', {
    documentType: 'vendor_credit',
    linkedDocumentId: invoiceId,
    lines: [{ ...walls, quantity: 40 }],
  });
  expect(await costs()).toEqual([2_850_000, 0]);

  await api.put(`/api/accounting/invoices/${invoiceId}`, { projectId: clinic.projectId });
  expect(await costs()).toEqual([0, 2_850_000]);
  const { entries } = await api.get<{ entries: CostEntry[] }>(
    `${API}/projects/cost-entries?projectId=${clinic.projectId}&search=hassan`,
  );
  // Credit entries carry negative amounts, so this picks the bill's entries alone. The credit then
  // has to find its project through the bill, not through a retag of its own.
  const bill = entries.filter(({ amount }) => amount > 0).map((entry) => entry.journalEntryId);
  // A credit that was deleted meanwhile comes back where its bill is by then.
  await api.delete(`/api/accounting/invoices/${credit.invoiceId}`);
  await api.post(`${API}/projects/cost-entries/retag`, { journalEntryIds: bill, projectId: school.projectId });
  await api.post(`/api/accounting/invoices/${credit.invoiceId}/restore`);
  expect(await costs()).toEqual([2_850_000, 0]);
});

it('outlines a plan, weights its progress, and copies it without what was done', async () => {
  const owner = await testCompany();
  const { api } = owner;
  const road = await startProject(owner, { startDate: '2026-01-01' });
  const parentTaskId = await road.plan({ title: 'Earthworks' });
  const clearing = await road.plan({ title: 'Clear', parentTaskId, durationDays: 1, status: 'completed' });
  await road.plan({
    title: 'Grade',
    parentTaskId,
    durationDays: 3,
    startDate: '2026-01-05',
    predecessorIds: [clearing],
  });
  await api.put(`${road.path}/budget`, { lines: [{ costCode: 'labour', budgetAmount: 100 }] });
  await api.put(`${road.path}/budget`, { lines: [{ costCode: 'labour', budgetAmount: 120 }] });

  expect(await api.get(`${road.path}/budget`)).toMatchObject({ lines: [{ budgetAmount: 100, revisedAmount: 120 }] });
  // Progress is weighted by duration: 1 finished day out of 1 + 3 gives 25, where counting tasks
  // would give 50.
  expect(await road.figures()).toMatchObject({ percentComplete: 25 });
  // Earthworks would become a child of its own child.
  await expect(api.put(`${API}/tasks/${parentTaskId}`, { parentTaskId: clearing })).rejects.toMatchObject({
    error: 'circular_link',
  });
  // Grade is the only task given a start date, so it alone is frozen. The second call may not
  // overwrite and skips it as well.
  expect(await api.post(`${road.path}/baseline`, { overwrite: false })).toEqual({ frozen: 1, skipped: 2 });
  expect(await api.post(`${road.path}/baseline`, { overwrite: false })).toEqual({ frozen: 0, skipped: 3 });

  const { templateId } = await api.post(`${API}/templates`, { name: 'Roads', fromProjectId: road.projectId });
  const next = await startProject(owner, { templateId, startDate: '2027-03-01' });
  const { tasks } = await api.get<{ tasks: OutlinedTask[] }>(`${next.path}/wbs`);
  // Grade began four days after the old project's start and does so again after the new one. The
  // finished task is back to pending, and the predecessor is the copied task, not the original.
  expect(tasks).toMatchObject([
    { wbsCode: '1' },
    { wbsCode: '1.1', status: 'pending' },
    { wbsCode: '1.2', startDate: '2027-03-05', predecessorIds: [tasks[1]?.taskId] },
  ]);
});

it('holds a role to its projects, its permissions and its limit', async () => {
  const owner = await testCompany();
  const [road, school] = [await startProject(owner, { contractValue: 9e6 }), await startProject(owner)];
  await school.plan({ title: 'Roof' });
  const clerk = { key: 'road_clerk', label: 'Clerk', permissions: ['approve_variation'], projects: [road.projectId] };
  const customRoles = [
    { ...clerk, approvalLimitTzs: 200_000 },
    { ...clerk, key: 'company_admin' },
    { ...clerk, key: 'cfo' },
  ];
  // The two reserved keys are turned down one by one, while the clerk's role in the same request
  // is still saved and used below.
  expect(await owner.api.put(`${API}/projects/settings`, { settings: { customRoles } })).toMatchObject({
    rejected: [{ key: 'company_admin' }, { key: 'cfo' }],
  });

  const { api } = owner.addMember({ roles: ['employee', 'road_clerk'] });
  const listed = await api.get(`${API}/projects`);
  expect(listed).toMatchObject({
    projects: [{ projectId: road.projectId }],
    can: { approvalLimitTzs: 200_000, certify: false },
  });
  // Searches the whole answer as text, so the amount may not turn up at any depth.
  expect(JSON.stringify(listed)).not.toContain('contractValue');
  expect(await api.get(`${API}/tasks`)).toEqual({ tasks: [] });
  // A part of the clerk's own project that the role does not cover answers 403, whereas the other
  // project answers 404, as if it did not exist.
  await expect(api.get(`${road.path}/claims`)).rejects.toMatchObject({ status: 403 });
  await expect(api.post(await school.vary(1))).rejects.toMatchObject({ status: 404 });
  // The limit applies to the size of the change, so an omission of 250,000 exceeds 200,000 too. An
  // amount equal to the limit passes, and only that one is added to the 9,000,000.
  await expect(api.post(await road.vary(-250_000))).rejects.toMatchObject({
    error: 'variation_exceeds_approval_limit',
  });
  await api.post(await road.vary(200_000));
  expect(await road.figures()).toMatchObject({ revisedContract: 9_200_000 });
});

it.each([
  ['set_budget', 'budget'],
  ['certify', 'claims'],
  ['record_measurement', 'site-diary'],
])('lets a role with only %s read the %s that it works on', async (permission, part) => {
  const owner = await testCompany();
  const { path } = await startProject(owner);
  // The second role holds a project permission as well, so its refusal shows that the specific one
  // counts and not merely having a role.
  const customRoles = [
    { key: 'worker', label: 'Worker', permissions: [permission] },
    { key: 'viewer', label: 'Viewer', permissions: ['tag_cost'] },
  ];
  await owner.api.put(`${API}/projects/settings`, { settings: { customRoles } });
  const answers = customRoles.map(async ({ key }) => {
    const { api } = owner.addMember({ roles: ['employee', key] });
    // Here send hands back the status even for a refusal, so a 403 can be compared like any other
    // value.
    return (await api.send('GET', `${path}/${part}`)).status;
  });
  // Promise.all keeps the order of the roles, whichever request finishes first.
  expect(await Promise.all(answers)).toEqual([200, 403]);
});
