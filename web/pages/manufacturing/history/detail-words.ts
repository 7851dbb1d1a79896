import {
  type Details,
  isServerKey,
  type ManufacturingAction,
  plainNumber,
  plainText,
} from '#contract/manufacturing/action.ts';
import { DEDUCTED_KEY } from '#contract/manufacturing/coffee/growers.ts';
import { detailNames } from '#contract/manufacturing/detail-names.ts';
import { twinsOf } from '#contract/manufacturing/trade-lines.ts';
import { capitalise } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { processName } from '#features/crushing/process-name.ts';
import { currencyOf } from '#features/manufacturing-records/record-money.ts';
import type { Option } from '#ui/form/options/options.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { recoveryBases, saleChannels, settlementTypes, supplierClasses, testResults } from '../coffee/frame/terms.ts';
import { fuelEntries, passTypes, runStages } from '../crushing/frame/terms.ts';
import { faultOutcomes, orderStatuses, qualityResults } from '../factory/orders/order-terms.ts';
import { paymentMethods } from '../forms/payment-methods.ts';
import { costName } from '../forms/usual-costs.ts';
import { severities } from '../maintenance/tickets.ts';

/** A detail's key in the reader's language. */
export const detailLabel = (key: string) => lang(...detailNames(key));

export interface NamedDetail {
  key: string;
  /** Other keys that hold the same value. */
  twins: string[];
  label: string;
  value: unknown;
}

/** Holds a key that tells a reader nothing. The place or the movement is named beside it. */
const NAMELESS_KEY = /(Movement|[Ll]ocation) ID$/;

/** Most amounts are in the record's own currency, whatever their key says. Advances are always kept in shillings. */
function labelOf(key: string, details: Details): string {
  const label = detailLabel(key);
  return key === DEDUCTED_KEY ? label : label.replace('(TZS)', `(${currencyOf(details)})`);
}

/** Each value once, in the order in which they were stored, without the server's own. */
export function namedDetails({ actionType, details }: Pick<ManufacturingAction, 'actionType' | 'details'>) {
  return Object.entries(details).flatMap(([key, value]): NamedDetail[] => {
    const [first, ...twins] = twinsOf(actionType, key).filter((twin) => twin in details);
    if (isServerKey(key) || NAMELESS_KEY.test(key) || key !== first) return [];
    return [{ key, twins, label: twins[0] ? lang(twins[0], key) : labelOf(key, details), value }];
  });
}

/** Their digits name something and count nothing, so a leading zero matters. */
const NAMING_KEY = /\b(phone|simu|mobile|ref|reference|no|number|id|tin|code|ticket|account|batch|licence)\b/i;

/** A year has four digits and no comma. */
const LEAST_GROUPED = 10_000;

export const isFigure = (key: string, value: unknown) =>
  /^-?(0|[1-9]\d*)(\.\d+)?$/.test(plainText(value)) && !NAMING_KEY.test(key);

const clearances = vocabulary({
  paid: ['Paid', 'Imelipwa'],
  credit_listed: ['The credit list', 'Orodha ya mkopo'],
  credit_terms: ['Terms of payment', 'Muda wa kulipa'],
});

/** The words of the details that hold a choice. */
const CHOICES = new Map<string, { label: (value: string) => string; options?: () => Option[] }>(
  Object.entries({
    'Cost type': { label: costName },
    'Expense type': { label: costName },
    Change: vocabulary({ Edit: ['Edit', 'Marekebisho'], Cancel: ['Cancel', 'Kufuta'] }),
    Channel: saleChannels,
    'Dispatch cleared by': { label: (value: string) => clearances.label(value) },
    'Entry type': fuelEntries,
    Outcome: faultOutcomes,
    'Pass type': passTypes,
    'New status': { label: (value: string) => orderStatuses.label(value.replace(' ', '_')) },
    'Njia ya kulipa': paymentMethods,
    'Crop type': { label: capitalise },
    'Payment method': paymentMethods,
    'Recovery basis': recoveryBases,
    Process: { label: processName },
    Result: { label: (value: string) => (value === 'fail' ? testResults : qualityResults).label(value) },
    'Settlement type': settlementTypes,
    'Supplier class': { label: (value: string) => capitalise(supplierClasses.label(value)) },
    Severity: severities,
    Stage: runStages,
  }),
);

/** What a detail may hold instead, or nothing for one that is free text. */
export function choicesFor(key: string, stored: unknown): Option[] | undefined {
  const options = CHOICES.get(key)?.options?.();
  return options?.some(({ value }) => value === stored) ? options : undefined;
}

/** A figure, a day or a choice as people write it, any other text as it is. */
export function shownText(key: string, value: unknown): string {
  const text = plainText(value);
  const choice = text && CHOICES.get(key)?.label(text);
  if (choice) return choice;
  const figure = isFigure(key, value) ? (plainNumber(value) ?? 0) : 0;
  if (Math.abs(figure) >= LEAST_GROUPED) return formatQuantity(figure);
  return /^\d{4}-\d\d-\d\d$/.test(text) ? formatCalendarDate(text) : text;
}
