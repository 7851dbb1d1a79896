/*
 * Provides the form fields for picking a candidate or a job. Both load their options from the
 * shared recruiting lists and keep just the id in the form, so the name of an id that is already
 * set is looked up among the loaded records.
 */
import type { ServedCandidate } from '#contract/recruiting/candidate-requests.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import type { Field } from '#ui/form/field.ts';
import { PickerField } from '#ui/form/picker-field.tsx';
import type { FieldProps } from '#ui/form/use-control.ts';
import { candidates, findCandidate, findJob, jobNumber, requisitions } from './recruiting-records.ts';

type PickerProps = FieldProps & { field: Field<string> };

interface CandidateFieldProps extends PickerProps {
  placeholder?: string;
  /** Lets someone who is no candidate be named by hand. */
  nameField?: Field<string>;
  /**
   * Gets the whole record, so the caller can use more than the id, such as the expected salary.
   */
  onPick?: (candidate: ServedCandidate) => void;
}

/**
 * Each option carries its candidate along, which is what lets the field hand the full record to
 * onPick without a second lookup.
 */
async function candidateOptions() {
  return mapResult(await candidates.load(), (all) =>
    all.map((candidate) => ({
      value: candidate.candidateId,
      label: candidate.fullName,
      sub: candidate.requisitionTitle,
      candidate,
    })),
  );
}

/**
 * The job number tells apart jobs that share a title.
 */
async function jobOptions() {
  return mapResult(await requisitions.load(), (all) =>
    all.map((job) => ({ value: job.requisitionId, label: job.title, sub: jobNumber(job) })),
  );
}

/**
 * The remaining props are spread last, so a caller's placeholder replaces the default. Passing
 * nameField allows free text and turns ofPeople off.
 */
export function CandidateField({ onPick, ...props }: CandidateFieldProps) {
  return (
    <PickerField
      label={lang('Candidate', 'Mwombaji')}
      placeholder={lang('Search candidate…', 'Tafuta mwombaji…')}
      required={lang('Choose a candidate.', 'Chagua mwombaji.')}
      load={candidateOptions}
      valueLabel={findCandidate(props.field.value)?.fullName}
      allowFreeText={props.nameField !== undefined}
      ofPeople={!props.nameField}
      onSelect={({ candidate }) => onPick?.(candidate)}
      {...props}
    />
  );
}

export function JobField(props: PickerProps) {
  return (
    <PickerField
      label={lang('Job', 'Kazi')}
      placeholder={lang('Search jobs…', 'Tafuta kazi…')}
      required={lang('Choose a job.', 'Chagua kazi.')}
      load={jobOptions}
      valueLabel={findJob(props.field.value)?.title}
      {...props}
    />
  );
}
