/*
 * Sends the requests of contract selling to the accounting service and gives their failures a
 * readable message. The four book resources hold lists and settings that screens share, while the
 * functions each make one request when called. Replies pass through worded, which leaves a success
 * alone and puts the text from errorText into a failure. Callers can therefore show the message
 * without knowing the refusal codes.
 */
import { INSTALMENT_REFUSALS, type InstalmentRefusal } from '#contract/accounting/instalment-refusals.ts';
import type { ServedReceipt } from '#contract/accounting/instalment-requests.ts';
import { DEFAULT_SETTINGS } from '#contract/accounting/instalment-rules.ts';
import type {
  ContractInput,
  InstalmentSettings,
  PaymentPlan,
  PlanInput,
  Quote,
  ReasonInput,
  ReceiptInput,
} from '#contract/accounting/instalment-sale.ts';
import { lang } from '#core/language.ts';
import { type Failure, failureText, mapResult, type Result } from '#core/requests/request.ts';
import { accountingData, booksResource } from '../accounting-api.ts';

/**
 * INSTALMENT_REFUSALS holds an English and Swahili pair under each code. The language is chosen at
 * the call, so call this while rendering or replying rather than storing its text in a constant.
 */
export function refusalText(code: InstalmentRefusal): string {
  const [english, swahili] = INSTALMENT_REFUSALS[code];
  return lang(english, swahili);
}

/**
 * Object.hasOwn rather than the in operator, so that a code such as 'toString' is not taken for a
 * known refusal through the prototype.
 */
const isKnown = (code: string): code is InstalmentRefusal => Object.hasOwn(INSTALMENT_REFUSALS, code);

/** A code is worded by what stands before its colon, and a failed reminder by its reason. */
function errorText(failure: Failure): string {
  const code = failure.data.error ?? 'failed';
  // The reminder prefix has to go before the split, or the key would be 'reminder_not_sent' and
  // the reason would be lost. For example 'reminder_not_sent:no_phone:x' gives 'no_phone', and
  // 'some_code:3' gives 'some_code'.
  const [key = ''] = code.replace(/^reminder_not_sent:/, '').split(':');
  if (isKnown(key)) return refusalText(key);
  // The fallback is built from the whole code, with what follows the colon, so a code without
  // wording still tells something: 'some_code:3' reads as 'some code:3' after the opening words.
  const fallback = lang('Could not complete: ', 'Imeshindikana: ') + code.replaceAll('_', ' ');
  return failureText(failure, { fallback, order: ['message'] });
}

/**
 * Takes the settled result, so the request must be awaited first. A failure is copied instead of
 * changed, and its data keeps the other fields; a message that came with the reply is replaced,
 * after errorText has had the chance to use it.
 */
function worded<Data>(result: Result<Data>): Result<Data> {
  return result.ok ? result : { ...result, data: { ...result.data, message: errorText(result) } };
}

export const dashboard = booksResource(async () =>
  worded(await accountingData.call('GET /accounting/contract-sales/dashboard')),
);

export const contracts = booksResource(async () =>
  worded(await accountingData.rows('GET /accounting/contract-sales/contracts', 'contracts?')),
);

export const plans = booksResource(async () =>
  worded(await accountingData.rows('GET /accounting/contract-sales/plans', 'plans?')),
);

export const settings = booksResource(async () => {
  const result = worded(await accountingData.call('GET /accounting/contract-sales/settings'));
  // Later spreads win: a stored setting beats the default in the reply, which beats the built-in
  // one. A setting missing from the reply thus still has a value, but one sent as null would
  // replace the default.
  return mapResult(result, (reply): InstalmentSettings => ({
    ...DEFAULT_SETTINGS,
    ...reply.defaults,
    ...reply.settings,
  }));
});

export async function fetchReceipts(query: { from: string; to: string }) {
  return worded(await accountingData.rows('GET /accounting/contract-sales/payments', 'payments?', { query }));
}

export async function fetchContract(contractId: string) {
  const params = { contractId };
  return worded(await accountingData.call('GET /accounting/contract-sales/contracts/:contractId', { params }));
}

/** A quote changes nothing, so the lists are not read again. */
export async function fetchQuote(body: ContractInput): Promise<Result<Quote>> {
  const result = worded(await accountingData.call('POST /accounting/contract-sales/quote', { body }));
  return mapResult(result, ({ quote }) => quote);
}

export async function createContract(body: ContractInput) {
  return worded(await accountingData.call('POST /accounting/contract-sales/contracts', { body }));
}

export async function postReceipt(contractId: string, body: ReceiptInput) {
  const input = { params: { contractId }, body };
  return worded(await accountingData.call('POST /accounting/contract-sales/contracts/:contractId/payments', input));
}

/**
 * Takes the whole receipt and sends its paymentId alone, with the reason as the body.
 */
export async function postReversal({ paymentId }: ServedReceipt, reason: string) {
  const input = { params: { paymentId }, body: { reason }, updates: true };
  return worded(await accountingData.call('POST /accounting/contract-sales/payments/:paymentId/reverse', input));
}

export async function remind(contractId: string) {
  const params = { contractId };
  return worded(
    await accountingData.call('POST /accounting/contract-sales/contracts/:contractId/remind', { params, sends: true }),
  );
}

export async function postToBooks(contractId: string) {
  const params = { contractId };
  return worded(await accountingData.call('POST /accounting/contract-sales/contracts/:contractId/sync', { params }));
}

export async function callOff(contractId: string, how: 'cancel' | 'return', body: ReasonInput) {
  // The const assertion keeps the address a union of the two literal routes instead of a plain
  // string, so the call can be type-checked against both.
  const address = `POST /accounting/contract-sales/contracts/:contractId/${how}` as const;
  return worded(await accountingData.call(address, { params: { contractId }, body }));
}

export async function savePlan(stored: PaymentPlan | undefined, body: PlanInput) {
  // A stored plan is replaced by PUT under its own planId, and without one a new plan is made by
  // POST. Both branches start the request at once, and the single await below words whichever was
  // sent.
  const saved = stored
    ? accountingData.call('PUT /accounting/contract-sales/plans/:planId', { params: stored, body })
    : accountingData.call('POST /accounting/contract-sales/plans', { body });
  return worded(await saved);
}

export async function deletePlan(params: PaymentPlan) {
  return worded(await accountingData.call('DELETE /accounting/contract-sales/plans/:planId', { params, bare: true }));
}

export async function saveSettings(values: InstalmentSettings) {
  const body = { settings: values };
  return worded(await accountingData.call('PUT /accounting/contract-sales/settings', { body }));
}
