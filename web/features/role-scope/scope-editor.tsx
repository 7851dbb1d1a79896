/*
 * Edits which units are switched on, their English and Swahili names, and their order within a
 * group. valuesOf flattens the groups into one list of rows, which the form holds; a Group is
 * shown its share of that list and gives back a changed copy, and ScopeEditor joins the shares
 * again in group order. On saving, the rows are split into the ids that are on and a record of
 * names and positions, and both go to the table's `save`. The table supplies the groups, the
 * wording and the request, so the editor is tied to no particular kind of unit.
 */
import { ChevronDown, ChevronUp } from 'lucide-preact';
import type { ComponentType } from 'preact';
import { inTenantOrder, type ScopeUnit, unitName, type UnitSettings } from '#contract/company/scope-units.ts';
import { lang } from '#core/language.ts';
import type { FailureWording, Result } from '#core/requests/request.ts';
import type { Resource } from '#core/requests/resource.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { Fold } from '#ui/display/fold.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { Form } from '#ui/form/form.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Row, Stack } from '#ui/screen/layout.tsx';
import './scope-editor.css';

export interface ScopeTable {
  /** A unit is only ever moved within its group. */
  groups: { heading: string; units: readonly ScopeUnit[]; startsOpen?: boolean }[];
  /** As the settings stand at that moment. */
  isOn: (unit: string) => boolean;
  Picture?: ComponentType<{ id: string }>;
  /** `names` holds an entry for every unit, to be laid over the stored ones. A text is why nothing was saved. */
  save: (enabled: string[], names: UnitNames) => Promise<Result | string>;
  /**
   * `noneOn` is the complaint shown when a save is tried with all units off.
   */
  words: { noneOn: string; saved: string; failure?: FailureWording };
}

type UnitNames = Record<string, { labelEn: string; labelSw: string; sortOrder: number }>;

interface UnitRow {
  /**
   * Repeats `unit.id` at the top of the row, since editedSettings is told to use this key for the
   * entries of `rows`.
   */
  id: string;
  unit: ScopeUnit;
  isOn: boolean;
  english: string;
  swahili: string;
}

/**
 * A blank name falls back to the unit's built-in label. The position is counted through all groups
 * and does not restart: after a group of three, the first unit of the next group gets sortOrder 3.
 */
function namesOf(rows: UnitRow[]): UnitNames {
  return Object.fromEntries(
    rows.map(({ id, unit: { label }, english, swahili }, sortOrder) => [
      id,
      { labelEn: english.trim() || label[0], labelSw: swahili.trim() || label[1], sortOrder },
    ]),
  );
}

interface UnitProps {
  row: UnitRow;
  Picture: ScopeTable['Picture'];
  /**
   * Takes just the fields that differ; Group lays them over the row in a new list.
   */
  change: (changes: Partial<UnitRow>) => void;
  /** Absent at the end of the group. */
  moveUp: (() => void) | undefined;
  moveDown: (() => void) | undefined;
}

function Unit({ row: { unit, isOn, english, swahili }, Picture, change, moveUp, moveDown }: UnitProps) {
  // The built-in words. They serve as placeholders, and as the checkbox's label while the name in
  // the page's language is empty.
  const { id, label, description } = unit;
  return (
    <Stack gap="tight">
      <Row justify="between" wrap={false}>
        <Row wrap={false}>
          {Picture && <Picture id={id} />}
          <CheckboxField
            label={lang(english, swahili) || lang(...label)}
            hint={description && lang(...description)}
            value={isOn}
            onChange={(ticked) => change({ isOn: ticked })}
          />
        </Row>
        <Row gap="none" wrap={false} class="scope-moves">
          <IconButton icon={ChevronUp} label={lang('Move up', 'Panda juu')} disabled={!moveUp} onClick={moveUp} />
          <IconButton
            icon={ChevronDown}
            label={lang('Move down', 'Shuka chini')}
            disabled={!moveDown}
            onClick={moveDown}
          />
        </Row>
      </Row>
      <Fold plain title={lang('Customize labels', 'Badilisha majina')}>
        <FormGrid>
          <TextField
            label={lang('English label', 'Jina la Kiingereza')}
            placeholder={label[0]}
            value={english}
            onChange={(text) => change({ english: text })}
          />
          <TextField
            label={lang('Swahili label', 'Jina la Kiswahili')}
            placeholder={label[1]}
            value={swahili}
            onChange={(text) => change({ swahili: text })}
          />
        </FormGrid>
      </Fold>
    </Stack>
  );
}

