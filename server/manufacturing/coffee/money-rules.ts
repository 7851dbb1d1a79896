import type { DocumentInput } from '#contract/accounting/document.ts';
import { normalisePaymentSource } from '#contract/accounting/payment-source.ts';
import { inBoth } from '#contract/both-languages.ts';
import { today } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { detailNumber, type Details, detailText, entriesOf } from '#contract/manufacturing/action.ts';
import { batchOf, DELIVERY_TYPES } from '#contract/manufacturing/coffee/chain.ts';
import {
  ACCOUNT_TYPES,
  ADVANCE,
  advancesOwed,
  DEDUCTED_KEY,
  earningsOf,
  farmerOf,
  isGrant,
  KEPT_ONCE_KEY,
  payoutPool,
  payoutsOf,
  SETTLEMENT,
  sharePool,
} from '#contract/manufacturing/coffee/growers.ts';
import { acceptedKg, isConsigned, outrightAmount, PRICE_KEY } from '#contract/manufacturing/coffee/weight-chain.ts';
import { VAT_KEY, vatRateIn } from '#contract/manufacturing/trade-lines.ts';
import { roundMoney, toMinorUnits } from '#contract/money.ts';
import { isSameName, nameKey } from '#contract/name-key.ts';
import type { Words } from '#contract/wording.ts';
import { cashAccountFor } from '#server/accounting/documents/document-postings.ts';
import { lineWithVatIncluded } from '#server/accounting/documents/vat-included.ts';
import { credit, debit, postEntry, reverseEntries } from '#server/ledger/posting.ts';
import { isOpenDay } from '#server/ledger/transaction-lock.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { bookDocument, currencyOf, dayOf } from '../action-books.ts';
import { type ActionRecord, actions, liveActions } from '../action-records.ts';
import { defineActionRules, requireVatRate } from '../action-rules.ts';
// A delivery is paid on the weights that these work out, so they are defined first.
import './record-rules.ts';

const entrySource = ({ actionId }: ActionRecord) => ({ type: 'coffee_advance', id: actionId });

const rateOf = (details: Details) => currencyOf(details).exchangeRate;

/** On a delivery that got its price later: the moment from which its payment counts. */
const PAID_SINCE = '_paidSince';

/** On a delivery whose month was locked when its price came: the day on which its payment is booked. */
const BOOKED_ON = '_bookedOn';

const bookedOn = (action: ActionRecord) => detailText(action.details, BOOKED_ON) || dayOf(action);

/** Makes these the record's entries on the growers' advances: shillings lent against that account, or cleared if negative. */
function postAdvances(
  context: MemberContext,
  action: ActionRecord,
  against: string,
  changes: { farmer: string; shillings: number }[],
): void {
  reverseEntries(context, entrySource(action));
  for (const { farmer, shillings } of changes) {
    const amount = toMinorUnits(shillings);
    if (amount === 0) continue;
    const what: Words =
      amount > 0 ? ['Advance to a grower', 'Mkopo kwa mkulima'] : ['Advance recovered', 'Mkopo uliokatwa'];
    postEntry(context, {
      date: bookedOn(action),
      narration: `${inBoth(what)}: ${farmer}`,
      source: entrySource(action),
      branchId: action.branchId,
      lines: [debit(ACCOUNT.supplierAdvances, amount), credit(against, amount)],
    });
  }
}

/** What was kept back is part of what the coffee cost. */
function postKeptBack(context: MemberContext, action: ActionRecord): void {
  const changes = earningsOf(action).map(({ farmer, deducted }) => ({ farmer, shillings: -deducted }));
  postAdvances(context, action, ACCOUNT.costOfSales, changes);
}

/** Nothing when there is nothing to pay. */
function expenseOf(
  customerName: string,
  description: string,
  amount: number,
  accountCode: string = ACCOUNT.costOfSales,
): DocumentInput | undefined {
  const lines = [{ description, quantity: 1, unitPrice: roundMoney(amount), taxRate: 0 }];
  return roundMoney(amount) > 0 ? { documentType: 'expense', customerName, accountCode, lines } : undefined;
}

/**
 * What a payment to a grower may keep back. A correction never reaches for an advance that was given later, and where
 * it leaves what the grower earned, it leaves what was kept back.
 */
