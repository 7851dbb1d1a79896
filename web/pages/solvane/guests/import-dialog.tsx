import { Download } from 'lucide-preact';
import { groupKeyOf, type ImportFailure, type ImportResult } from '#contract/solvane/guest.ts';
import { IMPORT_HEADERS, importSample } from '#contract/solvane/import-sample.ts';
import { dotted } from '#core/dotted.ts';
import { noHeadingsText } from '#core/files/find-headings.ts';
import { readTable } from '#core/files/read-table.ts';
import { lang, language } from '#core/language.ts';
import { failureText, mapResult, succeed } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { FileField } from '#ui/form/files/file-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { ImportProgress, sendInPortions } from '#widgets/data-import/send-in-portions.tsx';
import { eventData, signed, withWorkspace } from '../event-data.ts';
import { canWriteWorkbooks, deliverCsv, deliverFile, deliverWorkbook } from '../sharing/deliver-file.ts';
import { TAB_NAMES } from '../words.ts';
import { importRowsOf } from './import-rows.ts';

const MOST_FAILURES_SHOWN = 40;

const rowWord = () => lang('Row', 'Mstari');
const errorWord = () => lang('Error', 'Hitilafu');
const reasonOf = (failure: ImportFailure) => failure.message || failure.error;

export const downloadSample = withWorkspace(async ({ params }) => {
  const locale = language.value;
  const name = lang('solvane-guests-sample', 'solvane-waalikwa-sampuli');
  if (await canWriteWorkbooks()) {
    const sheet = { name: TAB_NAMES.guests(), rows: importSample(locale) };
    return deliverWorkbook(`${name}.xlsx`, [sheet], lang('Excel sample downloaded', 'Sampuli ya Excel imepakuliwa'));
  }
  const template = await eventData.call('GET /solvane/events/:eventId/guests/import-template', {
    params,
    query: { locale },
    as: 'file',
  });
  return template.ok ? deliverFile(template.data, `${name}.csv`) : toast(failureText(template), 'error');
});

async function exportFailedRows(errors: ImportFailure[]): Promise<void> {
  const name = lang('solvane-import-failed-rows', 'solvane-import-zilizoshindikana');
  const rows = [
    [rowWord(), errorWord(), ...IMPORT_HEADERS[language.value]],
    ...errors.map((failure) => {
      const { fullName, phone, pledgeAmountTzs, amountPaidTzs, guestGroup, notes } = failure.raw ?? {};
      return [failure.row, reasonOf(failure), fullName, phone, pledgeAmountTzs, amountPaidTzs, guestGroup, notes];
    }),
  ];
  if (!(await canWriteWorkbooks())) return deliverCsv(`${name}.csv`, rows);
  const done = lang('Failed-rows Excel downloaded', 'Excel ya zilizoshindikana imepakuliwa');
  return deliverWorkbook(`${name}.xlsx`, [{ name: lang('Failed', 'Zilizoshindikana'), rows }], done);
}

function ImportOutcome({ created = 0, updated = 0, errors = [] }: ImportResult) {
  const footer = (
    <>
      <CancelButton>{WORDS.close()}</CancelButton>
      {errors.length > 0 && (
        <Button icon={Download} onClick={() => exportFailedRows(errors)}>
          {lang('Download failed rows (Excel)', 'Pakua zilizoshindikana (Excel)')}
        </Button>
      )}
    </>
  );
  return (
    <Dialog title={lang('Import results', 'Matokeo ya kuingiza')} footer={footer}>
      <Stack>
        <strong>
          {dotted(
            `${lang('Created', 'Imeundwa')}: ${created}`,
            `${lang('Updated', 'Imesasishwa')}: ${updated}`,
            `${lang('Failed', 'Zimeshindikana')}: ${errors.length}`,
          )}
        </strong>
        {errors.length > MOST_FAILURES_SHOWN && (
          <p class="muted">{lang('Showing first 40 failed rows only.', 'Inaonyesha mistari 40 ya kwanza tu.')}</p>
        )}
        {errors.length > 0 && (
          <Table<ImportFailure>
            rows={errors.slice(0, MOST_FAILURES_SHOWN)}
            columns={[
              textColumn(rowWord(), (failure) => failure.row),
              textColumn(errorWord(), reasonOf),
              textColumn(WORDS.name(), (failure) => failure.raw?.fullName),
              textColumn(WORDS.phone(), (failure) => failure.raw?.phone),
            ]}
          />
        )}
      </Stack>
    </Dialog>
  );
}

export const showImport = withWorkspace(({ event, params }) =>
  openFormDialog<{ files: File[] }, ImportResult>({
    title: lang('Import guests', 'Ingiza waalikwa'),
    description: lang(
      'A guest who is already listed is found by phone, then by name, and updated.',
      'Mwalikwa aliyepo tayari anatambuliwa kwa simu, kisha kwa jina, na kusasishwa.',
    ),
    columns: 1,
    submitLabel: WORDS.import(),
    initial: { files: [] },
    async submit({ files: [file] }) {
      const table = file && (await readTable(file));
      if (!table?.ok) return table;
      const read = importRowsOf(table.data);
      if (!read) return noHeadingsText(table.data, IMPORT_HEADERS[language.value].slice(0, 1));
      const { guests, errors } = read;
      if (guests.length + errors.length === 0) return lang('That file names no guests.', 'Faili hilo halina waalikwa.');
      if (guests.length === 0) return succeed({ errors });
      const result = await sendInPortions(guests, async (portion) => {
        const rows = portion.map(({ guest: { guestGroup, ...guest } }) => ({
          ...guest,
          guestGroup: guestGroup && (groupKeyOf(event.settings, guestGroup) ?? guestGroup),
        }));
        // The server counts what it was sent, below one row of headings.
        const inFile = (failure: ImportFailure) => ({ ...failure, row: portion[failure.row - 2]?.row ?? failure.row });
        return mapResult(
          await eventData.call('POST /solvane/events/:eventId/guests/import', {
            params,
            body: signed({ rows, locale: language.value }),
          }),
          (reply) => ({ ...reply, errors: reply.errors?.map(inFile) ?? [] }),
        );
      });
      return mapResult(result, (reply) => ({
        ...reply,
        errors: [...errors, ...reply.errors].toSorted((one, other) => one.row - other.row),
      }));
    },
    onSaved: (result) => void openDialog(() => <ImportOutcome {...result} />),
    body: ({ fields }) => (
      <>
        <ImportProgress />
        <FileField
          field={fields.files}
          label={lang('Excel or CSV file', 'Faili la Excel au CSV')}
          accept=".xlsx,.xls,.csv"
          note={IMPORT_HEADERS[language.value].join(', ')}
          required
          labelAction={
            <Button variant="link" size="small" onClick={() => downloadSample()}>
              {lang('Download the sample', 'Pakua sampuli')}
            </Button>
          }
        />
      </>
    ),
  }),
);
