const FIGURE = /^([a-z]{3} )?-?[\d,.]+( ?[a-z%]{1,6})?$/i;

/** Whether a column's texts are all figures, as 12, "3,400 kg" or "TSh 814,000". It then stands to the right. */
export function isFigureColumn(texts: readonly string[]): boolean {
  const filled = texts.filter((text) => text && text !== '—');
  return filled.length > 0 && filled.every((text) => FIGURE.test(text));
}
