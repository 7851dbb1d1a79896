/*
 * Holds the forms that open a collection case, change it, record a promise to pay, and log or edit
 * an action. Each exported function gives openFormDialog its starting values, a submit call and
 * the fields to draw. Forms that edit something stored also supply editedRecord with a way to read
 * the record again, and wrap the submit in withEditReason so that a reason travels with the
 * change. caseValues and actionValues serve both as the starting values and as the mapping given
 * to editedRecord, so both sides have the same shape.
 */
import { signal } from '@preact/signals';
import { addDays, calendarDay, today } from '#contract/calendar-day.ts';
import {
  type ActionDetails,
  CASE_STATUSES,
  type CollectionAction,
  type CollectionCase,
  priorityFor,
} from '#contract/microfinance/loans/collection.ts';
import type { Loan } from '#contract/microfinance/loans/loan.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { mapResult } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { asWords, statusOptions } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { saveChanges, withEditReason } from '../ask-reason.tsx';
import { errorAndReason, lendingData } from '../lending-data.ts';
import { LOAN_WORDS } from '../loans/loan-words.ts';
import { clientName, staffOptions } from '../names.ts';
import { ClientField, LoanField, searchLoans, StaffField } from '../pickers/record-pickers.tsx';
import { actionTypes, CASE_WORDS, priorities } from './case-words.ts';

/**
 * Form values that follow from the loan, used when the form opens and again when another loan is
 * picked. Without a loan the ids are empty and the priority is medium; with one, the priority
 * comes from its days in arrears. The officer is left out on purpose of the picking step, so
 * choosing a loan later does not replace the officer already in the form.
 */
function proposalFor(loan: Loan | undefined) {
  return {
    loanId: loan?.loanId ?? '',
    clientId: loan?.clientId ?? '',
    priority: loan ? priorityFor(loan.daysInArrears) : 'medium',
  };
}

/**
 * Arrears here are principal plus interest: 40000 of principal and 5000 of interest are shown as
 * one amount of 45000, followed by the days late.
 */
function arrearsOf(loan: Loan): string {
  const amount = formatMoney(loan.arrearsPrincipal + loan.arrearsInterest);
  return `${CASE_WORDS.inArrears()}: ${amount} · ${CASE_WORDS.daysLate()}: ${loan.daysInArrears}`;
}

/**
 * Opens the form empty or prefilled from a loan. The officer starts as the loan's own officer, or
 * as the acting user when the loan has none or no loan was given.
 */
export function openNewCase(loan?: Loan) {
  // The form stores just the loan id, while the label and the arrears hint need the whole loan, so
  // the picked one is kept beside the form in a signal.
  const picked = signal(loan);
  return openFormDialog({
    id: 'modal-new-collection',
    title: lang('New Collection Case', 'Kesi Mpya ya Ukusanyaji'),
    submitLabel: lang('Open case', 'Fungua kesi'),
    initial: { ...proposalFor(loan), assignedOfficerUserId: loan?.loanOfficerUserId || actingUserId() },
    submit: (body) => lendingData.call('POST /mf/collections/cases', { body }),
    failure: errorAndReason(),
    // A reply without a case number leaves a trailing space after the message, which trim removes.
    success: ({ caseNumber = '' }) =>
      `${lang('Collection case created!', 'Kesi ya ufuatiliaji imefunguliwa!')} ${caseNumber}`.trim(),
    // Client and loan are kept in step: choosing a client empties the loan, and choosing a loan
    // fills in its client. The hint appears only while the kept loan matches the id in the form,
    // so arrears of a loan that was cleared are not shown. With no search text the loan search is
    // limited to the chosen client; once text is typed, that limit is dropped.
    body: ({ fields, set }) => (
      <>
        <ClientField label={LOAN_WORDS.client()} field={fields.clientId} onSelect={() => set({ loanId: '' })} wide />
        <LoanField
          label={LOAN_WORDS.loan()}
          valueLabel={picked.value?.loanNumber}
          hint={picked.value?.loanId === fields.loanId.value && arrearsOf(picked.value)}
          search={(text) => searchLoans(text, text ? undefined : fields.clientId.value)}
          field={fields.loanId}
          onSelect={(option) => {
            // The signal is updated even when the option carries no loan, which also removes the
            // hint. With a loan, proposalFor overwrites the priority too, including one chosen by
            // hand before.
            picked.value = option.loan;
            if (option.loan) set(proposalFor(option.loan));
          }}
          required={lang('Pick the loan.', 'Chagua mkopo.')}
          wide
        />
        <StaffField
          label={CASE_WORDS.officer()}
          field={fields.assignedOfficerUserId}
          required={lang('Pick the assigned officer.', 'Chagua afisa.')}
        />
        <SelectField
          id="col-priority"
          label={CASE_WORDS.priority()}
          field={fields.priority}
          options={priorities.options()}
        />
      </>
    ),
  });
}

