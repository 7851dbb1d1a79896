/*
 * Checks two rules of the POS area against a test company: a correction reaches the books on
 * approval and not before, and an overdue pending sale is cancelled. Sales are recorded directly,
 * as a till would do it, while corrections, settings and reports go through the API so that roles
 * are checked too.
 */
import { expect, it } from 'vitest';
import { MINUTE_MS } from '#contract/durations.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { recordDebtPayment, recordSale, sales } from './till-records.ts';

const lines = [{ description: 'Rice', quantity: 1, unitPrice: 15_000 }];

it('changes the books only when a correction is approved, by an administrator, once', async () => {
  const owner = await testCompany();
  const { context } = owner;
  // The sale is 15,000. The 10,000 paid here and the 5,000 below clear it, which puts 15,000 in
  // cash.
  const sale = recordSale(context, { lines, paidAmount: 10_000 });
  const { collectionId } = recordDebtPayment(context, sale, { amount: 5000 });
  const cashier = owner.addMember({ roles: ['cashier'] }).api;
  const correct = `/api/pos/debts/payments/${collectionId}/amendments`;
  const approve = '/api/pos/debts/amendments/one/approve';

  await cashier.post(correct, { amendmentId: 'one', amount: 4000, paymentMethod: 'cash' });
  // Sent under the same id, it replaces the first proposal, so the approval must apply 3,000 and
  // not 4,000.
  await cashier.post(correct, { amendmentId: 'one', amount: 3000, paymentMethod: 'mobile_money' });
  expect(accountBalance(context, ACCOUNT.cash)).toBe(15_000);
  await expect(cashier.post(approve)).rejects.toMatchObject({ status: 403 });
  await expect(cashier.get('/api/pos/report')).rejects.toMatchObject({ error: 'pos_admin_only' });

  await owner.api.post(approve);
  expect(accountBalance(context, ACCOUNT.mobileMoney)).toBe(3000);
  // 15,000 paid, less 5,000, plus 3,000 is 13,000.
  expect(sales.get(context, sale.invoiceId)).toMatchObject({ paidAmount: 13_000, outstandingAmount: 2000 });
  await expect(owner.api.post(approve)).rejects.toMatchObject({ error: 'already_decided' });
  // An administrator's proposal is approved at once, so the refusal comes back from this very
  // request: 13,000 - 3,000 + 5,001 is 15,001, one more than the sale.
  await expect(
    owner.api.post(correct, { amendmentId: 'two', amount: 5001, paymentMethod: 'cash' }),
  ).rejects.toMatchObject({
    error: 'payment_exceeds_debt',
  });
});

it('cancels a sale that has waited at the cash desk for longer than the window', async () => {
  const { api, context } = await testCompany();
  const late = recordSale(context, {
    lines,
    status: 'pending',
    soldAt: new Date(Date.now() - 31 * MINUTE_MS).toISOString(),
  });
  const fresh = recordSale(context, { lines, status: 'pending' });
  await api.put('/api/pos/desk-settings', { autoCancelMinutes: 30 });
  // Needed before the checks, because reading the report does the cancelling.
  await api.get('/api/pos/report');

  expect(sales.get(context, late.invoiceId).cancelReason).toBe('auto_cancel_after_30m');
  expect(sales.get(context, fresh.invoiceId).status).toBe('pending');
});
