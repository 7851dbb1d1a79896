/*
 * Takes branches and shops through closing, deleting and restoring by way of the API, and compares
 * stock, ledger and staff access with what they should be. The shared setup holds 24,000 worth of
 * cement in the head office and 84,000 in Mwanza, and later sums follow from these. Closing or
 * deleting hands back a function that undoes it, so each case decides what happens in between.
 */
import { expect, it } from 'vitest';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { useOfHeld } from '#contract/accounting/held-money.ts';
import type { LoanDetail } from '#contract/accounting/loan.ts';
import { today } from '#contract/calendar-day.ts';
import type { TrashEntry } from '#contract/company/location-trash.ts';
import type { Branch, Warehouse } from '#contract/company/location.ts';
import type { Member } from '#contract/company/member.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import { mayUseBranch, mayUseWarehouse } from '#server/platform/company/branch-scope.ts';
import { defaultWarehouse } from '#server/platform/company/locations.ts';
import { members } from '#server/platform/company/members.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { issueStock, receiveStock } from '#server/stock/move-stock.ts';
import { holdings, movements } from '#server/stock/stock-records.ts';

const TRASH = '/api/tenants/branches/trash';

/** Ten bags at 2,400 in the head office and thirty at 2,800 in Mwanza. */
async function companyWithMwanza() {
  const company = await testCompany();
  const { api, context, branchId, warehouseId } = company;
  // Joins while there is one branch, so adding Mwanza on the next line pins this member to the
  // head office.
  const cashier = company.addMember({ roles: ['cashier'] }).member;
  const { branch: mwanza } = await api.post<{ branch: Branch }>('/api/tenants/branches', { name: 'Mwanza' });
  const item = await api.post<{ itemId: string }>('/api/inventory/items', { name: 'Cement' });
  const receipt = { itemId: item.itemId, movementType: 'adjustment_in' } as const;
  receiveStock(context, { ...receipt, branchId, quantity: 10, unitCost: 2400 });
  // The head office has ordered it.
  const ordered = { ...receipt, branchId: mwanza.branchId, counterBranchId: branchId };
  receiveStock(context, { ...ordered, quantity: 30, unitCost: 2800 });

  // Sends the contents to the head office's shop unless another is given, and returns the call
  // that restores them. `destinationBranchId` goes along for a shop too, where the route does not
  // look at it.
  async function remove(kind: string, locationId: string, destinationWarehouseId = warehouseId) {
    const body = { kind, locationId, destinationBranchId: branchId, destinationWarehouseId };
    const { entry } = await api.post<{ entry: TrashEntry }>(TRASH, body);
    return () => api.post(`${TRASH}/${entry.trashId}/restore`, {});
  }
  // A snapshot to compare as a whole before and after. The order of the rows counts as well, and
  // the postings are read straight from the table, so no ledger code can hide a wrong branch.
  const books = () => ({
    stock: holdings.list(context).map((held) => [held.branchId, held.quantity, held.cost]),
    movements: movements.list(context).map((movement) => [movement.branchId, movement.warehouseId]),
    postings: context.db.all('SELECT branch_id FROM journal_entries WHERE tenant_id = ?', company.tenantId),
    staff: members.list(context).map(({ branchIds }) => branchIds),
  });
  return { ...company, cashier, mwanza, itemId: item.itemId, remove, books };
}

/**
 * Takes Mwanza out of use and returns the step that opens it again, so that closing and deleting
 * can share one test.
 */
type Close = (company: Awaited<ReturnType<typeof companyWithMwanza>>) => Promise<() => Promise<unknown>>;

it('keeps existing staff on the first branch, and gives the new one a shop', async () => {
  const { api, context, cashier, member, branchId, mwanza } = await companyWithMwanza();
  expect(members.get(context, cashier.userId)).toMatchObject({ accessAllBranches: false, branchIds: [branchId] });
  // Pinning skips admins, so this member's access stays unset.
  expect(members.get(context, member.userId).accessAllBranches).toBeUndefined();
  expect(defaultWarehouse(context, mwanza.branchId).name).toBe('Mwanza Shop');
  // The space and the small letter do not make it another name.
  await expect(api.post('/api/tenants/branches', { name: ' mwanza' })).rejects.toMatchObject({
    error: 'branch_name_already_used',
  });
});

