import { today } from '#contract/calendar-day.ts';
import { saveCsv } from '#core/files/csv.ts';
import { lang } from '#core/language.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { shownRows } from '#ui/table/shown-rows.ts';

/** Saves the first table of the section on screen, as it stands there. No button of the page does this. */
export async function exportCurrentTabCSV(): Promise<void> {
  const section = document.querySelector('[id^="tab-"]');
  if (!section) return;
  const rows = shownRows(section);
  if (rows.length === 0) return toast(lang('No data to export.', 'Hakuna data ya kuhamisha.'), 'error');
  await saveCsv(`accounting-export-${today()}.csv`, rows, 'quoted');
}
