export type Language = 'en' | 'sw';

/** A text for readers of either language. */
export type Words = readonly [english: string, swahili: string];

export function capitalise(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1);
}

/** `partially_paid` gives "Partially paid". */
export function inWords(code: string): string {
  return capitalise(code.replaceAll('_', ' '));
}

/** English only: "1 item", "3 items". */
export function counted(count: number, one: string, many = `${one}s`): string {
  return `${count} ${count === 1 ? one : many}`;
}

/** Of an empty field. The Swahili has no verb that would have to agree with the field's name. */
export const isRequired = ([english, swahili]: Words): Words => [`${english} is required.`, `Jaza “${swahili}”.`];

/** For Swahili nouns like "rekodi" and "anwani": "Rekodi 1 imerejeshwa", "Rekodi 3 zimerejeshwa". */
export const haveBeen = (count: number, verb: string): string => (count === 1 ? 'ime' : 'zime') + verb;
