/** Phones write an apostrophe in their own way. */
export const APOSTROPHES = /['’‘ʼ`]/g;

/** What is compared of a typed name: "Asha  NG’OMBE" and "Asha Ng'ombe" are one person. */
export function nameKey(name?: string | null): string {
  return (name ?? '').trim().toLowerCase().replaceAll(/\s+/g, ' ').replaceAll(APOSTROPHES, "'");
}

export const isSameName = (one?: string | null, other?: string | null) => nameKey(one) === nameKey(other);
