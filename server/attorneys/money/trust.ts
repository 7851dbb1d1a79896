/*
 * Keeps the money held for clients in two records that have to agree: trust intents, from which a
 * case's balance is worked out, and ledger entries between the trust bank account and the funds
 * held. A movement is checked against the balance, pays its invoice if it has one, is stored as an
 * intent and is then posted. Taking it back cancels the intent, reverses the entry and removes the
 * link. The intent itself stays, so a restored payment can post it again.
 */
import type * as v from 'valibot';
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { exactPayment } from '#contract/accounting/shown-sums.ts';
import type { FinanceLink, TrustIntent, trustInput } from '#contract/attorneys/case-records.ts';
import { type Matter, trustBalance } from '#contract/attorneys/matter.ts';
import { inBoth } from '#contract/both-languages.ts';
import { today } from '#contract/calendar-day.ts';
import { BASE_CURRENCY, roundMoney, toMinorUnits } from '#contract/money.ts';
import { payDocument } from '#server/accounting/documents/payments.ts';
import { accounts, ownAccount } from '#server/ledger/accounts.ts';
import { listEntries } from '#server/ledger/journal.ts';
import { credit, debit, postEntry, reserveAccount, reverseEntries } from '#server/ledger/posting.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { financeLinks, trustIntents } from '../cases/case-file-records.ts';
import { matters } from '../firm-records.ts';
import { invoiceOfCase } from './case-invoices.ts';

/**
 * The accounts are found by these names, here and in heldInLedger, so a changed name would no
 * longer match the accounts already in the books.
 */
const TRUST_BANK = 'Client Trust Bank Account';
const FUNDS_HELD = 'Client Trust Funds Held';
const SOURCE_TYPE = 'trust_intent';

/** What a movement adds to the case's finances. Money that is paid out adds nothing. */
const LINK_KINDS: Partial<Record<TrustIntent['kind'], FinanceLink['kind']>> = {
  deposit: 'trust_deposit',
  apply_to_invoice: 'trust_apply',
};

for (const name of [TRUST_BANK, FUNDS_HELD])
  reserveAccount(name, SOURCE_TYPE, [
    `${name} holds clients’ money. Record a trust movement on the client’s case.`,
    `${name} ina fedha za wateja. Rekodi amana kwenye shauri la mteja.`,
  ]);

/** What each trust movement added, in the ledger, to the money held for clients. */
export function heldInLedger(context: TenantContext): Map<string | null, number> {
  // If the account has not been opened there is no code, no line matches it, and each movement
  // counts as 0.
  const accountCode = accounts.findBy(context, { name: FUNDS_HELD, isSystem: true })?.accountCode;
  const entries = listEntries(context, { referenceType: SOURCE_TYPE }).filter(({ status }) => status === 'posted');
  return new Map(
    entries.map(({ referenceId, lines }) => {
      // Credit less debit, because this account shows what is owed to clients: a deposit comes out
      // positive and a payout negative.
      const held = lines.find((line) => line.accountCode === accountCode);
      return [referenceId, held ? held.creditAmount - held.debitAmount : 0];
    }),
  );
}

/** The money leaves the trust account for the firm's own bank, where it pays the invoice. Answers the payment's id. */
function payInvoice(
  context: TenantContext,
  { matterNo }: Matter,
  invoice: AccountingDocument,
  paidAmount: number,
  paymentDate: string | undefined,
) {
  if (invoice.currencyCode !== BASE_CURRENCY)
    refuse(409, 'currency_not_supported', [
      'Trust money can only pay an invoice in shillings.',
      'Fedha za amana hulipia ankara ya shilingi pekee.',
    ]);
  const payment = {
    paidAmount,
    paymentDate,
    paymentMethod: 'bank_transfer',
    paymentReference: inBoth([`Trust ${matterNo}`, `Amana ${matterNo}`]),
  };
  // The new payment is taken to be the last in the list. Its id ties the movement to the payment,
  // and followTrustPayments needs it later.
  return payDocument(context, invoice, payment).payments.at(-1)?.paymentId;
}

