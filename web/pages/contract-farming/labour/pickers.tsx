/*
 * Turns the loaded workers, groups, projects and jobs into options for the labour forms, and holds
 * two ready-made fields for project and work unit. The option builders are functions, not
 * constants, because they read the resources' data at the time of the call. Before a resource has
 * loaded they give an empty list, so a caller must call again to see later data.
 */
import type { FarmWorker, WorkerGroup } from '#contract/farming/labour/labour-records.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import type { Field } from '#ui/form/field.ts';
import { type Option, toOptions } from '#ui/form/options/options.ts';
import { PickerField } from '#ui/form/picker-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { FARM_WORDS } from '../manage/terms.ts';
import { workerGroups } from '../store/farm-view.ts';
import { pieceRateJobs, projects, workers } from './labour-data.ts';
import { frequencyOf, groupStatuses, LABOUR_WORDS, payFrequencies } from './labour-terms.ts';
import { projectStatuses } from './projects/project-terms.ts';

const WORK_UNITS = ['acre', 'kg', 'row', 'bag', 'bundle', 'tree', 'hour', 'day', 'liter', 'task'];

/**
 * 'Asha' with number 'W-3' gives 'Asha (W-3)'; without a number the name stands alone, with no
 * empty brackets.
 */
const numbered = (name = '', number = '') => (number ? `${name} (${number})` : name);
export const workerKind = ({ workerType }: FarmWorker) => (workerType === 'vibarua' ? 'Kibarua' : FARM_WORDS.worker());

/**
 * The phone number helps to tell people of the same name apart; the role takes its place when
 * there is none.
 */
export function workerOption(worker: FarmWorker): Option {
  const sub = dotted(workerKind(worker), payFrequencies.label(frequencyOf(worker)), worker.phoneNumber || worker.role);
  return { value: worker.workerId, label: numbered(worker.fullName, worker.workerNumber), sub };
}

function groupOption({ groupId, groupName, groupNumber, memberCount, status }: WorkerGroup): Option {
  // A count that is missing or 0 is falsy, and the line below then puts '' in its place, so no "0
  // members" is shown.
  const members = memberCount && lang(counted(memberCount, 'member'), `wanachama ${memberCount}`);
  return {
    value: groupId,
    label: numbered(groupName, groupNumber),
    sub: dotted(members || '', groupStatuses.label(status)),
  };
}

/**
 * Use this where new money or work is given out; workerOptions keeps inactive workers too, as they
 * may still have work to settle.
 */
export const activeWorkers = () => (workers.data ?? []).filter(({ status }) => status === 'active');
export const workerOptions = () => (workers.data ?? []).map(workerOption);
export const groupOptions = () => (workerGroups.data ?? []).map(groupOption);

/**
 * The value is the project's id, so renaming a project or changing its code does not affect what a
 * form has stored.
 */
export const projectOptions = (): Option[] =>
  (projects.data ?? []).map(({ projectId, name, code, cropName, seasonLabel, status }) => ({
    value: projectId,
    label: numbered(name, code),
    sub: dotted(cropName, seasonLabel, projectStatuses.label(status)),
  }));

/** The usual choices and those already in use, each once. */
export const suggestions = (...texts: (string | undefined)[]) =>
  toOptions([...new Set(texts.flatMap((text) => text || []))]);

export function ProjectPicker({ field }: { field: Field<string> }) {
  return (
    <PickerField
      label={LABOUR_WORDS.project()}
      placeholder={LABOUR_WORDS.none()}
      options={projectOptions()}
      madeFrom={projects}
      field={field}
    />
  );
}

export function WorkUnitField({ field, bare }: { field: Field<string>; bare?: boolean }) {
  // The usual units come first and units from existing jobs follow; the set drops repeats, and
  // missing units vanish in the flatMap. Jobs in 'kg' and 'crate' therefore add just 'crate'. For
  // liter only the display changes, while the stored value stays 'liter'.
  const options = suggestions(...WORK_UNITS, ...(pieceRateJobs.data ?? []).map(({ unit }) => unit)).map((option) =>
    option.value === 'liter' ? { ...option, label: 'liter / lita moja', sub: 'L' } : option,
  );
  // A bare field has no visible label, so the same words go into aria-label to keep it named for
  // screen readers.
  return <SuggestField {...{ [bare ? 'aria-label' : 'label']: FARM_WORDS.unit() }} options={options} field={field} />;
}
