/*
 * Opens the dialog that creates a job offer, with or without a candidate chosen beforehand. The
 * candidate's expected salary seeds the base salary, and picking someone in the dialog hands
 * theirs to the same fill-in. Submitting posts the offer; once it is saved, a candidate in
 * screening or interview is moved on to the offer stage.
 */
import { today } from '#contract/calendar-day.ts';
import type { ServedCandidate } from '#contract/recruiting/candidate-requests.ts';
import { lang } from '#core/language.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { filledIn } from '#features/hr/filled-in.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { createFillIn } from '#ui/form/fill-in.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { moveCandidate } from '../candidates/move-candidate.ts';
import { CandidateField } from '../record-pickers.tsx';
import { findCandidate } from '../recruiting-records.ts';

export function openCreateOffer(candidate?: ServedCandidate): void {
  const expectedSalary = candidate?.expectedSalary ?? 0;
  // Given the same number as the field's initial value, so that the fill-in and the field start in
  // step. Without a candidate or an expected salary both are 0.
  const fillSalary = createFillIn<number>({ filled: expectedSalary });
  void openFormDialog({
    title: lang('Create Offer', 'Unda Ofa'),
    description: candidate?.fullName,
    submitLabel: lang('Create Offer', 'Unda Ofa'),
    busyLabel: lang('Creating…', 'Inaunda…'),
    initial: {
      candidateId: candidate?.candidateId ?? '',
      baseSalary: expectedSalary,
      currency: 'TZS',
      startDate: '',
      expiryDate: '',
      note: '',
    },
    // The dates and the note are collected in `optional` and go through filledIn, while the fields
    // named here are sent as they are. A currency of spaces alone becomes TZS.
    submit: ({ candidateId, baseSalary, currency, ...optional }) =>
      hrData.call('POST /hr-payroll/offers', {
        body: {
          candidateId,
          baseSalary,
          currency: currency.trim() || 'TZS',
          ...filledIn(optional),
          createdByUserId: actingUserId(),
        },
      }),
    failure: lang('Could not create offer.', 'Imeshindwa kuunda ofa.'),
    success: lang('Offer created', 'Ofa imeundwa'),
    // Uses the submitted id, which may differ from the candidate the dialog was opened for.
    // Someone still at applied is not moved, nor is anyone hired or rejected, and an id missing
    // from the loaded list moves nobody. The move is not awaited.
    onSaved(_offer, { candidateId }) {
      const stage = findCandidate(candidateId)?.stage;
      if (stage === 'screening' || stage === 'interview') void moveCandidate(candidateId, 'offer');
    },
    // The expiry date cannot be set before today, while the start date has no such limit.
    body: ({ fields }) => (
      <>
        <CandidateField
          wide
          field={fields.candidateId}
          onPick={(picked) => fillSalary(fields.baseSalary, picked.expectedSalary ?? 0)}
        />
        <NumberField label={lang('Base Salary', 'Mshahara wa Msingi')} min={0} field={fields.baseSalary} />
        <TextField label={WORDS.currency()} maxLength={3} field={fields.currency} />
        <DateField label={lang('Start Date', 'Tarehe ya Kuanza')} field={fields.startDate} />
        <DateField label={lang('Expiry Date', 'Tarehe ya Kuisha')} min={today()} field={fields.expiryDate} />
        <TextAreaField
          label={lang('Note', 'Maelezo')}
          placeholder={lang('Offer terms, benefits…', 'Masharti ya ofa, marupurupu…')}
          field={fields.note}
        />
      </>
    ),
  });
}
