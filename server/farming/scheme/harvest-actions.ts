/*
 * Handles inputs given to farmers, the contracts that price their harvests, and the harvests from
 * delivery to grading. Issues and returns move stock under INPUT_SOURCE, store the cost on the
 * input and then run deductInputs for the farmer. An intake starts as received and becomes graded
 * or void; grading with an accepted weight opens a settlement. Contract changes reach settlements
 * in pending_review through valueHarvest, while settlements past review keep the price they had.
 */
import { inBoth } from '#contract/both-languages.ts';
import { daysBetween, today } from '#contract/calendar-day.ts';
import { KNOWN_CROPS, isOfCrop, listedWord } from '#contract/farming/scheme-words.ts';
import type { Details } from '#contract/farming/scheme.ts';
import { deductedFor } from '#contract/farming/settling.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { isSameName } from '#contract/name-key.ts';
import { firstOpenDay } from '#server/ledger/transaction-lock.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { followFirstCosts } from '#server/stock/cost-run.ts';
import { items, stockedParts } from '#server/stock/items.ts';
import { issueStock, receiveStock } from '#server/stock/move-stock.ts';
import { movements } from '#server/stock/stock-records.ts';
import { addContract, contractToChange, namedFarmer, updateContract } from './farmer-actions.ts';
import { dayIn, figureIn, positiveFigureIn, refuseDetail, requiredDetail } from './read-details.ts';
import {
  type ContractRecord,
  contracts,
  inputIssues,
  type IntakeRecord,
  intakes,
  settlements,
} from './scheme-records.ts';
import {
  accountOf,
  dayOf,
  deductInputs,
  gradedOn,
  INPUT_SOURCE,
  openSettlement,
  valueHarvest,
  withWorth,
} from './settlement-books.ts';

function namedItem(context: MemberContext, details: Details) {
  const itemId = details['Inventory item ID'];
  return itemId ? items.get(context, itemId) : undefined;
}

/** Goes back into the stock at what it left with. What approved settlements have deducted is not the company's to return. */
function returnInput(context: MemberContext, details: Details) {
  const input = inputIssues.get(context, requiredDetail(details, 'Issue number').toUpperCase());
  const { id, unit = '', quantity, cost } = input;
  // A return is entered as a negative quantity: "-5" gives back 5.
  const returned = roundQuantity(-Number(details.Quantity));
  // The test is written as a negation so that text which is no number, and so becomes NaN, is
  // refused too.
  if (!(returned > 0 && returned <= quantity)) {
    refuseDetail('Quantity', [
      `At most ${quantity.toLocaleString('en-US')} ${unit} can be returned: that is what ${id} still holds.`,
      `Kinachoweza kurudishwa ni ${quantity.toLocaleString('en-US')} ${unit} tu: ndicho kilichobaki kwenye ${id}.`,
    ]);
  }
  // A full return takes the whole cost, leaving no rounding remainder. Of 30 units costing 90,000,
  // returning 10 is worth 30,000.
  const value = returned === quantity ? cost : roundMoney((cost * returned) / quantity);
  // Settlements still in review are left out here, as they do not block a return. The filter keeps
  // those that deducted something for this input, so the message names no others.
  const settled = settlements
    .list(context, { farmerId: input.farmerId, status: { not: 'pending_review' } })
    .filter((settlement) => deductedFor([settlement], id) > 0);
  // What remains must cover what was deducted. With 90,000 less 30,000 returned, 60,000 deducted
  // still passes and 70,000 is refused.
  if (roundMoney(cost - value) < deductedFor(settled, id)) {
    const numbers = settled.map((settlement) => settlement.id).join(', ');
    const deducted = `TSh ${deductedFor(settled, id).toLocaleString('en-US')}`;
    refuse(409, 'input_recovered', [
      `${numbers} has already deducted ${deducted} for ${id}. Return it to review first, a paid one by a dispute, or return less.`,
      `${numbers} imeshakata ${deducted} kwa ajili ya ${id}. Irudishe kwa ukaguzi kwanza (iliyolipwa, kwa kuipinga), au punguza kiasi unachorudisha.`,
    ]);
  }
  const source = { type: INPUT_SOURCE, id };
  // Most returns correct what was typed wrong, so without a day of its own it counts as never issued.
  const occurredAt = firstOpenDay(context, dayIn(details, 'Date') ?? dayOf(input));
  // Only outward movements are reversed; earlier returns share the same source and would otherwise
  // be counted again. An issue may have several, one for each stocked part or more, and each comes
  // back in the same share.
  for (const moved of movements.list(context, { referenceType: source.type, referenceId: id, direction: 'out' })) {
    // The share is of the quantity first issued, because the movement holds the full original
    // amount. If 30 were issued, 10 came back and 10 more return now, a movement of 60 gives 60 ×
    // 10 / 30 = 20. Dividing by the 20 still held would wrongly give 30.
    receiveStock(context, {
      itemId: moved.itemId,
      warehouseId: moved.warehouseId,
      quantity: (moved.quantity * returned) / Number(input.details.Quantity || quantity),
      occurredAt,
      costFrom: moved.id,
      movementType: 'adjustment_in',
      narration: inBoth([`${id} returned by ${input.farmerName}`, `${id} imerudishwa na ${input.farmerName}`]),
      source,
      counterAccount: accountOf(input),
    });
  }
  const left = roundQuantity(quantity - returned);
  // Cost and quantity shrink in step, so the unit cost stands until nothing is left.
  inputIssues.update(context, id, {
    quantity: left,
    cost: roundMoney(cost - value),
    unitCost: left > 0 ? input.unitCost : 0,
  });
  deductInputs(context, input.farmerId);
  // Read again, so the answer includes anything that deductInputs has written to the record.
  return inputIssues.get(context, id);
}

