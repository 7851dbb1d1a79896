/*
 * Builds the trail of one harvest, contract or farmer, from the farmer's registration to the
 * payment, as labelled lines of text. traceChain lets findSubject turn the typed reference into a
 * farmer, narrowed where possible to a contract and an intake, then filters the scheme's lists by
 * it and words each row through steps. Everything is read from the scheme passed in, and nothing
 * is changed.
 */
import { inBoth } from '#contract/both-languages.ts';
import { calendarDay } from '#contract/calendar-day.ts';
import { CROP_STAGES, KNOWN_CROPS, GRADES, ISSUE_TYPES, RECOVERY_TYPES } from '#contract/farming/scheme-words.ts';
import { isSameName } from '#contract/name-key.ts';
import { statusLabel } from '#server/platform/status-words.ts';
import { grouped, inEither, kilos, line, type Scheme, shillings } from './scheme-figures.ts';

/**
 * Several steps may share a label, one for each record of that stage.
 */
interface Step {
  label: string;
  value: string;
}

/** Where a trace starts, with the contract and the intake that it is narrowed to. */
interface Subject {
  /**
   * The one part that is known for every subject; without the other two, the trace covers all that
   * the farmer has.
   */
  farmerId: string;
  contractId?: string | undefined;
  intakeId?: string | undefined;
}

/** A number tells its own kind, so it is found whichever type was chosen. A farmer's name finds their newest record of that type. */
function findSubject(scheme: Scheme, entityType: string, reference: string): Subject | undefined {
  // A settlement is opened with its intake's number but no contract, so the contract is read from
  // the intake. It stays undefined when the intake names none.
  const ofIntake = (intakeId: string) => ({
    intakeId,
    contractId: scheme.intakes.find(({ id }) => id === intakeId)?.contractId,
  });
  const candidates = [
    ...scheme.farmers.map(({ id, name }) => ({ type: 'farmer', id, farmerName: name, farmerId: id })),
    ...scheme.contracts.map((contract) => ({ ...contract, type: 'contract', contractId: contract.id })),
    ...scheme.intakes.map((intake) => ({ ...intake, type: 'intake', intakeId: intake.id })),
    ...scheme.settlements.map((settlement) => ({ ...settlement, type: 'settlement' })),
  ];
  // The number is tried over all kinds before any name. The name search takes the last match,
  // which is the newest as long as the lists run from oldest to newest.
  const found: Subject | undefined =
    candidates.find(({ id }) => isSameName(id, reference)) ??
    candidates.findLast(({ type, farmerName }) => type === entityType && isSameName(farmerName, reference));
  // An intake or a settlement is narrowed to its intake and that intake's contract; a farmer or a
  // contract is used as found.
  return found?.intakeId ? { farmerId: found.farmerId, ...ofIntake(found.intakeId) } : found;
}

/**
 * A stage without rows still gives one step, so the chain shows where it stops instead of leaving
 * the stage out.
 */
function steps<Row>(label: string, rows: Row[], describe: (row: Row) => string): Step[] {
  return rows.length > 0 ? rows.map((row) => ({ label, value: describe(row) })) : [{ label, value: 'No record yet' }];
}

