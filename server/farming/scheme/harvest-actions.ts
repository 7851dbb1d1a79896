import { inBoth } from '#contract/both-languages.ts';
import { type Details, isRecoverable } from '#contract/farming/scheme.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { ACCOUNT } from '#server/ledger/standard-chart.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { items, stockedParts } from '#server/stock/items.ts';
import { issueStock } from '#server/stock/move-stock.ts';
import { namedFarmer } from './farmer-actions.ts';
import { figureIn, positiveFigureIn, refuseDetail, requiredDetail, sameWords } from './read-details.ts';
import { contracts, inputIssues, intakes } from './scheme-records.ts';
import { openSettlement } from './settlement-books.ts';

function namedItem(context: MemberContext, details: Details) {
  const itemId = details['Inventory item ID'];
  return itemId ? items.get(context, itemId) : undefined;
}

/** What is to be recovered is an advance to the farmer; anything else is a cost of the scheme. */
export function issueInput(context: MemberContext, details: Details) {
  const id = nextNumber(context, 'INP-');
  const farmer = namedFarmer(context, details);
  const quantity = positiveFigureIn(details, 'Quantity');
  const item = namedItem(context, details);
  const moved = stockedParts(context, item?.itemId, quantity).flatMap((part) =>
    issueStock(context, {
      itemId: part.item.itemId,
      quantity: part.quantity,
      movementType: 'project_issue',
      narration: inBoth([`${id} to ${farmer.farmerName}`, `${id} kwa ${farmer.farmerName}`]),
      source: { type: 'farming_input', id },
      counterAccount: isRecoverable({ details }) ? ACCOUNT.supplierAdvances : ACCOUNT.projectMaterials,
    }),
  );
  const cost = sumBy(moved, ({ bookValue }) => roundMoney(Math.abs(bookValue)));
  return inputIssues.insert(context, {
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
}

/** The newest active contract for that crop. "Maize grain" is delivered under a contract for "Maize". */
function contractFor(context: MemberContext, farmerId: string, delivered: string) {
  const active = contracts.list(context, { farmerId, status: 'active' });
  return (
    active.findLast(({ crop }) => sameWords(crop, delivered)) ??
    active.findLast(({ crop }) => !delivered || delivered.toLowerCase().includes(crop.toLowerCase()))
  );
}

export function receiveIntake(context: MemberContext, details: Details) {
  const farmer = namedFarmer(context, details);
  const contract = contractFor(context, farmer.farmerId, details.Crop ?? '');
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
  if (intake.status === 'graded')
    refuse(409, 'intake_already_graded', [`${intake.id} is already graded.`, `${intake.id} imeshapangiwa daraja.`]);
  const rejected = figureIn(details, 'Reject weight');
  const acceptedWeight = figureIn(details, 'Accepted weight') ?? roundQuantity(intake.grossWeight - (rejected ?? 0));
  if (acceptedWeight < 0 || roundQuantity(acceptedWeight + (rejected ?? 0)) > intake.grossWeight) {
    refuseDetail('Accepted weight', [
      `The accepted and rejected weights are more than the ${intake.grossWeight} delivered.`,
      `Uzito uliokubaliwa na uliokataliwa unazidi ${intake.grossWeight} zilizoletwa.`,
    ]);
  }
  const graded = intakes.update(context, intake.id, {
    status: 'graded',
    contractId: intake.contractId ?? contractFor(context, intake.farmerId, intake.crop)?.id,
    grade: details.Grade,
    acceptedWeight,
    rejectWeight: rejected ?? roundQuantity(intake.grossWeight - acceptedWeight),
    details: { ...intake.details, ...details },
  });
  if (acceptedWeight > 0) openSettlement(context, graded, acceptedWeight);
  return graded;
}