/**
 * Worked out from the intents at each call, so the answer depends on whether it is asked before or
 * after a change to them.
 */
const heldFor = (context: TenantContext, matterId: string) => trustBalance(trustIntents.list(context, { matterId }));

function requireHeld(held: number, amountTzs: number): void {
  // An amount equal to the balance passes, so a case can be emptied to zero.
  if (amountTzs <= held) return;
  refuse(409, 'trust_balance_too_low', [
    `This case holds only TSh ${held.toLocaleString('en-US')} in trust.`,
    `Shauri hili lina amana ya TSh ${held.toLocaleString('en-US')} tu.`,
  ]);
}

/** The trust bank account and what is owed to clients move together, so the two are always equal. */
function post(context: TenantContext, matter: Matter, intent: TrustIntent, date = intent.date ?? today()): void {
  const { kind, amountTzs, trustIntentId, accountingInvoiceId, matterId, notes } = intent;
  // The sign carries the direction, so the same debit and credit lines serve both ways: a deposit
  // of 50,000 raises both accounts, and a payout of 50,000 lowers both.
  const moved = toMinorUnits(kind === 'deposit' ? amountTzs : -amountTzs);
  // The intent's id is the source of the entry, and takeBack reverses the entry by it.
  postEntry(context, {
    date,
    narration: inBoth([`Trust ${kind.replaceAll('_', ' ')}, ${matter.matterNo}`, `Amana ya shauri ${matter.matterNo}`]),
    source: { type: SOURCE_TYPE, id: trustIntentId },
    branchId: matter.branchId,
    lines: [debit(ownAccount(context, TRUST_BANK, 1460), moved), credit(ownAccount(context, FUNDS_HELD, 2360), moved)],
  });
  // A kind without an entry in LINK_KINDS gets no link, and takeBack then has none to remove.
  const linkKind = LINK_KINDS[kind];
  if (linkKind)
    financeLinks.insert(context, {
      matterId,
      kind: linkKind,
      accountingInvoiceId,
      amountTzs,
      notes,
      date,
      trustIntentId,
    });
}

/** On its own day in both accounts. */
function takeBack(context: TenantContext, intent: TrustIntent): void {
  const { trustIntentId, matterId, kind, amountTzs, accountingInvoiceId } = intent;
  trustIntents.update(context, trustIntentId, { status: 'cancelled' });
  reverseEntries(context, { type: SOURCE_TYPE, id: trustIntentId });
  const linkKind = LINK_KINDS[kind];
  if (!linkKind) return;
  const links = financeLinks.list(context, { matterId, kind: linkKind });
  // The movement's own id comes first, so of two deposits of the same amount the right link goes.
  // The fallback by amount and invoice looks only at links that name no movement.
  const link =
    links.find((one) => one.trustIntentId === trustIntentId) ??
    // Older ones do not name their movement.
    links.find(
      (one) => !one.trustIntentId && one.amountTzs === amountTzs && one.accountingInvoiceId === accountingInvoiceId,
    );
  if (link) financeLinks.remove(context, link.financeLinkId);
}

/** Whole shillings leave the trust account, unless that empties it: 78,667 settle an invoice of 78,666.67. */
function amountsOf(typed: number, held: number, invoice: AccountingDocument | undefined) {
  // Undefined for a deposit or a payout, where the typed amount stands.
  const owed = invoice?.outstandingAmount;
  // Two sums, as they can differ by a fraction: 78,667 typed against 78,666.67 gives paid
  // 78,666.67. That equals what is owed, so taken starts from the rounded 78,667, and the second
  // exactPayment fits it to the balance held.
  const paid = owed === undefined ? typed : exactPayment(typed, owed, BASE_CURRENCY);
  return { paid, taken: exactPayment(paid === owed ? Math.round(owed) : typed, held, BASE_CURRENCY) };
}

