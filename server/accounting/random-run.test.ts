/*
 * Trades at random for 500 steps with each of two seeds, and after each step compares the ledger's
 * balances with sums made from documents, stock and till sales. Each act takes its choices from
 * one seeded generator, so adding an act or a draw changes what follows in the run. Refusals below
 * status 500 are counted and tolerated; other errors end the test. After the last step, narrowed,
 * summed and paged replies of the API are compared with the same figures made from whole lists.
 */
import { expect, it } from 'vitest';
import { isInForce, isLate, isPayable, isSpent, shownStatus } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { fiscalState } from '#contract/accounting/fiscal-state.ts';
import { heldMoney, type HeldMoney, refundOfHeld, useOfHeld } from '#contract/accounting/held-money.ts';
import { isRefund } from '#contract/accounting/holding-accounts.ts';
import { DOCUMENTS_OF, openItems } from '#contract/accounting/open-items.ts';
import type { ListedPayment } from '#contract/accounting/payment-requests.ts';
import { namesPay } from '#contract/accounting/staff-costs.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import type { Item } from '#contract/inventory/item.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { JournalEntry, JournalLine } from '#contract/ledger/journal-entry.ts';
import { postedVat, type PostedVat } from '#contract/ledger/vat-account.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import type { ExportReply } from '#contract/reporting/report-export.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import { LEDGER_SUMS } from '#server/ledger/ledger-sums.ts';
import { balanceSheet, cashFlow, trialBalance } from '#server/ledger/statements.ts';
import { companies } from '#server/platform/company/members.ts';
import { Refusal } from '#server/platform/refuse.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { recordDebtPayment, recordSale, sales } from '#server/pos/till-records.ts';
import { bookedDocuments, bookedSales } from '#server/reporting/report-request.ts';
import { issueStock, receiveStock } from '#server/stock/move-stock.ts';
import { carriedValue, holdings } from '#server/stock/stock-records.ts';
import { documents } from './documents/document-store.ts';
import { paymentTrash } from './documents/payments.ts';

const INVOICES = '/api/accounting/invoices';
const MOVEMENTS = '/api/inventory/stock-movements';
const STEPS = 500;
const ALL_YEAR = { from: '2026-01-01', to: '2026-12-31' };

/** Whole numbers below a limit, the same for the same seed. */
function seededRandom(seed: number) {
  // The seed must not be 0 or a multiple of the modulus, since the state would then stay 0 and
  // each draw would give 0.
  let state = seed;
  return (limit: number) => {
    // The product stays near 1e14 at most, well within exact integers. Seed 7 gives the state
    // 337,897, a fraction of about 0.00016, so a first draw below 100 is 0.
    state = (state * 48_271) % 2_147_483_647;
    return Math.floor((state / 2_147_483_647) * limit);
  };
}