function recoverable(context: MemberContext, before?: ActionRecord) {
  const others = liveActions(context, ...ACCOUNT_TYPES).filter(({ actionId }) => actionId !== before?.actionId);
  const owedNow = advancesOwed(others);
  const paidSince = before && (detailText(before.details, PAID_SINCE) || before.createdAt);
  const owedThen = paidSince ? advancesOwed(others.filter(({ createdAt }) => createdAt <= paidSince)) : owedNow;
  const paidBefore = before ? earningsOf(before) : [];
  return (name: string, shillings: number) => {
    const farmer = nameKey(name);
    const { payout = 0, deducted = 0 } = paidBefore.find((share) => nameKey(share.farmer) === farmer) ?? {};
    const isAsPaid = before && roundMoney(payout * rateOf(before.details)) === roundMoney(shillings);
    const reachable = isAsPaid ? deducted : Math.max(deducted, owedThen.get(farmer) ?? 0);
    return Math.max(0, Math.min(roundMoney(shillings), owedNow.get(farmer) ?? 0, reachable));
  };
}

defineActionRules(ACCOUNT_TYPES, { reverse: (context, action) => reverseEntries(context, entrySource(action)) });

const settlementsOf = (context: MemberContext, batch: string) =>
  liveActions(context, SETTLEMENT).filter(({ details }) => batchOf(details) === batch);

/** A consignor's share of a batch, which is fixed once the batch is settled. */
const stakeOf = (delivery?: ActionRecord) =>
  delivery && isConsigned(delivery.details)
    ? [batchOf(delivery.details), nameKey(farmerOf(delivery.details)), acceptedKg(delivery.details)].join('|')
    : '';

function requireUnsettled(context: MemberContext, delivery?: ActionRecord): void {
  if (delivery && isConsigned(delivery.details) && settlementsOf(context, batchOf(delivery.details)).length > 0) {
    refuse(409, 'already_settled', [
      'This batch has already been settled. Cancel its settlements first, then enter them again.',
      'Kundi hili limeshalipwa. Futa kwanza malipo yake ya amana, kisha yaingize upya.',
    ]);
  }
}

function payDelivery(context: MemberContext, action: ActionRecord): void {
  const { details } = action;
  const deducted = detailNumber(details, DEDUCTED_KEY);
  const description = inBoth([
    `Coffee, ${acceptedKg(details)} kg (${batchOf(details)})`,
    `Kahawa, kilo ${acceptedKg(details)} (${batchOf(details)})`,
  ]);
  const payment = expenseOf(farmerOf(details), description, outrightAmount(details) - deducted / rateOf(details));
  bookDocument(context, action, 'payment', payment && { ...payment, issueDate: bookedOn(action) });
  postKeptBack(context, action);
}

const keptOnceFrom = (payment: ActionRecord, farmer: string) =>
  earningsOf(payment).find((share) => isSameName(share.farmer, farmer))?.keptOnce ?? 0;

defineActionRules(DELIVERY_TYPES, {
  complete(context, details, before) {
    // Until it had a price it took part in no deduction, so it counts as new when the price comes.
    const paidBefore = before && outrightAmount(before.details) > 0 ? before : undefined;
    const payable = outrightAmount(details) * rateOf(details);
    const isLocked = before && !isOpenDay(context, dayOf({ ...before, details }));
    return {
      [DEDUCTED_KEY]: recoverable(context, paidBefore)(farmerOf(details), payable),
      ...(before && !paidBefore && { [PAID_SINCE]: now().toISOString() }),
      ...(isLocked && !paidBefore && payable > 0 && { [BOOKED_ON]: today() }),
      ...(before && { [KEPT_ONCE_KEY]: keptOnceFrom(before, farmerOf(details)) }),
    };
  },
  apply(context, action, before) {
    if (stakeOf(action) !== stakeOf(before))
      for (const delivery of [action, before]) requireUnsettled(context, delivery);
    payDelivery(context, action);
  },
  reverse: requireUnsettled,
});