interface GroupProps {
  group: ScopeTable['groups'][number];
  rows: UnitRow[];
  setRows: (rows: UnitRow[]) => void;
  Picture: ScopeTable['Picture'];
}

function Group({ group, rows, setRows, Picture }: GroupProps) {
  // Gives undefined when the target lies outside the list, since neither -1 nor the length is an
  // index in it, and that disables the button. The row is taken out before it is put back: moving
  // C up in A, B, C first leaves A, B, and inserting at 1 then gives A, C, B.
  const moveTo = (row: UnitRow, from: number, to: number) =>
    to in rows ? () => setRows(rows.toSpliced(from, 1).toSpliced(to, 0, row)) : undefined;
  return (
    <Fold
      title={group.heading}
      meta={`${rows.filter(({ isOn }) => isOn).length}/${rows.length} ${lang('on', 'zimewashwa')}`}
      startsOpen={group.startsOpen}
    >
      {rows.map((row, index) => (
        <Unit
          key={row.unit.id}
          row={row}
          Picture={Picture}
          change={(changes) => setRows(rows.with(index, { ...row, ...changes }))}
          moveUp={moveTo(row, index, index - 1)}
          moveDown={moveTo(row, index, index + 1)}
        />
      ))}
    </Fold>
  );
}

interface ScopeEditorProps {
  table: ScopeTable;
  settings: UnitSettings;
  /** Where they are read again, so that a save changes only what was changed here. */
  source: Pick<Resource<UnitSettings>, 'reload'>;
  onSaved?: (() => void) | undefined;
}

/** Which units of its work the company runs, what it calls them, and in which order. */
export function ScopeEditor({ table, settings, source, onSaved }: ScopeEditorProps) {
  const { groups, isOn, Picture, save, words } = table;
  // Serves the settings at hand and is also handed to editedSettings, so names and order must be
  // taken from `stored` and not from the `settings` prop. Whether a unit is on comes from the
  // table's `isOn` instead.
  function valuesOf(stored: UnitSettings): { rows: UnitRow[] } {
    const units = groups.flatMap((group) => inTenantOrder(group.units, stored));
    return {
      rows: units.map((unit) => {
        const [english, swahili] = unitName(unit, stored);
        return { id: unit.id, unit, isOn: isOn(unit.id), english, swahili };
      }),
    };
  }
  const form = useForm({
    initial: valuesOf(settings),
    record: editedSettings(source, settings, valuesOf, { entries: { rows: 'id' } }),
    // Gives false, which is no complaint, as soon as one unit is on.
    validate: ({ rows }) => !rows.some((row) => row.isOn) && words.noneOn,
    submit({ rows }) {
      // The ids follow the order of the rows, so moving a unit that is on can change this list as
      // well as the positions.
      const enabled = rows.filter((row) => row.isOn).map(({ unit }) => unit.id);
      return save(enabled, namesOf(rows));
    },
    failure: words.failure,
    onSaved() {
      onSaved?.();
      toast(words.saved);
    },
  });
  // Filters the form's rows and not the group's units, because the order being edited lives in the
  // rows. A unit has to stand in one group only: an id listed in two would bring its rows into
  // both, and joining the groups would double them.
  const rowsIn = ({ units }: ScopeTable['groups'][number]) =>
    form.values.rows.filter(({ id }) => units.some((unit) => unit.id === id));
  return (
    <Form form={form} columns={1} submitLabel={lang('Save scope', 'Hifadhi upeo')}>
      {groups.map((group, place) => (
        <Group
          key={place}
          group={group}
          rows={rowsIn(group)}
          setRows={(rows) => form.set({ rows: groups.flatMap((one) => (one === group ? rows : rowsIn(one))) })}
          Picture={Picture}
        />
      ))}
    </Form>
  );
}