function randomActs({ api, context }: SignedIn, goods: Item[], below: (limit: number) => number) {
  // An empty list gives undefined but still uses up a draw, so callers have to cope with having
  // nothing to act on.
  const oneOf = <Choice>(choices: readonly Choice[]) => choices[below(choices.length)];
  // Offsets 0 to 299 run from 2026-01-01 to 2026-10-27, which keeps these days inside ALL_YEAR and
  // so inside the reports compared below.
  const day = () => addDays('2026-01-01', below(300));
  // From 0.01 to 99,999.99, in whole cents.
  const price = () => (1 + below(9_999_999)) / 100;
  // One to three lines, with or without a stock item. Categories like Salaryman stand close to pay
  // words, so the purchases search and namesPay would differ here if they matched words in
  // different ways.
  const lines = () =>
    Array.from({ length: 1 + below(3) }, () => ({
      description: 'Goods',
      quantity: 1 + below(9),
      unitPrice: price(),
      taxRate: oneOf([0, 0.075, 0.18]),
      category: oneOf(['', 'Fuel', 'June wages', 'Salaries', 'Salaryman', 'wage_advance']),
      productId: oneOf([undefined, ...goods.map((item) => item.itemId)]),
    }));
  // The document is drawn when the act runs, not when the list of acts is built, so it comes from
  // the records as they are at that step. Without documents the step does nothing.
  const onDocument = (act: (path: string, document: AccountingDocument) => Promise<unknown>) => () => {
    const document = oneOf(documents.list(context));
    return document && act(`${INVOICES}/${document.invoiceId}`, document);
  };
  // One document in four is in dollars, at a rate from 2500.00 to 2599.98. Otherwise this is
  // false, and spreading false adds no fields.
  const inDollars = () => below(4) === 0 && { currencyCode: 'USD', exchangeRate: 2500 + below(9999) / 100 };
  // Two in three are sent, the others drafts. Some due dates are yesterday, today or tomorrow,
  // which tries the edge of being overdue but also makes a run depend on the day it is run.
  const issue = (documentType: string) => () =>
    api.post(INVOICES, {
      documentType,
      status: oneOf(['sent', 'sent', 'draft']),
      issueDate: day(),
      dueDate: oneOf([undefined, day(), addDays(today(), below(3) - 1)]),
      category:
        documentType === 'expense'
          ? oneOf(['Fuel', 'Salaries', 'June wages', 'Wagesheet', 'salary_advance'])
          : undefined,
      lines: lines(),
      ...inDollars(),
    });
  // Pays the whole, half or a third: of 300 outstanding, 300, 150 or 100. In one case of four 2%
  // is withheld as well, here 6. The rate differs from the document's own, so dollar payments
  // bring exchange differences into the ledger.
  const pay = onDocument((path, { outstandingAmount }) =>
    api.post(`${path}/pay`, {
      paidAmount: roundMoney(outstandingAmount / (1 + below(3))),
      withholdingTaxAmount: below(4) === 0 ? roundMoney(outstandingAmount / 50) : 0,
      paymentMethod: oneOf(['cash', 'bank_transfer', 'mobile_money']),
      exchangeRate: 2450 + below(200),
    }),
  );
  // Credits one unit of the document's first line, in the document's own currency and at its rate.
  // One in five has no link, so that credits which stand alone occur too.
  const credit = onDocument((_path, { invoiceId, documentType, currencyCode, exchangeRate, lines: [line] }) =>
    api.post(INVOICES, {
      documentType: documentType === 'bill' ? 'vendor_credit' : 'credit_note',
      linkedDocumentId: below(5) === 0 ? undefined : invoiceId,
      issueDate: day(),
      currencyCode,
      exchangeRate,
      lines: [{ ...line, accountCode: undefined, quantity: 1 }],
    }),
  );
  const onHeld = (act: (money: HeldMoney<AccountingDocument>) => Promise<unknown>) => async () => {
    const money = oneOf(heldMoney(documents.list(context)));
    return money && act(money);
  };
  // A third, two thirds, all or four thirds: of 90 left, 30, 60, 90 or 120. The last asks for more
  // than there is, which the check of drawn against held money relies on to be put to the test.
  const part = (left: number) => roundMoney((left * (1 + below(4))) / 3);
  const use = onHeld(async ({ holder, left }) => {
    // A vendor credit can settle only bills, other held money only invoices, and both must be in
    // the same currency.
    const owing = documents
      .list(context, { documentType: holder.documentType === 'vendor_credit' ? 'bill' : 'invoice' })
      .filter((document) => document.outstandingAmount > 0 && document.currencyCode === holder.currencyCode);
    const paid = oneOf(owing);
    // Capped by what the paid document still owes, so that only the held side can be overdrawn.
    // When nothing is owing the amount is 0 and no request is sent.
    const amount = Math.min(part(left), paid?.outstandingAmount ?? 0);
    return paid && api.post(`${INVOICES}/${paid.invoiceId}/pay`, useOfHeld(holder, { amount }));
  });
  const refund = onHeld(({ holder, left }) =>
    api.post(INVOICES, refundOfHeld(holder, 'account:1100', { amount: part(left), day: day() })),
  );
  const moved = () => ({ itemId: oneOf(goods)?.itemId ?? '', quantity: 1 + below(20), occurredAt: day() });
  // Half of the sales pay just 1 at the till and leave the rest as debt. If more than 1 is still
  // owed, a debt payment of 1 follows, so receivables also move outside the documents.
  const sellAtTill = async () => {
    const sold = [
      { description: 'Goods', quantity: 1 + below(5), unitPrice: price(), productId: oneOf(goods)?.itemId },
    ];
    const sale = recordSale(context, {
      lines: sold,
      soldAt: `${day()}T09:00:00Z`,
      ...(below(2) === 0 && { paidAmount: 1 }),
    });
    if (sale.outstandingAmount > 1) recordDebtPayment(context, sale, { amount: 1, paidAt: sale.soldAt });
  };

  // Repeating an act raises its odds: invoices and payments each have 3 chances in 24, a refund
  // has 1. With an empty trash the restore paths carry the word undefined as id, which the server
  // must refuse and not fail on.
  const acts = [
    issue('invoice'),
    issue('invoice'),
    issue('invoice'),
    issue('bill'),
    issue('expense'),
    pay,
    pay,
    pay,
    credit,
    credit,
    issue('customer_advance'),
    use,
    use,
    refund,
    sellAtTill,
    async () => receiveStock(context, { ...moved(), movementType: 'purchase_receipt', unitCost: price() }),
    async () => issueStock(context, { ...moved(), movementType: 'adjustment_out' }),
    onDocument((path) => api.put(path, { status: oneOf(['voided', 'sent', 'draft']) })),
    // A refund buys nothing.
    onDocument(async (path, document) => isRefund(document) || api.put(path, { lines: lines() })),
    onDocument((path) => api.delete(path)),
    onDocument(async (_path, { invoiceId }) => {
      // Written straight to the store, with status and receipt number drawn apart, so that odd
      // pairs such as failed with a receipt also reach the fiscal searches.
      const fiscalizationStatus = oneOf(['submitted', 'prepared', 'failed', 'unknown', '']);
      documents.update(context, invoiceId, { fiscalizationStatus, fiscalReceiptNumber: oneOf(['', 'R-1']) });
    }),
    onDocument((path) => api.post(`${path}/delete-payments`)),
    () => api.post(`${INVOICES}/${oneOf(documents.listTrash(context))?.invoiceId}/restore`),
    () => api.post(`/api/accounting/payment-trash/${oneOf(paymentTrash.list(context))?.trashId}/restore`),
  ];
  // Being async, this turns an act that throws at once into a rejection too, so the catch in the
  // run sees both kinds.
  return async () => oneOf(acts)?.();
}