/**
 * Returns the whole reply with case, loan and actions. Callers use mapResult to take the part they
 * edit: changeCase takes the case and openActionForm the actions.
 */
const readCase = (caseId: string) =>
  lendingData.call('GET /mf/collections/cases/:caseId', { params: { caseId }, bare: true });

/**
 * Limits the edit form to the three fields a user may change here; amounts and dates of the case
 * do not enter the form.
 */
const caseValues = ({ status, priority, assignedOfficerUserId }: CollectionCase) => ({
  status,
  priority,
  assignedOfficerUserId,
});

/**
 * Edits status, priority and officer. The record itself is passed as params, so its caseId fills
 * the path, and the reason is added to the changed values in the body.
 */
export function changeCase(record: CollectionCase) {
  const { caseNumber } = record;
  const name = lang(`case ${caseNumber}`, `kesi ${caseNumber}`);
  return openFormDialog({
    title: `${WORDS.edit()} ${name}`,
    size: 'small',
    submitLabel: saveChanges(),
    initial: caseValues(record),
    record: editedRecord(
      async (caseId) => mapResult(await readCase(caseId), (stored) => stored.case),
      'caseId',
      record,
      caseValues,
    ),
    submit: withEditReason(name, (changes, editReason) =>
      lendingData.call('PUT /mf/collections/cases/:caseId', {
        params: record,
        body: { ...changes, editReason },
        bare: true,
      }),
    ),
    failure: errorAndReason(),
    success: lang('Case updated.', 'Kesi imesasishwa.'),
    body: ({ fields }) => (
      <>
        <SelectField label={WORDS.status()} field={fields.status} options={statusOptions(CASE_STATUSES)} />
        <SelectField label={CASE_WORDS.priority()} field={fields.priority} options={priorities.options()} />
        <SelectField
          label={CASE_WORDS.officer()}
          field={fields.assignedOfficerUserId}
          options={staffOptions(record.assignedOfficerUserId)}
        />
      </>
    ),
  });
}

/**
 * The caller supplies the proposed amount, which the user may change. The date starts a week
 * ahead: opened on 3 March, the form proposes 10 March.
 */
export function recordPromise(record: CollectionCase, amount: number) {
  return openFormDialog({
    title: lang('Promise to pay', 'Ahadi ya kulipa'),
    description: dotted(record.caseNumber, record.loanNumber, clientName(record)),
    size: 'small',
    initial: { amount, promisedDate: addDays(today(), 7), notes: '' },
    // An amount of zero or less is refused. This matters when the proposed amount is itself 0,
    // because the form then cannot be sent until a real amount is entered. A false value here
    // means the field has no error.
    validate: (values) => ({ amount: values.amount <= 0 && lang('Enter a valid amount.', 'Weka kiasi sahihi.') }),
    submit: (body) => lendingData.call('POST /mf/collections/cases/:caseId/promises', { params: record, body }),
    failure: errorAndReason(),
    success: lang('Promise recorded.', 'Ahadi imerekodiwa.'),
    // The date field takes today as its minimum, so a promise to pay on the same day can be
    // recorded.
    body: ({ fields }) => (
      <>
        <MoneyField label={WORDS.amount()} field={fields.amount} required />
        <DateField
          label={lang('To be paid by', 'Kulipwa kufikia')}
          field={fields.promisedDate}
          min={today()}
          required
        />
        <TextAreaField label={WORDS.notes()} field={fields.notes} rows={2} />
      </>
    ),
  });
}

/**
 * Fills every field, for a new action as well as a saved one. Type, date and performer use a
 * fallback that also replaces empty strings, because the form needs a value there; a new action
 * therefore starts as a phone call made today by the acting user. The remaining text fields
 * default only when null or undefined, so stored text, even empty, is kept.
 */
function actionValues(saved?: CollectionAction): Required<ActionDetails> {
  return {
    actionType: saved?.actionType || 'phone_call',
    actionDate: calendarDay(saved?.actionDate) || today(),
    performedByUserId: saved?.performedByUserId || actingUserId(),
    contactPerson: saved?.contactPerson ?? '',
    contactPhone: saved?.contactPhone ?? '',
    description: saved?.description ?? '',
    outcome: saved?.outcome ?? '',
    followUpRequired: saved?.followUpRequired ?? false,
    followUpDate: calendarDay(saved?.followUpDate),
    followUpNotes: saved?.followUpNotes ?? '',
  };
}