function payConsignors(context: MemberContext, action: ActionRecord, before?: ActionRecord): void {
  const { details } = action;
  const payouts = payoutsOf(details);
  const description = inBoth([`Coffee on consignment (${batchOf(details)})`, `Kahawa ya amana (${batchOf(details)})`]);
  for (const farmer of new Set([...payoutsOf(before?.details ?? {}), ...payouts].map((share) => share.farmer))) {
    const { payout = 0, deducted = 0 } = payouts.find((share) => share.farmer === farmer) ?? {};
    bookDocument(
      context,
      action,
      `payout:${farmer}`,
      expenseOf(farmer, description, payout - deducted / rateOf(details)),
    );
  }
  postKeptBack(context, action);
}

defineActionRules(SETTLEMENT, {
  check(details) {
    if (payoutPool(details) <= 0)
      refuse(400, 'nothing_to_pay', [
        'The costs and the margin leave nothing for the growers.',
        'Gharama na faida haziachi kitu kwa wakulima.',
      ]);
  },
  complete(context, details, before) {
    const shares = sharePool(details, liveActions(context, ...DELIVERY_TYPES));
    if (shares.length === 0)
      refuse(409, 'no_consignment', [
        'This batch holds no coffee on consignment.',
        'Kundi hili halina kahawa ya amana.',
      ]);
    const keptBack = recoverable(context, before);
    return {
      _payoutPool: payoutPool(details),
      _settlementBreakdown: shares.map((share) => ({
        ...share,
        deducted: keptBack(share.farmer, share.payout * rateOf(details)),
      })),
    };
  },
  apply(context, action, before) {
    const { details } = action;
    // After an auction growers get a second payment, but one payment is easily entered by two people.
    const paymentOf = (record: ActionRecord) =>
      `${dayOf(record)} ${payoutPool(record.details) * rateOf(record.details)}`;
    const alike = settlementsOf(context, batchOf(details)).filter((other) => paymentOf(other) === paymentOf(action));
    if (alike.length > 1)
      refuse(409, 'already_settled', [
        'This batch already has a settlement of this amount on this day.',
        'Kundi hili tayari lina malipo ya kiasi hiki siku hii.',
      ]);
    payConsignors(context, action, before);
  },
});

/**
 * The payment with this much less kept back from the grower, or as much less as it kept. With a negative surplus it keeps
 * more, up to what it once kept.
 */
function withLessDeducted(payment: ActionRecord, farmer: string, surplus: number) {
  const { actionType, details } = payment;
  const share = earningsOf(payment).find((one) => nameKey(one.farmer) === farmer);
  if (!share) return { given: 0, details };
  const { payout, keptOnce } = share;
  const most = Math.min(keptOnce, roundMoney(payout * rateOf(details)));
  const given = Math.max(share.deducted - most, Math.min(share.deducted, surplus));
  const deducted = roundMoney(share.deducted - given);
  if (actionType !== SETTLEMENT)
    return { given, details: { ...details, [DEDUCTED_KEY]: deducted, [KEPT_ONCE_KEY]: keptOnce } };
  const shares = entriesOf(details['_settlementBreakdown']).map((one) =>
    nameKey(detailText(one, 'farmer')) === farmer ? { ...one, deducted, keptOnce } : one,
  );
  return { given, details: { ...details, _settlementBreakdown: shares } };
}

function payOut(context: MemberContext, payments: ActionRecord[], farmer: string, more: number): void {
  let surplus = more;
  for (const { actionId } of payments) {
    const payment = actions.get(context, actionId);
    const { given, details } = withLessDeducted(payment, farmer, surplus);
    if (given === 0) continue;
    surplus = roundMoney(surplus - given);
    const restated = actions.update(context, actionId, { details });
    if (payment.actionType === SETTLEMENT) payConsignors(context, restated, payment);
    else payDelivery(context, restated);
  }
}

const isPayment = ({ actionType }: ActionRecord) => actionType !== ADVANCE;

/** An advance that was less, or another grower's, is paid out again by the latest payments that kept it back. */
function giveBack(context: MemberContext): void {
  const records = liveActions(context, ...ACCOUNT_TYPES);
  const payments = records.filter(isPayment).toReversed();
  for (const [farmer, owed] of advancesOwed(records)) if (owed < 0) payOut(context, payments, farmer, -owed);
}

/**
 * When the advance was first entered. One that was cancelled by a slip and is entered again is known by its grower, day and
 * amount: any other is a new loan.
 */