/** The ledger's sums are kept beside its lines, and must equal them. */
function expectKeptSums({ context: { db } }: SignedIn): void {
  // An amount above zero is a debit and one below zero a credit, so -250 counts as 250 credit.
  // Entries that are not posted are left out.
  const added = db.all(
    `SELECT day, account_id, sum(max(amount, 0)) AS debit, sum(max(-amount, 0)) AS credit
     FROM journal_entries AS entry JOIN journal_lines ON entry_id = entry.id WHERE status = 'posted' GROUP BY 1, 2`,
  );
  // Compared row by row, so a day and account whose posted lines are gone must have no kept row
  // left, not even one of zeros.
  const keptSql = `SELECT day, account_id, sum(debit) AS debit, sum(credit) AS credit FROM ${LEDGER_SUMS} GROUP BY 1, 2`;
  expect(db.all(keptSql)).toEqual(added);
}

/** What the server finds by itself is what a page would sift from the whole list. */
async function expectFoundDocuments({ api, context }: SignedIn): Promise<void> {
  const find = async (query: string) =>
    (await api.get<{ invoices: AccountingDocument[] }>(`${INVOICES}?${query}`)).invoices;
  const all = await find('');
  // No list can be narrowed to the credits that are settled.
  const filedAs = (document: AccountingDocument) => (isSpent(document) ? document.status : shownStatus(document));
  // Only statuses that occur are asked for. Overdue is judged by isLate against today, the others
  // by the status a document is filed under.
  for (const status of new Set(all.map(filedAs))) {
    expect(await find(`status=${status}`)).toEqual(
      all.filter((document) => (status === 'overdue' ? isLate(document, today()) : filedAs(document) === status)),
    );
  }
  for (const state of ['submitted', 'prepared', 'failed', 'not_prepared'] as const) {
    // An unpaid invoice with neither fiscal status nor receipt number belongs to none of these
    // lists; once it is in force, fully paid and not credited, it does.
    const isListed = (document: AccountingDocument) =>
      document.documentType === 'invoice' &&
      fiscalState(document) === state &&
      (Boolean(document.fiscalizationStatus || document.fiscalReceiptNumber) ||
        (isInForce(document) && document.outstandingAmount <= 0 && shownStatus(document) !== 'credited'));
    expect(await find(`fiscal=${state}`)).toEqual(all.filter(isListed));
  }
  // A single line that names pay keeps the whole document out of the purchases.
  const isBought = ({ documentType, lines }: AccountingDocument) =>
    documentType !== 'invoice' && isPayable(documentType) && !lines.some(({ category = '' }) => namesPay(category));
  expect(await find('purchases=1')).toEqual(all.filter(isBought));
  const open = await find('open=1');
  const amounts = (some: AccountingDocument[], side: 'sales' | 'purchases') =>
    openItems(some, side).map(({ document, amount }) => [document.invoiceId, amount]);
  // The open list may hold more than open items, but it must yield the same items, amounts and
  // order as the whole list.
  for (const side of ['sales', 'purchases'] as const) expect(amounts(open, side)).toEqual(amounts(all, side));
  const left = (some: AccountingDocument[]) => heldMoney(some).map(({ holder, left }) => [holder.invoiceId, left]);
  expect(left(open)).toEqual(left(all));
  // Without this, a server that ignored the filter and sent everything would pass the comparisons
  // above.
  expect(open.length).toBeLessThan(documents.count(context));

  // Works on single documents and on summed rows alike: a document without summedCount counts as
  // 1, a summed row as the number it stands for. Amounts are rounded after adding, because another
  // order of addition leaves other tiny remainders.
  const sumsOf = (some: AccountingDocument[], key: 'customerId' | 'issueDate') =>
    Object.fromEntries(
      [...Map.groupBy(some, (document) => `${document.documentType} ${document[key]}`)].map(([group, own]) => [
        group,
        [
          sumBy(own, ({ summedCount = 1 }) => summedCount),
          ...(['subtotalAmount', 'totalAmount', 'paidAmount', 'outstandingAmount'] as const).map((amount) =>
            roundMoney(sumBy(own, (document) => document[amount])),
          ),
        ],
      ]),
    );
  const settled = await find('summed=settled');
  // Open items have to stay separate documents in this reply; only settled ones may be merged.
  expect(openItems(settled, 'sales').length).toBe(openItems(all, 'sales').length);
  expect(sumsOf(settled, 'customerId')).toEqual(sumsOf(all, 'customerId'));
  const isKept = (document: AccountingDocument) => !isRefund(document);
  expect(sumsOf(await find('summed=day'), 'issueDate')).toEqual(sumsOf(all.filter(isKept), 'issueDate'));
  const day = all.find(({ payments }) => payments.length > 0)?.payments[0]?.paymentDate ?? '';
  // Sifts both sides, so the search by date may return extra documents but may not miss one.
  const paidOn = (some: AccountingDocument[]) =>
    some.filter((document) => isInForce(document) && document.payments.some(({ paymentDate }) => paymentDate === day));
  expect(paidOn(await find(`paidStart=${day}&paidEnd=${day}`))).toEqual(paidOn(all));

  // An invoice paid twice in a month counts once, but both amounts are added: 40 and 60 give a
  // count of 1 and a sum of 100.
  const monthly = (some: ListedPayment[]) =>
    Object.fromEntries(
      [...Map.groupBy(some, ({ paymentDate, currencyCode }) => `${paymentDate.slice(0, 7)} ${currencyCode}`)].map(
        ([group, own]) => [
          group,
          [
            sumBy(
              [...new Map(own.map((payment) => [payment.invoiceId, payment])).values()],
              (payment) => payment.summedCount ?? 1,
            ),
            roundMoney(sumBy(own, (payment) => payment.amount)),
          ],
        ],
      ),
    );
  for (const direction of ['in', 'out']) {
    const paid = async (query: string) =>
      (await api.get<{ payments: ListedPayment[] }>(`/api/accounting/payments?direction=${direction}&${query}`))
        .payments;
    expect(monthly(await paid('summed=month'))).toEqual(monthly((await paid('')).filter(({ amount }) => amount > 0)));
  }

  for (const path of [INVOICES, '/api/accounting/payments', '/api/accounting/journal-entries', MOVEMENTS]) {
    // Each path names its list differently, so the first array in the reply is taken as the rows.
    const rowsOf = async (query: string) => Object.values(await api.get(`${path}?${query}`)).find(Array.isArray) ?? [];
    // Offset 5 with limit 7 means places 5 to 11, and the total below must still be that of the
    // whole list.
    expect(await rowsOf('limit=7&offset=5')).toEqual((await rowsOf('')).slice(5, 12));
    expect(await api.get(`${path}?limit=7&offset=5`)).toMatchObject({ offset: 5, total: (await rowsOf('')).length });
    expect(await rowsOf('limit=7&search=nothing-like-it')).toEqual([]);
  }
  const [found] = await find('status=sent');
  // Written with separators, as in 1,234.5, so the search must find a sum the way a person reads
  // it.
  const sum = found?.totalAmount.toLocaleString('en') ?? '';
  for (const text of [found?.referenceNumber ?? '', sum]) expect(await find(`search=${text}`)).toContainEqual(found);
}

