/** Trimmed, with plain line feeds. An emptied text is sent empty, which is what clears its field. */
export function tidyTexts<Texts extends object>(texts: Texts): Texts;
export function tidyTexts(texts: object): object {
  const tidy = (text: unknown) => String(text).replaceAll(/\r\n?/g, '\n').trim();
  return Object.fromEntries(Object.entries(texts).map(([name, text]) => [name, tidy(text)]));
}

/** A new customer or supplier is sent without the fields that were left empty. */
export function givenTexts<Texts extends object>(texts: Texts): Partial<Texts>;
export function givenTexts(texts: object): object {
  return Object.fromEntries(Object.entries(tidyTexts(texts)).filter(([, text]) => text));
}
