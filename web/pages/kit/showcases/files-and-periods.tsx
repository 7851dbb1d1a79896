/*
 * Shows four independent pieces: a period picker, a trash list, an attachment list and a PDF made
 * from markup. The lists work on data in memory, wrapped in `succeed` so that it looks like a
 * server's answer, and a reload of the page brings the starting data back. The PDF is made on
 * demand and then offered as a download.
 */
import { useSignal } from '@preact/signals';
import { addDays, today } from '#contract/calendar-day.ts';
import { TRASH_DAYS } from '#contract/trash-days.ts';
import { MEGABYTE } from '#core/files/file-size.ts';
import { succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { capturePdf } from '#documents/pdf/capture-pdf.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { chosenPeriod, initialPeriod, lastDays, periodLabel, PERIODS } from '#ui/period/period-options.ts';
import { PeriodPicker } from '#ui/period/period-picker.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { AttachmentList } from '#widgets/attachment-list.tsx';
import { TrashList } from '#widgets/trash-list.tsx';
import ledgerStyles from '../samples/sample-ledger.css?inline';

/**
 * Deleted 2, 28 and 11 days ago, counted from the day the module loaded. The names serve as row
 * keys, so they must differ.
 */
const DELETED = [
  { name: 'Mwanza Builders', deletedAt: addDays(today(), -2) },
  { name: 'Zanzibar Spice Traders', deletedAt: addDays(today(), -28) },
  { name: 'Bahari Ltd', deletedAt: addDays(today(), -11) },
];

type Deleted = (typeof DELETED)[number];

function Periods() {
  // Holds the choice, not the dates; `chosenPeriod` finds the period for it among the options, so
  // `last-30` has to fit one of them.
  const choice = useSignal(initialPeriod('last-30'));
  const options = [lastDays(30), PERIODS.thisQuarter(), PERIODS.anyWeek(), PERIODS.custom(), PERIODS.all()];
  return (
    <Card title="Period" description={periodLabel(chosenPeriod(options, choice.value))}>
      <Row>
        <PeriodPicker options={options} value={choice.value} onChange={(next) => (choice.value = next)} />
      </Row>
    </Card>
  );
}

function Trash() {
  const source = useResource(async () => succeed(DELETED));
  // Serves restoring and purging alike, since both take the entry off the list. Entries are
  // matched by object identity, so callers must pass the listed objects and not copies.
  async function drop(gone: Deleted[]) {
    // `filter` makes a new list and leaves `DELETED` whole. That is why `purgeAll` can pass all of
    // `DELETED`: entries that have already gone simply match nothing.
    source.update((entries) => entries.filter((entry) => !gone.includes(entry)));
    return true;
  }
  return (
    <TrashList<Deleted>
      title="Trash"
      source={source}
      rowKey={({ name }) => name}
      columns={[textColumn('Contact', ({ name }) => name, { strong: true })]}
      deletedAt={({ deletedAt }) => deletedAt}
      keptDays={TRASH_DAYS}
      restore={(entry) => drop([entry])}
      purge={(entry) => drop([entry])}
      ticked={{ restore: drop, purge: drop }}
      purgeAll={() => drop(DELETED)}
    />
  );
}

function Files() {
  // Starts with one text file of 18 bytes.
  const files = useSignal([new File(['Delivered in full.'], 'Delivery note.txt')]);
  // Reads the signal each time it loads, so a load after a change gives the current files.
  const source = useResource(async () => succeed(files.value));
  // Replaces the whole list, both for adding and for removing. Adding builds on the list as it is
  // at that moment, so files sent one after another all stay. Removing compares the objects, so
  // two files with the same name remain separate.
  async function keep(kept: File[]) {
    files.value = kept;
    return succeed({});
  }
  return (
    <AttachmentList<File>
      source={source}
      describe={({ name, size }) => ({ name, size })}
      read={async (file) => succeed(file)}
      upload={{ send: (file) => keep([...files.value, file]), maxBytes: MEGABYTE, multiple: true }}
      remove={(file) => keep(files.value.filter((kept) => kept !== file))}
    />
  );
}

/**
 * The details repeat one to nine times and then start over: row 1 has one copy, row 9 has nine and
 * row 10 has one again. Rows therefore differ in length, which gives page breaks uneven content to
 * deal with.
 */
function Ledger({ title, rows }: { title: string; rows: number }) {
  return (
    <section>
      <h2>{title}</h2>
      <table>
        <thead>
          <tr>
            <th>Entry</th>
            <th>Details</th>
          </tr>
        </thead>
        <tbody>
          {Array.from({ length: rows }, (_, index) => (
            <tr>
              <td>{index + 1}</td>
              <td>{'Cement, 50 kg bags. '.repeat(1 + (index % 9))}</td>
            </tr>
          ))}
        </tbody>
      </table>
    </section>
  );
}

function PdfCapture() {
  // Empty until a PDF exists, and the link is hidden as long as it is.
  const address = useSignal('');
  async function capture() {
    const pdf = await capturePdf({
      styles: ledgerStyles,
      content: [<Ledger title="Sales" rows={51} />, <Ledger title="Purchases" rows={40} />],
      // Page 2 of 5 reads `2 / 5`.
      footer: (page, pageCount) => `${page} / ${pageCount}`,
    });
    // Without a PDF the address stays as it was, so an earlier link remains in place.
    if (pdf) address.value = URL.createObjectURL(pdf);
  }
  return (
    <Card title="PDF capture">
      <Row>
        <Button onClick={capture}>Make a long PDF</Button>
        {address.value && (
          <a href={address.value} download="ledger.pdf">
            ledger.pdf
          </a>
        )}
      </Row>
    </Card>
  );
}

export function Showcase() {
  return (
    <>
      <Periods />
      <Trash />
      <Files />
      <PdfCapture />
    </>
  );
}