export function issueInput(context: MemberContext, details: Details) {
  // The same form serves both ways: an issue number turns it into a return.
  if (details['Issue number']) return returnInput(context, details);
  // The number is drawn before the stock moves, because the movements carry it in their source and
  // narration, and returnInput finds them by it.
  const id = nextNumber(context, 'INP-');
  const farmer = namedFarmer(context, details);
  const quantity = positiveFigureIn(details, 'Quantity');
  const occurredAt = dayIn(details, 'Date');
  const item = namedItem(context, details);
  // An item can consist of several stocked parts, each issued on its own; flatMap joins their
  // movements into one list.
  const moved = stockedParts(context, item?.itemId, quantity).flatMap((part) =>
    issueStock(context, {
      itemId: part.item.itemId,
      quantity: part.quantity,
      occurredAt,
      movementType: 'project_issue',
      narration: inBoth([`${id} to ${farmer.farmerName}`, `${id} kwa ${farmer.farmerName}`]),
      source: { type: INPUT_SOURCE, id },
      counterAccount: accountOf({ details }),
    }),
  );
  // The sign of the book value is dropped, and each movement is rounded before adding.
  const cost = sumBy(moved, ({ bookValue }) => roundMoney(Math.abs(bookValue)));
  // The unit cost is an average over the quantity on the form: 90,000 for 30 gives 3,000, whatever
  // parts went out.
  inputIssues.insert(context, {
    id,
    ...farmer,
    inputType: requiredDetail(details, 'Input type'),
    quantity,
    unit: item?.unitOfMeasure,
    unitCost: cost / quantity,
    cost,
    recovered: 0,
    recoveryType: details['Recovery type'],
    acknowledgment: details.Acknowledgment,
    details,
  });
  // deductInputs receives only the farmer's id, so the issue must already be stored for it to
  // count.
  deductInputs(context, farmer.farmerId);
  return inputIssues.get(context, id);
}

/** An input that had no cost yet costs the farmer what turns out later. */
followFirstCosts(INPUT_SOURCE, (context, id, added) => {
  const input = inputIssues.find(context, id);
  // A movement whose source has no input record is passed over quietly.
  if (!input) return;
  const cost = roundMoney(input.cost + added);
  // The added amount is an increase, not a new total. A fully returned input has quantity 0, so
  // its unit cost is set to 0 rather than divided.
  inputIssues.update(context, id, { cost, unitCost: input.quantity > 0 ? cost / input.quantity : 0 });
  deductInputs(context, input.farmerId);
});

/** Each season has its own contract: the one that is due next holds on a day. Without such days it is the newest. */
function heldOn(day: string, agreed: ContractRecord[]): ContractRecord | undefined {
  const newest = agreed.at(-1);
  // Contracts without a due date drop out, since an empty text sorts before any day. Reversing
  // first makes the newest win between equal due dates, because the sort is stable. For a harvest
  // in May and contracts due in March, June and December, June is chosen.
  const [next] = agreed
    .filter(({ dueDate = '' }) => dueDate >= day)
    .toReversed()
    .toSorted((one, other) => (one.dueDate ?? '').localeCompare(other.dueDate ?? ''));
  // A newest contract without a due date wins over dated ones; it also wins when every due date
  // has passed.
  return newest?.dueDate && next ? next : newest;
}