export function traceChain(scheme: Scheme, entityType: string, reference: string): Step[] {
  const subject = findSubject(scheme, entityType, reference);
  // An unknown reference gives an empty chain, unlike a known farmer without records, whose stages
  // read "No record yet".
  if (!subject) return [];
  const own = <Row extends { farmerId: string }>(rows: Row[]) =>
    rows.filter(({ farmerId }) => farmerId === subject.farmerId);
  // Guards the filters below: an intake without a contract is not whole, so it shows no agreement
  // instead of all the farmer's contracts.
  const isWhole = !subject.contractId && !subject.intakeId;
  const contracts = own(scheme.contracts).filter(({ id }) => isWhole || id === subject.contractId);
  // The intake wins over the contract: a trace from one delivery leaves out the others under the
  // same contract, while a trace from the contract lists them all.
  const intakes = own(scheme.intakes).filter(({ id, contractId }) =>
    subject.intakeId ? id === subject.intakeId : isWhole || contractId === subject.contractId,
  );
  // One harvest is traced with the price that it was settled at.
  const priceOf = (contract: Scheme['contracts'][number]) =>
    (subject.intakeId && intakes[0]?.pricePerUnit) || contract.pricePerUnit;
  // Follows the intakes kept above, so settlements are narrowed with them and need no contract of
  // their own.
  const settlements = own(scheme.settlements).filter(({ intakeId }) => intakes.some(({ id }) => id === intakeId));

  // The order here is the order of the chain. Visits and inputs are filtered by farmer alone, so a
  // trace of one delivery still lists those of the farmer's other contracts. A harvest that was
  // booked as a cost has no movementId and shows no inventory lot. Payment goes by paidAt and not
  // by status, so a paid settlement that is now in dispute keeps its payment step until the money
  // is taken back.
  return [
    ...steps('Farmer', own(scheme.farmers), (farmer) =>
      line(farmer.id, farmer.name, farmer.region, farmer.phoneNumber),
    ),
    ...steps('Agreement', contracts, (contract) =>
      line(
        contract.id,
        inEither(KNOWN_CROPS, contract.crop),
        contract.plotLabel,
        inBoth([
          `${kilos(contract.targetOutput)} at ${shillings(priceOf(contract))}`,
          `${kilos(contract.targetOutput)} kwa ${shillings(priceOf(contract))}`,
        ]),
      ),
    ),
    ...steps('Visit', own(scheme.visits), (visit) =>
      line(
        visit.id,
        calendarDay(visit.createdAt),
        inEither(CROP_STAGES, visit.stageObserved),
        inEither(ISSUE_TYPES, visit.issueFlag),
      ),
    ),
    ...steps('Inputs', own(scheme.inputs), (input) =>
      line(
        input.id,
        `${grouped(input.quantity)} × ${input.inputType}`,
        shillings(input.cost),
        inEither(RECOVERY_TYPES, input.recoveryType),
      ),
    ),
    ...steps('Harvest delivery', intakes, (intake) =>
      line(
        intake.id,
        inBoth([
          `${kilos(intake.grossWeight)} of ${inEither(KNOWN_CROPS, intake.crop)}`,
          `${kilos(intake.grossWeight)} za ${inEither(KNOWN_CROPS, intake.crop)}`,
        ]),
        intake.status === 'graded'
          ? inBoth([`${kilos(intake.acceptedWeight)} accepted`, `${kilos(intake.acceptedWeight)} zimekubaliwa`])
          : inBoth(['not graded yet', 'bado haijapangwa daraja']),
      ),
    ),
    ...steps(
      'Inventory lot',
      intakes.filter(({ movementId }) => movementId),
      (intake) =>
        line(
          intake.id,
          inBoth([
            `${kilos(intake.acceptedWeight)} of ${inEither(KNOWN_CROPS, intake.crop)} into stock`,
            `${kilos(intake.acceptedWeight)} za ${inEither(KNOWN_CROPS, intake.crop)} zimeingia kwenye stoki`,
          ]),
          intake.grade &&
            inBoth([`grade ${inEither(GRADES, intake.grade)}`, `daraja ${inEither(GRADES, intake.grade)}`]),
        ),
    ),
    ...steps('Settlement', settlements, ({ id, grossAmount, recoveredAmount, status }) =>
      line(
        id,
        inBoth([
          `${shillings(grossAmount)} less ${shillings(recoveredAmount)} of inputs`,
          `${shillings(grossAmount)} kutoa pembejeo za ${shillings(recoveredAmount)}`,
        ]),
        statusLabel(status),
      ),
    ),
    ...steps(
      'Payment',
      settlements.filter(({ paidAt }) => paidAt),
      ({ id, netPayable, paidAt }) =>
        line(id, inBoth([`${shillings(netPayable)} paid`, `${shillings(netPayable)} zimelipwa`]), calendarDay(paidAt)),
    ),
  ];
}
