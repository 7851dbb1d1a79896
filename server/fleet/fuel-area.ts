/*
 * Keeps fuel tanks, what goes into and out of them, and the fuel logs of vehicles. A purchase or
 * an issue first passes openTank, then becomes a transaction, and followTank carries it into the
 * tank. An issue also writes a fuel log that points back to the transaction by tankTxnId, so one
 * draw lives in two records. Cancelling either record cancels the other through the saved hooks
 * bookFuel and takeBackFuel. Fuel bought at a station has no tank behind it and is booked as an
 * expense straight from its log.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { today } from '#contract/calendar-day.ts';
import { requiredName } from '#contract/field-shapes.ts';
import { fieldsOf } from '#contract/fields.ts';
import { tankIssueInput, tankPurchaseInput } from '#contract/fleet/fleet-records.ts';
import { isCancelling, isCounted, TANK_SIGNATURE_START } from '#contract/fleet/fleet-rules.ts';
import type { FieldsOf, RecordOf } from '#contract/fleet/record-types.ts';
import { roundMoney } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { trashDocument } from '#server/accounting/documents/save-document.ts';
import { defineArea } from '#server/platform/area.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { validate } from '#server/platform/validate.ts';
import { requireStanding } from './fixed-fields.ts';
import { getRecord, requireRight } from './fleet-access.ts';
import { keepExpense, TRANSPORT_AND_FUEL } from './fleet-books.ts';
import { linkRecord, moduleLinks, recordsOf } from './fleet-store.ts';
import { changeRecord, createRecord, defineRegister, readInput } from './register.ts';
import { correctedTank, followOpening, followTank, openedTank, withTankCost } from './tank-litres.ts';
import './corrected-costs.ts';
import './tank-expense.ts';

function openTank(context: MemberContext, tankId: string) {
  const tank = getRecord(context, 'fuel_tank', tankId);
  if (tank.status === 'inactive')
    refuse(409, 'tank_inactive', [`${tank.name} is not in use.`, `${tank.name} halitumiki.`]);
  // A tank that has no balance or average cost yet counts as 0 for both, so callers can calculate
  // without checks. The place is a group of its own so that it can be spread into a new record
  // without the tank's other fields.
  const { balanceLitres = 0, avgCostPerLitre = 0, branchId, locationId } = tank;
  return { ...tank, balanceLitres, avgCostPerLitre, place: { branchId, locationId } };
}

function purchase(context: MemberContext, input: v.InferOutput<typeof tankPurchaseInput>) {
  const tank = openTank(context, input.tankId);
  const balanceLitres = roundMoney(tank.balanceLitres + input.litres);
  // Checks the rounded litres, since a tiny positive amount could round to 0 and leave a purchase
  // that adds nothing.
  if (roundMoney(input.litres) <= 0)
    refuse(400, 'invalid_quantity', ['The litres are too few to record.', 'Lita ni chache mno kurekodi.']);
  // A capacity that is missing or 0 sets no limit. With 5,000 L of capacity and 4,600 L held,
  // buying 500 L would make 5,100 L, so it is refused with room for 400 L; buying exactly 400 L
  // passes.
  if (tank.capacityLitres && balanceLitres > tank.capacityLitres) {
    const room = roundMoney(tank.capacityLitres - tank.balanceLitres).toLocaleString('en-US');
    refuse(409, 'tank_overfilled', [
      `${tank.name} has room for ${room} L only. First record what was issued since, or cancel a purchase that was typed wrong.`,
      `${tank.name} lina nafasi ya lita ${room} tu. Kwanza rekodi mafuta yaliyotolewa tangu hapo, au ghairi ununuzi ulioandikwa vibaya.`,
    ]);
  }
  // The order of the spreads matters: a date in the input replaces today's, while the tank's place
  // and the type come last, so the input cannot change them.
  const bought = { txnDate: today(), ...input, ...tank.place, txnType: 'purchase' } as const;
  const transaction = createRecord(context, 'fuel_tank_txn', bought);
  followTank(context, transaction);
  return transaction;
}

function issue(context: MemberContext, input: v.InferOutput<typeof tankIssueInput>) {
  // What stays in drawn goes into both the transaction and the fuel log. The tank, the date and
  // the note are taken out because the log names the date differently and gets neither of the
  // other two.
  const { tankId, txnDate = today(), note, ...drawn } = input;
  const tank = openTank(context, tankId);
  if (drawn.litres > tank.balanceLitres) {
    // A balance below zero is told as 0 L. Drawing exactly what the tank holds is allowed.
    const held = Math.max(tank.balanceLitres, 0).toLocaleString('en-US');
    refuse(409, 'insufficient_fuel', [
      `${tank.name} holds only ${held} L. If fuel came in that is not recorded yet, record its purchase first.`,
      `${tank.name} lina lita ${held} tu. Kama kuna mafuta yaliyoingia na hayajarekodiwa, rekodi ununuzi wake kwanza.`,
    ]);
  }
  const transaction = createRecord(context, 'fuel_tank_txn', {
    ...drawn,
    ...tank.place,
    tankId,
    txnDate,
    note,
    txnType: 'issue',
    assumedCost: tank.avgCostPerLitre,
  });
  // The log needs the id of the transaction, so it comes second. Its cost is what followTank
  // returns, and that call finishes before the log is created.
  createRecord(context, 'fuel_log', {
    ...drawn,
    ...tank.place,
    fuelDate: txnDate,
    fuelStation: tank.name,
    tankTxnId: transaction.tankTxnId,
    totalCost: followTank(context, transaction),
  });
  return transaction;
}

const linkInput = v.object({ tankTxnId: requiredName(), accountingInvoiceId: requiredName() });

function linkExpense(context: MemberContext, { tankTxnId, accountingInvoiceId }: v.InferOutput<typeof linkInput>) {
  getRecord(context, 'fuel_tank_txn', tankTxnId);
  // Both the invoice and the signature must match, so an expense that belongs to another purchase
  // cannot be linked to this one.
  if (
    !documents.findBy(context, { invoiceId: accountingInvoiceId, origin_signature: TANK_SIGNATURE_START + tankTxnId })
  ) {
    refuse(404, 'expense_not_found', [
      'Accounting has no such expense for this purchase.',
      'Uhasibu hauna matumizi kama hayo ya ununuzi huu.',
    ]);
  }
  linkRecord(context, {
    recordType: 'fuel_tank_txn',
    recordId: tankTxnId,
    targetModule: 'accounting',
    targetType: 'expense',
    targetId: accountingInvoiceId,
    status: 'linked',
  });
  return recordsOf('fuel_tank_txn').update(context, tankTxnId, { accountingInvoiceId });
}

/**
 * A total that was given wins, even when it is 0. Otherwise 41 L at 2,980 make 122,180, and
 * without a price per litre the total stays undefined.
 */
