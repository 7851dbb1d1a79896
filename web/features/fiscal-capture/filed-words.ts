import { lang } from '#core/language.ts';

/** To be said before an invoice is changed that the tax authority knows. */
export const filedWords = (sum: string, referenceNumber: string) =>
  lang(
    `TRA has a receipt of ${sum} for ${referenceNumber}. It stays as it was filed, whatever you change here.`,
    `TRA ina risiti ya ${sum} ya ${referenceNumber}. Itabaki kama ilivyowasilishwa, hata ukibadilisha hapa.`,
  );
