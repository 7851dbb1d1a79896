/*
 * Draws the form in which a company ticks the stages it runs, names them in English and Swahili
 * and puts them in order. The table and the stored settings are flattened into one list of rows,
 * and this list is the form's only value. Each tick, name or move replaces it with a changed copy,
 * and its order is the order that gets saved. On submit the rows are split again into the ids that
 * are on and an entry of names and place for each row.
 */
import { ChevronDown, ChevronUp } from 'lucide-preact';
import type { ComponentType } from 'preact';
import {
  inTenantOrder,
  type ModeSettings,
  type ScopeUnit,
  unitName,
} from '#contract/manufacturing/shared-mode/mode-settings.ts';
import { lang } from '#core/language.ts';
import type { Failure, Result } from '#core/request.ts';
import { IconButton } from '#ui/button.tsx';
import { Form } from '#ui/form/form.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Row, Stack } from '#ui/layout.tsx';
import { Text } from '#ui/text.tsx';
import { toast } from '#ui/toast.tsx';
import './shared-mode.css';

export interface ScopeTable {
  /** A unit is only ever moved within its group. */
  groups: { heading?: string; units: readonly ScopeUnit[] }[];
  /**
   * Read once for each row when the rows are built; from then on the row's own isOn counts.
   */
  isOn: (unit: string) => boolean;
  Picture: ComponentType<{ id: string }>;
  /** `names` holds an entry for every row, to be laid over the stored ones. */
  save: (enabled: string[], names: NonNullable<ModeSettings['scopeUnitMeta']>) => Promise<Result>;
  /**
   * noneOn is the complaint when no stage is ticked, and failure words a save that did not go
   * through.
   */
  words: { noneOn: string; saved: string; failure: (failure: Failure) => string };
}

interface UnitRow {
  unit: ScopeUnit;
  /**
   * The index of the unit's group in the table, which keeps rows of different groups apart in the
   * flat list.
   */
  group: number;
  isOn: boolean;
  english: string;
  swahili: string;
}

/**
 * Orders the units within each group and lays the groups one after another, so the rows of a group
 * are always neighbours. Moving a row relies on this.
 */
function rowsOf({ groups, isOn }: ScopeTable, settings: ModeSettings): UnitRow[] {
  return groups.flatMap(({ units }, group) =>
    inTenantOrder(units, settings).map((unit) => {
      const [english, swahili] = unitName(unit, settings);
      return { unit, group, isOn: isOn(unit.id), english, swahili };
    }),
  );
}

/**
 * Rows that are off are sent with their names and place too, so these are not lost when a stage is
 * switched off.
 */
async function saveRows({ save, words }: ScopeTable, rows: UnitRow[]) {
  const names = rows.map(({ unit, english, swahili }, sortOrder) => {
    // A name left blank or only spaces falls back to the unit's own label in that language. The
    // place counts through all groups: with three rows in the first group, the second group starts
    // at 3.
    const meta = { labelEn: english.trim() || unit.label[0], labelSw: swahili.trim() || unit.label[1], sortOrder };
    return [unit.id, meta] as const;
  });
  const saved = await save(
    rows.filter(({ isOn }) => isOn).map(({ unit }) => unit.id),
    Object.fromEntries(names),
  );
  // A failure is returned as text for the form to show, a success as the result itself.
  return saved.ok ? saved : words.failure(saved);
}

/** Which stages the company runs, what it calls them, and in which order. */
export function ScopeEditor({ table, settings }: { table: ScopeTable; settings: ModeSettings }) {
  const form = useForm({
    initial: { rows: rowsOf(table, settings) },
    // Gives false, meaning no complaint, as soon as one row in any group is on.
    validate: ({ rows }) => !rows.some(({ isOn }) => isOn) && table.words.noneOn,
    submit: ({ rows }) => saveRows(table, rows),
    onSaved: () => toast(table.words.saved),
  });
  const { rows } = form.values;

  function drawRow(row: UnitRow, index: number) {
    const { id, label, description } = row.unit;
    // A row with its name cleared still needs a label for its tick box, so the unit's own is used.
    const name = lang(row.english, row.swahili) || lang(...label);
    // Copies the list and the row instead of changing them in place, so the form gets a new value
    // to compare and draw.
    const change = (changes: Partial<UnitRow>) => form.set({ rows: rows.with(index, { ...row, ...changes }) });
    function moveTo(place: number) {
      // Above the first row or below the last there is no neighbour, so other is undefined and the
      // click does nothing. The same holds at the border between two groups, where the neighbour's
      // group differs. Otherwise the two rows trade places.
      const other = rows[place];
      if (other?.group === row.group) form.set({ rows: rows.with(index, other).with(place, row) });
    }
    return (
      <div key={id} class={row.isOn ? 'mf-scope-row on' : 'mf-scope-row'} data-scope-id={id}>
        <table.Picture id={id} />
        <CheckboxField
          label={name}
          hint={description && lang(...description)}
          value={row.isOn}
          onChange={(isOn) => change({ isOn })}
        />
        <Row gap="none" wrap={false}>
          <IconButton
            size="small"
            icon={ChevronUp}
            label={lang('Move up', 'Panda juu')}
            onClick={() => moveTo(index - 1)}
          />
          <IconButton
            size="small"
            icon={ChevronDown}
            label={lang('Move down', 'Shuka chini')}
            onClick={() => moveTo(index + 1)}
          />
        </Row>
        <div class="mf-scope-names">
          <TextField
            aria-label={`EN: ${label[0]}`}
            placeholder="EN"
            value={row.english}
            onChange={(english) => change({ english })}
          />
          <TextField
            aria-label={`SW: ${label[1]}`}
            placeholder="SW"
            value={row.swahili}
            onChange={(swahili) => change({ swahili })}
          />
        </div>
      </div>
    );
  }

  // Rows are picked out by group but keep their index in the whole list, which change and moveTo
  // need.
  return (
    <Form form={form} columns={1} submitLabel={lang('Save scope', 'Hifadhi upeo')}>
      {table.groups.map(({ heading }, group) => (
        <Stack key={group} gap="small">
          {heading && <Text strong>{heading}</Text>}
          {rows.flatMap((row, index) => (row.group === group ? drawRow(row, index) : []))}
        </Stack>
      ))}
    </Form>
  );
}
