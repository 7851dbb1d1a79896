import type { ImportFailure, ImportRow } from '#contract/solvane/guest.ts';
import { belowHeadings } from '#core/files/find-headings.ts';
import type { SheetCell, TableRow } from '#core/files/workbook.ts';
import { lang } from '#core/language.ts';
import { toPhone } from '#widgets/data-import/cell-values.ts';

const HEADINGS = {
  fullName: /name|jina/i,
  phone: /phone|simu|mobile/i,
  pledgeAmountTzs: /pledge|ahadi/i,
  amountPaidTzs: /paid|lipwa|lipa/i,
  guestGroup: /group|kundi/i,
  notes: /note|maelezo/i,
};

/** Before exactly three digits a point separates thousands as a comma does: 100.000 shillings are a hundred thousand. */
function withDecimalPoint(figure: string): string {
  const isPointGrouped = /^[1-9]\d{0,2}(\.\d{3})+(,\d+)?$/.test(figure);
  return isPointGrouped
    ? figure.replaceAll('.', '').replace(',', '.')
    : figure.replace(/,(\d\d?)$/, '.$1').replaceAll(',', '');
}

/** Reads "TSh 100,000/=". What is no amount stays as typed, for the server to report with its row. */
function amountOf(cell: SheetCell | undefined): number | string | undefined {
  if (typeof cell === 'number') return cell;
  const text = String(cell ?? '').trim();
  const figure = withDecimalPoint(text.replace(/tshs?\.?|tzs|\/[=-]|\s/gi, ''));
  return /^\d+(\.\d+)?$/.test(figure) ? Number(figure) : text || undefined;
}

export interface ReadGuests {
  guests: { row: number; guest: ImportRow }[];
  errors: ImportFailure[];
}

/** Our own headings, and those that people write for a list of names. */
const NAME_HEADING = /^\s*((full|guest)\s*)?names?\s*$|^\s*(majina|jina)(\s+(kamili|la mwalikwa|la mgeni))?\s*$/i;

/**
 * Nothing when no row names a column of names. An empty cell is left out, and so changes nothing; a phone number that
 * the spreadsheet has spoiled is reported, since it would become somebody else's.
 */
export function importRowsOf(table: readonly TableRow[]): ReadGuests | undefined {
  const headed =
    belowHeadings(table, (cells) => cells.some((cell) => NAME_HEADING.test(cell))) ??
    belowHeadings(table, (cells) => cells.some((cell) => HEADINGS.fullName.test(cell)));
  if (!headed) return undefined;
  const columnOf = (field: keyof typeof HEADINGS) =>
    headed.headings.findIndex((heading) => HEADINGS[field].test(String(heading)));
  const read: ReadGuests = { guests: [], errors: [] };
  for (const { row, cells } of headed.rows) {
    const cell = (field: keyof typeof HEADINGS) => String(cells[columnOf(field)] ?? '').trim() || undefined;
    const typedPhone = cell('phone');
    const phone = typedPhone && toPhone(typedPhone);
    const guest = {
      fullName: cell('fullName') ?? '',
      phone: phone || undefined,
      pledgeAmountTzs: amountOf(cells[columnOf('pledgeAmountTzs')]),
      amountPaidTzs: amountOf(cells[columnOf('amountPaidTzs')]),
      guestGroup: cell('guestGroup'),
      notes: cell('notes'),
    };
    if (typedPhone && phone === undefined) {
      const message = lang('The phone number cannot be read.', 'Namba ya simu haisomeki.');
      read.errors.push({ row, message, raw: { ...guest, phone: typedPhone } });
    } else read.guests.push({ row, guest });
  }
  return read;
}
