/*
 * Lets a member spend or give back money held on an advance, a credit note or a supplier credit.
 * `heldActions` offers both as menu actions and `offerRefund` offers the refund in a toast after a
 * credit note. Either way `withHeld` reads the current books first and opens a dialog only if
 * something is left. The use dialog pays an open invoice or bill in the same currency; the refund
 * dialog records a new document through the invoices endpoint. Sales and purchases share this code
 * and differ in wording, accounts and the direction of the money.
 */
import { Banknote, Undo2 } from 'lucide-preact';
import { isInForce, isSpent } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { mayPayFor, refundOfHeld, useOfHeld, WITHHELD_ACCOUNTS } from '#contract/accounting/held-money.ts';
import { ledgerSource } from '#contract/accounting/payment-source.ts';
import { exactPayment } from '#contract/accounting/shown-sums.ts';
import { today } from '#contract/calendar-day.ts';
import { isCashAccount } from '#contract/ledger/cash-account-rules.ts';
import { STANDARD_CHART } from '#contract/ledger/standard-accounts.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText, mapResult } from '#core/requests/request.ts';
import { companyInQuery } from '#core/session/company-data.ts';
import { tenantId } from '#core/session/session-store.ts';
import { DayRateField } from '#features/currency/day-rate-field.tsx';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import { lastPayAccount } from '#features/financial-data/last-pay-account.ts';
import { fetchAccounts } from '#features/financial-data/statement-requests.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { createFillIn } from '#ui/form/fill-in.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { SearchSelectField } from '#ui/form/search-select-field.tsx';
import { type Held, type HeldBooks, readHeldBooks, sideOf } from './held-books.ts';

/**
 * The refund offer stays for 12 seconds, to leave time to press its button.
 */
const REFUND_OFFER_MS = 12_000;

/**
 * Held sums are shown in the holder's own currency, which need not be the base currency.
 */
const inCurrencyOf =
  ({ currencyCode }: AccountingDocument) =>
  (amount: number) =>
    formatMoney(amount, currencyCode);

const describe = ({ holder, left }: Held) =>
  `${holder.referenceNumber} · ${holder.customerName} · ${inCurrencyOf(holder)(left)}`;

/**
 * Returns the message to show under the amount, or false when the amount is fine.
 */
function amountProblem(amount: number, most: number, holder: AccountingDocument): string | false {
  // Written as a negation so that NaN is refused along with zero and negative sums.
  if (!(amount > 0)) return lang('Enter a valid amount.', 'Weka kiasi sahihi.');
  const held = inCurrencyOf(holder)(most);
  // Compares the sum that `exactPayment` makes of the typed one. Both submits call it with the
  // same arguments, so the sum that was checked is the sum that is sent.
  const isTooMuch = exactPayment(amount, most, holder.currencyCode) > most;
  return isTooMuch && lang(`Only ${held} can be taken.`, `Kinachoweza kuchukuliwa ni ${held} tu.`);
}

/**
 * The same act from two sides: the company refunds a customer, but gets its money back from a
 * supplier.
 */
const backLabel = (isSale: boolean) => (isSale ? lang('Refund', 'Rudisha pesa') : lang('Money back', 'Pesa zimerudi'));

/**
 * Opens the form only if something can be paid in the holder's currency. Otherwise a toast says
 * why and the promise resolves to undefined, which `heldActions` takes as nothing done.
 */
