import type { ImportOutcome, ImportRowError } from '#contract/inventory/item.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import type { RowProblem } from './rows-to-items.ts';

const MOST_GROUPS = 8;
const MOST_ROW_NUMBERS = 5;

function problemText(error: string): string {
  if (error === 'warehouse_branch_mismatch') {
    return lang(
      'saved without stock — the Location is in a different branch from the one on the row',
      'imehifadhiwa bila stoki — eneo liko katika tawi tofauti na la mstari',
    );
  }
  if (error === 'opening_quantity_negative') {
    return lang(
      'saved without stock — the opening stock is below zero',
      'imehifadhiwa bila stoki — stoki ya kuanzia iko chini ya sifuri',
    );
  }
  return error.replace(/^Row \d+(?: \(?".*?"\)?)?: /, '') || lang('unknown error', 'hitilafu isiyojulikana');
}

export function serverProblem({ row, index, error }: ImportRowError): RowProblem {
  return { row: row ?? (index ?? 0) + 2, problem: problemText(error) };
}

function groupLine(problem: string, rows: number[]): string {
  if (rows.length === 1) return `${lang('Row', 'Mstari')} ${rows[0]}: ${problem}`;
  const numbers = rows.slice(0, MOST_ROW_NUMBERS).join(', ') + (rows.length > MOST_ROW_NUMBERS ? ', …' : '');
  return `${lang(counted(rows.length, 'row'), `Mistari ${rows.length}`)} (${numbers}): ${problem}`;
}

/** Rows that fail alike read as one line, however many they are. */
export function problemLines(problems: readonly RowProblem[]): string[] {
  const groups = [...Map.groupBy(problems, ({ problem }) => problem)];
  const lines = groups.slice(0, MOST_GROUPS).map(([problem, members]) =>
    groupLine(
      problem,
      members.map(({ row }) => row),
    ),
  );
  const others = groups.length - MOST_GROUPS;
  return others > 0
    ? [...lines, lang(`…and ${counted(others, 'other problem')}`, `…na matatizo mengine ${others}`)]
    : lines;
}

/** How many items an import has made or changed. */
export const changedBy = ({ imported = 0, stockedExisting = 0, pricedExisting = 0 }: Partial<ImportOutcome>) =>
  imported + stockedExisting + pricedExisting;

/** Counts the rows that were never sent too. */
export function outcomeText(outcome: ImportOutcome, unread = 0): string {
  const { imported, stockedExisting, pricedExisting = 0, failed } = outcome;
  const problems = failed + unread;
  const ending = (count: number) => (count > 1 ? 's' : '');
  const parts = [
    imported > 0 && lang(`${imported} new product${ending(imported)}`, `Bidhaa mpya ${imported}`),
    stockedExisting > 0 &&
      lang(
        `${stockedExisting} existing product${ending(stockedExisting)} given opening stock`,
        `Bidhaa ${stockedExisting} zilizopo zimepewa stoki ya kuanzia`,
      ),
    pricedExisting > 0 &&
      lang(
        `${pricedExisting} existing product${ending(pricedExisting)} given a price`,
        `Bidhaa ${pricedExisting} zilizopo zimepewa bei`,
      ),
    problems > 0 && lang(`${problems} row${ending(problems)} with problems`, `Mistari ${problems} yenye matatizo`),
  ];
  const nothing = changedBy(outcome) === 0 && lang('Nothing imported', 'Hakuna kilichoingizwa');
  return [nothing, ...parts].filter(Boolean).join(' • ');
}