/** "Maize grain" is delivered under a contract for "Maize", and the other way round. */
function contractFor(context: MemberContext, farmerId: string, delivered: string, day: string) {
  const active = contracts.list(context, { farmerId, status: 'active' });
  // Contracts are narrowed by crop first and by season second, so a closer crop match beats a
  // nearer due date.
  const held = (isMeant: (crop: string) => unknown) =>
    heldOn(
      day,
      active.filter(({ crop }) => isMeant(crop)),
    );
  // The first try that finds a contract decides: the same listed crop, then the two directions of
  // a looser match. A delivery with no crop named accepts any active contract in the second try,
  // and a contract with no crop is kept out of the third.
  return (
    held((crop) => isSameName(listedWord(KNOWN_CROPS, crop), listedWord(KNOWN_CROPS, delivered))) ??
    held((crop) => !delivered || isOfCrop(delivered, crop)) ??
    held((crop) => crop && isOfCrop(crop, delivered))
  );
}

/** What a harvest came under, unless the contract of its own season is another one, which was entered later. */
function contractOf(context: MemberContext, { farmerId, crop, contractId }: IntakeRecord, day: string) {
  const agreed = contracts.find(context, contractId);
  const held = contractFor(context, farmerId, crop, day);
  // The contract already on the harvest gives way only if both have due dates and the other one
  // has not yet passed its own.
  if (!agreed?.dueDate || !held?.dueDate || held.dueDate < day) return agreed ?? held;
  // A harvest that came some days late is still that season's.
  const daysTo = (due: string) => Math.abs(daysBetween(day, due));
  // A harvest 10 days after its contract's due date stays there when the next is due in 80 days.
  // At 120 days after, with the next due in 20, it moves. A tie keeps the first contract.
  return daysTo(held.dueDate) < daysTo(agreed.dueDate) ? held : agreed;
}

/** Agreed late, or active again, a contract still prices the harvests of its season that wait for their review. */
export function priceWaiting(context: MemberContext, farmerId: string): void {
  for (const settlement of settlements.list(context, { farmerId, status: 'pending_review' })) {
    const intake = intakes.get(context, settlement.intakeId);
    // The season is judged by the day of grading, not by today, so a contract entered late still
    // finds its harvests.
    const contractId = contractOf(context, intake, gradedOn(context, settlement))?.id;
    // Compared before the contract changes. A gross amount that differs from the computed worth
    // was set some other way, and is left alone.
    const isAsPriced = settlement.grossAmount === withWorth(context, settlement).worth;
    // A price fixed on the intake itself also stops the change, since it outranks any contract.
    if (contractId === intake.contractId || intake.pricePerUnit !== undefined || !isAsPriced) continue;
    // The intake must get its contract first, so that the worth on the next line is worked out
    // under the new one.
    intakes.update(context, intake.id, { contractId });
    valueHarvest(context, settlement, withWorth(context, settlement).worth);
  }
}

export function agreeContract(context: MemberContext, details: Details) {
  const contract = addContract(context, details);
  // The contract has to be stored by now, because priceWaiting searches the farmer's active
  // contracts.
  priceWaiting(context, contract.farmerId);
  return contract;
}

/**
 * A corrected price holds for the harvests that wait for their review. What was approved keeps the price of its day,
 * until it is sent back.
 */