function priceOf({ litres, costPerLitre, totalCost }: FieldsOf<'fuel_log'>): number | undefined {
  return totalCost ?? (costPerLitre && roundMoney(litres * costPerLitre));
}

/** Fuel from a tank was paid for when the tank was filled. */
function bookFuel(context: TenantContext, log: RecordOf<'fuel_log'>, before: RecordOf<'fuel_log'> | undefined) {
  const {
    fuelLogId,
    vehicleId,
    litres,
    totalCost = 0,
    fuelDate,
    fuelStation = inBoth(['Fuel station', 'Kituo cha mafuta']),
    tankTxnId,
  } = log;
  if (tankTxnId) {
    const issued = recordsOf('fuel_tank_txn').find(context, tankTxnId);
    // The isCounted check here and the one in takeBackFuel keep the two hooks from cancelling each
    // other's records in an endless circle: whichever record is cancelled second finds the first
    // no longer counted.
    if (isCancelling(log, before) && issued && isCounted(issued))
      changeRecord(context, 'fuel_tank_txn', tankTxnId, { status: 'cancelled' });
    return;
  }
  const { plateNumber } = recordsOf('vehicle').get(context, vehicleId);
  // Called for a cancelled log too, with an amount of 0, so that the expense kept under this
  // record follows the cancelling.
  keepExpense(
    context,
    { recordType: 'fuel_log', recordId: fuelLogId },
    {
      amount: isCounted(log) ? totalCost : 0,
      description: inBoth([`Fuel ${litres}L, ${plateNumber}`, `Mafuta lita ${litres}, ${plateNumber}`]),
      accountCode: TRANSPORT_AND_FUEL,
      day: fuelDate,
      paidTo: fuelStation,
    },
  );
}

