/*
 * Turns the numbers of plants and formula steps into short display text. Zero is treated like a
 * missing value throughout.
 */
import type { Plant, Practice } from '#contract/farming/manage/farm-records.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { practiceText } from '../practice-text.ts';

const perAcre = () => lang('/acre', '/ekari');

export function seasonText({ seasonDays }: Plant): string {
  return lang(`${seasonDays || '?'} days`, `siku ${seasonDays || '?'}`);
}

/**
 * A plant with neither yield nor unit reads "? kg/acre" in English.
 */
export function yieldText({ yieldPerAcre, unit }: Plant): string {
  return `${yieldPerAcre ? formatQuantity(yieldPerAcre) : '?'} ${unit || 'kg'}${perAcre()}`;
}

/**
 * Gives empty text for an unpriced plant, where the season and yield show a question mark.
 */
export function priceText({ pricePerUnit, unit }: Plant): string {
  return pricePerUnit ? `${formatMoney(pricePerUnit)}/${unit || 'kg'}` : '';
}

/** "DAP · 50 kg/acre × TSh 1,500 · 1 labour days/acre" */
export function stepText({ input, qtyPerAcre, unitQty = '', costPerUnit, labourDaysPerAcre: days }: Practice): string {
  // Unset parts are filtered out before joining, so a step with only a cost shows no stray "×".
  const uses = [
    qtyPerAcre && `${formatQuantity(qtyPerAcre)} ${unitQty}${perAcre()}`,
    costPerUnit && formatMoney(costPerUnit),
  ];
  return dotted(
    practiceText(input),
    uses.filter(Boolean).join(' × '),
    days && lang(`${counted(days, 'labour day')}/acre`, `siku ${days} za kazi/ekari`),
  );
}