export function changeContract(context: MemberContext, details: Details) {
  const before = contractToChange(context, details);
  const contract = updateContract(context, before, details);
  // Status and due date decide which contract holds for a harvest, so a change in either means
  // choosing again. A changed price is dealt with below.
  if (contract.status !== before.status || contract.dueDate !== before.dueDate)
    priceWaiting(context, contract.farmerId);
  if (contract.pricePerUnit === before.pricePerUnit) return contract;
  for (const settlement of settlements.list(context, { farmerId: contract.farmerId })) {
    const { id, status, grossAmount, intakeId } = settlement;
    const { contractId, pricePerUnit, acceptedWeight = 0 } = intakes.get(context, intakeId);
    // Harvests under another contract, or with a price already fixed on them, are not affected by
    // this correction.
    if (contractId !== contract.id || pricePerUnit !== undefined) continue;
    // Say the price goes from 1,000 to 1,200 with 500 accepted. A settlement past review has 1,000
    // fixed on its intake, which later corrections then skip. One in review at 500,000 is valued
    // again; if its gross amount is anything else, it stays.
    if (status !== 'pending_review') intakes.update(context, intakeId, { pricePerUnit: before.pricePerUnit });
    else if (grossAmount === roundMoney(acceptedWeight * before.pricePerUnit))
      valueHarvest(context, settlements.get(context, id), withWorth(context, settlement).worth);
  }
  return contract;
}

/** One that was typed wrong. Once graded, it goes with its settlement. */
function voidIntake(context: MemberContext, details: Details) {
  // Upper case lets a reference typed in small letters be found.
  const { id, status } = intakes.get(context, requiredDetail(details, 'Intake reference').toUpperCase());
  if (status !== 'received') {
    refuse(409, 'intake_already_graded', [
      `${id} is no longer waiting to be graded. Dispute its settlement to void it.`,
      `${id} haisubiri tena kupangwa daraja. Pinga malipo yake ili kuibatilisha.`,
    ]);
  }
  return intakes.update(context, id, { status: 'void' });
}

export function receiveIntake(context: MemberContext, details: Details) {
  if (details['Intake reference']) return voidIntake(context, details);
  const farmer = namedFarmer(context, details);
  // This contract is provisional: it is chosen for today, and gradeIntake chooses again for the
  // grading day.
  const contract = contractFor(context, farmer.farmerId, details.Crop ?? '', today());
  // An empty crop is filled from the contract, and is demanded only when no contract supplies one
  // either.
  return intakes.insert(context, {
    id: nextNumber(context, 'INT-'),
    ...farmer,
    status: 'received',
    contractId: contract?.id,
    crop: details.Crop || contract?.crop || requiredDetail(details, 'Crop'),
    itemId: namedItem(context, details)?.itemId,
    grossWeight: positiveFigureIn(details, 'Gross weight'),
    details,
  });
}

export function gradeIntake(context: MemberContext, details: Details) {
  const intake = intakes.get(context, requiredDetail(details, 'Intake reference').toUpperCase());
  if (intake.status !== 'received')
    refuse(409, 'intake_already_graded', [`${intake.id} is already graded.`, `${intake.id} imeshapangwa daraja.`]);
  const rejected = figureIn(details, 'Reject weight');
  // A missing accepted weight is the delivery less the rejects: 500 with 20 rejected gives 480,
  // and with neither figure all 500 are accepted.
  const acceptedWeight = figureIn(details, 'Accepted weight') ?? roundQuantity(intake.grossWeight - (rejected ?? 0));
  // Rejects above the delivered weight show up as a negative accepted weight. Accepted 490 and
  // rejected 20 make 510 of 500 and are refused; a sum below the delivery passes.
  if (acceptedWeight < 0 || roundQuantity(acceptedWeight + (rejected ?? 0)) > intake.grossWeight) {
    refuseDetail('Accepted weight', [
      `The accepted and rejected weights are more than the ${intake.grossWeight.toLocaleString('en-US')} delivered.`,
      `Uzito uliokubaliwa na uliokataliwa unazidi ${intake.grossWeight.toLocaleString('en-US')} zilizoletwa.`,
    ]);
  }
  const day = dayIn(details, 'Date');
  const isTerminated = contracts.find(context, intake.contractId)?.status === 'terminated';
  // A terminated contract is taken off the copy, so contractOf cannot fall back to it and
  // considers active contracts only.
  const delivered = isTerminated ? { ...intake, contractId: undefined } : intake;
  const graded = intakes.update(context, intake.id, {
    status: 'graded',
    contractId: contractOf(context, delivered, day ?? today())?.id,
    grade: details.Grade,
    acceptedWeight,
    rejectWeight: rejected ?? roundQuantity(intake.grossWeight - acceptedWeight),
    details: { ...intake.details, ...details },
  });
  // A wholly rejected harvest is graded but gets no settlement. The updated record is passed on,
  // since it holds the final contract and weights.
  if (acceptedWeight > 0) openSettlement(context, graded, acceptedWeight, day);
  return graded;
}