function firstEnteredAt(context: MemberContext, advance: ActionRecord): string {
  const loanOf = (record: ActionRecord) => JSON.stringify([dayOf(record), ...advancesOwed([record])]);
  const cancelled = actions.list(context, { actionType: ADVANCE, isVoided: true });
  const alike = cancelled.filter((record) => loanOf(record) === loanOf(advance));
  return [advance, ...alike].map(({ createdAt }) => createdAt).toSorted()[0]!;
}

/**
 * An advance that was cancelled or lowered by a slip, and is put right, stays with the payments that had kept it back. A
 * correction that doesn't raise it leaves them alone.
 */
function keepBackAgain(context: MemberContext, advance: ActionRecord, before?: ActionRecord): void {
  const records = liveActions(context, ...ACCOUNT_TYPES);
  const enteredAt = firstEnteredAt(context, advance);
  const payments = records.filter(
    (record) => isPayment(record) && enteredAt <= (detailText(record.details, PAID_SINCE) || record.createdAt),
  );
  const lentBefore = advancesOwed(before ? [before] : []);
  for (const [farmer, lent] of advancesOwed([advance])) {
    const rise = lent - (lentBefore.get(farmer) ?? 0);
    const owed = Math.min(rise, advancesOwed(records).get(farmer) ?? 0);
    if (owed > 0) payOut(context, payments, farmer, -owed);
  }
}

defineActionRules(ADVANCE, {
  apply(context, action, before) {
    const { details } = action;
    const amount = detailNumber(details, 'Amount (TZS)');
    const grant = isGrant(details) ? amount : 0;
    const paidFrom = cashAccountFor(normalisePaymentSource(detailText(details, 'Payment method') || 'cash'));
    bookDocument(
      context,
      action,
      'grant',
      expenseOf(
        farmerOf(details),
        inBoth(['Grant to a coffee grower', 'Ruzuku kwa mkulima wa kahawa']),
        grant,
        ACCOUNT.generalExpenses,
      ),
    );
    const shillings = (amount - grant) * rateOf(details);
    postAdvances(context, action, paidFrom, [{ farmer: farmerOf(details), shillings }]);
    if (before) giveBack(context);
    keepBackAgain(context, action, before);
  },
  reverse: giveBack,
});

defineActionRules('coffee-external-purchase', {
  apply(context, action) {
    const { details } = action;
    const kg = detailNumber(details, 'Kg');
    const description = inBoth([`Coffee, ${kg} kg (${batchOf(details)})`, `Kahawa, kilo ${kg} (${batchOf(details)})`]);
    bookDocument(
      context,
      action,
      'payment',
      expenseOf(detailText(details, 'Vendor'), description, kg * detailNumber(details, PRICE_KEY)),
    );
  },
});

/** A sale that names no way of paying is an invoice that the buyer still owes. */
function bookSale(context: MemberContext, action: ActionRecord): void {
  const { details } = action;
  const unitPrice = detailNumber(details, PRICE_KEY);
  const description = [detailText(details, 'Stage') || 'Green coffee', detailText(details, 'Grade'), '(kg)']
    .filter(Boolean)
    .join(' ');
  const invoice: DocumentInput = {
    documentType: 'invoice',
    customerName: detailText(details, 'Buyer'),
    lines: [
      lineWithVatIncluded({ description, quantity: detailNumber(details, 'Kg sold'), unitPrice }, vatRateIn(details)),
    ],
    ...(!detailText(details, 'Payment method') && { status: 'sent', paymentMethod: undefined }),
  };
  bookDocument(context, action, 'sale', unitPrice > 0 ? invoice : undefined);
}

defineActionRules('coffee-sale', { check: requireVatRate, apply: bookSale });

export function priceSale(
  context: MemberContext,
  { actionId, details }: ActionRecord,
  { pricePerKg, vatPct }: { pricePerKg: number; vatPct?: number | undefined },
): void {
  if (detailNumber(details, PRICE_KEY) > 0)
    refuse(409, 'already_priced', ['This sale already has a price.', 'Mauzo haya tayari yana bei.']);
  const priced = {
    ...details,
    [PRICE_KEY]: pricePerKg,
    ...(vatPct !== undefined && { [VAT_KEY]: vatPct }),
    Currency: 'TZS',
    'Exchange rate': 1,
  };
  bookSale(context, actions.update(context, actionId, { details: priced }));
}
