/*
 * Shows the inspections of a collateral item and lets staff register or edit one. A single form
 * serves both tasks: valuesOf turns a saved inspection, or none, into form values, and register or
 * edit turns them back into a request. The history dialog opens that form from its button and
 * rows, while registerCollateralInspection starts with the form and shows the history after it.
 */
import { calendarDay, today } from '#contract/calendar-day.ts';
import type { Inspection } from '#contract/microfinance/loans/collateral-check-requests.ts';
import { lang } from '#core/language.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { saveChanges, withEditReason } from '../../ask-reason.tsx';
import { errorAndReason, lendingData } from '../../lending-data.ts';
import { staffName, staffOptions } from '../../names.ts';
import { HistoryDialog } from './history-dialog.tsx';

/**
 * The keys are the codes stored in an inspection's condition, and they also supply the form's
 * options.
 */
const conditions = vocabulary<string>({
  excellent: ['Excellent', 'Nzuri sana', 'success'],
  good: ['Good', 'Nzuri', 'success'],
  fair: ['Fair', 'Wastani', 'warning'],
  poor: ['Poor', 'Mbaya', 'danger'],
  damaged: ['Damaged', 'Imeharibika', 'danger'],
  missing: ['Missing', 'Haipo', 'danger'],
});

/**
 * Without a saved inspection this gives the defaults of a new one: today, the acting user and good
 * condition. The two switches compare with false, so a missing answer counts as yes and only a
 * stored false turns one off. An absent estimate stays null, so it can be told from a value of 0.
 */
function valuesOf(saved?: Inspection) {
  return {
    inspectionDate: calendarDay(saved?.inspectionDate) || today(),
    inspectedByUserId: saved?.inspectedByUserId || actingUserId(),
    condition: saved?.condition || 'good',
    isAccessible: saved?.isAccessible !== false,
    isInOriginalLocation: saved?.isInOriginalLocation !== false,
    currentEstimatedValue: saved?.currentEstimatedValue ?? null,
    nextInspectionDate: calendarDay(saved?.nextInspectionDate),
    observations: saved?.observations ?? '',
    recommendations: saved?.recommendations ?? '',
  };
}

/**
 * Derived from the function, so a field added there reaches register and edit as well.
 */
type Values = ReturnType<typeof valuesOf>;

/** What was left empty is absent from a new inspection, and null in an edit, which clears it. */
function register(collateralId: string, values: Values) {
  // The estimate uses ?? so that an entered 0 is kept, while the date and the recommendations use
  // || because an empty text means nothing was filled in.
  const filledIn = {
    currentEstimatedValue: values.currentEstimatedValue ?? undefined,
    nextInspectionDate: values.nextInspectionDate || undefined,
    recommendations: values.recommendations || undefined,
  };
  // The order of the spreads matters: filledIn has to follow values, or the empty strings and null
  // would overwrite its undefined entries.
  return lendingData.call('POST /mf/collateral-inspections', { body: { ...values, ...filledIn, collateralId } });
}

/**
 * Gives back the form's submit function, not a request. The request is made only once
 * withEditReason has supplied the reason, which is sent along with the values.
 */
function edit(saved: Inspection) {
  return withEditReason(lang('this inspection', 'ukaguzi huu'), (values: Values, editReason) => {
    const { nextInspectionDate, recommendations } = values;
    // Only these two need turning into null, since the estimate is already null when left empty.
    // Observations are a required field and go as they are.
    const cleared = { nextInspectionDate: nextInspectionDate || null, recommendations: recommendations || null };
    // The saved inspection serves as params because it carries the inspectionId that the path
    // needs.
    const input = { params: saved, body: { ...values, ...cleared, editReason }, bare: true } as const;
    return lendingData.call('PUT /mf/collateral-inspections/:inspectionId', input);
  });
}

/**
 * Whether saved is given decides the title, the button, the request and the success text together,
 * so a new entry can't be sent as an edit. The same valuesOf that fills the form is handed to
 * editedRecord, along with a way to read the item's inspections and the name of their id field.
 */
