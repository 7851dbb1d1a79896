/*
 * Lets a form choose a worker from two sources, the farm's casual workers and the HR employees, in
 * one searchable list. The chosen value is a text with a prefix that tells the sources apart, and
 * optionOf turns such a value back into a name or label. A name that is not in the list can become
 * a new casual worker, if the user may keep records.
 */
import type { StaffMember } from '#contract/farming/labour/labour-records.ts';
import { type Kibarua, live } from '#contract/farming/manage/farm-records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import type { Field } from '#ui/form/field.ts';
import { PickerField } from '#ui/form/picker-field.tsx';
import { kept, mayKeepRecords } from '../../oversight/rights.ts';
import { farmBlob, findRecord } from '../../store/farm-store.ts';
import { hrEmployees } from '../../store/farm-view.ts';
import { dayRateText, FARM_WORDS } from '../terms.ts';
import { openAddKibaruaDialog, openVibaruaDialog } from './worker-dialogs.tsx';

/**
 * The name stays plain for use elsewhere, while the label adds the source, so two people with the
 * same name can be told apart in the list.
 */
function kibaruaOption(kibarua: Kibarua) {
  const { id, name, phone } = kibarua;
  return { value: `vibarua:${id}`, name, label: `${name || '—'} (Kibarua)`, sub: dotted(phone, dayRateText(kibarua)) };
}

/**
 * Empty names are skipped as well as missing ones: name first, then fullName, then a dash. The
 * value falls back to employeeId only when id is null or undefined.
 */
function employeeOption({ id, employeeId, role, position, phone, ...names }: StaffMember) {
  const name = names.name || names.fullName || '—';
  return { value: `hr:${id ?? employeeId}`, name, label: `${name} (HR)`, sub: dotted(role || position, phone) };
}

/**
 * Empty until the employees are loaded, so the picker works with casual workers alone.
 */
const employeeOptions = () => (hrEmployees.data ?? []).map(employeeOption);

/** Finds a kibarua in the trash too. */
function optionOf(workerId: string) {
  // The prefix is optional for casual workers: "vibarua:k1" and "k1" both look up "k1". A value
  // such as "hr:7" is left whole, matches no casual worker and is then sought among the employees.
  const kibarua = findRecord('vibarua', workerId.replace(/^vibarua:/u, ''));
  return kibarua ? kibaruaOption(kibarua) : employeeOptions().find(({ value }) => value === workerId);
}

/**
 * Gives an empty text when the value matches nobody, which includes an employee whose list is not
 * loaded yet.
 */
export function workerName(workerId: string): string {
  return optionOf(workerId)?.name ?? '';
}

async function createKibarua(name: string) {
  const kibarua = await openAddKibaruaDialog(name);
  return kibarua && kibaruaOption(kibarua);
}

/**
 * The options hold live workers only, but the label of the current value comes from optionOf, so a
 * record whose worker is now in the trash still shows the name. storedName is the last resort, for
 * a worker that can no longer be found.
 */
export function WorkerPicker({ field, storedName }: { field: Field<string>; storedName?: string | undefined }) {
  return (
    <PickerField
      label={FARM_WORDS.worker()}
      placeholder={lang(
        'Search worker, kibarua, or HR employee — or type a new name…',
        'Tafuta kibarua au mwajiriwa — au andika jina jipya…',
      )}
      options={[...live(farmBlob().vibarua).map(kibaruaOption), ...employeeOptions()]}
      valueLabel={optionOf(field.value)?.label ?? storedName}
      limit={30}
      ofPeople
      create={mayKeepRecords() ? createKibarua : undefined}
      createLabel={(name) => lang(`＋ Create new kibarua: "${name}"`, `＋ Ongeza kibarua mpya: "${name}"`)}
      labelAction={kept(
        <Button variant="link" size="small" onClick={() => void openVibaruaDialog()}>
          {lang('Manage workers (Vibarua)…', 'Simamia vibarua…')}
        </Button>,
      )}
      wide
      field={field}
    />
  );
}
