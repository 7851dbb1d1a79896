import { expect, it } from 'vitest';
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { addDays } from '#contract/calendar-day.ts';
import { roundMoney, sumBy, toMinorUnits } from '#contract/money.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import { ACCOUNT } from '#server/ledger/standard-chart.ts';
import { balanceSheet, cashFlow, trialBalance } from '#server/ledger/statements.ts';
import { Refusal } from '#server/platform/refuse.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { documents } from './documents/document-store.ts';
import { paymentTrash } from './documents/payments.ts';

const INVOICES = '/api/accounting/invoices';
const STEPS = 800;

/** Whole numbers below a limit, the same for the same seed. */
function seededRandom(seed: number) {
  let state = seed;
  return (limit: number) => {
    state = (state * 48_271) % 2_147_483_647;
    return Math.floor((state / 2_147_483_647) * limit);
  };
}

function randomActs({ api, context }: SignedIn, below: (limit: number) => number) {
  const oneOf = <Item>(items: readonly Item[]) => items[below(items.length)];
  const lines = () =>
    Array.from({ length: 1 + below(3) }, () => ({
      description: 'Goods',
      quantity: 1 + below(9),
      unitPrice: (1 + below(9_999_999)) / 100,
      taxRate: oneOf([0, 0.075, 0.18]),
    }));
  const onDocument = (act: (path: string, document: AccountingDocument) => Promise<unknown>) => () => {
    const document = oneOf(documents.list(context));
    return document && act(`${INVOICES}/${document.invoiceId}`, document);
  };
  const issue = () =>
    api.post(INVOICES, {
      documentType: oneOf(['invoice', 'invoice', 'invoice', 'bill']),
      status: oneOf(['sent', 'sent', 'draft']),
      issueDate: addDays('2026-01-01', below(300)),
      lines: lines(),
      ...(below(4) === 0 && { currencyCode: 'USD', exchangeRate: 2500 + below(9999) / 100 }),
    });
  const pay = onDocument((path, { outstandingAmount }) =>
    api.post(`${path}/pay`, {
      paidAmount: roundMoney(outstandingAmount / (1 + below(3))),
      paymentMethod: oneOf(['cash', 'bank_transfer', 'mobile_money']),
      exchangeRate: 2450 + below(200),
    }),
  );

  const acts = [
    issue,
    issue,
    pay,
    pay,
    pay,
    onDocument((path) => api.put(path, { status: oneOf(['voided', 'sent', 'draft']) })),
    onDocument((path) => api.put(path, { lines: lines() })),
    onDocument((path) => api.delete(path)),
    onDocument((path) => api.post(`${path}/delete-payments`)),
    () => api.post(`${INVOICES}/${oneOf(documents.listTrash(context))?.invoiceId}/restore`),
    () => api.post(`/api/accounting/payment-trash/${oneOf(paymentTrash.list(context))?.trashId}/restore`),
  ];
  return async () => oneOf(acts)?.();
}

function expectSoundBooks({ context }: SignedIn): void {
  const trial = trialBalance(context);
  const { assets, liabilities, equity } = balanceSheet(context);
  const cash = cashFlow(context);
  expect(trial.totalDebit).toBe(trial.totalCredit);
  expect(assets.total).toBeCloseTo(liabilities.total + equity.total, 2);
  expect(cash.operating.total + cash.investing.total + cash.financing.total).toBeCloseTo(cash.closingCash, 2);

  // In cents, each document restated by itself, as the ledger holds it.
  const owedOn = (documentType: 'invoice' | 'bill') =>
    sumBy(
      documents.list(context, { documentType }).filter(isInForce),
      ({ totalAmount, outstandingAmount, exchangeRate }) =>
        toMinorUnits(totalAmount * exchangeRate) -
        toMinorUnits(roundMoney(totalAmount - outstandingAmount) * exchangeRate),
    );
  expect(toMinorUnits(accountBalance(context, ACCOUNT.receivables))).toBe(owedOn('invoice'));
  expect(toMinorUnits(-accountBalance(context, ACCOUNT.payables))).toBe(owedOn('bill'));
}

it.each([7, 2026])('keeps the books sound through random trading, seed %d', { timeout: 120_000 }, async (seed) => {
  const company = await testCompany();
  const act = randomActs(company, seededRandom(seed));
  let refused = 0;
  for (let step = 1; step <= STEPS; step += 1) {
    await act().catch((error: unknown) => {
      if (!(error instanceof Refusal) || error.status >= 500) throw error;
      refused += 1;
    });
    if (step % 50 === 0) expectSoundBooks(company);
  }
  expect(refused).toBeLessThan(STEPS / 2);
});
