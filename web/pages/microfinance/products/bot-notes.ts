/*
 * Works out, from four values of a loan product, which reminder belongs under which field. The
 * product form calls `botNotes` while drawing its prices and shows the results as hints.
 */
import { lang } from '#core/language.ts';
import type { ProductValues } from './product-values.ts';

type Noted = Pick<ProductValues, 'interestMethod' | 'processingFeeType' | 'feeCollectionMethod' | 'penaltyType'>;

/**
 * Tests `applies` for truth, so an empty type, which stands for "None", gives no note.
 */
const note = (applies: unknown, english: string, swahili: string) =>
  applies ? `BOT: ${lang(english, swahili)}` : undefined;

/** Reminders of the Bank of Tanzania's rules, for the fields whose value they bear on. They block nothing. */
export function botNotes(values: Noted): Record<keyof Noted, string | undefined> {
  // A flat fee collected upfront gives two notes, one for its type and one for its collection.
  // With no fee type both vanish, even if the collection still says upfront.
  return {
    interestMethod: note(
      values.interestMethod === 'flat_rate',
      'tell the borrower the effective yearly rate, which is above a flat one.',
      'mweleze mkopaji riba halisi ya mwaka, ambayo ni kubwa kuliko riba sawa.',
    ),
    processingFeeType: note(
      values.processingFeeType,
      'every fee must stand in the loan agreement.',
      'kila ada lazima iandikwe kwenye mkataba wa mkopo.',
    ),
    feeCollectionMethod: note(
      values.processingFeeType && values.feeCollectionMethod === 'upfront',
      'state the sum that the borrower really receives.',
      'taja kiasi halisi anachopokea mkopaji.',
    ),
    penaltyType: note(
      values.penaltyType,
      'disclose a penalty before the agreement is signed.',
      'eleza faini kabla mkataba haujasainiwa.',
    ),
  };
}