function openInspectionForm(collateralId: string, saved?: Inspection) {
  return openFormDialog({
    title: saved
      ? lang('Edit inspection', 'Hariri ukaguzi')
      : lang('Register Collateral Inspection', 'Andikisha Ukaguzi wa Dhamana'),
    submitLabel: saved ? saveChanges() : lang('Save Inspection', 'Hifadhi Ukaguzi'),
    initial: valuesOf(saved),
    record: editedRecord(
      () => lendingData.rows('GET /mf/collateral-inspections', 'inspections?', { query: { collateralId }, bare: true }),
      'inspectionId',
      saved,
      valuesOf,
    ),
    submit: saved ? edit(saved) : (values) => register(collateralId, values),
    failure: errorAndReason(),
    success: saved
      ? lang('Inspection updated.', 'Ukaguzi umesasishwa.')
      : lang('Inspection registered!', 'Ukaguzi umesajiliwa!'),
    // The estimate is nullable to match valuesOf, where null means that no value was given. The
    // inspector already saved is passed to staffOptions when an entry is edited.
    body: ({ fields }) => (
      <>
        <DateField label={lang('Inspection Date', 'Tarehe ya Ukaguzi')} field={fields.inspectionDate} required />
        <SelectField
          label={lang('Inspector', 'Mkaguzi')}
          field={fields.inspectedByUserId}
          options={staffOptions(saved?.inspectedByUserId)}
        />
        <SelectField label={lang('Condition', 'Hali')} field={fields.condition} options={conditions.options()} />
        <MoneyField
          label={lang('Current estimated value (TZS)', 'Thamani ya sasa (TZS)')}
          field={fields.currentEstimatedValue}
          nullable
          whole
        />
        <SwitchField label={lang('Accessible?', 'Inafikika?')} field={fields.isAccessible} />
        <SwitchField label={lang('In original location?', 'Iko mahali pake?')} field={fields.isInOriginalLocation} />
        <TextAreaField label={lang('Observations', 'Maelezo')} field={fields.observations} rows={3} required wide />
        <TextAreaField label={lang('Recommendations', 'Mapendekezo')} field={fields.recommendations} rows={2} wide />
        <DateField label={lang('Next inspection', 'Ukaguzi ujao')} field={fields.nextInspectionDate} />
      </>
    ),
  });
}

function Inspections({ collateralId }: { collateralId: string }) {
  // The item's id limits the history to its own inspections. In the columns below, an entry
  // without an inspection date shows when it was created, and the danger tone comes before the
  // spread so that a tone found for the condition replaces it.
  const input = { query: { collateralId }, bare: true } as const;
  return (
    <HistoryDialog<Inspection>
      title={lang('Collateral Inspections', 'Ukaguzi wa Dhamana')}
      addLabel={lang('Register Inspection', 'Andikisha Ukaguzi')}
      empty={lang('No inspections', 'Hakuna ukaguzi')}
      source={lendingData.useList('GET /mf/collateral-inspections', 'inspections?', input)}
      rowKey={({ inspectionId }) => inspectionId}
      openForm={(saved) => openInspectionForm(collateralId, saved)}
      columns={[
        dateColumn(WORDS.date(), (one) => one.inspectionDate || one.createdAt),
        badgeColumn(lang('Condition', 'Hali'), (one) => ({ tone: 'danger', ...conditions.look(one.condition) })),
        textColumn(lang('Accessible', 'Inafikika'), (one) => (one.isAccessible ? WORDS.yes() : WORDS.no())),
        textColumn(lang('Observations', 'Uchunguzi'), (one) => one.observations, {
          // Recommendations sit under the observations and so need no column of their own.
          detail: (one) => one.recommendations,
          phone: 'wide',
        }),
        textColumn(lang('Inspector', 'Mkaguzi'), (one) => staffName(one.inspectedByUserId)),
      ]}
    />
  );
}

/**
 * The dialog's promise is deliberately not awaited, so callers go on as soon as it has been asked
 * to open.
 */
export function viewCollateralInspections(collateralId: string): void {
  void openDialog(() => <Inspections collateralId={collateralId} />);
}

/**
 * Waits for the form first. Only a truthy result, as opposed to a form that gives nothing back,
 * leads on to the history.
 */
export async function registerCollateralInspection(collateralId: string): Promise<void> {
  if (await openInspectionForm(collateralId)) viewCollateralInspections(collateralId);
}
