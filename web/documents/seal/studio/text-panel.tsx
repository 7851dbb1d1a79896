/*
 * Edits what the seal says: the two arcs of a round seal, and the list of rows, which can be
 * changed, moved, removed and added to. The fields are tied to parts of studio.spec through
 * fieldsOf, and each edit assigns a new array or object instead of changing the old one, as the
 * studio's signal needs. Rows have no id and are known by their position alone.
 */
import { ArrowDown, ArrowUp, Plus, Trash2 } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { Menu } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { type Field, fieldsOf } from '#ui/form/field.ts';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { isRound, normalizeRow, type SealRow } from '../seal-spec.ts';
import { asPercent, LetteringControls, Slider } from './controls.tsx';
import type { Studio } from './studio-state.ts';

/**
 * The combined logo-date kind is left out: such a row can be shown, moved and removed here, but
 * not added.
 */
const ADDABLE_KINDS = ['text', 'rule', 'logo', 'date'] as const;

/**
 * Every row kind needs a name here, including those the menu doesn't offer, since RowEditor labels
 * rows of any kind with it.
 */
function kindName(kind: SealRow['kind']): string {
  return {
    text: lang('Text', 'Maandishi'),
    rule: lang('Line', 'Mstari'),
    logo: lang('Logo', 'Nembo'),
    date: WORDS.date(),
    'logo-date': lang('Logo and date', 'Nembo na tarehe'),
  }[kind];
}

/**
 * Keeps no state of its own, because the rows are keyed by position: after a move the same editor
 * simply receives another row.
 */
function RowEditor({ rows, row, index }: { rows: Field<SealRow[]>; row: SealRow; index: number }) {
  // The changes are laid over the row as last drawn, and with() copies the array, so the other
  // rows keep their objects. The index must exist, as with() throws on one out of range.
  const change = (changes: Partial<SealRow>) => (rows.value = rows.value.with(index, { ...row, ...changes }));
  // The list without this row serves both removing and moving. Its length equals the last index of
  // the full list, which is how the down button knows to switch off.
  const others = rows.value.toSpliced(index, 1);
  // The place is counted in the list without the row. With A, B, C and B at index 1, others is A,
  // C: moving to 2 gives A, C, B, and moving to 0 gives B, A, C.
  const moveTo = (place: number) => (rows.value = others.toSpliced(place, 0, row));

  // A line whose width is missing or 0 shows its slider at 0.9, but nothing is written to the row
  // until the slider is moved.
  return (
    <div class="vxss-group">
      <div class="vxss-heading">
        {row.kind === 'text' && (
          <TextField
            aria-label={lang(`Row ${index + 1}`, `Mstari ${index + 1}`)}
            value={row.text}
            onChange={(text) => change({ text })}
          />
        )}
        {row.kind === 'rule' && (
          <Slider
            label={kindName('rule')}
            value={row.ruleWidth || 0.9}
            onChange={(ruleWidth) => change({ ruleWidth })}
            range={[0.2, 1, 0.02]}
            format={asPercent}
          />
        )}
        {row.kind !== 'text' && row.kind !== 'rule' && <span class="vxss-label">{kindName(row.kind)}</span>}
        <Row gap="none" wrap={false}>
          <IconButton
            size="small"
            icon={ArrowUp}
            label={lang('Move up', 'Sogeza juu')}
            disabled={index === 0}
            onClick={() => moveTo(index - 1)}
          />
          <IconButton
            size="small"
            icon={ArrowDown}
            label={lang('Move down', 'Sogeza chini')}
            disabled={index === others.length}
            onClick={() => moveTo(index + 1)}
          />
          <IconButton size="small" icon={Trash2} label={WORDS.remove()} onClick={() => (rows.value = others)} />
        </Row>
      </div>
      {row.kind === 'text' && <LetteringControls lettering={row} onChange={change} />}
    </div>
  );
}

/**
 * Typing in an arc also clears the chosen preset, so no design button stays pressed and save no
 * longer asks about an action stamp. Changes to lettering, stars or rows leave the preset as it
 * is.
 */
export function TextPanel({ studio }: { studio: Studio }) {
  const { arcTop, arcBottom, stars, lines, date } = fieldsOf(studio.spec);
  const arcs = [
    { label: lang('Top arc', 'Tao la juu'), field: arcTop },
    { label: lang('Bottom arc', 'Tao la chini'), field: arcBottom },
  ];

  function addRow(kind: SealRow['kind']) {
    // The new row goes to the end, and normalizeRow makes a full row from the kind alone.
    lines.value = [...lines.value, normalizeRow({ kind })];
    // The date has a switch of its own besides the row, so adding a date row turns it on too. The
    // spread keeps the other date settings.
    if (kind === 'date') date.value = { ...date.value, show: true };
  }

  return (
    <Stack gap="small">
      {isRound(studio.spec.value) && (
        <>
          {arcs.map(({ label, field }) => (
            <div key={label} class="vxss-group">
              <TextField
                label={label}
                field={fieldsOf(field).text}
                onChange={() => (studio.preset.value = undefined)}
              />
              <LetteringControls
                lettering={field.value}
                onChange={(changes) => (field.value = { ...field.value, ...changes })}
                isArc
              />
            </div>
          ))}
          <CheckboxField field={stars} label={lang('Stars between the arcs', 'Nyota kati ya matao')} />
        </>
      )}
      {lines.value.map((row, index) => (
        <RowEditor key={index} rows={lines} row={row} index={index} />
      ))}
      <Row>
        <Menu
          label={lang('Add a row', 'Ongeza mstari')}
          icon={Plus}
          size="small"
          actions={ADDABLE_KINDS.map((kind) => ({ label: kindName(kind), run: () => addRow(kind) }))}
        />
      </Row>
    </Stack>
  );
}