/** The amounts of each key, without the keys that come to nothing. */
function totals<Row>(rows: readonly Row[], keyOf: (row: Row) => string, amountsOf: (row: Row) => number[]) {
  // Reads the first two amounts of a row and no more. Groups where both are zero are dropped,
  // because 5 and -5 may appear as a zero row on one side and not at all on the other.
  const sums = [...Map.groupBy(rows, keyOf)].map(([key, own]): [string, number[]] => {
    const [first = 0, second = 0] = [0, 1].map((place) => roundMoney(sumBy(own, (row) => amountsOf(row)[place] ?? 0)));
    return [key, [first, second]];
  });
  return Object.fromEntries(sums.filter(([, amounts]) => amounts.some(Boolean)));
}

/** The sums and pages that make a long report are what a page would make of all records. */
async function expectReportSums({ api }: SignedIn): Promise<void> {
  // Begins and ends inside a month, so sums by month must cut February and August short instead of
  // taking them whole.
  const period = 'periodStart=2026-02-11&periodEnd=2026-08-20';
  const ask = <Reply>(path: string, query: string) => api.get<Reply>(`/api/accounting/${path}?${period}&${query}`);
  type Entries = { entries: JournalEntry[]; vat: PostedVat; broughtForward: number };
  const { entries } = await ask<Entries>('journal-entries', 'status=posted');
  expect((await ask<Entries>('journal-entries', 'summed=vat')).vat).toEqual(postedVat(entries));
  // An account's pages run opposite to the list of entries, but the lines within one entry keep
  // their order, so only the entries are reversed.
  const lines = entries.toReversed().flatMap((entry) => entry.lines);
  const debited = (some: JournalLine[]) => roundMoney(sumBy(some, (line) => line.debitAmount - line.creditAmount));
  const { entries: accounts } = await ask<Entries>('journal-entries', 'summed=account');
  // A missing count is 0 here, so a row without one breaks the total instead of passing as a
  // single line.
  expect(sumBy(accounts, ({ summedCount = 0 }) => summedCount)).toBe(lines.length);
  for (const { lines: sums } of accounts) {
    const own = lines.filter(({ accountId }) => accountId === sums[0]?.accountId);
    expect(debited(sums)).toBe(debited(own));
    // Skips three lines and takes seven. The balance brought forward is that of the skipped ones:
    // 100, -30 and 20 give 90. With three lines or fewer the page is empty and the whole balance
    // is brought forward.
    const page = await ask<Entries>('journal-entries', `accountId=${sums[0]?.accountId}&limit=7&offset=3`);
    expect(page.entries.flatMap((entry) => entry.lines)).toEqual(own.slice(3, 10));
    expect(page.broughtForward).toBe(debited(own.slice(0, 3)));
  }

  const find = async (query: string) => (await ask<{ invoices: AccountingDocument[] }>('invoices', query)).invoices;
  const all = (await find('')).filter((document) => !isRefund(document));
  const monthOf = ({ documentType, issueDate }: AccountingDocument) => `${documentType} ${issueDate.slice(0, 7)}`;
  const amounts = ({ taxAmount, creditedAmount }: AccountingDocument) => [taxAmount, creditedAmount];
  expect(totals(await find('summed=month'), monthOf, amounts)).toEqual(totals(all, monthOf, amounts));

  const counted = all.filter(isInForce);
  const sales = counted.filter(({ documentType }) => DOCUMENTS_OF.sales.includes(documentType));
  // Turns amounts into the ledger's currency by each document's rate, so 10 at 2500 becomes
  // 25,000. The document type is part of the name, which keeps credits apart from sales of the
  // same item.
  const soldLines = (some: AccountingDocument[]) =>
    some.flatMap(({ lines: sold, exchangeRate, documentType }) =>
      sold.map(({ itemName, quantity, lineSubtotal, costPrice = 0 }) => ({
        name: `${documentType} ${itemName}`,
        amounts: [lineSubtotal * exchangeRate, quantity * costPrice * exchangeRate],
      })),
    );
  const ofItem = (some: AccountingDocument[]) =>
    totals(
      soldLines(some),
      ({ name }) => name,
      (line) => line.amounts,
    );
  expect(ofItem(await find('summed=item'))).toEqual(ofItem(sales));
  const netOf = ({ totalAmount, taxAmount, exchangeRate }: AccountingDocument) =>
    (totalAmount - taxAmount) * exchangeRate;
  const sold = await find('summed=sold');
  expect(sumBy(sold, ({ summedCount = 0 }) => summedCount)).toBe(sales.length);
  expect(sumBy(sold, netOf)).toBeCloseTo(sumBy(sales, netOf), 2);
  const bought = counted.filter(({ documentType }) => DOCUMENTS_OF.purchases.includes(documentType));
  expect(sumBy(await find('summed=account'), netOf)).toBeCloseTo(sumBy(bought, netOf), 2);
  expect(await find('side=purchases&status=in_force&refunds=0')).toEqual(bought);

  const paid = async (query: string) =>
    (await api.get<{ payments: ListedPayment[] }>(`/api/accounting/payments?${query}`)).payments;
  for (const only of ['side=sales', 'side=purchases', 'side=sales&withheld=1', 'side=purchases&withheld=1']) {
    // Withheld tax is grouped by the document's rate, plain payments by the rate of the payment
    // itself.
    const rateOf = ({ currencyCode, documentRate, exchangeRate }: ListedPayment) =>
      `${currencyCode} ${only.endsWith('withheld=1') ? documentRate : exchangeRate}`;
    // The withheld amount is compared only in the withheld=1 lists; elsewhere it is 0 on both
    // sides.
    const taken = (payment: ListedPayment) => [
      payment.amount,
      only.endsWith('1') ? (payment.withholdingTaxAmount ?? 0) : 0,
    ];
    const listed = await paid(only);
    // Two empty lists would agree without proving anything.
    expect(listed.length).toBeGreaterThan(0);
    expect(totals(await paid(`${only}&summed=rate`), rateOf, taken)).toEqual(totals(listed, rateOf, taken));
  }
}