it.each<[string, Close]>([
  [
    'closed',
    async ({ api, mwanza }) => {
      const put = (status: string) => api.put(`/api/tenants/branches/${mwanza.branchId}`, { status });
      await put('inactive');
      return () => put('active');
    },
  ],
  ['deleted', ({ remove, mwanza }) => remove('branch', mwanza.branchId)],
])('a branch that was %s opens again to those who had it, and not to those hired since', async (_how, close) => {
  const company = await companyWithMwanza();
  const { context, addMember, branchId, mwanza } = company;
  // Three ways of having Mwanza: no scope given, all branches given, and assigned to Mwanza
  // itself.
  const before = [{}, { accessAllBranches: true }, { accessAllBranches: false, branchIds: [mwanza.branchId] }].map(
    (scope) => addMember(scope).member,
  );
  const open = await close(company);
  // Hired while the head office is the only active branch and without a choice about all branches,
  // so the reopening pins this member there.
  const newcomer = addMember({ primaryBranchId: branchId }).member;
  await open();

  // Reads each member again, because the steps in between have changed the stored scope.
  const mayUse = ({ userId }: Member, id: string) => mayUseBranch(members.get(context, userId), id);
  // In the deleted case the third member's list of branches pointed to the head office meanwhile,
  // and came back with the other records.
  expect(before.map((member) => mayUse(member, mwanza.branchId))).toEqual([true, true, true]);
  expect([branchId, mwanza.branchId].map((id) => mayUse(newcomer, id))).toEqual([true, false]);
});

it('a shop that was closed opens again to those who had it, and not to those hired since', async () => {
  const { api, context, addMember, warehouseId, branchId } = await testCompany();
  const { warehouse } = await api.post<{ warehouse: Warehouse }>('/api/tenants/warehouses', { name: 'Yard' });
  const put = (status: string) => api.put(`/api/tenants/warehouses/${warehouse.warehouseId}`, { status });
  // Joins while both shops are open, so access to the Yard must outlast its closing.
  const old = addMember({}).member;
  await put('inactive');
  const newcomer = addMember({}).member;
  await put('active');
  const places = [warehouseId, warehouse.warehouseId].map((id) => ({ branchId, warehouseId: id }));
  const open = ({ userId }: Member) => places.map((place) => mayUseWarehouse(members.get(context, userId), place));
  // One row for each member, with the first shop before the Yard. The newcomer came while the Yard
  // was closed and gets only the first shop.
  expect([open(old), open(newcomer)]).toEqual([
    [true, true],
    [true, false],
  ]);
});

it("moves a deleted branch's stock, postings and staff, and brings them back", async () => {
  const { addMember, branchId, warehouseId, mwanza, remove, books } = await companyWithMwanza();
  // Having both branches, this member's list must shrink to one id when Mwanza is folded into the
  // head office, and grow back to two afterwards.
  addMember({ accessAllBranches: false, branchIds: [mwanza.branchId, branchId] });
  const before = books();

  const restore = await remove('branch', mwanza.branchId);
  // 24,000 and 84,000 make 108,000 for forty bags, which is 2,700 each. The two receipts of the
  // setup have left three journal entries, and all of them must now be in the head office.
  expect(books()).toEqual({
    stock: [[branchId, 40, 2700]],
    movements: [0, 1].map(() => [branchId, warehouseId]),
    postings: [0, 1, 2].map(() => ({ branch_id: branchId })),
    staff: [undefined, [branchId], [branchId]],
  });

  expect(await restore()).toEqual({ name: 'Mwanza', dataReturns: true });
  expect(books()).toEqual(before);
  // The first restore has removed the trash entry, so there is nothing left to restore twice.
  await expect(restore()).rejects.toMatchObject({ error: 'not_in_trash' });
});

