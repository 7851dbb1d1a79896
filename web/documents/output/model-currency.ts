/*
 * Takes the first non-blank of the model's code, its currency, its "Currency" row and the code
 * that opens the total, so "USD 12" alone gives USD.
 */
import type { DocumentData } from '#contract/documents/document-data.ts';
import { currencyCode } from '#contract/money.ts';

export function normalizeModelCurrencyCode(model: DocumentData): string {
  const metaRow = model.metaRows?.find((row) => row.label.trim().toLowerCase() === 'currency');
  const inTotal = /^[A-Z]{3}\b/.exec(model.totalText ?? '')?.[0];
  return currencyCode([model.currencyCode, model.currency, metaRow?.value, inTotal].find((code) => code?.trim()));
}
