import { IMPORT_HEADERS } from '#contract/solvane/import-sample.ts';
import type { SheetCell } from '#core/files/workbook.ts';
import { lang } from '#core/language.ts';
import { saysNothing } from '#widgets/data-import/cell-values.ts';
import type { ImportColumn } from '#widgets/data-import/import-spec.ts';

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
  if (saysNothing(text)) return undefined;
  const figure = withDecimalPoint(text.replace(/tshs?\.?|tzs|\/[=-]|\s/gi, ''));
  return /^\d+(\.\d+)?$/.test(figure) ? Number(figure) : text || undefined;
}

const HEADINGS = {
  fullName: 'names fullname guest guestname guestnames majina jinakamili jinalamwalikwa jinalamgeni mwalikwa mgeni',
  phone: 'phonenumber phoneno telephone tel telno mobile mobileno nambayasimu nasimu',
  pledgeAmountTzs: 'pledge pledged amountpledged promise promised kiasichaahadi ameahidi',
  amountPaidTzs:
    'paid amountpaid totalpaid paidsofar received amountreceived malipo amelipa kalipa alicholipa kiasialicholipa imelipwa ' +
    'kilicholipwa',
  guestGroup: 'guestgroup kikundi',
  notes: 'note remarks comment maelezoyaziada',
};

/** Labelled as in the sample. An empty cell is left out, and so changes nothing about a guest who is listed already. */
export function guestColumns(): ImportColumn[] {
  const more: Partial<Record<keyof typeof HEADINGS, Partial<ImportColumn>>> = {
    fullName: { required: true },
    phone: { type: 'phone' },
    pledgeAmountTzs: { type: 'money', read: amountOf },
    amountPaidTzs: {
      type: 'money',
      read: amountOf,
      hint: lang('All that was paid so far.', 'Yote yaliyolipwa hadi sasa.'),
    },
  };
  return Object.entries(HEADINGS).map(([key, headings], place) => ({
    key,
    label: IMPORT_HEADERS.en[place] ?? key,
    labelSw: IMPORT_HEADERS.sw[place],
    aliases: headings.split(' '),
    ...more[key as keyof typeof HEADINGS],
  }));
}
