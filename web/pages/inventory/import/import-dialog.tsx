/*
 * Imports items from a CSV or Excel file in a dialog. A chosen file is read into parsed rows,
 * which are combined with the chosen tax and location on each render to give the preview. Sending
 * starts from the same rows, may first ask about a second stock, and ends in either a failure text
 * or an outcome. The signals in ImportWindow hold these stages: parsed rows without an outcome
 * show the form and preview, and an outcome replaces them with a report. Choosing another file
 * starts again.
 */
import { useSignal } from '@preact/signals';
import { Download } from 'lucide-preact';
import { useState } from 'preact/hooks';
import type { ImportOutcome } from '#contract/inventory/item.ts';
import { counted } from '#contract/wording.ts';
import { saveCsv } from '#core/files/csv.ts';
import { formatFileSize } from '#core/files/file-size.ts';
import { saveWorkbook } from '#core/files/workbook.ts';
import { lang } from '#core/language.ts';
import { fail, type Failure, failureText, mapResult, type Result, succeed } from '#core/requests/request.ts';
import { itemTaxes, startingTax, taxHint } from '#features/add-item/item-taxes.ts';
import { changedBy, outcomeText, problemLines, serverProblem } from '#features/item-import/import-report.ts';
import { IMPORT_COLUMNS, ITEM_HEADINGS } from '#features/item-import/item-columns.ts';
import {
  type ImportItem,
  type ParsedImport,
  type RowProblem,
  rowsToItems,
} from '#features/item-import/rows-to-items.ts';
import { askForSecondStock } from '#features/item-import/second-stock.ts';
import { sendItems } from '#features/item-import/send-items.ts';
import { itemsWithTax, takenOutText } from '#features/item-import/taxed-items.ts';
import type { StockLocation } from '#features/stock-locations/location-rules.ts';
import { startingLocation, stockLocations } from '#features/stock-locations/stock-locations.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { addToToast, toast } from '#ui/feedback/toast.tsx';
import { DropZone } from '#ui/form/files/drop-zone.tsx';
import { createTypedSave } from '#ui/form/form-save.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { amountColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { parseFile } from '#widgets/data-import/parse-file.ts';
import { isWorkbookName } from '#widgets/data-import/read-table.ts';
import { ImportProgress } from '#widgets/data-import/send-in-portions.tsx';
import { SkippedRows } from '#widgets/data-import/skipped-rows.tsx';
import { unusedText } from '#widgets/data-import/unused-columns.ts';
import { locationOptions } from '../locations/stock-locations.ts';
import { placeNamed } from './place-named.ts';

/** A workbook, or the bare headers as CSV when the workbook library cannot be loaded. */
function downloadTemplate(locations: readonly StockLocation[]) {
  const columns = Object.values(IMPORT_COLUMNS);
  const headers = columns.map(({ label }) => label);
  // The headings come from IMPORT_COLUMNS and the first sheet is named Items, the name that
  // readItems asks for when it parses a file. Renaming the sheet here means changing it there too.
  return saveWorkbook('items-import-template.xlsx', [
    { name: 'Items', rows: [headers] },
    { name: 'Locations', rows: [['Location', 'Type'], ...locations.map(({ label, kind }) => [label, kind])] },
    { name: 'Help', rows: [['Column', 'What to write'], ...columns.map(({ label, hint }) => [label, hint])] },
  ]).catch(() => saveCsv('items-import-template.csv', [headers]));
}

/**
 * Laid under the server's answer in send, so a count or list that the answer leaves out reads as
 * zero or empty.
 */
const NOTHING_IMPORTED: ImportOutcome = { imported: 0, stockedExisting: 0, failed: 0, errors: [] };

/**
 * Takes the locations as loaded, undefined included, and passes them on to placeNamed, which
 * matches the place written in a row.
 */
async function readItems(file: File, locations: StockLocation[] | undefined): Promise<Result<ParsedImport>> {
  // A CSV passes by its extension in either case or by its type, so a file called "items" still
  // gets in when the browser reports text/csv.
  if (!isWorkbookName(file.name) && !/\.csv$/i.test(file.name) && file.type !== 'text/csv') {
    return fail(lang('Unsupported file type. Use .csv or .xlsx.', 'Aina ya faili haikubaliki. Tumia .csv au .xlsx.'));
  }
  return mapResult(await parseFile(file, ITEM_HEADINGS, ['Items']), (table) =>
    rowsToItems(table, (text) => placeNamed(text, locations)),
  );
}