/** Each report is added up from its own records, and must come to what the ledger holds. */
async function expectSoundBooks({ api, context }: SignedIn): Promise<void> {
  const balance = (code: string) => accountBalance(context, code);
  const trial = trialBalance(context);
  expect(trial.totalDebit).toBe(trial.totalCredit);
  // Stock is carried in hundredths, hence the division before it is set against the ledger.
  expect(sumBy(holdings.list(context), carriedValue) / 100).toBeCloseTo(balance(ACCOUNT.inventory), 2);

  // Foreign amounts are rounded document by document, so a few cents may be left over.
  const all = documents.list(context);
  const owedOn = (side: 'sales' | 'purchases') => sumBy(openItems(all, side), ({ amount }) => amount);
  const tills = sales.list(context);
  const tillCredit = sumBy(tills, (sale) => sale.outstandingAmount);
  // Debt from till sales sits in the same receivables account but is no document, so it is taken
  // off separately.
  expect(Math.abs(balance(ACCOUNT.receivables) - owedOn('sales') - tillCredit)).toBeLessThan(1);
  // A credit balance is negative: -500 in the ledger and 500 owed come to 0. Hence the plus sign,
  // also for deposits and tax below.
  expect(Math.abs(balance(ACCOUNT.payables) + owedOn('purchases'))).toBeLessThan(1);

  const money = heldMoney(all);
  // Only advances belong to the deposits account, each at its own rate; other held money adds 0
  // here but is still checked for overdrawing.
  const deposits = sumBy(money, ({ holder, left }) =>
    holder.documentType === 'customer_advance' ? left * holder.exchangeRate : 0,
  );
  expect(Math.abs(balance(ACCOUNT.customerDeposits) + deposits)).toBeLessThan(1);
  expect(money.filter(({ held, drawn }) => drawn > held + 0.01)).toEqual([]);

  const taxOn = (...types: AccountingDocument['documentType'][]) =>
    sumBy(
      types.flatMap((type) => [...bookedDocuments(context, ALL_YEAR, type)].flat()),
      (document) => document.taxAmount,
    );
  // Till prices include 18% tax: a sale of 1,180 holds 180. It is rounded sale by sale before
  // adding.
  const tillVat = sumBy(tills, (sale) => roundMoney((sale.totalAmount * 0.18) / 1.18));
  // Credits work against their own side: a credit note lowers the tax due, a vendor credit raises
  // it again.
  const vat = taxOn('invoice', 'vendor_credit') - taxOn('credit_note', 'bill', 'expense') + tillVat;
  expect(Math.abs(balance(ACCOUNT.outputVat) + balance(ACCOUNT.inputVat) + vat)).toBeLessThan(1);
  const period = { periodStart: ALL_YEAR.from, periodEnd: ALL_YEAR.to };
  const { content } = await api.post<ExportReply>('/api/reporting/export', { reportKey: 'vat-report', ...period });
  // The last field of the exported text is compared with the tax due. Missing content becomes NaN,
  // which fails the comparison.
  expect(Math.abs(Number(content?.trim().split(',').at(-1)) - vat)).toBeLessThan(1);
}

