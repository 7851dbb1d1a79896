import { useSignal } from '@preact/signals';
import { Download } from 'lucide-preact';
import type { ImportCounts } from '#contract/crm/contact.ts';
import { counted } from '#contract/wording.ts';
import { readTable } from '#core/files/read-table.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { fail, mapResult, type Result } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { FileField } from '#ui/form/files/file-field.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { toText } from '#widgets/data-import/cell-values.ts';
import { SkippedRows } from '#widgets/data-import/skipped-rows.tsx';
import { CSV_TEMPLATES, type ImportKind, planImport } from './csv-records.ts';

const PREVIEW_ROWS = 5;

async function readRows(file: File | undefined): Promise<Result<string[][]>> {
  if (!file) return fail(lang('Please select a CSV file.', 'Tafadhali chagua faili la CSV.'));
  const noRows = fail(
    lang(
      'CSV must have a header row and at least one data row.',
      'CSV lazima iwe na mstari wa vichwa na angalau mstari mmoja wa data.',
    ),
  );
  if (file.size === 0) return noRows;
  const table = mapResult(await readTable(file), (rows) => rows.map((row) => row.map((cell) => toText(cell) ?? '')));
  return table.ok && table.data.length < 2 ? noRows : table;
}

function Preview({ file, kind }: { file: File; kind: ImportKind }) {
  const table = useResource(() => readRows(file), [file]).data ?? [];
  const [header, ...rows] = table;
  if (!header) return null;
  const shown = rows.slice(0, PREVIEW_ROWS);
  return (
    <Stack id="imp-preview" gap="small">
      <Table<string[]> rows={shown} columns={header.map((name, index) => textColumn(name, (row) => row[index]))} />
      <Text tone="neutral" size="small">
        {lang(
          `Showing first ${shown.length} of ${counted(rows.length, 'row')}`,
          `Inaonyesha mistari ${shown.length} ya kwanza kati ya ${rows.length}`,
        )}
      </Text>
      <SkippedRows issues={planImport(kind, table).issues} />
    </Stack>
  );
}

function resultText({ imported = 0, skipped, failed }: Partial<ImportCounts>): string {
  const left = skipped || failed;
  return left
    ? lang(
        `Imported ${counted(imported, 'record')}, ${left} skipped.`,
        `Kumbukumbu ${imported} zimeingizwa, ${left} zimerukwa.`,
      )
    : lang(`Imported ${counted(imported, 'record')}.`, `Kumbukumbu ${imported} zimeingizwa.`);
}

async function downloadCsvTemplates(): Promise<void> {
  for (const [name, text] of Object.entries(CSV_TEMPLATES)) {
    // oxlint-disable-next-line no-await-in-loop -- a shell asks where to save each file, one at a time
    const { canceled } = await saveFile(new Blob([text], { type: 'text/csv' }), name);
    if (canceled) return;
  }
  toast(lang('CSV templates downloaded.', 'Violezo vya CSV vimepakuliwa.'));
}

export function View() {
  const counts = useSignal<Partial<ImportCounts>>();
  const form = useForm<{ kind: ImportKind; files: File[] }, Partial<ImportCounts>>({
    initial: { kind: 'contacts', files: [] },
    async submit({ kind, files }) {
      counts.value = undefined;
      const table = await readRows(files[0]);
      if (!table.ok) return table;
      const { issues, send } = planImport(kind, table.data);
      if (issues.length === table.data.length - 1)
        return fail(lang('No row of this file can be imported.', 'Hakuna mstari wa faili hili unaoweza kuingizwa.'));
      return mapResult(await send(), ({ skipped, failed, ...counted }) => ({
        ...counted,
        skipped: (skipped || failed || 0) + issues.length,
      }));
    },
    failure: lang('Import failed.', 'Uingizaji umeshindwa.'),
    onSaved(reply, { kind }) {
      const { imported = 0 } = reply;
      counts.value = reply;
      form.reset({ kind, files: [] });
      toast(
        lang(
          `Import complete: ${counted(imported, 'record')} imported.`,
          `Uingizaji umekamilika: kumbukumbu ${imported} zimeingizwa.`,
        ),
      );
    },
  });
  const [file] = form.values.files;

  const footer = (
    <Row justify="end">
      <SubmitButton id="imp-submit" of={form} busyLabel={lang('Importing...', 'Inaingiza...')}>
        {WORDS.import()}
      </SubmitButton>
    </Row>
  );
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
          <FileField
            id="imp-file"
            accept=".csv,text/csv"
            field={form.fields.files}
            label={lang('CSV file', 'Faili la CSV')}
          />
          {file && <Preview file={file} kind={form.values.kind} />}
          {counts.value && (
            <Notice id="imp-result" tone="success">
              {resultText(counts.value)}
            </Notice>
          )}
        </Form>
      </Card>
    </Screen>
  );
}
