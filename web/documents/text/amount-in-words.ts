/**
 * Writes an amount in English words for a payslip, breaking it down from billions to units. The
 * leading space makes the first entry an empty string, so each word sits at its own number and
 * zero adds nothing.
 */
const BELOW_TWENTY = (
  ' One Two Three Four Five Six Seven Eight Nine Ten ' +
  'Eleven Twelve Thirteen Fourteen Fifteen Sixteen Seventeen Eighteen Nineteen'
).split(' ');
const TENS = ['', '', 'Twenty', 'Thirty', 'Forty', 'Fifty', 'Sixty', 'Seventy', 'Eighty', 'Ninety'];
/**
 * Must run from large to small, since the first size that fits is taken.
 */
const SCALES = [
  [1e9, 'Billion'],
  [1e6, 'Million'],
  [1e3, 'Thousand'],
  [100, 'Hundred'],
] as const;

/**
 * Expects a whole number from zero up. 1,250 splits into 1 Thousand and 250, then 2 Hundred and
 * 50: One Thousand Two Hundred Fifty.
 */
function numberInWords(whole: number): string {
  const scale = SCALES.find(([size]) => whole >= size);
  if (scale) {
    const [size, name] = scale;
    return `${numberInWords(Math.floor(whole / size))} ${name} ${numberInWords(whole % size)}`.trim();
  }
  // 42 becomes Forty-Two; for 40 the empty unit is filtered out, so no hyphen trails.
  return BELOW_TWENTY[whole] ?? [TENS[Math.floor(whole / 10)], BELOW_TWENTY[whole % 10]].filter(Boolean).join('-');
}

/** Shillings are rounded as their printed figure is, so that words and figure always agree. */
export function payslipAmountInWords(amount: number, currencyCode = ''): string {
  const currency = currencyCode.trim().toUpperCase() || 'TZS';
  const magnitude = Number.isFinite(amount) ? Math.abs(amount) : 0;
  // 1,999.5 shillings read as Two Thousand, while 12.75 in another currency reads as Twelve.
  const whole = currency === 'TZS' ? Math.round(magnitude) : Math.floor(magnitude);
  return `${numberInWords(whole) || 'Zero'} ${currency === 'TZS' ? 'Tanzanian Shillings' : currency} Only`;
}
