/*
 * Provides the two filing forms: one creates a filing, the other records that an existing one was
 * filed. In the first, choosing a kind prefills the authority and frequency, and the due date with
 * the frequency determines the period, which is previewed as a placeholder and worked out again on
 * submit. The second sends a status change with the filing date and reference. Both send their
 * request through the shared filingData client.
 */
import { today } from '#contract/calendar-day.ts';
import { type Filing, filingIdOf, type NewFiling, periodOfFiling } from '#contract/filing-pro/filing.ts';
import { lang } from '#core/language.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { formatMonth } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { toOptions } from '#ui/form/options/options.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { errorWording, FILING_WORDS } from '../words.ts';
import { FILING_KINDS, filingData, filingName, filingStatuses, kindNamed } from './filing-data.ts';

/**
 * The period's bounds are left out because the user never enters them; createFiling derives them
 * from the frequency and due date.
 */
type FilingValues = Omit<NewFiling, 'periodStart' | 'periodEnd'>;

const periodTypes = vocabulary({
  monthly: ['Monthly', 'Kila mwezi'],
  quarterly: ['Quarterly', 'Kila robo mwaka'],
  annual: ['Annual', 'Kila mwaka'],
});

/**
 * Names the period that a filing due on this date covers. If that period starts on 2025-04-01, the
 * quarterly name is 'Q2 2025', as 4 / 3 rounds up to 2; the annual name is '2025', and the monthly
 * one comes from formatMonth.
 */
function periodName({ periodType, dueDate }: FilingValues): string {
  // A new form usually starts with no due date, and periodOfFiling needs one, so the placeholder
  // stays blank until it is set.
  if (!dueDate) return '';
  const { firstDay } = periodOfFiling(periodType, dueDate);
  if (periodType === 'monthly') return formatMonth(firstDay);
  const year = firstDay.slice(0, 4);
  return periodType === 'annual' ? year : `Q${Math.ceil(Number(firstDay.slice(5, 7)) / 3)} ${year}`;
}

function createFiling(values: FilingValues) {
  const { start: periodStart, end: periodEnd } = periodOfFiling(values.periodType, values.dueDate);
  // A period of only spaces counts as blank and is replaced by the derived name, the same one the
  // placeholder showed. Typed text changes the name alone; the start and end still follow from the
  // due date.
  const period = values.period.trim() || periodName(values);
  return filingData.call('POST /filing-pro/filings', {
    body: { ...values, period, periodStart, periodEnd, createdByUserId: actingUserId() },
  });
}

/**
 * A given due date prefills the field. The status starts as 'pending', and the form's choices are
 * limited to that and 'draft', as the later statuses are reached through a filing's actions.
 */
export function openFilingForm(dueDate = '') {
  const initial: FilingValues = {
    filingType: '',
    filingSystem: '',
    description: '',
    period: '',
    periodType: 'monthly',
    dueDate,
    amount: null,
    status: 'pending',
  };
  return openFormDialog({
    title: FILING_WORDS.newFiling(),
    initial,
    submit: createFiling,
    success: lang('Filing created', 'Uwasilishaji umeongezwa'),
    failure: errorWording(),
    body({ fields, values, set }) {
      // Runs as the filing type changes. Text that matches no known kind leaves the other fields
      // as they are, so free names are possible.
      function followKind(name: string) {
        const kind = kindNamed(name);
        if (!kind) return;
        const { filingSystem, periodType } = values;
        // An authority counts as typed if it is filled in and belongs to no known kind. So 'TRA'
        // gives way to 'NSSF' when the type becomes NSSF, while 'Town Council' is kept; an empty
        // field is always filled.
        const isTyped = filingSystem && !FILING_KINDS.some(({ authority }) => authority === filingSystem);
        // Going from an annual kind to one that isn't annual resets the frequency to monthly. A
        // quarterly choice survives, so VAT after 'quarterly' stays quarterly, while Annual Return
        // sets 'annual' whatever was there.
        const shorter = periodType === 'annual' ? 'monthly' : periodType;
        set({ filingSystem: isTyped ? filingSystem : kind.authority, periodType: kind.isAnnual ? 'annual' : shorter });
      }
      return (
        <>
          <SuggestField
            required
            field={fields.filingType}
            label={FILING_WORDS.filingType()}
            placeholder="VAT, PAYE, SDL…"
            options={toOptions(FILING_KINDS.map(({ name }) => name))}
            onChange={followKind}
          />
          <TextField field={fields.filingSystem} label={FILING_WORDS.authority()} placeholder="TRA" />
          <DateField required field={fields.dueDate} label={FILING_WORDS.dueDate()} />
          <MoneyField nullable field={fields.amount} label={WORDS.amount()} />
          <SelectField
            field={fields.periodType}
            label={lang('Frequency', 'Mzunguko')}
            options={periodTypes.options()}
          />
          <TextField field={fields.period} label={WORDS.period()} placeholder={periodName(values)} />
          <SelectField
            field={fields.status}
            label={WORDS.status()}
            options={(['pending', 'draft'] as const).map((value) => ({ value, label: filingStatuses.label(value) }))}
          />
          <TextAreaField wide field={fields.description} label={WORDS.description()} />
        </>
      );
    },
  });
}

/**
 * Exported because the status actions in filing-actions.ts show the same message after their own
 * requests.
 */
export const statusUpdated = (status: string) =>
  lang(`Filing status updated to ${status}`, `Hali ya uwasilishaji sasa ni: ${filingStatuses.label(status)}`);

/**
 * Uses the same status endpoint as the other status changes, but adds the details that only filing
 * has.
 */
export function openSubmissionForm(filing: Filing) {
  return openFormDialog({
    title: lang(`File ${filingName(filing)}`, `Wasilisha ${filingName(filing)}`),
    description: lang(
      'This records a return that you have filed. Nothing is sent to the authority.',
      'Hii inarekodi ritani uliyowasilisha. Hakuna kinachotumwa kwa mamlaka.',
    ),
    size: 'small',
    initial: { filedOn: today(), reference: '' },
    // The form's values are just filedOn and reference, so spreading them adds those two to the
    // body and leaves the status at 'submitted'.
    submit: (values) =>
      filingData.call('PATCH /filing-pro/filings/:filingId/status', {
        bare: true,
        params: { filingId: filingIdOf(filing) },
        body: { status: 'submitted', ...values },
      }),
    success: statusUpdated('submitted'),
    failure: errorWording(),
    // The date can't be picked later than today, as the form records something that has already
    // happened.
    body: ({ fields }) => (
      <>
        <DateField required field={fields.filedOn} label={FILING_WORDS.filedOn()} max={today()} />
        <TextField field={fields.reference} label={WORDS.reference()} />
      </>
    ),
  });
}
