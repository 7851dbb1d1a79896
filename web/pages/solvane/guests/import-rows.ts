import type { ImportRow } from '#contract/solvane/guest.ts';
import type { SheetCell } from '#core/files/workbook.ts';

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

/** Nothing when the first row names no column of names. An empty cell is left out, and so changes nothing. */
export function importRowsOf([headings = [], ...rows]: SheetCell[][]): ImportRow[] | undefined {
  const columnOf = (field: keyof typeof HEADINGS) =>
    headings.findIndex((heading) => HEADINGS[field].test(String(heading)));
  if (columnOf('fullName') < 0) return undefined;
  return rows.map((row) => {
    const cell = (field: keyof typeof HEADINGS) => String(row[columnOf(field)] ?? '').trim() || undefined;
    return {
      fullName: cell('fullName') ?? '',
      phone: cell('phone'),
      pledgeAmountTzs: amountOf(row[columnOf('pledgeAmountTzs')]),
      amountPaidTzs: amountOf(row[columnOf('amountPaidTzs')]),
      guestGroup: cell('guestGroup'),
      notes: cell('notes'),
    };
  });
}
