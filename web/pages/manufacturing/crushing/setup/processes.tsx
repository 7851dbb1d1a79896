/*
 * Builds the setup panel where crushing processes are named, grouped by cost, ordered and switched
 * on or off, and where HR departments are allocated to them. It reads from settings(), and it
 * writes through a Change, a function that takes the settings handed to it and returns just the
 * list or map to replace. The form passes its Change to submitChange, while the row actions and
 * the department table use saveChange. Allocations hold process ids rather than names, so the two
 * tables are tied together by id.
 */
import type { Process } from '#contract/manufacturing/crushing/settings.ts';
import { lang } from '#core/language.ts';
import { processName } from '#features/crushing/process-name.ts';
import { employees } from '#features/hr/people.ts';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { setupSections } from '../frame/names.ts';
import { settings } from '../frame/quarry.ts';
import { costGroups } from '../frame/terms.ts';
import { CatalogueCard, type Change, nameTaken, readList, saveChange, submitChange } from './catalogue-card.tsx';
import { isNameTaken, withEntry } from './catalogue-rules.ts';
import { switchWord } from './controls.tsx';

const groupHead = () => lang('Cost group', 'Kundi la gharama');

/** The usual processes are stored in English, and shown in the reader's language. */
function storedName(processes: readonly Process[], name: string, edited?: Process): string {
  // A new process has no id to look for, so nothing is found and the typed name is stored.
  const known = processes.find(({ id }) => id === edited?.id);
  // The form is filled with the translated name. If it comes back unchanged, the stored name
  // stays, so changing only the cost group in Swahili does not replace the English name with its
  // translation.
  return known && processName(known.name) === name ? known.name : name;
}

function editProcess(edited?: Process) {
  // Gives both the opening values and those that editedRecord compares. A process without a cost
  // group counts as direct here and in the table, and saving the form writes 'direct' out.
  const valuesOf = (process?: Process) => ({
    name: processName(process?.name ?? ''),
    costGroup: process?.costGroup ?? 'direct',
  });
  return openFormDialog({
    title: valuesOf(edited).name || lang('New process', 'Mchakato mpya'),
    size: 'small',
    submitLabel: lang('Save process', 'Hifadhi mchakato'),
    initial: valuesOf(edited),
    record: editedRecord(
      readList(({ processes }) => processes),
      'id',
      edited,
      valuesOf,
    ),
    validate: ({ name }) => ({ name: isNameTaken(settings().processes, name, edited?.id) && nameTaken() }),
    // A new process starts switched on and last: with four in the list its sortOrder is 4. An
    // edited one keeps its own state and place, because the stored fields are spread first and
    // only the name and cost group go over them.
    submit: ({ name, costGroup }) =>
      submitChange(({ processes }) => ({
        processes: withEntry(
          processes,
          { id: edited?.id, name: storedName(processes, name, edited) },
          (named, stored) => ({
            ...(stored ?? { active: true, sortOrder: processes.length }),
            ...named,
            costGroup,
          }),
        ),
      })),
    body: ({ fields }) => (
      <>
        <TextField
          autoFocus
          label={WORDS.name()}
          field={fields.name}
          required={lang('Process name is required.', 'Jina la mchakato linahitajika.')}
        />
        <SelectField label={groupHead()} options={costGroups.options()} field={fields.costGroup} />
      </>
    ),
  });
}

/**
 * Swaps a process with the one a step away, -1 for up and 1 for down, in whatever list is current
 * when the change runs.
 */
const moved =
  (id: string, step: number): Change =>
  ({ processes }) => {
    // The index is -1 if the process has gone from the list; own is then undefined and no swap
    // takes place.
    const from = processes.findIndex((process) => process.id === id);
    const [own, neighbour] = [processes[from], processes[from + step]];
    // Both entries are read before the swap and with() copies the array, so nothing is lost:
    // moving C up in A, B, C gives A, B, B and then A, C, B.
    const ordered = own && neighbour ? processes.with(from, neighbour).with(from + step, own) : processes;
    // Positions are numbered afresh from 0 even without a swap, which removes gaps and repeats in
    // sortOrder.
    return { processes: ordered.map((process, sortOrder) => ({ ...process, sortOrder })) };
  };

/**
 * Sets the state it is given instead of flipping the stored one, so applying it twice has the same
 * result as once.
 */
