const CONTROL_CELLS = '.cell-tick, .cell-actions';

function shownCells(row: HTMLTableRowElement): string[] {
  return [...row.cells]
    .filter((cell) => !cell.matches(CONTROL_CELLS))
    .map((cell) => cell.innerText.replaceAll(/\s+/g, ' ').trim());
}

/** The first table under an element as it stands on screen, header included. Only for page functions that are given an element. */
export function shownRows(root: Element): string[][] {
  return [...(root.querySelector('table')?.rows ?? [])].map(shownCells).filter((cells) => cells.length > 0);
}
