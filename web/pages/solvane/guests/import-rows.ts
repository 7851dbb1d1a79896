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

/** Reads "TSh 100,000/=". What is no amount stays as typed, for the server to report with its row. */
function amountOf(text: string | undefined): number | string | undefined {
  if (text === undefined) return undefined;
  const figure = text.replace(/tsh|tzs|\/[=-]|[\s,]/gi, '');
  return /^\d+(\.\d+)?$/.test(figure) ? Number(figure) : text;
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
      pledgeAmountTzs: amountOf(cell('pledgeAmountTzs')),
      amountPaidTzs: amountOf(cell('amountPaidTzs')),
      guestGroup: cell('guestGroup'),
      notes: cell('notes'),
    };
  });
}