/**
 * An expired session gets its own wording, since sending again won't help until the user has
 * signed in.
 */
function sendFailureText(failure: Failure): string {
  return failureText(failure, {
    fallback: lang('Import failed.', 'Imeshindwa kuingiza.'),
    codes: {
      401: lang(
        'Session expired. Please refresh and sign in again.',
        'Muda wako umeisha. Onyesha upya ukurasa kisha uingie tena.',
      ),
    },
  });
}

function Problems({ problems, areFailures }: { problems: RowProblem[]; areFailures: boolean }) {
  if (problems.length === 0) return null;
  return (
    <Notice tone={areFailures ? 'danger' : 'warning'}>
      {problemLines(problems).map((line) => (
        <div>{line}</div>
      ))}
    </Notice>
  );
}

/**
 * Shows the rows with the location filled in. The Location column appears only when there is more
 * than one place to tell apart, and its cell stays empty for an id not in the list.
 */
function Preview({ items, locations }: { items: ImportItem[]; locations: StockLocation[] }) {
  const placeOf = ({ warehouseId }: ImportItem) => locations.find(({ id }) => id === warehouseId)?.label;
  return (
    <RecordList<ImportItem>
      source={items}
      rowKey={(item) => String(item.row)}
      search={false}
      pageSize={10}
      columns={[
        textColumn(WORDS.name(), (item) => item.name, { strong: true, detail: (item) => item.sku }),
        amountColumn(lang('Selling Price', 'Bei ya Kuuza'), (item) => item.sellingPrice),
        amountColumn(lang('Cost Price', 'Bei ya Kununua'), (item) => item.standardCost),
        numberColumn(lang('Opening stock', 'Stoki ya kuanzia'), (item) => item.quantity),
        locations.length > 1 && textColumn(lang('Location', 'Eneo'), placeOf),
        dateColumn(lang('Expiry', 'Mwisho'), (item) => item.expiryDate),
      ]}
    />
  );
}