it('brings back what was paid or credited meanwhile with its invoice and its loan, and nothing else', async () => {
  const { api, context, branchId, mwanza, remove } = await companyWithMwanza();
  const at = { branchId: mwanza.branchId };
  const sale = { customerName: 'Juma', status: 'sent', lines: [{ description: 'Rent', quantity: 1, unitPrice: 500 }] };
  const sell = (where: object) => api.post<AccountingDocument>('/api/accounting/invoices', { ...sale, ...where });
  const pay = ({ invoiceId }: AccountingDocument) =>
    api.post(`/api/accounting/invoices/${invoiceId}/pay`, { paidAmount: 500 });
  // One invoice will be paid and the other credited while Mwanza is in the trash.
  const [invoice, credited] = [await sell(at), await sell(at)];
  const terms = { providerName: 'NMB', principal: 900, annualRate: 0, termPeriods: 1, startDate: today() };
  // The terms of the loan name no branch, so the header is what places it in Mwanza.
  const there = api.withHeaders({ 'x-active-branch': mwanza.branchId });
  const { loan } = await there.post<LoanDetail>('/api/accounting/loans', { ...terms, autoPost: true });
  const restore = await remove('branch', mwanza.branchId);
  // This payment and the repayment below are posted in the head office, where the invoice and the
  // loan stand for now. Both must follow them back.
  await pay(invoice);
  await api.post(`/api/accounting/loans/${loan.loanId}/repayments`, { amount: 900, paymentMethod: 'cash' });
  // A sale of the head office itself, made and paid in the same span of time. Its 500 must stay
  // where it is.
  await pay(await sell({ branchId }));
  const { invoiceId: linkedDocumentId, lines } = credited;
  // The credited invoice stands in the head office at this moment, so only the link to it tells
  // that the note belongs in Mwanza.
  await api.post('/api/accounting/invoices', { documentType: 'credit_note', linkedDocumentId, lines });
  await restore();
  const inBranch = (id: string) =>
    [ACCOUNT.receivables, ACCOUNT.longTermLoans, ACCOUNT.cash].map((account) =>
      accountBalance(context, account, { branchIds: [id] }),
    );
  // Mwanza's cash is the 500 paid less the 900 repaid, so -400, and the head office keeps the 500
  // of its own sale. Receivables and loans come to zero in both, which they would not if a payment
  // and its document were in different branches.
  expect([inBranch(mwanza.branchId), inBranch(branchId)]).toEqual([
    [0, 0, -400],
    [0, 0, 500],
  ]);
});

it('leaves no branch with a wrong debt for what an advance has paid meanwhile', async () => {
  const { api, context, branchId, mwanza, remove } = await companyWithMwanza();
  const add = (document: object) =>
    api.post<AccountingDocument>('/api/accounting/invoices', { customerName: 'Juma', status: 'sent', ...document });
  // The head office holds this money, and the invoice that will use part of it belongs to Mwanza.
  const advance = await add({ documentType: 'customer_advance', branchId, totalAmount: 1500 });
  const lines = [{ description: 'Rent', quantity: 1, unitPrice: 1000 }];
  const { invoiceId } = await add({ branchId: mwanza.branchId, lines });
  const restore = await remove('branch', mwanza.branchId);
  await api.post(`/api/accounting/invoices/${invoiceId}/pay`, useOfHeld(advance, { amount: 1000 }));
  await restore();
  const held = [branchId, mwanza.branchId].map((id) =>
    accountBalance(context, ACCOUNT.customerDeposits, { branchIds: [id] }),
  );
  // The head office owed 1,500 and 1,000 of it has been used, so -500 is left. Had the use of the
  // advance simply followed its invoice, the head office would still show -1,500 and Mwanza 1,000
  // the wrong way round.
  expect(held).toEqual([-500, 0]);
});

