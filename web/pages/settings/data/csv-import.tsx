/*
 * Imports contacts or inventory items from a CSV file. The chosen file is read and planned twice:
 * once for the preview, which shows the first rows and what will be skipped, and again on submit,
 * which sends the plan. Both passes go through readFile and planImport, so the preview applies the
 * same row rules as the import. The report of the last import lives in a signal outside the form,
 * so it stays visible after the form is emptied.
 */
import { useSignal } from '@preact/signals';
import { Download } from 'lucide-preact';
import { counted, haveBeen } from '#contract/wording.ts';
import { saveFile } from '#core/files/save-file.ts';
import type { TableRow } from '#core/files/workbook.ts';
import { lang } from '#core/language.ts';
import { fail, failureText, type Result, succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { itemTaxes, startingTax, taxHint } from '#features/add-item/item-taxes.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { FileField } from '#ui/form/files/file-field.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { toText } from '#widgets/data-import/cell-values.ts';
import type { ParsedFile } from '#widgets/data-import/import-spec.ts';
import { parseTable } from '#widgets/data-import/parse-file.ts';
import { readTable } from '#widgets/data-import/read-table.ts';
import { ImportProgress } from '#widgets/data-import/send-in-portions.tsx';
import { SkippedRows } from '#widgets/data-import/skipped-rows.tsx';
import { CSV_TEMPLATES, type ImportKind, type ImportReport, NEEDED_HEADINGS, planImport } from './csv-records.ts';

/**
 * Limits only the table in the preview. The counts and the skipped rows cover the whole file.
 */
const PREVIEW_ROWS = 5;

/**
 * Each problem comes back as a failed result with its own text, so the preview and the submit can
 * show it without catching anything.
 */
async function readFile(file: File | undefined, kind: ImportKind): Promise<Result<ParsedFile>> {
  if (!file) return fail(lang('Please select a CSV file.', 'Tafadhali chagua faili la CSV.'));
  // A file of zero bytes is not given to readTable. It counts as a table without rows and so ends
  // in the same message as a file with only a header.
  const table = file.size > 0 ? await readTable(file) : succeed([]);
  if (!table.ok) return table;
  // The header is the first row, so 2 rows are the minimum: 1 of headings and 1 of data.
  return table.data.length > 1
    ? parseTable(file.name, table.data, NEEDED_HEADINGS[kind])
    : fail(
        lang(
          'CSV must have a header row and at least one data row.',
          'CSV lazima iwe na mstari wa vichwa na angalau mstari mmoja wa data.',
        ),
      );
}

/**
 * Shows nothing while reading, a danger notice if the file cannot be used, and otherwise the first
 * rows with the notes of the plan.
 */
function Preview({ file, kind }: { file: File; kind: ImportKind }) {
  // The kind is a dependency as well as the file, because the headings to look for differ between
  // contacts and items.
  const table = useResource(() => readFile(file, kind), [file, kind]).state.value;
  if (table.status === 'loading') return null;
  if (table.status === 'failed') return <Notice tone="danger">{failureText(table.failure)}</Notice>;
  const { headers, rows } = table.data;
  const shown = rows.slice(0, PREVIEW_ROWS);
  // The empty tax code has no effect here: planImport uses the code only inside send, which the
  // preview does not call.
  const { count, issues, unused } = planImport(kind, table.data, '');
  return (
    <Stack id="imp-preview" gap="small">
      <Table<TableRow>
        rows={shown}
        columns={headers.map((name, index) => textColumn(name, ({ cells }) => toText(cells[index])))}
      />
      <Text tone="neutral" size="small">
        {lang(
          `Showing first ${shown.length} of ${counted(rows.length, 'row')}`,
          `Inaonyesha mistari ${shown.length} ya kwanza kati ya ${rows.length}`,
        )}
      </Text>
      {unused && (
        <Text tone="neutral" size="small">
          {unused}
        </Text>
      )}
      <SkippedRows issues={issues} isAll={count === 0} />
    </Stack>
  );
}

/**
 * Zero imported is tested first, so 0 imported with 5 skipped reads as nothing imported. Otherwise
 * the skipped part is added only when it is above 0.
 */
function resultText({ imported, skipped }: ImportReport): string {
  if (imported === 0) return lang('Nothing was imported.', 'Hakuna kilichoingizwa.');
  return skipped
    ? lang(
        `Imported ${counted(imported, 'record')}, ${skipped} skipped.`,
        `Rekodi ${imported} ${haveBeen(imported, 'ingizwa')}, ${skipped} zimerukwa.`,
      )
    : lang(`Imported ${counted(imported, 'record')}.`, `Rekodi ${imported} ${haveBeen(imported, 'ingizwa')}.`);
}

/**
 * The tone depends on imported alone, so a partly skipped file still shows as a success, with the
 * reasons listed beneath.
 */
function Outcome({ report }: { report: ImportReport }) {
  return (
    <Notice id="imp-result" tone={report.imported > 0 ? 'success' : 'warning'} title={resultText(report)}>
      {report.reasons.map((reason) => (
        <div>{reason}</div>
      ))}
    </Notice>
  );
}

/**
 * The files are saved one after another, in the order of the templates' keys.
 */
async function downloadCsvTemplates(): Promise<void> {
  for (const [name, text] of Object.entries(CSV_TEMPLATES)) {
    // oxlint-disable-next-line no-await-in-loop -- a shell asks where to save each file, one at a time
    const { canceled } = await saveFile(new Blob([text], { type: 'text/csv' }), name);
    // Cancelling one file ends the whole run without the closing message; files saved before it
    // stay saved.
    if (canceled) return;
  }
  toast(lang('CSV templates downloaded.', 'Violezo vya CSV vimepakuliwa.'));
}

export function View() {
  // Kept apart from the form values so that the reset in onSaved does not wipe the report.
  const outcome = useSignal<ImportReport>();
  const form = useForm<{ kind: ImportKind; taxCode: string; files: File[] }, ImportReport>({
    initial: { kind: 'contacts', taxCode: startingTax(), files: [] },
    // Reading, planning and sending happen in this order, and each step can end the submit. A
    // returned string is the message for a file in which every row was rejected.
    async submit({ kind, taxCode, files }) {
      // Cleared before anything can fail, so the report of an earlier import does not stand beside
      // a new error.
      outcome.value = undefined;
      const file = await readFile(files[0], kind);
      if (!file.ok) return file;
      const { count, send } = planImport(kind, file.data, taxCode);
      return count > 0
        ? send()
        : lang('No row of this file can be imported.', 'Hakuna mstari wa faili hili unaoweza kuingizwa.');
    },
    failure: lang('Import failed.', 'Imeshindwa kuingiza.'),
    // Emptying the files takes the preview away and keeps a second press from sending the same
    // file again. The kind and tax code stay for the next file. The request can succeed with 0
    // records imported, and that case gets a warning instead of the completion message.
    onSaved(report, { kind, taxCode }) {
      outcome.value = report;
      form.reset({ kind, taxCode, files: [] });
      if (report.imported === 0) return toast(resultText(report), 'warning');
      toast(
        lang(
          `Import complete: ${counted(report.imported, 'record')} imported.`,
          `Uingizaji umekamilika: rekodi ${report.imported} zimeingizwa.`,
        ),
      );
    },
  });
  // Undefined while no file is chosen, which hides the preview. Submit also takes the first file
  // only.
  const [file] = form.values.files;

  const footer = (
    <Row justify="end">
      <SubmitButton id="imp-submit" of={form} busyLabel={lang('Importing...', 'Inaingiza...')}>
        {WORDS.import()}
      </SubmitButton>
    </Row>
  );
  // The tax field appears for inventory only, but its value stays in the form when contacts are
  // chosen, and planning contacts ignores it. The preview, the progress and the last outcome sit
  // inside the form, below the file field.
  return (
    <Screen
      narrow
      title={lang('Import Data', 'Ingiza Data')}
      description={lang(
        'Bring in contacts or inventory items from a CSV file.',
        'Ingiza anwani za watu au bidhaa kutoka faili la CSV.',
      )}
      moreActions={[{ label: lang('Download templates', 'Pakua violezo'), icon: Download, run: downloadCsvTemplates }]}
    >
      <Card>
        <Form form={form} columns={1} footer={footer}>
          <RadioField
            id="imp-type"
            layout="cards"
            field={form.fields.kind}
            label={lang('What to import', 'Unachoingiza')}
            options={[
              { value: 'contacts', label: lang('Contacts', 'Anwani za watu'), sub: 'FullName, Phone, Email, Company' },
              {
                value: 'inventory',
                label: lang('Inventory items', 'Bidhaa'),
                sub: 'Name, SKU, Price, Cost, Quantity, Unit',
              },
            ]}
          />
          {form.values.kind === 'inventory' && (
            <SelectField
              label={lang('Tax on the new items', 'Kodi ya bidhaa mpya')}
              hint={taxHint(form.values.taxCode)}
              options={itemTaxes()}
              field={form.fields.taxCode}
            />
          )}
          <FileField
            id="imp-file"
            accept=".csv,text/csv"
            field={form.fields.files}
            label={lang('CSV file', 'Faili la CSV')}
          />
          {file && <Preview file={file} kind={form.values.kind} />}
          <ImportProgress />
          {outcome.value && <Outcome report={outcome.value} />}
        </Form>
      </Card>
    </Screen>
  );
}
