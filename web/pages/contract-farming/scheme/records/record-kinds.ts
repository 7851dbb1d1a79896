/*
 * Describes each kind of scheme record in one shape: where its rows come from, how a row is named,
 * badged and laid out, and what can be done with it. The lists, the drawer and the screens'
 * figures all read these descriptions and the small status tests beside them, so a change here
 * shows in each place. Many values sit either on the record or in its details, and the record's
 * own field is tried first. Actions mostly open a form already filled with the record's reference,
 * and the form does the rest.
 */
import { calendarDay, today } from '#contract/calendar-day.ts';
import {
  type ActionType,
  type Contract,
  contractDueDate,
  contractedQuantity,
  contractPrice,
  detail,
  type Details,
  type Farmer,
  farmerNameOf,
  type InputIssue,
  issuedAt,
  type Intake,
  issuedQuantity,
  isRecoverable,
  issuedValue,
  recoveryTypeOf,
  type SchemeRecord,
  type Settlement,
  type Visit,
} from '#contract/farming/scheme.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import type { Joined } from '#core/requests/joined.ts';
import { goToSection } from '#shell/sections/section-navigation.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { amountColumn, type Column, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { kept, may } from '../../oversight/rights.ts';
import { openArea } from '../dashboard/workspace-view.ts';
import { idOfFarmer, phoneOf } from '../farmer-rules.ts';
import { editFarmer, openSchemeForm } from '../forms/open-form.ts';
import * as data from '../scheme-data.ts';
import * as terms from '../scheme-terms.ts';
import { amountToReview, calculatedShown } from '../settlement-amounts.ts';

/** How one kind of record shows in a list and in its drawer. */
export interface RecordKind<Row> {
  /**
   * A function, like the columns, so that the words are chosen when shown and not when the module
   * loads.
   */
  noun: () => string;
  source: Joined<readonly Row[]>;
  /**
   * Has to be unique within the source: it serves as the row key, and the drawer finds its record
   * by it.
   */
  idOf: (row: Row) => string;
  title: (row: Row) => string;
  subtitle: (row: Row) => string;
  badge: (row: Row) => BadgeLook;
  /** Between the title and the badge. */
  columns: () => Column<Row>[];
  /**
   * May hold false in place of an action that does not apply, so entries have to be sifted before
   * they are used.
   */
  actions: (row: Row) => OptionalItems<Action>;
}

/**
 * Leaves out empty and undefined parts, so no stray dot appears: 'F-1', '' and 'Mbeya' give 'F-1 ·
 * Mbeya'.
 */
export const dotted = (...parts: (string | undefined)[]) => parts.filter(Boolean).join(' · ');
/**
 * Trimmed because an empty unit would otherwise leave a space behind the number.
 */
export const withUnit = (quantity: number, unit = '') => `${formatQuantity(quantity)} ${unit}`.trim();
export const cropOf = (record: Contract | Intake) => record.crop || detail(record, 'Crop');
export const inputTypeOf = (input: InputIssue) =>
  input.inputType || detail(input, 'Input type') || lang('Input', 'Pembejeo');
/**
 * Ignores case, and a contract without a status is neither active nor terminated.
 */
export const isActive = ({ status }: Contract) => status?.toLowerCase() === 'active';
export const isTerminated = ({ status }: Contract) => status?.toLowerCase() === 'terminated';
/**
 * A follow-up due today is not overdue yet; it becomes so the day after. A visit without a next
 * date never is.
 */
export const isOverdue = ({ nextFollowUp }: Visit) => Boolean(nextFollowUp) && calendarDay(nextFollowUp) < today();

const inKilos = { format: (weight: number) => withUnit(weight, 'kg') };

/**
 * The given details fill the form in advance, so their keys must be the names the form uses. The
 * result is whatever kept allows, which can be false.
 */
function form(label: string, actionType: ActionType, given: Details): Action | false {
  return kept({ label, run: () => openSchemeForm(actionType, { given }) });
}

