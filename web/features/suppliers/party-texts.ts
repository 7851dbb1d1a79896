import type { Resource } from '#core/requests/resource.ts';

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

/**
 * For the form of a stored customer or supplier, which opens at once on the listed copy while their book is read again.
 * Saving sends every field, so a field that was left alone is sent as a colleague has written it since.
 */
export function keepNewerTexts<Party extends object, Texts extends object>(
  book: Pick<Resource<Party[]>, 'reload'>,
  listed: Party | undefined,
  id: keyof Party,
  textsOf: (party: Party) => Texts,
): (typed: Texts) => Promise<Texts> {
  if (!listed) return async (typed) => typed;
  const opened = textsOf(listed);
  const read = book.reload({ quietly: true });
  return async (typed) => {
    const parties = await read;
    const current = parties.ok && parties.data.find((party) => party[id] === listed[id]);
    if (!current) return typed;
    const texts = textsOf(current);
    for (const name in typed) if (typed[name] !== opened[name]) texts[name] = typed[name];
    return texts;
  };
}
