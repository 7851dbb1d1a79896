/*
 * Writes the members of a group to a spreadsheet for download. exportRows builds a plain text
 * table with a header row, columnWidths measures it, and exportMembers saves it as a workbook or,
 * failing that, as CSV from the same rows.
 */
import { today } from '#contract/calendar-day.ts';
import type { Contact } from '#contract/crm/contact.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { counted, haveBeen } from '#contract/wording.ts';
import { saveCsv } from '#core/files/csv.ts';
import { saveWorkbook } from '#core/files/workbook.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { CRM_WORDS } from '../crm-words.ts';
import { sources } from '../records.ts';

function exportRows(groupName: string, members: readonly Contact[]): string[][] {
  const headers = [
    WORDS.name(),
    WORDS.phone(),
    lang('Phone (international)', 'Simu (kimataifa)'),
    WORDS.email(),
    CRM_WORDS.company(),
    lang('Job title', 'Cheo'),
    CRM_WORDS.source(),
    lang('Tags', 'Lebo'),
    lang('Group', 'Kundi'),
  ];
  // The order of the cells must match the headers above, since position alone links them. The
  // first phone column uses the local form: 255712345678 becomes 0712345678, while a number
  // without exactly nine digits after 255 stays as it is. Missing values become empty text, so
  // later cells do not shift.
  const cellsOf = ({ fullName, phoneNumber, emailAddress, companyName, jobTitle, source, tags }: Contact) =>
    [
      fullName,
      phoneNumber?.replace(/^255(?=\d{9}$)/, '0'),
      normalizePhone(phoneNumber),
      emailAddress,
      companyName,
      jobTitle,
      sources.label(source),
      tags?.join(', '),
      groupName,
    ].map((cell) => cell ?? '');
  return [headers, ...members.map(cellsOf)];
}

function columnWidths(rows: string[][]): number[] {
  const longest = (column: number) => rows.reduce((most, row) => Math.max(most, row[column]?.length ?? 0), 12);
  // Widths run from 14 to 40: a longest cell of 5 counts as 12 and gives 14, one of 20 gives 22,
  // and one of 50 is cut to 40.
  return (rows[0] ?? []).map((_header, column) => Math.min(longest(column) + 2, 40));
}

/** A workbook, or a CSV file when the workbook cannot be made. */
export async function exportMembers(groupName: string, members: readonly Contact[]): Promise<void> {
  if (members.length === 0)
    return toast(lang('This group has no contacts to export', 'Kundi hili halina anwani za kuhamisha'), 'error');
  const name = groupName || 'Group';
  const rows = exportRows(name, members);
  // Each run of characters other than letters and digits becomes one underscore, so "VIP / Dar"
  // turns into "VIP_Dar". Letters of any script are kept.
  const stem = `Vexla_CRM_${name.replaceAll(/[^\p{L}\p{N}]+/gu, '_')}_${today()}`;
  // If the CSV cannot be saved either, the error leaves the function and the success message below
  // is not shown.
  await saveWorkbook(`${stem}.xlsx`, [{ name, rows, columnWidths: columnWidths(rows), autoFilter: true }]).catch(() =>
    saveCsv(`${stem}.csv`, rows),
  );
  toast(
    lang(
      `${counted(members.length, 'contact')} exported`,
      `Anwani ${members.length} ${haveBeen(members.length, 'pakuliwa')}`,
    ),
  );
}