function history(entityType: string, id: string): Action {
  return {
    label: lang('Find History', 'Tafuta Historia'),
    async run() {
      // The section is switched first, then the search code is loaded and run for this one record.
      goToSection('trace');
      await (await import('../trace/trace-search.tsx')).runTrace(entityType, id);
    },
  };
}

/**
 * Typed for any scheme record, which lets farmers, visits and intakes share it under different
 * headers.
 */
const createdOn = (header: string) => dateColumn<SchemeRecord>(header, (record) => record.createdAt);

export const farmerKind: RecordKind<Farmer> = {
  noun: () => lang('Farmer', 'Mkulima'),
  source: data.farmers,
  idOf: idOfFarmer,
  title: (farmer) => farmer.name || lang('Unnamed farmer', 'Mkulima asiye na jina'),
  subtitle: (farmer) => dotted(idOfFarmer(farmer), formatPhone(phoneOf(farmer)), farmer.region),
  // A farmer without a status is shown as pending, but the farmer list counts only the stored
  // 'Complete'.
  badge: (farmer) => terms.kycStates.look(farmer.kycStatus || 'Pending'),
  columns: () => [
    textColumn(lang('Crop', 'Zao'), (farmer) => terms.crops.label(farmer.crop)),
    textColumn(lang('Payment', 'Malipo'), (farmer) => terms.paymentMethods.label(farmer.paymentMethod)),
    createdOn(lang('Created', 'Alisajiliwa')),
  ],
  actions: (farmer) => [
    kept({ label: WORDS.edit(), run: () => editFarmer(farmer) }),
    {
      label: WORDS.overview(),
      run() {
        // The farmer is selected before the area and section are opened, so the overview already
        // knows whom to show when it appears.
        data.selectedFarmerId.value = idOfFarmer(farmer);
        void openArea('overview');
        goToSection('overview');
      },
    },
    history('farmer', idOfFarmer(farmer)),
  ],
};

export const contractKind: RecordKind<Contract> = {
  noun: () => lang('Contract', 'Mkataba'),
  source: data.contracts,
  idOf: data.idOfContract,
  title: (contract) => data.farmerShown(contract) || lang('Contract', 'Mkataba'),
  // The crop is tested before its label is asked for, so a contract with no crop contributes
  // nothing instead of the label of an empty value.
  subtitle: (contract) =>
    dotted(contract.plotLabel || detail(contract, 'Plot'), cropOf(contract) && terms.crops.label(cropOf(contract))),
  // A contract with no status is shown as a draft, and the lookup is by lower-case word, as in the
  // list's filter.
  badge: (contract) => terms.contractStatuses.look(contract.status?.toLowerCase() || 'draft'),
  // A target of 200 at a price of 35 gives an expected value of 7000. A product of 0, from a
  // missing quantity or price, becomes null so that it is not read as a real value. The first
  // three columns also show in the farmer's drawer; Pricing and Recovery stand after them and are
  // dropped there.
  columns: () => [
    numberColumn(lang('Target', 'Lengo'), (contract) => contractedQuantity(contract) || null),
    amountColumn(
      lang('Expected value', 'Thamani'),
      (contract) => contractedQuantity(contract) * contractPrice(contract) || null,
    ),
    dateColumn(lang('Due', 'Tarehe'), contractDueDate),
    textColumn(
      lang('Pricing', 'Bei'),
      (own) => terms.pricingRules.label(own.pricingRule || detail(own, 'Pricing rule')),
      { phone: 'hidden' },
    ),
    textColumn(
      lang('Recovery', 'Makato'),
      (own) => terms.recoveryRules.label(own.recoveryRule || detail(own, 'Recovery rule')),
      { phone: 'hidden' },
    ),
  ],
  // Both the farmer and the contract id are given, so the update form starts on this very
  // contract.
  actions: (contract) => [
    form(WORDS.edit(), 'contract-update', {
      Farmer: data.referenceTo(contract),
      'Contract ID': data.idOfContract(contract),
    }),
    history('contract', data.idOfContract(contract)),
  ],
};

