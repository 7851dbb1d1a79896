/*
 * Shows the past revaluations of one collateral item and opens the form that records a new one or
 * edits an old one. Both uses share a single form: a saved revaluation passed in switches the
 * title, starting values, request and messages to editing. One function turns a record into form
 * values, for the first fill as well as for the re-read of an edited record. The history dialog
 * opens the form for its rows, and after a new recording from outside the history is opened in
 * turn. Callers need only the collateral id.
 */
import { calendarDay, today } from '#contract/calendar-day.ts';
import type { Revaluation } from '#contract/microfinance/loans/collateral-check-requests.ts';
import { lang } from '#core/language.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { amountColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { saveChanges, withEditReason } from '../../ask-reason.tsx';
import { errorAndReason, lendingData } from '../../lending-data.ts';
import { staffName, staffOptions } from '../../names.ts';
import { HistoryDialog } from './history-dialog.tsx';

/**
 * Without a record this gives the start of a new form: no amount, today, the acting user and empty
 * texts. A saved record passes through the same fallbacks, so one without a usable date or valuer
 * also starts with today and the acting user. The amount stays null instead of 0, which leaves
 * "not entered" apart from an entered zero.
 */
const valuesOf = (saved?: Revaluation) => ({
  newValue: saved?.newValue ?? null,
  valuationDate: calendarDay(saved?.valuationDate) || today(),
  valuedByUserId: saved?.valuedByUserId || actingUserId(),
  reason: saved?.reason ?? '',
  notes: saved?.notes ?? '',
});

/**
 * Derived from valuesOf, so a field added there reaches the form and both requests without a
 * second declaration.
 */
type Values = ReturnType<typeof valuesOf>;

/**
 * The form may hold null for the amount, but the request takes a number, so null becomes 0 here.
 * The money field is marked required, which makes this mostly a matter of types.
 */
const detailsIn = (values: Values) => ({ ...values, newValue: values.newValue ?? 0 });

function record(collateralId: string, values: Values) {
  // Empty notes are sent as undefined for a new record. The edit below sends the empty string
  // instead, so clearing existing notes is part of the change.
  const body = { ...detailsIn(values), collateralId, notes: values.notes || undefined };
  return lendingData.call('POST /mf/collateral-revaluations', { body });
}

/**
 * Returns a submit function rather than sending anything: withEditReason supplies the reason as a
 * second argument next to the form values. The saved record is passed whole as params, from which
 * the path takes its revaluationId.
 */
function edit(saved: Revaluation) {
  return withEditReason(lang('this revaluation', 'marekebisho haya'), (values: Values, editReason) =>
    lendingData.call('PUT /mf/collateral-revaluations/:revaluationId', {
      params: saved,
      body: { ...detailsIn(values), editReason },
      bare: true,
    }),
  );
}

/**
 * Hands back the promise of the form dialog, and recordCollateralRevaluation relies on its result
 * being truthy after a save.
 */
function openRevaluationForm(collateralId: string, saved?: Revaluation) {
  return openFormDialog({
    title: saved
      ? lang('Edit revaluation', 'Hariri marekebisho')
      : lang('Record Collateral Revaluation', 'Rekodi Marekebisho ya Dhamana'),
    submitLabel: saved ? saveChanges() : lang('Save Revaluation', 'Hifadhi Marekebisho'),
    initial: valuesOf(saved),
    record: editedRecord(
      () =>
        lendingData.rows('GET /mf/collateral-revaluations', 'revaluations?', { query: { collateralId }, bare: true }),
      'revaluationId',
      saved,
      valuesOf,
    ),
    submit: saved ? edit(saved) : (values) => record(collateralId, values),
    failure: errorAndReason(),
    success: saved
      ? lang('Revaluation updated.', 'Marekebisho yamesasishwa.')
      : lang(
          'Revaluation recorded — the collateral now carries the new value.',
          'Tathmini upya imerekodiwa — dhamana sasa ina thamani mpya.',
        ),
    // For a new revaluation staffOptions receives undefined and falls back to the acting user, the
    // same person valuesOf preselects. For a saved one the valuer on record stays among the
    // choices even when the staff list no longer has them.
    body: ({ fields }) => (
      <>
        <MoneyField
          label={lang('New Valuation Amount (TZS)', 'Thamani Mpya (TZS)')}
          field={fields.newValue}
          nullable
          whole
          required
        />
        <DateField label={lang('Valuation Date', 'Tarehe ya Tathmini')} field={fields.valuationDate} required />
        <SelectField
          label={lang('Valued by', 'Imethaminiwa na')}
          field={fields.valuedByUserId}
          options={staffOptions(saved?.valuedByUserId)}
          wide
        />
        <TextAreaField label={WORDS.reason()} field={fields.reason} rows={2} required wide />
        <TextAreaField
          label={WORDS.notes()}
          hint={lang(
            'Saving updates the collateral to this value.',
            'Kuhifadhi kunabadilisha thamani ya dhamana kuwa hii.',
          )}
          field={fields.notes}
          rows={2}
          wide
        />
      </>
    ),
  });
}

function Revaluations({ collateralId }: { collateralId: string }) {
  // The const assertion keeps bare as the literal true; declared as a plain object, it would widen
  // to boolean before it reaches useList.
  const input = { query: { collateralId }, bare: true } as const;
  return (
    <HistoryDialog<Revaluation>
      title={lang('Collateral Revaluations', 'Marekebisho ya Dhamana')}
      addLabel={lang('Record Revaluation', 'Rekodi Marekebisho')}
      empty={lang('No revaluations', 'Hakuna marekebisho')}
      source={lendingData.useList('GET /mf/collateral-revaluations', 'revaluations?', input)}
      rowKey={({ revaluationId }) => revaluationId}
      openForm={(saved) => openRevaluationForm(collateralId, saved)}
      columns={[
        dateColumn(WORDS.date(), (one) => one.valuationDate || one.createdAt),
        amountColumn(lang('Previous Value', 'Thamani ya Awali'), (one) => one.previousValue),
        amountColumn(lang('New Value', 'Thamani Mpya'), (one) => one.newValue),
        textColumn(WORDS.reason(), (one) => one.reason, { detail: (one) => one.notes, phone: 'wide' }),
        textColumn(lang('Valued By', 'Imethaminiwa na'), (one) => staffName(one.valuedByUserId)),
      ]}
    />
  );
}

export function viewCollateralRevaluations(collateralId: string): void {
  void openDialog(() => <Revaluations collateralId={collateralId} />);
}

/**
 * The history opens only after a save, so a user who closes the form without saving is returned to
 * where they were.
 */
export async function recordCollateralRevaluation(collateralId: string): Promise<void> {
  if (await openRevaluationForm(collateralId)) viewCollateralRevaluations(collateralId);
}
