/*
 * Shows one row per importable field, with a list of the file's headers to match it to. The
 * choices live in the caller's mapping signal, so a change here is at once visible to whoever
 * reads that signal.
 */
import type { Signal } from '@preact/signals';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { Table } from '#ui/table/table.tsx';
import { type ImportColumn, type Mapping, type ParsedFile, shownLabel } from './import-spec.ts';

interface MapStepProps {
  columns: readonly ImportColumn[];
  file: ParsedFile;
  mapping: Signal<Mapping>;
}

export function MapStep({ columns, file: { name, headers, rows }, mapping }: MapStepProps) {
  // Reading the signal during render subscribes this step, so the lists redraw after each choice.
  const chosen = mapping.value;
  const options = [
    { value: -1, label: lang('— not in my file —', '— haipo kwenye faili langu —') },
    ...headers.map((label, value) => ({ value, label })),
  ];

  const fieldName = (column: ImportColumn) => (
    <strong>
      {shownLabel(column)} {column.required && <span class="vdt-req">*</span>}
    </strong>
  );
  // The list works with positions while the mapping stores header texts. With headers Name and
  // Amount, a stored "Amount" selects 1. A stored null is not found, giving -1, which is the "not
  // in my file" option; choosing that reads headers[-1], undefined, and stores null again. This
  // needs headers to be distinct, as findIndex stops at the first match.
  const headerChoice = (column: ImportColumn) => (
    <SelectField
      aria-label={shownLabel(column)}
      options={options}
      value={headers.findIndex((header) => header === chosen[column.key])}
      onChange={(position) => (mapping.value = { ...chosen, [column.key]: headers[position] ?? null })}
    />
  );

  return (
    <>
      <p class="muted">
        {lang(
          `${name} · ${counted(rows.length, 'row')} · ${counted(headers.length, 'column')}. We have guessed the matches below — change any that are wrong. Anything left as "not in my file" is simply not imported.`,
          `${name} · mistari ${rows.length} · safu ${headers.length}. Tumekisia ulinganisho ulio hapa chini — badilisha usio sahihi. Kilichoachwa kama "haipo kwenye faili langu" hakitaingizwa.`,
        )}
      </p>
      <div class="card vdt-map">
        <Table
          cards
          rows={columns}
          columns={[
            { header: lang('Vexla field', 'Sehemu ya Vexla'), cell: fieldName, width: '25%' },
            {
              header: lang('Column in your file', 'Safu ya faili lako'),
              cell: headerChoice,
              width: '35%',
              phone: 'wide',
            },
            {
              header: lang('What it means', 'Maana yake'),
              cell: ({ hint }) => <span class="muted">{hint ?? '—'}</span>,
              phone: 'wide',
            },
          ]}
        />
      </div>
    </>
  );
}
