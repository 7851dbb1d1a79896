import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import type { Field } from '#ui/form/field.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { VexlaCrushing } from './crushing-probe.ts';
import { processName } from './process-name.ts';

/** Books a cost to one of the quarry's processes. A company without a quarry never sees it. */
export function ProcessField({ field }: { field: Field<string | undefined> }) {
  const usage = useResource(async () => succeed(await VexlaCrushing.resolve())).data;
  if (!usage?.active) return null;
  const processes = usage.processes.map(({ id, name }) => ({ value: id, label: processName(name) }));
  // One that has been switched off since is no longer offered, but a record that is booked to it still says so.
  const booked = field.value ?? '';
  if (booked && !processes.some(({ value }) => value === booked)) processes.push({ value: booked, label: booked });
  return (
    <SelectField<string>
      label={lang('Process', 'Mchakato')}
      options={[{ value: '', label: lang('Not a crushing cost', 'Si gharama ya machimbo') }, ...processes]}
      value={booked}
      onChange={(processId) => (field.value = processId)}
    />
  );
}