it.each([7, 2026])('keeps the books sound through random trading, seed %d', { timeout: 300_000 }, async (seed) => {
  const company = await testCompany();
  const { api, context } = company;
  companies.update(context, context.tenantId, { vrn: '40-031245-K' });
  const goods = await Promise.all(
    ['Cement', 'Paint'].map((name) =>
      api.post<Item>('/api/inventory/items', { name, itemType: 'goods', standardCost: 600, quantity: 50 }),
    ),
  );
  const act = randomActs(company, goods, seededRandom(seed));
  let refused = 0;
  for (let step = 1; step <= STEPS; step += 1) {
    await act().catch((error: unknown) => {
      if (!(error instanceof Refusal) || error.status >= 500) throw error;
      refused += 1;
    });
    // Also runs after a refused act, so a refusal that left half of its changes behind is noticed
    // at that very step.
    await expectSoundBooks(company);
  }
  // If 250 or more of the 500 steps were refused, too little trading would have happened for the
  // checks to mean much.
  expect(refused).toBeLessThan(STEPS / 2);
  expectKeptSums(company);
  for (const type of ['invoice', 'credit_note', 'bill'] as const) {
    const sales = bookedSales(context, ALL_YEAR, type);
    const booked = [...bookedDocuments(context, ALL_YEAR, type)].flat();
    // The grouped rows must stand for each booked document once, before their amounts are compared
    // to within half a unit.
    expect(sumBy(sales, ({ count }) => count)).toBe(booked.length);
    for (const amount of ['totalAmount', 'paidAmount', 'outstandingAmount'] as const)
      expect(sumBy(sales, (row) => row[amount])).toBeCloseTo(
        sumBy(booked, (document) => document[amount]),
        0,
      );
  }
  await expectFoundDocuments(company);
  await expectReportSums(company);

  const { assets, liabilities, equity } = balanceSheet(context);
  const cash = await cashFlow(context);
  expect(assets.total).toBeCloseTo(liabilities.total + equity.total, 2);
  expect(sumBy(cash.operating.lines, (line) => line.amount)).toBeCloseTo(cash.operating.total, 2);
  // No opening cash is added, since the company began with none: the three flows alone must come
  // to the closing balance.
  expect(cash.operating.total + cash.investing.total + cash.financing.total).toBeCloseTo(cash.closingCash, 2);
});