/** What a cancelled purchase or issue did is undone: its litres, its expense, and the vehicle's fuel. */
function takeBackFuel(
  context: TenantContext,
  txn: RecordOf<'fuel_tank_txn'>,
  before: RecordOf<'fuel_tank_txn'> | undefined,
) {
  const { tankTxnId } = txn;
  // Creating a transaction or changing it in other ways stops here, so nothing below runs without
  // a cancelling.
  if (!isCancelling(txn, before)) return;
  const log = recordsOf('fuel_log').findBy(context, { tankTxnId });
  if (log && isCounted(log)) changeRecord(context, 'fuel_log', log.fuelLogId, { status: 'cancelled' });
  followTank(context, txn);
  // The page posts the expense by itself, and the link to it may never have arrived.
  for (const expense of documents.list(context, { origin_signature: TANK_SIGNATURE_START + tankTxnId }))
    trashDocument(context, expense);
  for (const { linkId } of moduleLinks.list(context, { recordId: tankTxnId, targetModule: 'accounting' }))
    moduleLinks.remove(context, linkId);
}

/**
 * Opens the purchase and issue routes to plants as well, while the registers stay with the area's
 * own module. Each of the two routes still requires the right to write tank transactions.
 */
const forPlantsToo = { modules: ['tarvolt360', 'manufacturing'] } as const;

export const fuelArea = defineArea({
  modules: ['tarvolt360'],
  routes: [
    defineRegister('fuel_tank', {
      status: 'active',
      number: ['tankNumber', 'TNK-'],
      prepare: (_context, tank, before) => (before ? correctedTank(tank, before) : openedTank(tank)),
      saved: (context, tank, before) => before && followOpening(context, tank, before),
      // The 0 stands before the spread, so it shows only for tanks that have no opening litres
      // stored.
      listed: (_context, tanks) => tanks.map((tank) => ({ openingLitres: 0, ...tank })),
    }),
    defineRegister('fuel_tank_txn', { saved: takeBackFuel }),
    serve('POST /tarvolt360/fuel-tanks/purchase', forPlantsToo, (context) => {
      requireRight(context, 'fuel_tank_txn', 'write');
      // Must come before the purchase input is read, because a request to link carries only two
      // ids and no litres or tank. Only an exact true counts.
      if (fieldsOf(context.body).linkOnly === true) return linkExpense(context, validate(linkInput, context.body));
      return purchase(context, readInput(context, tankPurchaseInput, context.body));
    }),
    serve('POST /tarvolt360/fuel-tanks/issue', forPlantsToo, (context) => {
      requireRight(context, 'fuel_tank_txn', 'write');
      return issue(context, readInput(context, tankIssueInput, context.body));
    }),
    defineRegister('fuel_log', {
      listed: withTankCost,
      prepare(_context, log, before) {
        requireStanding(before);
        // A log drawn from a tank may be cancelled but not edited, since other litres here would
        // no longer agree with the tank's transaction. A new log has no earlier state and passes.
        if (before?.tankTxnId && !isCancelling(log, before))
          refuse(409, 'issued_from_tank', [
            'Fuel issued from a tank cannot be edited.',
            'Mafuta yaliyotolewa kwenye tanki hayawezi kuhaririwa.',
          ]);
        return { fuelDate: log.fuelDate ?? today(), totalCost: priceOf(log) };
      },
      saved: bookFuel,
    }),
    defineRegister('fuel_anomaly', { status: 'open' }),
  ],
});
