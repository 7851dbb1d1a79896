/*
 * Shows the built records as a table before they are imported, along with the rows that will be
 * skipped and the file's columns that are not used. Table columns come from the mapping and the
 * shape: unmatched fields are left out, and grouped records show a count of lines in place of the
 * line fields. Nothing is changed here; the full list of records stays with the caller.
 */
import { formatDayFirst } from '#contract/calendar-day.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { amountColumn, type Column } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import type { BuiltRecords } from './build-records.ts';
import { isSumHeading } from './guess-mapping.ts';
import {
  type ImportColumn,
  type ImportRecord,
  type ImportShape,
  type Mapping,
  type ParsedFile,
  shownLabel,
} from './import-spec.ts';
import { SkippedRows } from './skipped-rows.tsx';
import { unusedColumns, unusedText } from './unused-columns.ts';

/**
 * Limits the rows drawn, not the rows imported.
 */
export const PREVIEW_LIMIT = 20;

interface PreviewStepProps extends BuiltRecords {
  shape: ImportShape;
  mapping: Mapping;
  file: ParsedFile;
}

/**
 * The key picks the value out of each record, and the type decides alignment and format.
 */
function previewColumn(key: string, header: string, type: ImportColumn['type']): Column<ImportRecord> {
  return {
    header,
    nowrap: true,
    align: type === 'number' || type === 'money' || type === 'rate' ? 'end' : 'start',
    cell({ [key]: value }) {
      // Only undefined gets the dash; zero and empty text are shown as they are.
      if (value === undefined) return <span class="vdt-unmapped muted">—</span>;
      if (type === 'date' && typeof value === 'string') return formatDayFirst(value);
      if (type === 'money' && typeof value === 'number') return formatNumber(value, 2);
      // An array, such as a document's lines, is shown as its length: three lines give 3.
      return Array.isArray(value) ? value.length : value;
    },
  };
}

export function PreviewStep({ shape, mapping, file, records, issues }: PreviewStepProps) {
  const { groupBy, lineColumns = [], amountOf } = shape;
  // With groupBy, the line fields belong to entries inside a document and have no single value per
  // record, so they are dropped here.
  const columns = shape.columns
    .filter(({ key }) => mapping[key] !== null && !(groupBy && lineColumns.includes(key)))
    .map((column) => previewColumn(column.key, shownLabel(column), column.type));
  if (groupBy) columns.push(previewColumn('lines', lang('Lines', 'Vipengele'), 'number'));
  if (amountOf) columns.push(amountColumn(WORDS.amount(), amountOf));
  const count = records.length;
  // Counts on issues including the sum rows in leftOut, which were already taken out of file.rows.
  // With 10 rows kept, 1 left out and 3 issues, 8 rows were used.
  const usedRows = file.rows.length + (file.leftOut?.length ?? 0) - issues.length;
  // What a document comes to is worked out, and shown.
  const isKnown = (header: string) => Object.values(mapping).includes(header) || (amountOf && isSumHeading(header));
  // A sum heading counts as known only when the shape has amountOf, because the amount column then
  // shows that figure.
  const unused = unusedText(unusedColumns(file, (header) => Boolean(isKnown(header))));

  // With no records there is no table to check, so only the reasons for skipping remain.
  if (count === 0) return <SkippedRows issues={issues} isAll />;
  return (
    <>
      <SkippedRows issues={issues} />
      <p class="muted">
        {lang(
          'This is your data as we understood it. Check a few rows before importing.',
          'Hivi ndivyo tulivyoelewa taarifa zako. Kagua mistari michache kabla ya kuingiza.',
        )}
      </p>
      {unused && <p class="muted">{unused}</p>}
      <div class="card vdt-prev">
        <Table cards rows={records.slice(0, PREVIEW_LIMIT)} columns={columns} />
      </div>
      {count > PREVIEW_LIMIT && (
        <p class="muted">
          {lang(
            `Showing the first ${PREVIEW_LIMIT} of ${count}. All of them will be imported.`,
            `Inaonyesha ${PREVIEW_LIMIT} za kwanza kati ya ${count}. Zote zitaingizwa.`,
          )}
        </p>
      )}
      {groupBy && (
        <p class="muted">
          {lang(
            `${counted(usedRows, 'row')} became ${counted(count, 'document')} — rows sharing a number are grouped into one.`,
            `Mistari ${usedRows} imekuwa hati ${count} — mistari yenye namba moja imeunganishwa.`,
          )}
        </p>
      )}
    </>
  );
}