function openUseDialog(money: Held, owing: AccountingDocument[]): Promise<unknown> {
  const { holder, left } = money;
  const isSale = sideOf(holder) === 'sales';
  const payable = owing.filter((own) => mayPayFor(holder, own));
  const open = payable.filter((own) => own.currencyCode === holder.currencyCode);
  // Takes the first of each list, or undefined from an empty one. Nothing is sorted here, so
  // `owing` has to arrive with the oldest first.
  const [[foreign], [oldest]] = [payable, open];
  // Something is payable, but all of it in other currencies. The way round is to give the money
  // back here and record a payment there.
  if (!oldest && foreign) {
    const { referenceNumber, currencyCode } = foreign;
    const way = backLabel(isSale);
    toast(
      lang(
        `${referenceNumber} is in ${currencyCode}. Choose “${way}” here, then record the payment there.`,
        `${referenceNumber} ni ya ${currencyCode}. Chagua “${way}” hapa, kisha rekodi malipo huko.`,
      ),
      'info',
    );
    return Promise.resolve();
  }
  if (!oldest) {
    toast(
      isSale
        ? lang(`${holder.customerName} has no unpaid invoice.`, `${holder.customerName} hana ankara isiyolipwa.`)
        : lang(`No bill of ${holder.customerName} is unpaid.`, `Hakuna bili ya ${holder.customerName} isiyolipwa.`),
      'info',
    );
    return Promise.resolve();
  }
  // An id that is not among the open documents owes 0, so nothing can be taken for it.
  const owed = (id: string) => open.find(({ invoiceId }) => invoiceId === id)?.outstandingAmount ?? 0;
  // Neither more than is held nor more than is owed: with 500 left and 300 owed it is 300, and
  // with 800 owed it is 500.
  const most = (id: string) => Math.min(left, owed(id));
  // Starts from the same sum as the form's initial amount. Choosing another invoice then offers
  // the most for that one.
  const fillAmount = createFillIn<number>({ filled: most(oldest.invoiceId) });
  return openFormDialog({
    id: 'useHeldMoneyModal',
    title: isSale ? lang('Use on invoice', 'Tumia kwenye ankara') : lang('Use on bill', 'Tumia kwenye bili'),
    description: describe(money),
    submitLabel: lang('Use', 'Tumia'),
    initial: { invoiceId: oldest.invoiceId, amount: most(oldest.invoiceId), day: today() },
    // The limit follows the chosen invoice, so the same amount can be fine for one and too much
    // for another.
    validate: ({ invoiceId, amount }) => ({ amount: amountProblem(amount, most(invoiceId), holder) }),
    submit: ({ invoiceId, amount, day }) =>
      companyInQuery.call('POST /accounting/invoices/:invoiceId/pay', {
        params: { invoiceId },
        body: useOfHeld(holder, { day, amount: exactPayment(amount, most(invoiceId), holder.currencyCode) }),
      }),
    success: isSale
      ? lang('The invoice was paid from what is held.', 'Ankara imelipwa kwa pesa zilizoshikiliwa.')
      : lang('The bill was paid from the credit.', 'Bili imelipwa kwa krediti.'),
    failure: lang('Could not use this money.', 'Imeshindwa kutumia pesa hizi.'),
    // The label adds the customer's name only where it differs from the holder's, since one holder
    // may pay for documents under another name.
    body: (form) => (
      <>
        <PickerField
          field={form.fields.invoiceId}
          ofPeople
          label={isSale ? WORDS.invoice() : lang('Bill', 'Bili')}
          required
          wide
          options={open.map(({ invoiceId, referenceNumber, customerName, outstandingAmount }) => ({
            value: invoiceId,
            label: customerName === holder.customerName ? referenceNumber : `${referenceNumber} · ${customerName}`,
            aside: inCurrencyOf(holder)(outstandingAmount),
          }))}
          onSelect={({ value }) => fillAmount(form.fields.amount, most(value))}
        />
        <MoneyField field={form.fields.amount} label={WORDS.amount()} currency={holder.currencyCode} required />
        <DateField field={form.fields.day} label={WORDS.date()} required />
      </>
    ),
  });
}

/** With the account of the tax that was withheld, where some of it can go back. */
async function loadSources(taxAccount: string | false) {
  // Keeps cash accounts and the one tax account. When `taxAccount` is false it equals no account
  // code, so only cash accounts remain.
  return mapResult(await fetchAccounts(), (accounts) =>
    accounts
      .filter((account) => isCashAccount(account) || account.accountCode === taxAccount)
      .map(({ accountCode, name }) => ({
        value: ledgerSource(accountCode),
        label: `${accountCode} — ${shownAccountName(name)}`,
      })),
  );
}

