import { today } from '#contract/calendar-day.ts';
import { saveCsv } from '#core/files/csv.ts';
import { lang } from '#core/language.ts';
import { toast } from '#ui/toast.tsx';

const CONTROL_CELLS = '.cell-tick, .cell-actions';

function shownCells(row: HTMLTableRowElement): string[] {
  return [...row.cells]
    .filter((cell) => !cell.matches(CONTROL_CELLS))
    .map((cell) => cell.innerText.replaceAll(/\s+/g, ' ').trim());
}

/** Saves the first table of the section on screen, as it stands there. No button of the page does this. */
export async function exportCurrentTabCSV(): Promise<void> {
  const section = document.querySelector('[id^="tab-"]');
  if (!section) return;
  const rows = [...(section.querySelector('table')?.rows ?? [])].map(shownCells).filter((cells) => cells.length > 0);
  if (rows.length === 0) return toast(lang('No data to export.', 'Hakuna data ya kuhamisha.'), 'error');
  await saveCsv(`accounting-export-${today()}.csv`, rows, 'quoted');
}
