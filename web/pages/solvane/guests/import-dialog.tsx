/*
 * Carries a guest import from the sample file to the report of its results. The wizard hands over
 * the rows it could read; these are compared with the recorded guests, doubtful matches are put to
 * the user, confirmed ones are corrected, and then the rows are sent in portions. What deserves a
 * remark is worked out in the browser beside the server's reply, and both are shown in one dialog.
 * Corrections must come before sending, and row numbers are translated back to those of the user's
 * file.
 */
import { Download } from 'lucide-preact';
import { formatPhone } from '#contract/phone-number.ts';
import { groupKeyOf, type ImportFailure, type ImportResult, type ImportRow } from '#contract/solvane/guest.ts';
import { IMPORT_HEADERS, importSample } from '#contract/solvane/import-sample.ts';
import { listedPhones } from '#contract/solvane/same-guest.ts';
import { dotted } from '#core/dotted.ts';
import { lang, language } from '#core/language.ts';
import { fail, failureText, mapResult } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { amountColumn, type Column, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import type { ImportIssue, ImportRecord } from '#widgets/data-import/import-spec.ts';
import { openImportWizard } from '#widgets/data-import/import-wizard.tsx';
import { sendInPortions } from '#widgets/data-import/send-in-portions.tsx';
import { eventData, readGuests, readPayments, signed, withWorkspace } from '../event-data.ts';
import { hasOwnSinceList } from '../payments/payment-rules.ts';
import { canWriteWorkbooks, deliverCsv, deliverFile, deliverWorkbook } from '../sharing/deliver-file.ts';
import { TAB_NAMES } from '../words.ts';
import { correctGuest } from './guest-dialog.tsx';
import { guestColumns } from './import-columns.ts';
import {
  changesPledge,
  isLessThanRecorded,
  isPartlyRecorded,
  keepsCorrection,
  listedAlready,
  type Match,
  namesakesAmong,
} from './listed-already.ts';
import { askWhoIsListed } from './same-people-dialog.tsx';

/**
 * Limits the table alone: the count above it and the download cover all the failures. The sentence
 * about the first 40 rows has the number written out in both languages, so it has to change along
 * with this.
 */
const MOST_FAILURES_SHOWN = 40;

/**
 * A function and not a constant, so that the word is chosen in the language of the moment it is
 * shown.
 */
const rowWord = () => lang('Row', 'Mstari');
const errorWord = () => lang('Error', 'Hitilafu');
/**
 * An empty message counts as none, and the error takes its place.
 */
const reasonOf = (failure: ImportFailure) => failure.message || failure.error;

/**
 * Builds the sample in the browser where workbooks can be written, and otherwise asks the server
 * for a CSV template in the same language. If that request fails, the reason appears as a toast
 * and no file is delivered.
 */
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

/**
 * Puts the row number and the reason before the import's own columns, so the user sees what to
 * mend beside what was typed. The values must stay in the order of the import headings, since
 * position alone joins them. A failure without raw values still gets its row and reason, with the
 * rest blank.
 */
async function exportFailedRows(errors: ImportFailure[]): Promise<void> {
  const name = lang('solvane-import-failed-rows', 'solvane-import-zilizoshindikana');
  const rows = [
    [rowWord(), errorWord(), ...IMPORT_HEADERS[language.value]],
    ...errors.map((failure) => {
      const { fullName, phone, pledgeAmountTzs, amountPaidTzs, guestGroup, notes } = failure.raw ?? {};
      return [failure.row, reasonOf(failure), fullName, phone, pledgeAmountTzs, amountPaidTzs, guestGroup, notes];
    }),
  ];
  // The fallback carries the same rows, so nothing is lost where workbooks cannot be written.
  if (!(await canWriteWorkbooks())) return deliverCsv(`${name}.csv`, rows);
  const done = lang('Failed-rows Excel downloaded', 'Excel ya zilizoshindikana imepakuliwa');
  return deliverWorkbook(`${name}.xlsx`, [{ name: lang('Failed', 'Zilizoshindikana'), rows }], done);
}

/**
 * Joins the server's reply to what the browser found out about the rows. The added lists are
 * remarks and not failures, and they may overlap: a guest can have both a changed pledge and more
 * recorded than the list says.
 */
interface Outcome extends ImportResult {
  /** Who has more recorded than the list says. */
  overpaid: Match[];
  /** Whose own payments the list was taken to count. */
  toppedUp: Match[];
  /** Whose pledge the list has changed. */
  changed: Match[];
  /** Who keeps a name or number that the list has otherwise. */
  kept: Match[];
  /** Rows of the file that may be one guest who stands there twice. */
  namesakes: { line: number | undefined; row: ImportRow }[];
}

interface RemarkProps {
  on: Match[];
  columns: Column<Match>[];
  children: string;
}

/**
 * Shows a warning and its table, or nothing when there is no one to remark on. The name in front
 * is the recorded guest's, not the one in the file.
 */
function Remark({ on, columns, children }: RemarkProps) {
  return (
    on.length > 0 && (
      <>
        <Notice tone="warning">{children}</Notice>
        <Table<Match> rows={on} columns={[textColumn(WORDS.name(), ({ guest }) => guest.fullName), ...columns]} />
      </>
    )
  );
}

/**
 * Counts and errors have defaults, so a reply that leaves them out reads as 0 and no failures.
 */
function ImportOutcome({
  created = 0,
  updated = 0,
  errors = [],
  overpaid,
  toppedUp,
  changed,
  kept,
  namesakes,
}: Outcome) {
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
  // The guests in these tables were read before the rows were sent. That is why a pledge raised
  // from 100,000 to 200,000 can still show 100,000 under "Before".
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
        <Remark
          on={overpaid}
          columns={[
            amountColumn(lang('List', 'Orodha'), ({ row }) => Number(row.amountPaidTzs)),
            amountColumn(lang('Recorded', 'Imerekodiwa'), ({ guest }) => guest.amountPaidTzs),
          ]}
        >
          {lang(
            'These guests have more recorded than your list says, and that stays. Where the list is right, correct their payments under Payments.',
            'Waalikwa hawa wamerekodiwa zaidi ya orodha yako inavyosema, na kiasi hicho kinabaki. Pale orodha ilipo sahihi, rekebisha malipo yao kwenye Malipo.',
          )}
        </Remark>
        <Remark
          on={toppedUp}
          columns={[
            amountColumn(lang('List', 'Orodha'), ({ row }) => Number(row.amountPaidTzs)),
            amountColumn(lang('Before', 'Awali'), ({ guest }) => guest.amountPaidTzs),
          ]}
        >
          {lang(
            'These guests had payments recorded already. Your list was taken to count them, so only the rest was added. Where it does not count them yet, record what is missing under Payments.',
            'Waalikwa hawa walikuwa na malipo yaliyorekodiwa tayari. Orodha yako imechukuliwa kuwa inayahesabu, hivyo kilichobaki tu kimeongezwa. Kama bado haiyahesabu, rekodi kinachokosekana kwenye Malipo.',
          )}
        </Remark>
        <Remark
          on={changed}
          columns={[
            amountColumn(lang('Before', 'Awali'), ({ guest }) => guest.pledgeAmountTzs),
            amountColumn(lang('List', 'Orodha'), ({ row }) => Number(row.pledgeAmountTzs)),
          ]}
        >
          {lang(
            'Your list has changed these pledges. Where a pledge was corrected after your list was made, correct it again.',
            'Orodha yako imebadilisha ahadi hizi. Kama ahadi ilirekebishwa baada ya orodha kuandaliwa, irekebishe tena.',
          )}
        </Remark>
        {namesakes.length > 0 && (
          <>
            <Notice tone="warning">
              {lang(
                'These rows share a name and not a number, so each is a guest of its own. Where two are one person, delete one of them.',
                'Mistari hii ina jina moja na namba tofauti, hivyo kila mmoja ni mwalikwa wake. Kama wawili ni mtu mmoja, futa mmoja wao.',
              )}
            </Notice>
            <Table<Outcome['namesakes'][number]>
              rows={namesakes}
              columns={[
                textColumn(rowWord(), ({ line }) => line),
                textColumn(WORDS.name(), ({ row }) => row.fullName),
                textColumn(WORDS.phone(), ({ row }) => row.phone),
              ]}
            />
          </>
        )}
        {kept.length > 0 && (
          <>
            <Notice tone="warning">
              {lang(
                'These guests were corrected before, and keep the name and number that are recorded. Where the list is right, correct the guest.',
                'Waalikwa hawa walirekebishwa awali, na jina na namba zilizorekodiwa zinabaki. Pale orodha ilipo sahihi, rekebisha mwalikwa.',
              )}
            </Notice>
            <Table<Match>
              rows={kept}
              columns={[
                textColumn(lang('List', 'Orodha'), ({ row }) => dotted(row.fullName, row.phone)),
                textColumn(lang('Recorded', 'Imerekodiwa'), ({ guest }) =>
                  dotted(guest.fullName, formatPhone(guest.phone)),
                ),
              ]}
            />
          </>
        )}
      </Stack>
    </Dialog>
  );
}