/**
 * What is left may be part cash and part withheld tax, and each part goes back from its own
 * account. With 100 left, 95 in cash and 5 as tax, the form opens with 95, and choosing the tax
 * account limits it to 5.
 */
function openRefundDialog(money: Held): Promise<unknown> {
  const { holder, left, inCash, asTax } = money;
  const hasTax = inCash < left && asTax > 0;
  const isSale = sideOf(holder) === 'sales';
  // A refund to a customer goes out and money from a supplier comes in, so the last used account
  // is remembered apart for each direction.
  const lastSource = lastPayAccount[isSale ? 'out' : 'in'];
  const taxAccount = WITHHELD_ACCOUNTS[sideOf(holder)];
  // Falls back to the bare account code if the standard chart has no such account.
  const taxName = shownAccountName(STANDARD_CHART[taxAccount]?.[0] ?? taxAccount);
  const isTax = (source: string) => source === ledgerSource(taxAccount);
  // The limit depends on the account. Choosing another one lowers an amount above its limit but
  // never raises a smaller one, so a sum typed on purpose stays.
  const most = (source: string) => (isTax(source) ? asTax : inCash);
  const tax = inCurrencyOf(holder)(asTax);
  const isForeign = holder.currencyCode !== BASE_CURRENCY;
  return openFormDialog({
    id: 'refundHeldMoneyModal',
    title: isSale ? lang('Refund', 'Rudisha pesa') : lang('Money back from supplier', 'Pesa kutoka kwa msambazaji'),
    description: describe(money),
    submitLabel: isSale ? lang('Refund', 'Rudisha pesa') : lang('Record money back', 'Rekodi pesa zilizorudi'),
    initial: {
      amount: inCash || asTax,
      source: inCash > 0 ? (lastSource.read() ?? '') : ledgerSource(taxAccount),
      day: today(),
      exchangeRate: holder.exchangeRate,
      hasOwnRate: false,
    },
    // Checked again with the account chosen at that moment, because the amount can be edited after
    // the account was picked.
    validate: ({ amount, source }) => ({ amount: amountProblem(amount, most(source), holder) }),
    submit: ({ source, amount: typed, day, exchangeRate }) => {
      const amount = exactPayment(typed, most(source), holder.currencyCode);
      // A rate is sent only when foreign money really moves through a cash account. In the base
      // currency, from the tax account or with a rate that is not above 0, it stays undefined.
      const paymentRate = isForeign && !isTax(source) && exchangeRate > 0 ? exchangeRate : undefined;
      const body = {
        ...refundOfHeld(holder, source, { amount, day, paymentRate }),
        branchId: holder.branchId,
        tenantId: tenantId(),
      };
      return companyInQuery.call('POST /accounting/invoices', { body });
    },
    // The tax account is not remembered; otherwise the next refund would open with it although
    // cash is held.
    onSaved: (_reply, { source }) => isTax(source) || lastSource.write(source),
    success: isSale
      ? lang('Refund recorded.', 'Pesa zilizorudishwa zimerekodiwa.')
      : lang('Money recorded.', 'Pesa zimerekodiwa.'),
    failure: lang('Could not record this refund.', 'Imeshindwa kurekodi pesa zilizorudishwa.'),
    // The notice and the tax account in the list both hang on `hasTax`. The day's rate disappears
    // once the tax account is chosen, in step with the submit, which then sends none.
    body: ({ fields, values, set, prefill }) => (
      <>
        {hasTax && (
          <Notice>
            {lang(
              `${tax} of this was withheld as tax and never came in cash. It goes back from ${taxName}, or pays another ${isSale ? 'invoice' : 'bill'}.`,
              `${tax} za kiasi hiki zilizuiwa kama kodi, hazikuingia kama pesa. Zinarudi kutoka ${taxName}, au zinalipa ${isSale ? 'ankara' : 'bili'} nyingine.`,
            )}
          </Notice>
        )}
        <MoneyField field={fields.amount} label={WORDS.amount()} currency={holder.currencyCode} required />
        <SearchSelectField
          field={fields.source}
          label={isSale ? lang('Paid From', 'Imelipwa Kutoka') : lang('Deposit To', 'Weka Kwenye')}
          placeholder={lang('Choose account…', 'Chagua akaunti…')}
          load={() => loadSources(hasTax && taxAccount)}
          onSelect={({ value }) => fields.amount.value > most(value) && set({ amount: most(value) })}
          required
        />
        <DateField
          field={fields.day}
          label={isSale ? lang('Date given back', 'Tarehe ya kurudisha') : lang('Date received', 'Tarehe ya kupokea')}
          required
        />
        {isForeign && !isTax(values.source) && (
          <DayRateField id="refund_rate" form={{ fields, prefill }} currency={holder.currencyCode} on={values.day} />
        )}
      </>
    ),
  });
}

