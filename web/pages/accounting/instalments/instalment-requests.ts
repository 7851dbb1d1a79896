import { INSTALMENT_REFUSALS, type InstalmentRefusal } from '#contract/accounting/instalment-refusals.ts';
import type {
  ContractDetail,
  ContractInput,
  ContractPayment,
  InstalmentContract,
  InstalmentDashboard,
  InstalmentSettings,
  PaymentPlan,
  PlanInput,
  Quote,
  ReasonInput,
  ReceiptInput,
} from '#contract/accounting/instalment-sale.ts';
import { lang } from '#core/language.ts';
import { api, type Failure, failureText, mapResult, type Method, type Query, type Result } from '#core/request.ts';
import { tenantId } from '#core/session/session-store.ts';
import { accountingApi, booksResource } from '../accounting-api.ts';

const SALES = '/accounting/contract-sales';

export function refusalText(code: InstalmentRefusal): string {
  const [english, swahili] = INSTALMENT_REFUSALS[code];
  return lang(english, swahili);
}

const isKnown = (code: string): code is InstalmentRefusal => Object.hasOwn(INSTALMENT_REFUSALS, code);

/** A code is worded by what stands before its colon, and a failed reminder by its reason. */
function errorText(failure: Failure): string {
  const code = failure.data.error ?? 'failed';
  const [key = ''] = code.replace(/^reminder_not_sent:/, '').split(':');
  if (isKnown(key)) return refusalText(key);
  const fallback = lang('Could not complete: ', 'Imeshindikana: ') + code.replaceAll('_', ' ');
  return failureText(failure, { fallback, order: ['message'] });
}

function worded<Data>(result: Result<Data>): Result<Data> {
  return result.ok ? result : { ...result, data: { ...result.data, message: errorText(result) } };
}

async function read<Data>(path: string, query?: Query): Promise<Result<Data>> {
  return worded(await accountingApi.get<Data>(SALES + path, { query }));
}

async function write<Data>(method: Method, path: string, body: object = {}): Promise<Result<Data>> {
  return worded(await accountingApi.request<Data>(method, SALES + path, { body: { tenantId: tenantId(), ...body } }));
}

const contractPath = (contractId: string, below = '') => `/contracts/${encodeURIComponent(contractId)}${below}`;
const planPath = ({ planId }: PaymentPlan) => `/plans/${encodeURIComponent(planId)}`;

export const dashboard = booksResource(() => read<InstalmentDashboard>('/dashboard'));

export const contracts = booksResource(async () =>
  mapResult(await read<{ contracts?: InstalmentContract[] }>('/contracts'), (reply) => reply.contracts ?? []),
);

export const plans = booksResource(async () =>
  mapResult(await read<{ plans?: PaymentPlan[] }>('/plans'), (reply) => reply.plans ?? []),
);

export const settings = booksResource(async () => {
  const result = await read<{ settings?: Partial<InstalmentSettings>; defaults: InstalmentSettings }>('/settings');
  return mapResult(result, (reply): InstalmentSettings => ({ ...reply.defaults, ...reply.settings }));
});

export async function fetchReceipts(period: { from: string; to: string }) {
  return mapResult(await read<{ payments?: ContractPayment[] }>('/payments', period), (reply) => reply.payments ?? []);
}

export const fetchContract = (contractId: string) => read<ContractDetail>(contractPath(contractId));

/** A quote changes nothing, so it goes round the page's requests, which reload the books after every write. */
export async function fetchQuote(input: ContractInput): Promise<Result<Quote>> {
  const result = await api.post<{ quote: Quote }>(`${SALES}/quote`, { tenantId: tenantId(), ...input });
  return mapResult(worded(result), ({ quote }) => quote);
}

export const createContract = (input: ContractInput) => write<ContractDetail>('POST', '/contracts', input);

export function postReceipt(contractId: string, input: ReceiptInput) {
  return write<{ payment: ContractPayment }>('POST', contractPath(contractId, '/payments'), input);
}

export function postReversal({ paymentId }: ContractPayment, reason: string) {
  return write<{ payment: ContractPayment }>('POST', `/payments/${encodeURIComponent(paymentId)}/reverse`, { reason });
}

export function actOnContract(contractId: string, action: 'remind' | 'sync' | 'cancel' | 'return', body?: ReasonInput) {
  return write<Partial<ContractDetail>>('POST', contractPath(contractId, `/${action}`), body);
}

export function savePlan(stored: PaymentPlan | undefined, input: PlanInput) {
  return stored ? write('PUT', planPath(stored), input) : write('POST', '/plans', input);
}

export const deletePlan = (plan: PaymentPlan) => write('DELETE', planPath(plan));

export const saveSettings = (values: InstalmentSettings) => write('PUT', '/settings', { settings: values });