function ImportWindow({ locations, close }: { locations: StockLocation[] | undefined; close: () => void }) {
  const places = locations ?? [];
  // With one place or none there is nothing to choose, so this stays empty. Then place is
  // undefined, send asks nothing about a second stock, and rows that name no location go out
  // without one.
  const destination = useSignal(places.length > 1 ? (startingLocation(places)?.id ?? '') : '');
  const tax = useSignal(startingTax());
  const file = useSignal<File | undefined>(undefined);
  const parsed = useSignal<ParsedImport | undefined>(undefined);
  const outcome = useSignal<ImportOutcome | undefined>(undefined);
  const failure = useSignal('');
  const isSending = useSignal(false);
  // Made once and kept for the life of the window, so another try after a failure goes through the
  // same save and not a new one.
  const [save] = useState(() => createTypedSave(sendItems));
  // Worked out from the parsed rows on each render, so changing the tax updates the preview
  // without reading the file again.
  const listed = parsed.value ? itemsWithTax(parsed.value, tax.value) : [];
  const place = places.find(({ id }) => id === destination.value);
  // The location named in a row wins over the one chosen in the dialog. With A chosen, a row that
  // names B stays at B and a row that names none goes to A.
  const placed = (item: ImportItem) => ({ ...item, warehouseId: item.warehouseId ?? place?.id });
  const items = listed.map(placed);
  const takenOut = parsed.value && takenOutText(parsed.value, tax.value);
  const { errors: unread = [], leftOut = [], unused = [] } = parsed.value ?? {};

  async function choose(chosen: File) {
    // Cleared before the wait, so the previous file's rows can't be previewed or sent under the
    // new file's name. The import button stays disabled meanwhile, as there are no items.
    [file.value, parsed.value, outcome.value, failure.value] = [chosen, undefined, undefined, ''];
    const result = await readItems(chosen, locations);
    // Reading takes time, and another file may have been chosen since. Only the latest choice may
    // fill the window, so a late result for an earlier file is dropped, its failure included.
    if (file.value !== chosen) return;
    if (result.ok) parsed.value = result.data;
    else failure.value = failureText(result, lang('Failed to read file.', 'Imeshindwa kusoma faili.'));
  }

  // Sends the rows and decides whether the window may close. A refusal or failure leaves outcome
  // unset, so the form and preview stay as they were for another try.
  async function send() {
    failure.value = '';
    isSending.value = true;
    // Passes the rows before the chosen location is filled in, so it can still be seen which ones
    // named their own. The location is added afterwards, to the rows that come back.
    const agreed = place ? await askForSecondStock(listed, place, places) : succeed(listed);
    // When the question ends without agreement, nothing is sent, and its result takes the same
    // path as a failed save.
    const { result, warning } = agreed.ok
      ? await save(agreed.data.map(placed))
      : { result: agreed, warning: undefined };
    isSending.value = false;
    if (!result.ok) return void (failure.value = sendFailureText(result));
    if (warning) addToToast(warning, 'warning');
    const report = { ...NOTHING_IMPORTED, ...result.data };
    outcome.value = report;
    // Closes by itself only when there is nothing left to read. With 40 rows imported and 1 that
    // couldn't be read, or with nothing changed at all, the window stays open with the report.
    if (unread.length + report.failed + report.errors.length > 0 || changedBy(report) === 0) return;
    toast(outcomeText(report));
    close();
  }

  // Cancel goes away during sending, when the dialog can't be dismissed either. Once there is an
  // outcome the import button is gone, so the same rows can't be sent again until a file is chosen
  // anew.
  const footer = (
    <>
      {!isSending.value && <CancelButton>{outcome.value && lang('Done', 'Imekamilika')}</CancelButton>}
      {!outcome.value && (
        <Button
          variant="primary"
          disabled={items.length === 0}
          busyLabel={lang('Importing…', 'Inaingiza…')}
          onClick={send}
        >
          {WORDS.import()}
        </Button>
      )}
    </>
  );
  const template = (
    <Button size="small" icon={Download} onClick={() => downloadTemplate(places)}>
      {lang('Template', 'Kiolezo')}
    </Button>
  );

  return (
    <Dialog
      title={lang('Import Items', 'Ingiza Bidhaa')}
      size="large"
      actions={template}
      footer={footer}
      dismissible={!isSending.value}
    >
      <DropZone
        accept=".csv,.xlsx,.xls"
        input={{ disabled: isSending.value }}
        large={!file.value}
        title={file.value && `${file.value.name} (${formatFileSize(file.value.size)})`}
        note={lang(
          'A CSV or Excel file, with headers in English or Swahili.',
          'Faili la CSV au Excel, lenye vichwa vya Kiingereza au Kiswahili.',
        )}
        onFiles={([chosen]) => chosen && void choose(chosen)}
      />
      {places.length > 1 && !outcome.value && (
        <SelectField
          id="impDestSelect"
          label={lang('Import stock into', 'Ingiza stoki katika')}
          options={locationOptions(places)}
          field={destination}
        />
      )}
      {!outcome.value && (
        <SelectField
          id="impTaxSelect"
          label={lang('Tax on the new items', 'Kodi ya bidhaa mpya')}
          hint={takenOut || taxHint(tax.value)}
          options={itemTaxes()}
          field={tax}
        />
      )}
      {isSending.value && (
        <Notice>{lang(`Sending ${counted(items.length, 'item')}…`, `Inatuma bidhaa ${items.length}…`)}</Notice>
      )}
      <ImportProgress />
      {failure.value && <Notice tone="danger">{failure.value}</Notice>}
      {outcome.value && <Notice tone="warning">{outcomeText(outcome.value, unread.length)}</Notice>}
      <Problems
        problems={[...unread, ...(outcome.value?.errors.map(serverProblem) ?? [])]}
        areFailures={unread.length + (outcome.value?.failed ?? 0) > 0}
      />
      {!outcome.value && <SkippedRows issues={leftOut} />}
      {unused.length > 0 && !outcome.value && <p class="muted">{unusedText(unused)}</p>}
      {items.length > 0 && !outcome.value && <Preview items={items} locations={places} />}
    </Dialog>
  );
}

/**
 * Opens nothing when the wait for the locations gives no result. A load that failed still opens
 * the window, with the locations undefined: the import then works without a choice of place.
 */
export async function openImportItemsModal(): Promise<void> {
  const locations = await forDialog(stockLocations.load());
  if (!locations) return;
  await openDialog((close) => <ImportWindow locations={locations.ok ? locations.data : undefined} close={close} />);
}
