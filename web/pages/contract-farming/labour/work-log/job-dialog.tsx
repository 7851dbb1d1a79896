/*
 * Opens one form for both creating and editing a piece-rate job; a stored job passed in makes it
 * an edit. The stored values are laid over the blanks to fill the form, and the same mapping is
 * given to editedRecord. Submitting posts or patches the job and resolves with a job record, which
 * lets the work form select a job that was just created.
 */
import type { PieceRateJob } from '#contract/farming/labour/labour-records.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { manageData } from '../../store/farm-requests.ts';
import { pieceRateJobs } from '../labour-data.ts';
import { FAILED, LABOUR_WORDS } from '../labour-terms.ts';
import { WorkUnitField } from '../pickers.tsx';
import { noNumber, sentFields, startingValues } from '../sent-fields.ts';

/**
 * The typed name fills the name field of a new job; when editing, the stored name replaces it. The
 * promise gives undefined when the form is closed without saving.
 */
export function openJobDialog(stored?: PieceRateJob, typedName = ''): Promise<PieceRateJob | undefined> {
  const blanks = {
    jobName: typedName,
    jobNameSw: '',
    unit: 'acre',
    rateTzs: 0,
    qualityThresholdPct: noNumber(),
    notes: '',
    isActive: true,
  };
  return openFormDialog({
    title: stored
      ? lang('Edit piece-rate job', 'Hariri kazi ya kipande')
      : lang('New piece-rate job', 'Kazi mpya ya kipande'),
    submitLabel: stored ? WORDS.save() : LABOUR_WORDS.create(),
    initial: startingValues(blanks, stored),
    record: editedRecord(pieceRateJobs, 'jobId', stored, (job) => startingValues(blanks, job)),
    body: ({ fields }) => (
      <>
        <TextField
          label={lang('Job Name (EN)', 'Jina la Kazi (EN)')}
          placeholder={lang('e.g. Slash 1 acre', 'mf. Kufyeka ekari 1')}
          required={lang('Job name required', 'Jina la kazi linahitajika')}
          field={fields.jobName}
        />
        <TextField
          label={lang('Job Name (SW)', 'Jina la Kazi (SW)')}
          placeholder={lang('e.g. Kufyeka heka 1', 'mf. Kufyeka heka 1')}
          field={fields.jobNameSw}
        />
        <WorkUnitField field={fields.unit} />
        <MoneyField
          label={lang('Rate per unit (TZS)', 'Kiwango kwa kipimo (TZS)')}
          placeholder="50000"
          field={fields.rateTzs}
          required
        />
        <NumberField
          label={lang('Quality Threshold % (optional)', 'Ubora Unaotakiwa % (si lazima)')}
          placeholder="100"
          nullable
          min={0}
          max={100}
          field={fields.qualityThresholdPct}
        />
        <TextAreaField label={WORDS.notes()} rows={2} wide field={fields.notes} />
        <CheckboxField
          label={lang('Active (available in Work Log)', 'Hai (inapatikana kwenye Kumbukumbu za Kazi)')}
          wide
          field={fields.isActive}
        />
      </>
    ),
    // A new job starts at a rate of 0, which is refused here, so a rate must be entered before
    // saving.
    validate: ({ rateTzs }) => ({ rateTzs: rateTzs <= 0 && lang('Rate required', 'Kiwango kinahitajika') }),
    async submit({ jobName, unit, rateTzs, ...rest }) {
      // Name, unit and rate are sent every time. The others go through sentFields: wiping a stored
      // note or threshold sends it empty, while one that was already empty is left out. A blank
      // unit becomes 'task'.
      const body = { ...sentFields(rest, stored), jobName: jobName.trim(), unit: unit.trim() || 'task', rateTzs };
      if (!stored)
        return mapResult(await manageData.call('POST /contract-farming/piece-rate-jobs', { body }), ({ job }) => job);
      // An edit resolves with the record the dialog was opened with, not with the values just
      // saved. Callers that need the new values must read them from the jobs list.
      return mapResult(
        await manageData.call('PATCH /contract-farming/piece-rate-jobs/:jobId', { params: stored, body }),
        () => stored,
      );
    },
    failure: FAILED.save(),
    success: stored ? lang('Job updated', 'Kazi imesasishwa') : lang('Job created', 'Kazi imeundwa'),
  });
}