/** Reads what is left at this moment, since money may have been used or refunded elsewhere. */
async function withHeld(holder: AccountingDocument, act: (money: Held, books: HeldBooks) => unknown): Promise<unknown> {
  // Asks for the books of this holder's customer only, on the side the holder belongs to.
  const books = await readHeldBooks(sideOf(holder), { customerId: holder.customerId });
  if (!books.ok) return toast(failureText(books), 'error');
  const money = books.data.money.find((own) => own.holder.invoiceId === holder.invoiceId);
  // A holder that is no longer listed and one with 0 left both end in the toast below.
  if (money?.left) return act(money, books.data);
  const { referenceNumber } = holder;
  toast(lang(`Nothing is left on ${referenceNumber}.`, `Hakuna kilichobaki kwenye ${referenceNumber}.`), 'info');
}

/** Says of a new credit note what it leaves beyond the debt: until that is given back, the till holds less than the books. */
export async function offerRefund(note: AccountingDocument): Promise<void> {
  // A spent note needs no request. `books` is then undefined, and the checks below end without a
  // message, just as they do after a failed read.
  const books = isSpent(note) ? undefined : await readHeldBooks('sales', { customerId: note.customerId });
  const money = books?.ok && books.data.money.find(({ holder }) => holder.invoiceId === note.invoiceId);
  // The toast below, with its word that the note was saved, appears only if there is money to give
  // back.
  if (!money || !money.left) return;
  const [number, sum] = [note.referenceNumber, inCurrencyOf(note)(money.left)];
  const text = lang(
    `Credit note ${number} saved. ${sum} is left to give back.`,
    `Hati ya krediti ${number} imehifadhiwa. ${sum} zimebaki za kurudisha.`,
  );
  // Goes through `withHeld` so that the books are read again when the button is pressed; the sum
  // in the toast may be out of date by then.
  const run = () => withHeld(note, openRefundDialog);
  toast(text, 'success', { duration: REFUND_OFFER_MS, action: { label: backLabel(true), run } });
}

/** What can be done with the money that an advance, a credit note or a supplier credit holds. */
export function heldActions(holder: AccountingDocument, leave?: () => void): Action[] {
  // Tests the sums as well as the status: a holder of 500 with 500 paid offers nothing, even if
  // `isSpent` does not say so.
  const isUsedUp = isSpent(holder) || holder.paidAmount >= holder.totalAmount;
  // An empty list means no actions for holders that are not in force, are confidential or are used
  // up.
  if (!isInForce(holder) || holder.isConfidential || isUsedUp) return [];
  const isSale = sideOf(holder) === 'sales';
  return [
    {
      label: isSale ? lang('Use on invoice', 'Tumia kwenye ankara') : lang('Use on bill', 'Tumia kwenye bili'),
      icon: Banknote,
      // `leave` runs only after the dialog resolves to something truthy, so a toast in place of
      // the dialog keeps the member on the page.
      run: () => withHeld(holder, async (money, { owing }) => (await openUseDialog(money, owing)) && leave?.()),
    },
    {
      label: backLabel(isSale),
      icon: Undo2,
      // The refund needs no list of open documents, so only the money is taken from what
      // `withHeld` hands over.
      run: () => withHeld(holder, async (money) => (await openRefundDialog(money)) && leave?.()),
    },
  ];
}