const switched =
  (id: string, active: boolean): Change =>
  ({ processes }) => ({
    processes: processes.map((process) => (process.id === id ? { ...process, active } : process)),
  });

/**
 * A process without an active field counts as on. The first row has no move up and the last no
 * move down, judged by place in the array and not by sortOrder.
 */
function processActions({ id, active = true }: Process) {
  const { processes } = settings();
  return [
    {
      label: active ? lang('Switch off', 'Zima') : lang('Switch on', 'Washa'),
      run: () => saveChange(switched(id, !active)),
    },
    id !== processes[0]?.id && { label: lang('Move up', 'Panda juu'), run: () => saveChange(moved(id, -1)) },
    id !== processes.at(-1)?.id && { label: lang('Move down', 'Shuka chini'), run: () => saveChange(moved(id, 1)) },
  ];
}

/**
 * Counts staff by trimmed department, so 'Plant ' and 'Plant' are one row but 'plant' is another.
 * People without a department gather under the blank name, which the flatMap drops. The sort
 * compares plain strings, so capitals come before small letters.
 */
const departments = partOf(employees, (staff) =>
  [...Map.groupBy(staff, ({ department }) => department?.trim() ?? '')]
    .flatMap(([name, members]) => (name ? { name, count: members.length } : []))
    .toSorted((one, other) => (one.name < other.name ? -1 : 1)),
);

function allocate(department: string, processId: string) {
  const change: Change = ({ departmentProcessMap }) => {
    // The new pair is spread last and so replaces an earlier allocation of the same department. A
    // map that is still undefined spreads to nothing.
    const entries = Object.entries({ ...departmentProcessMap, [department]: processId });
    // Choosing "not allocated" sends a blank id, which is filtered out here, so the department's
    // key is removed rather than kept with an empty value.
    return { departmentProcessMap: Object.fromEntries(entries.filter(([, id]) => id)) };
  };
  return saveChange(change, { success: lang('Allocation saved.', 'Mgawanyo umehifadhiwa.') });
}

/**
 * The rows come from the HR staff list and not from the stored map, so an allocation whose
 * department has no staff stays in the settings without being shown. Processes that are switched
 * off can still be chosen.
 */
function DepartmentMap() {
  const header = lang('Allocated to process', 'Imegawiwa mchakato');
  const options = [
    { value: '', label: lang('— not allocated —', '— haijagawiwa —') },
    ...settings().processes.map(({ id, name }) => ({ value: id, label: processName(name) })),
  ];
  const allocation = settings().departmentProcessMap;
  return (
    <RecordList<{ name: string; count: number }>
      heading={lang('Payroll by department', 'Mishahara kwa idara')}
      source={departments}
      rowKey={({ name }) => name}
      search={false}
      paged={false}
      empty={lang(
        'No HR departments yet — give employees a department in HR & Payroll and they appear here.',
        'Bado hakuna idara za HR — wape wafanyakazi idara kwenye Wafanyakazi na Mishahara na zitaonekana hapa.',
      )}
      columns={[
        textColumn(lang('HR department', 'Idara ya HR'), ({ name }) => name, { strong: true }),
        numberColumn(lang('Employees', 'Wafanyakazi'), ({ count }) => count),
        {
          header,
          phone: 'double',
          cell: ({ name }) => (
            <SelectField<string>
              aria-label={`${header}: ${name}`}
              options={options}
              value={allocation?.[name] ?? ''}
              onChange={(id) => allocate(name, id)}
            />
          ),
        },
      ]}
    />
  );
}

/**
 * Reads settings() directly, so it must be drawn once the settings are loaded; the setup screen
 * sees to that with Loaded.
 */
export function Processes() {
  return (
    <>
      <CatalogueCard<Process>
        title={setupSections.label('processes')}
        noun={lang('process', 'mchakato')}
        entries={settings().processes}
        edit={editProcess}
        without={({ id }) =>
          ({ processes }) => ({ processes: processes.filter((other) => other.id !== id) })}
        moreActions={processActions}
        columns={[
          textColumn(WORDS.name(), ({ name }) => processName(name), { strong: true }),
          textColumn(groupHead(), ({ costGroup }) => costGroups.label(costGroup ?? 'direct'), { phone: 'wide' }),
          badgeColumn(WORDS.status(), ({ active = true }) => ({
            label: switchWord(active),
            tone: active ? 'success' : 'neutral',
          })),
        ]}
      />
      <DepartmentMap />
    </>
  );
}