/**
 * Creates a new action. Optional fields left blank go out as undefined and not as empty strings,
 * unlike an edit, where an empty string has the meaning of clearing the field.
 */
function logAction({ caseId, loanId, clientId = '' }: CollectionCase, values: Required<ActionDetails>) {
  const filledIn = {
    contactPerson: values.contactPerson || undefined,
    contactPhone: values.contactPhone || undefined,
    outcome: values.outcome || undefined,
    followUpDate: values.followUpDate || undefined,
    followUpNotes: values.followUpNotes || undefined,
  };
  // Order matters in this spread: filledIn has to follow values to replace the blanks, and the ids
  // come last so that they are taken from the case.
  return lendingData.call('POST /mf/collections/actions', {
    body: { ...values, ...filledIn, caseId, loanId, clientId },
  });
}

/** Empty fields are sent too, so that clearing one clears it on the record. */
function editAction(params: CollectionAction) {
  // The saved action doubles as the params, so its actionId fills the path.
  return withEditReason(lang('this action', 'kitendo hiki'), (values: Required<ActionDetails>, editReason) =>
    lendingData.call('PUT /mf/collections/actions/:actionId', { params, body: { ...values, editReason }, bare: true }),
  );
}

/**
 * One form for two jobs: without a saved action it logs a new one on the case, with one it edits
 * that action. Title, button, submit call and success message all switch on the same argument.
 */
export function openActionForm(record: CollectionCase, saved?: CollectionAction) {
  // Reads the actions through their case and returns the full list; the actionId key given to
  // editedRecord below tells which one is being edited.
  const readActions = async () => mapResult(await readCase(record.caseId), ({ actions = [] }) => actions);
  const initial = actionValues(saved);
  const { actionType } = initial;
  // A stored type that the vocabulary does not know is added as an extra option, so the select can
  // show it and saving does not force another type. For a new action the type is phone_call, which
  // is known, so nothing is added.
  const storedType = actionTypes.values.includes(actionType) ? [] : [{ value: actionType, label: asWords(actionType) }];
  return openFormDialog({
    title: saved
      ? lang('Edit collection action', 'Hariri kitendo cha ukusanyaji')
      : lang('Log Collection Action', 'Andika Kitendo cha Ukusanyaji'),
    submitLabel: saved ? saveChanges() : lang('Save Action', 'Hifadhi Kitendo'),
    initial,
    record: editedRecord(readActions, 'actionId', saved, actionValues),
    submit: saved ? editAction(saved) : (values) => logAction(record, values),
    failure: errorAndReason(),
    success: saved
      ? lang('Action updated.', 'Kitendo kimesasishwa.')
      : lang('Collection action logged!', 'Hatua ya ufuatiliaji imerekodiwa!'),
    // The follow-up date and notes are drawn only while the switch is on. Reading the field's
    // value during rendering is what makes them appear and vanish as it is toggled.
    body: ({ fields }) => (
      <>
        <SelectField
          label={lang('Action Type', 'Aina ya Kitendo')}
          field={fields.actionType}
          options={[...actionTypes.options(), ...storedType]}
        />
        <DateField label={WORDS.date()} field={fields.actionDate} required />
        <TextField label={lang('Contact person', 'Mtu aliyewasiliana')} field={fields.contactPerson} />
        <TextField label={lang('Contact phone', 'Simu ya mawasiliano')} type="tel" field={fields.contactPhone} />
        <TextAreaField
          label={lang('Description / Notes', 'Maelezo / Dondoo')}
          field={fields.description}
          rows={3}
          required
          wide
        />
        <TextAreaField label={lang('Outcome', 'Matokeo')} field={fields.outcome} rows={2} wide />
        <SelectField
          label={lang('Performed by', 'Aliyefanya')}
          field={fields.performedByUserId}
          options={staffOptions(initial.performedByUserId)}
          wide
        />
        <SwitchField
          label={lang('Follow-up needed?', 'Ufuatiliaji unahitajika?')}
          field={fields.followUpRequired}
          wide
        />
        {fields.followUpRequired.value && (
          <>
            <DateField label={lang('Follow-up date', 'Tarehe ya ufuatiliaji')} field={fields.followUpDate} />
            <TextField label={lang('Follow-up notes', 'Maelezo ya ufuatiliaji')} field={fields.followUpNotes} />
          </>
        )}
      </>
    ),
  });
}