export const inputKind: RecordKind<InputIssue> = {
  noun: () => lang('Input', 'Pembejeo'),
  source: data.inputIssues,
  idOf: data.idOfInput,
  title: inputTypeOf,
  subtitle: (input) => data.farmerShown(input) || lang('Farmer not set', 'Mkulima hajatajwa'),
  // Only a quantity of exactly 0 means returned; a missing one does not, and the badge then shows
  // the acknowledgment or, failing that, the plain word for issued.
  badge: (input) => ({
    label:
      input.quantity === 0
        ? lang('Returned', 'Imerudishwa')
        : input.acknowledgment || detail(input, 'Acknowledgment') || lang('Issued', 'Imetolewa'),
  }),
  // The recovered amount is left undefined for an input that is not recoverable, which keeps
  // 'nothing to recover' apart from 'nothing recovered yet'.
  columns: () => [
    numberColumn(WORDS.quantity(), issuedQuantity),
    amountColumn(lang('Value', 'Thamani'), issuedValue),
    textColumn(lang('Recovery', 'Makato'), (input) => terms.recoveryTypes.label(recoveryTypeOf(input))),
    amountColumn(lang('Recovered', 'Iliyokatwa'), (input) => (isRecoverable(input) ? input.recovered : undefined)),
    dateColumn(lang('Issued', 'Ilitolewa'), issuedAt, { phone: 'hidden' }),
  ],
  // Offered only while some quantity is left, so an input that has been fully returned cannot be
  // returned again from here.
  actions: (input) => [
    issuedQuantity(input) > 0 &&
      kept({
        label: lang('Return', 'Rudisha'),
        run: async () => (await forDialog(import('../forms/return-input.tsx')))?.openReturnDialog(input),
      }),
  ],
};

function visitBadge(visit: Visit): BadgeLook {
  // Tested first, because an overdue visit also has a next date and would otherwise pass as an
  // ordinary follow-up.
  if (isOverdue(visit)) return { label: lang('Overdue', 'Imechelewa'), tone: 'danger' };
  return visit.nextFollowUp
    ? { label: lang('Follow-up', 'Ufuatiliaji'), tone: 'info' }
    : { label: lang('Recorded', 'Imerekodiwa') };
}

/** A place of the company's own has no farmer, so it is visited again. */
function followUp(visit: Visit): Action | false {
  // With a farmer the existing visit is updated by reference. Without one a new visit is started,
  // carrying over the farm, plot, subplot and scope label so that it lands on the same place.
  const label = lang('Follow-up', 'Fuatilia');
  if (farmerNameOf(visit)) return form(label, 'visit-update', { Farmer: data.referenceTo(visit) });
  const place = ['Farm ID', 'Plot ID', 'Subplot ID', 'Scope label'].map((key) => [key, detail(visit, key)]);
  return form(label, 'visit', { ...Object.fromEntries(place), Plot: visit.plotLabel || detail(visit, 'Plot') });
}

export const visitKind: RecordKind<Visit> = {
  noun: () => lang('Visit', 'Ziara'),
  source: data.visits,
  idOf: data.idOfVisit,
  title: (visit) => data.farmerShown(visit) || lang('Field visit', 'Ziara ya shambani'),
  subtitle: (visit) => visit.plotLabel ?? '',
  badge: visitBadge,
  columns: () => [
    textColumn(lang('Stage', 'Hatua'), (visit) => terms.cropStages.label(visit.stageObserved)),
    dateColumn(lang('Next', 'Ijayo'), (visit) => visit.nextFollowUp),
    createdOn(lang('Visited', 'Ilifanyika')),
  ],
  actions: (visit) => [followUp(visit)],
};

/**
 * A missing status counts as received, which makes a fresh intake gradable. Any other status, void
 * included, takes away both Grade and Void.
 */
export const isUngraded = ({ status = 'received' }: Intake) => status === 'received';