it('takes back what a branch had sold out before it was deleted', async () => {
  const { api, context, mwanza, itemId, remove } = await companyWithMwanza();
  const lines = [{ description: 'Cement', productId: itemId, quantity: 30, unitPrice: 5000 }];
  const sale = { customerName: 'Juma', status: 'sent', branchId: mwanza.branchId, lines };
  // Sells all thirty bags, so the branch has no stock left to move, only its records and postings.
  const { invoiceId } = await api.inBranch(mwanza.branchId).post<AccountingDocument>('/api/accounting/invoices', sale);
  await remove('branch', mwanza.branchId);
  // The invoice now stands in the head office, so the voided sale has to bring the goods back
  // there and not to the deleted shop.
  await api.put(`/api/accounting/invoices/${invoiceId}`, { status: 'voided' });
  // A single holding is left, worth 24,000 + 84,000, and the inventory account must say the same.
  expect(holdings.list(context).map(({ quantity, bookCost }) => quantity * bookCost)).toEqual([108_000]);
  expect(accountBalance(context, ACCOUNT.inventory)).toBe(108_000);
});

it('brings the records back also where the other branch had sold more than it held', async () => {
  const { context, branchId, mwanza, itemId, remove, books } = await companyWithMwanza();
  // Ten bags less fifteen leaves the head office at -5.
  issueStock(context, { itemId, branchId, quantity: 15, movementType: 'sale_issue', allowNegative: true });
  const before = books();
  // Thirty bags on top of -5 make 25. That is still enough to return, because the five that were
  // lacking before are taken off the thirty.
  const restore = await remove('branch', mwanza.branchId);
  expect(await restore()).toMatchObject({ dataReturns: true });
  expect(books()).toEqual(before);
});

it('leaves the records where they are once the moved stock has been used', async () => {
  const { context, mwanza, itemId, remove, books } = await companyWithMwanza();
  const restore = await remove('branch', mwanza.branchId);
  // Forty bags less fifteen leaves 25. Nothing was lacking before the move, so all thirty would be
  // needed to give Mwanza its stock back.
  issueStock(context, { itemId, quantity: 15, movementType: 'sale_issue' });
  const before = books();
  expect(await restore()).toMatchObject({ dataReturns: false });
  // The branch itself is restored, but stock, postings and staff stay as they were just before.
  expect(books()).toEqual(before);
});

it('protects the head office and last shops, and restores in the reverse order', async () => {
  const { api, context, branchId, warehouseId, mwanza, remove } = await companyWithMwanza();
  await expect(remove('branch', branchId)).rejects.toMatchObject({ error: 'cannot_delete_hq_branch' });
  // It is the only shop of the head office.
  await expect(remove('warehouse', warehouseId)).rejects.toMatchObject({ error: 'cannot_delete_last_warehouse' });

  const shop = defaultWarehouse(context, mwanza.branchId);
  const yard = { name: 'Igogo Yard', branchId: mwanza.branchId };
  const { warehouse } = await api.post<{ warehouse: Warehouse }>('/api/tenants/warehouses', yard);
  const restoreShop = await remove('warehouse', shop.warehouseId, warehouse.warehouseId);
  // The deleted shop was Mwanza's default, so the shop that received its stock takes over that
  // part.
  expect(defaultWarehouse(context, mwanza.branchId)).toMatchObject({ ...yard, isDefault: true });

  const restoreBranch = await remove('branch', mwanza.branchId);
  // The shop's stock went to the Yard and then on with the branch, so the branch has to come back
  // first.
  await expect(restoreShop()).rejects.toMatchObject({ error: 'restore_branch_in_trash', details: { name: 'Mwanza' } });
  await restoreBranch();
  await restoreShop();
  // The thirty bags went from the shop to the Yard and on to the head office, and have come back
  // by the same way.
  expect(holdings.findBy(context, { warehouseId: shop.warehouseId })?.quantity).toBe(30);
});