/** A row that could not be read has failed too, though the server was never asked. A row of sums has not. */
function failuresAmong(issues: ImportIssue[]): ImportFailure[] {
  // An issue with values becomes a failure that keeps them as its raw row, so it can be downloaded
  // and mended like one the server refused. An issue without values gives an empty array and drops
  // out.
  return issues.flatMap(({ row, message, values }) => (values ? { row: Number(row), message, raw: values } : []));
}

/**
 * Every early return in the import below comes before the first portion is sent, so no row has
 * gone to the server by then.
 */
export const showImport = withWorkspace(({ event, params }) =>
  openImportWizard<Outcome>({
    key: 'guests',
    title: lang('Import guests', 'Ingiza waalikwa'),
    intro: lang(
      'A guest who is already listed is updated. You are asked about anyone who may be listed under another name or number.',
      'Mwalikwa aliyepo tayari anasasishwa. Utaulizwa kuhusu yeyote anayeweza kuwa kwenye orodha kwa jina au namba nyingine.',
    ),
    noun: 'guest',
    nounSw: 'waalikwa',
    columns: guestColumns(),
    downloadSample,
    // The row numbers run parallel to the guests: the entry at an index is the place in the file
    // of the guest at that index. They are not simply index plus two, since titles and unreadable
    // rows leave gaps.
    async onImport(guests, { rows, issues, onProgress }) {
      // Neither request needs the other, so they run side by side. If one fails, its failure goes
      // back to the wizard before the user is asked or anything is changed.
      const [present, payments] = await Promise.all([readGuests(params), readPayments(params)]);
      if (!present.ok) return present;
      if (!payments.ok) return payments;
      // Only the type changes here. It is still the same array, so an index found in it also fits
      // the row numbers.
      const list = guests as unknown as ImportRow[];
      const matches = listedAlready(present.data, list);
      const doubtful = matches.filter(({ isSure }) => !isSure);
      // An empty array is a valid answer: it means that no doubtful match is the same person, and
      // the import goes on. Only a falsy answer stops it.
      const same = doubtful.length > 0 ? await askWhoIsListed(doubtful) : [];
      if (!same) return fail(lang('Nothing was imported.', 'Hakuna kilichoingizwa.'));
      // Confirmed guests take on the list's name and number first, so that the rows sent
      // afterwards meet them under those. They are corrected one after another, and a failure ends
      // the import. Corrections made up to then remain.
      for (const { row, guest } of same) {
        // Takes the first number the row lists, and keeps the recorded one where the row lists
        // none, so a blank cell does not wipe a phone.
        const [phone = guest.phone] = listedPhones(row.phone);
        const corrected = await correctGuest(params, guest, { fullName: row.fullName, phone });
        if (!corrected.ok) return corrected;
      }
      // A doubtful match that was not confirmed is left out, as its row is not taken for that
      // guest. Confirmed ones are recognised by identity, so the dialog has to give back the very
      // objects it received.
      const listed = matches.filter((match) => match.isSure || same.includes(match));
      const [overpaid, changed] = [listed.filter(isLessThanRecorded), listed.filter(changesPledge)];
      // Both conditions are needed: the row's amount must be partly recorded already, and the
      // guest must have payments of their own since a list.
      const toppedUp = listed.filter((match) => isPartlyRecorded(match) && hasOwnSinceList(payments.data, match.guest));

      const send = async (portion: ImportRecord[], start: number) => {
        // The file names a group as people write it, so the name is turned into the event's key
        // where one is found. An unknown name is sent as typed. An empty phone becomes undefined
        // instead of an empty string.
        const read = portion.map(({ guestGroup, phone, ...guest }) => ({
          ...guest,
          phone: phone || undefined,
          guestGroup:
            typeof guestGroup === 'string' ? (groupKeyOf(event.settings, guestGroup) ?? guestGroup) : undefined,
        }));
        // The server counts what it was sent, below one row of headings.
        const inFile = (failure: ImportFailure) => ({ ...failure, row: rows[start + failure.row - 2] ?? failure.row });
        // In a portion that starts at index 100, a failure in row 2 is its first guest, at 100 + 2
        // - 2 = 100 among the row numbers. A number that points outside them is kept as the server
        // gave it.
        return mapResult(
          await eventData.call('POST /solvane/events/:eventId/guests/import', {
            params,
            body: signed({ rows: read as ImportRow[], locale: language.value }),
          }),
          (reply) => ({ ...reply, errors: reply.errors?.map(inFile) ?? [] }),
        );
      };
      // The remarks concern the whole file, so they are added once, after the portions. Kept
      // corrections are sought among all matches, unconfirmed ones included. A namesake's line is
      // found by identity, so it must be an object from the list itself. Unread and refused rows
      // are merged by row number: an unread row 4 goes between refused rows 3 and 9.
      return mapResult(await sendInPortions(guests, send, onProgress), (reply) => ({
        ...reply,
        overpaid,
        toppedUp,
        changed,
        kept: matches.filter(keepsCorrection),
        namesakes: namesakesAmong(list, listed).map((row) => ({ line: rows[list.indexOf(row)], row })),
        errors: [...failuresAmong(issues), ...reply.errors].toSorted((one, other) => one.row - other.row),
      }));
    },
    onDone: (result) => void openDialog(() => <ImportOutcome {...result} />),
  }),
);