export const intakeKind: RecordKind<Intake> = {
  noun: () => lang('Intake', 'Mapokezi'),
  source: data.intakes,
  idOf: data.idOfIntake,
  title: (intake) => data.farmerShown(intake) || lang('Harvest intake', 'Mapokezi ya mavuno'),
  subtitle: (intake) => dotted(data.idOfIntake(intake), cropOf(intake) && terms.crops.label(cropOf(intake))),
  badge: (intake) => terms.intakeStatuses.look(intake.status || 'received'),
  // A recorded gross weight is used even when it is 0. Only the text from the details is
  // converted: '75' gives 75, while an empty or unreadable one gives null and not 0 or NaN.
  columns: () => [
    numberColumn(
      lang('Gross', 'Ghafi'),
      (intake) => intake.grossWeight ?? (Number(detail(intake, 'Gross weight')) || null),
      inKilos,
    ),
    numberColumn(lang('Accepted', 'Uliokubaliwa'), (intake) => intake.acceptedWeight, inKilos),
    textColumn(lang('Grade', 'Daraja'), (intake) => terms.grades.label(intake.grade || detail(intake, 'Grade'))),
    { ...createdOn(lang('Received', 'Yalipokelewa')), phone: 'hidden' },
  ],
  // Grading and voiding share one condition, so an intake that has been graded can no longer be
  // voided from its row. The history is offered in every state.
  actions: (intake) => [
    isUngraded(intake) &&
      form(lang('Grade', 'Panga daraja'), 'intake-grade', { 'Intake reference': data.idOfIntake(intake) }),
    isUngraded(intake) &&
      kept({
        label: lang('Void', 'Batilisha'),
        danger: true,
        run: async () => (await import('../forms/void-intake.ts')).voidIntake(intake),
      }),
    history('intake', data.idOfIntake(intake)),
  ],
};

function settlementActions(settlement: Settlement): OptionalItems<Action> {
  // The status decides what is offered: Review while pending, Pay and Review once approved,
  // Dispute after payment, Resolve during a dispute. A settlement without a status is treated as
  // pending.
  const { status = 'pending_review' } = settlement;
  const id = data.idOfSettlement(settlement);
  // Shared by Pay and Review, so both forms open with the same amount. Dispute and Resolve give
  // only the reference, as no amount is decided there.
  const reviewed = { Settlement: id, 'Net payable': amountToReview(settlement) };
  // Pay needs the right to post settlements on top of what form itself checks, so someone who
  // keeps records may see Review alone on an approved settlement.
  return [
    status === 'approved' &&
      may('settlement.post') &&
      form(lang('Pay', 'Lipa'), 'settlement', { ...reviewed, Decision: 'Pay' }),
    ['pending_review', 'approved'].includes(status) && form(lang('Review', 'Kagua'), 'settlement', reviewed),
    status === 'paid' && form(lang('Dispute', 'Pinga'), 'settlement', { Settlement: id, Decision: 'Dispute' }),
    status === 'dispute' && form(lang('Resolve', 'Tatua'), 'dispute-resolve', { Reference: id }),
    history('settlement', id),
  ];
}

export const settlementKind: RecordKind<Settlement> = {
  noun: () => lang('Settlement', 'Malipo'),
  source: data.settlements,
  idOf: data.idOfSettlement,
  title: (settlement) => data.farmerShown(settlement) || lang('Settlement', 'Malipo'),
  // The intake id is dropped from the line when the settlement names none.
  subtitle: (settlement) => dotted(data.idOfSettlement(settlement), settlement.intakeId),
  badge: (settlement) => terms.settlementStatuses.look(settlement.status || 'pending_review'),
  columns: () => [
    amountColumn(lang('Harvest', 'Mavuno'), (settlement) => settlement.grossAmount),
    amountColumn(lang('Recovered', 'Makato'), (settlement) => settlement.recoveredAmount),
    amountColumn(lang('Net payable', 'Halisi'), (settlement) => settlement.netPayable, {
      strong: true,
      // Stands beside the net payable, so the calculated figure can be compared with the one on
      // the record.
      detail: (settlement) => calculatedShown(settlement),
    }),
    dateColumn(lang('Paid on', 'Ililipwa'), (settlement) => settlement.paidAt, { phone: 'hidden' }),
  ],
  actions: settlementActions,
};