export function moveTrustMoney(
  context: TenantContext,
  matter: Matter,
  input: v.InferOutput<typeof trustInput>,
): TrustIntent {
  const { matterId } = matter;
  const { kind, notes, date } = input;
  const held = heldFor(context, matterId);
  const invoice = kind === 'apply_to_invoice' ? invoiceOfCase(context, matter, input.accountingInvoiceId) : undefined;
  const typed = roundMoney(input.amountTzs);
  const { paid, taken } = amountsOf(typed, held, invoice);
  // A deposit is not fitted to the balance, which it is about to raise.
  const amountTzs = kind === 'deposit' ? typed : taken;
  // Must come before payInvoice, or an invoice would be paid with money that the case does not
  // hold.
  if (kind !== 'deposit') requireHeld(held, amountTzs);
  const accountingInvoiceId = invoice?.invoiceId;
  // The invoice receives paid, while the trust account gives taken. The payment is made first
  // because the intent stores its id.
  const paymentId = invoice && payInvoice(context, matter, invoice, paid, date);
  const intent = trustIntents.insert(context, {
    matterId,
    kind,
    notes,
    amountTzs,
    accountingInvoiceId,
    date,
    paymentId,
    status: 'posted',
  });
  post(context, matter, intent);
  return intent;
}

/** For what was entered wrongly, and is entered again as it should be. */
export function cancelTrustMovement(context: TenantContext, { matterId, matterNo }: Matter, id: string): void {
  // Looked up by both ids, so a movement of another case is reported as missing.
  const intent = trustIntents.findBy(context, { trustIntentId: id, matterId }) ?? refuseAsMissing('trust intent');
  const { kind, amountTzs, status, paymentId } = intent;
  if (status !== 'posted') return;
  if (paymentId)
    refuse(409, 'paid_from_trust', [
      'This money has paid an invoice. Delete that payment in Accounting, and the money is back in trust.',
      'Fedha hizi zimelipia ankara. Futa malipo hayo kwenye Uhasibu, na fedha zitarudi kwenye amana.',
    ]);
  // A deposit of 50,000 of which 20,000 was paid out leaves 30,000 held. Cancelling it would bring
  // the case to -20,000, so it is refused.
  if (kind === 'deposit' && amountTzs > heldFor(context, matterId))
    refuse(409, 'trust_money_used', [
      'Part of this money has been paid out or has paid an invoice. Take that back first.',
      'Sehemu ya fedha hizi imeshatolewa au imelipia ankara. Rudisha hiyo kwanza.',
    ]);
  takeBack(context, intent);
  recordAudit(context, { entityType: 'matter', entityId: matterId, action: 'trust_cancelled', summary: matterNo });
}

/**
 * A payment from trust that is deleted in Accounting puts the money back, on its own day in both accounts; restoring it
 * takes the money out again.
 */
export function followTrustPayments(context: TenantContext, invoice: AccountingDocument): void {
  const { invoiceId: accountingInvoiceId, payments } = invoice;
  for (const intent of trustIntents.list(context, { accountingInvoiceId })) {
    const { trustIntentId, paymentId, matterId, amountTzs, status } = intent;
    // A movement without a payment has nothing to follow.
    if (!paymentId) continue;
    // Refused before the payments are compared, so an invoice cannot leave force while trust money
    // stands against it.
    if (status === 'posted' && !isInForce(invoice))
      refuse(409, 'paid_from_trust', [
        'The client’s trust money has paid part of this invoice. Delete that payment first, or make a credit note.',
        'Fedha za amana za mteja zimelipia sehemu ya ankara hii. Futa malipo hayo kwanza, au andaa hati ya krediti.',
      ]);
    const payment = payments.find((one) => one.paymentId === paymentId);
    // The payment is gone from the invoice although the movement still stands, so the money
    // returns to the case.
    if (status === 'posted' && !payment) {
      takeBack(context, intent);
    }
    if (status === 'cancelled' && payment) {
      // The money may have been paid out in the meantime, so restoring the payment needs the full
      // amount to be held again.
      requireHeld(heldFor(context, matterId), amountTzs);
      // The update is evaluated before post runs, so the intent is posted again by then. The entry
      // takes the payment's date, not the intent's own.
      post(
        context,
        matters.get(context, matterId),
        trustIntents.update(context, trustIntentId, { status: 'posted' }),
        payment.paymentDate,
      );
    }
  }
}
