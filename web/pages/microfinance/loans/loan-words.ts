/*
 * Holds the English and Swahili wording that loan screens share, with the tones for arrears
 * buckets. Users call an entry to get its text.
 */
import { formatNumber } from '#core/money.ts';
import { word } from '#ui/common-words.ts';
import { vocabulary } from '#ui/vocabulary.ts';

/** What the screens about a loan's money share. */
export const LOAN_WORDS = {
  loan: word('Loan', 'Mkopo'),
  number: word('Number', 'Namba'),
  client: word('Client', 'Mteja'),
  principal: word('Principal', 'Mtaji'),
  interest: word('Interest', 'Riba'),
  fees: word('Fees', 'Ada'),
  penalty: word('Penalty', 'Faini'),
  dueDate: word('Due date', 'Tarehe ya kulipa'),
  outstanding: word('Outstanding', 'Iliyobaki'),
  installments: word('Installments', 'Awamu'),
  channel: word('Channel', 'Njia'),
  recordPayment: word('Record payment', 'Rekodi malipo'),
};

/**
 * Expects a value already in percent, not a fraction: 12.5 gives "12.5%".
 */
export const percent = (value: number) => `${formatNumber(value, 1)}%`;

/**
 * The keys have to match the codes in a loan's parBucket, which the loan list looks up here. The
 * third entry is the badge's tone.
 */
export const parBuckets = vocabulary({
  current: ['Current', 'Kwa wakati', 'success'],
  par1_30: ['1–30 days', 'Siku 1–30', 'warning'],
  par31_90: ['31–90 days', 'Siku 31–90', 'danger'],
  par91_180: ['91–180 days', 'Siku 91–180', 'danger'],
  par181_360: ['181–360 days', 'Siku 181–360', 'danger'],
  parOver360: ['Over 360 days', 'Zaidi ya siku 360', 'danger'],
});
