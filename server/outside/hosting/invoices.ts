// The hosting sandbox's invoices, and the events that it reports through the hook file.
import { addDays, today } from '#contract/calendar-day.ts';
import type { Id } from '#contract/hosting/billing.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { statusInSwahili } from '#server/platform/status-words.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import {
  hostedServices,
  hostingClients,
  type HostedService,
  nextId,
  obeyRefusals,
  OUTSIDE,
  refuseAction,
} from './provider.ts';

export interface InvoiceLine {
  description: string;
  amount: number;
  serviceId?: string;
}

export interface HostPayment {
  amount: number;
  date: string;
  gateway: string;
  transactionId?: string;
  note?: string;
}

/**
 * The balance is not stored: `balanceOf` works it out from `total` and `payments`. An invoice that
 * is paid in part stays 'Unpaid'.
 */
export interface HostInvoice {
  invoiceId: string;
  clientId: string;
  date: string;
  dueDate: string;
  currency: string;
  lines: InvoiceLine[];
  total: number;
  payments: HostPayment[];
  status: 'Unpaid' | 'Paid' | 'Cancelled';
  /** Applied once the invoice is paid. */
  upgrade?: Pick<HostedService, 'serviceId' | 'productId' | 'name' | 'billingCycle' | 'recurringAmount'>;
}

/**
 * An invoice dated 1 March falls due on 8 March.
 */
const DAYS_TO_PAY = 7;

export const hostInvoices = defineCollection<HostInvoice, 'invoiceId'>({
  ...OUTSIDE,
  name: 'hosting-sandbox-invoices',
  noun: 'invoice',
  idField: 'invoiceId',
  indexes: ['clientId', 'status'],
});

type Hook = (context: TenantContext, eventType: string, payload: Record<string, Id>) => void;

/** Stands for the hook file in the provider's folder. */
export const installedHook: { report: Hook } = { report() {} };

/**
 * With a total of 50,000 and 20,000 paid, 30,000 is owed. A paid or cancelled invoice owes 0
 * whatever its payments add up to. Rounding matters, as `payInvoice` compares amounts exactly.
 */
export function balanceOf({ status, total, payments }: HostInvoice): number {
  return status === 'Unpaid' ? roundMoney(total - sumBy(payments, ({ amount }) => amount)) : 0;
}

/**
 * Call it once the change is stored, with the stored invoice. A client that no longer exists is
 * reported with an empty name, and `amount` is the whole total even when only a part was paid.
 */
function reported(context: TenantContext, eventType: string, invoice: HostInvoice): HostInvoice {
  const customerName = hostingClients.find(context, invoice.clientId)?.name ?? '';
  installedHook.report(context, eventType, {
    whmcsInvoiceId: invoice.invoiceId,
    customerName,
    status: invoice.status,
    amount: invoice.total,
  });
  return invoice;
}

export function raiseInvoice(
  context: TenantContext,
  draft: Pick<HostInvoice, 'clientId' | 'lines' | 'upgrade'>,
  date = today(),
) {
  const total = roundMoney(sumBy(draft.lines, ({ amount }) => amount));
  // A client without a currency is billed in shillings.
  const { currency = 'TZS' } = hostingClients.get(context, draft.clientId);
  const invoiceId = nextId(context, hostInvoices);
  // With nothing to pay, the invoice starts as 'Paid' without a payment, and only its creation is
  // reported.
  const status = total > 0 ? 'Unpaid' : 'Paid';
  const invoice = hostInvoices.insert(context, {
    ...draft,
    invoiceId,
    date,
    dueDate: addDays(date, DAYS_TO_PAY),
    currency,
    total,
    status,
    payments: [],
  });
  return reported(context, 'InvoiceCreated', invoice);
}

export function payInvoice(context: TenantContext, invoiceId: string, given: Partial<HostPayment> = {}) {
  const invoice = hostInvoices.get(context, invoiceId);
  // A planned refusal comes before the checks on status and amount, and before anything is
  // written.
  obeyRefusals(context, 'AddInvoicePayment', invoiceId);
  // For an invoice that is not unpaid this is 0, and the status check below refuses it before the
  // amount matters.
  const balance = balanceOf(invoice);
  const { amount = balance, date = today(), gateway = 'banktransfer' } = given;
  if (invoice.status !== 'Unpaid')
    refuseAction('AddInvoicePayment', [
      `The invoice is ${invoice.status.toLowerCase()}.`,
      `Hali ya ankara ni "${statusInSwahili(invoice.status)}".`,
    ]);
  if (amount > balance)
    refuseAction('AddInvoicePayment', ['The amount is more than the balance.', 'Kiasi kinazidi salio.']);

  // On a balance of 30,000, paying 30,000 settles the invoice, while 10,000 leaves it 'Unpaid'
  // with 20,000 to go.
  const isSettled = amount === balance;
  const { upgrade } = invoice;
  // Only the payment that settles the invoice applies the upgrade. If the service is gone by then,
  // the payment still counts.
  if (isSettled && upgrade && hostedServices.find(context, upgrade.serviceId))
    hostedServices.update(context, upgrade.serviceId, upgrade);
  // The worked-out values come after `given`, so the defaults hold even where a field was passed
  // as undefined. The transaction id and note are kept.
  const payments = [...invoice.payments, { ...given, amount, date, gateway }];
  const paid = hostInvoices.update(context, invoiceId, { payments, status: isSettled ? 'Paid' : 'Unpaid' });
  // A part payment is reported under a different event from the one that settles the invoice.
  return reported(context, isSettled ? 'InvoicePaid' : 'AddInvoicePayment', paid);
}

/** False when it was cancelled already. */
export function cancelInvoice(context: TenantContext, invoiceId: string): boolean {
  const { status, payments } = hostInvoices.get(context, invoiceId);
  obeyRefusals(context, 'UpdateInvoice', invoiceId);
  // Nothing is written or reported a second time.
  if (status === 'Cancelled') return false;
  // The test is on payments, not on the status, so a 'Paid' invoice with nothing to pay can still
  // be cancelled.
  if (payments.length > 0)
    refuseAction('UpdateInvoice', [
      'An invoice with a payment cannot be cancelled.',
      'Ankara yenye malipo haiwezi kughairiwa.',
    ]);
  reported(context, 'InvoiceCancelled', hostInvoices.update(context, invoiceId, { status: 'Cancelled' }));
  return true;
}

/** For an order or a client that goes: what was never paid is no longer owed. */
export function cancelIfUntouched(context: TenantContext, invoice: HostInvoice | undefined): void {
  // A part payment is tested for here, so that `cancelInvoice` does not refuse over it and stop
  // the caller's removal. A planned refusal of 'UpdateInvoice' can still do so.
  if (invoice?.status === 'Unpaid' && invoice.payments.length === 0) cancelInvoice(context, invoice.invoiceId);
}
