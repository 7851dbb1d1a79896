/*
 * Opens a dialog that records a piece of work against a case and posts it to that case's
 * activities. A case id passed by the caller is used as it stands and hides the picker; without
 * one the picker is shown and a choice is required. On submit the values are split three ways: the
 * case id goes into the path, the purpose is trimmed, and the remaining texts pass through
 * `textsToSend`.
 */
import { lang } from '#core/language.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { firm } from '../firm-data.ts';
import { firmFailure, pleaseSelect } from '../firm-failures.ts';
import { textsToSend } from '../form-values.ts';
import { MatterPicker } from '../pickers/record-pickers.tsx';

/** Away from a case file, the form first asks which case the work was for. */
export function openActivityForm(openMatterId = '') {
  const caseWord = lang('Case', 'Shauri');
  return openFormDialog({
    title: lang('Log activity', 'Rekodi shughuli'),
    initial: { matterId: openMatterId, purpose: '', findings: '', location: '', minutes: 0, billable: false },
    // `texts` gathers whatever is not named here, at present the findings and the location, so a
    // text added to `initial` is sent without a change to this list. Zero minutes become
    // undefined, so an untouched field sends no duration.
    submit: ({ matterId, purpose, minutes, billable, ...texts }) =>
      firm.call('POST /attorneys/matters/:matterId/activities', {
        params: { matterId },
        body: { purpose: purpose.trim(), ...textsToSend(texts), durationMinutes: minutes || undefined, billable },
      }),
    success: lang('Activity logged', 'Shughuli imerekodiwa'),
    failure: firmFailure(),
    body: ({ fields }) => (
      <>
        {!openMatterId && (
          <MatterPicker
            wide
            field={fields.matterId}
            label={caseWord}
            required={pleaseSelect(caseWord)}
            placeholder={lang('Search case…', 'Tafuta shauri…')}
          />
        )}
        <TextField required wide field={fields.purpose} label={lang('What was done', 'Kilichofanyika')} />
        <TextAreaField wide field={fields.findings} label={lang('Findings', 'Yaliyobainika')} />
        <TextField field={fields.location} label={lang('Location', 'Mahali')} />
        <NumberField whole min={0} field={fields.minutes} label={lang('Minutes', 'Dakika')} />
        <CheckboxField wide field={fields.billable} label={lang('Billable', 'Inatozwa')} />
      </>
    ),
  });
}
