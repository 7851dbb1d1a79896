/*
 * Works out a tenant's hosting figures from the clients, invoices, services and domains read at
 * the moment of the call. The roster groups unpaid invoices by client and ages them, while the
 * stats combine receipts, debts, renewals and twelve monthly series. Amounts in a client's or
 * renewal's own row stay in that client's currency, and sums across clients are turned into
 * shillings first. Nothing here is written back.
 */
import { addDays, addMonths, daysBetween, startOfMonth, today } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { ageingBucket } from '#contract/hosting/billing.ts';
import type { HostingStats, Renewal, Roster } from '#contract/hosting/records.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { balanceOf, type HostInvoice, hostInvoices } from '#server/outside/hosting/invoices.ts';
import { shillingsPer } from '#server/outside/hosting/products.ts';
import { hostedDomains, hostedServices, type HostingClient, hostingClients } from '#server/outside/hosting/provider.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { clientReply } from './replies.ts';

const RENEWAL_DAYS = 30;

/**
 * Converts each balance before adding, since invoices in different currencies may stand in one
 * list, and rounds once on the sum so that small remainders do not pile up.
 */
const owedInShillings = (invoices: HostInvoice[]) =>
  roundMoney(sumBy(invoices, (invoice) => balanceOf(invoice) * shillingsPer(invoice.currency)));

export const clientsById = (context: TenantContext) =>
  new Map<string, HostingClient>(hostingClients.list(context).map((client) => [client.clientId, client]));

export function rosterOf(context: TenantContext): Roster {
  const unpaid = hostInvoices.list(context, { status: 'Unpaid' });
  const unpaidByClient = Map.groupBy(unpaid, ({ clientId }) => clientId);
  const day = today();
  const clients = hostingClients.list(context).map((client) => {
    const invoices = unpaidByClient.get(client.clientId) ?? [];
    // The leading 0 is the answer for a client without unpaid invoices, where Math.max of nothing
    // would be -Infinity, and it also lifts negative day counts to 0.
    const maxDaysOverdue = Math.max(0, ...invoices.map(({ dueDate }) => daysBetween(dueDate, day)));
    const { currency: currencyCode, ...reply } = clientReply(client);
    return {
      ...reply,
      name: client.name,
      currencyCode,
      unpaidCount: invoices.length,
      outstanding: sumBy(invoices, balanceOf),
      maxDaysOverdue,
      bucket: ageingBucket(maxDaysOverdue),
    };
  });
  // Counts clients per ageing bucket. A bucket that holds no client is absent from the result and
  // not 0.
  const buckets = Object.fromEntries(
    Array.from(
      Map.groupBy(clients, ({ bucket }) => bucket),
      ([bucket, rows]) => [bucket, rows.length],
    ),
  );
  const summary = {
    clients: clients.length,
    withUnpaid: unpaidByClient.size,
    outstanding: owedInShillings(unpaid),
    buckets,
  };
  return { clients, summary, total: clients.length, generatedAt: now().toISOString(), contactsPending: 0 };
}

function renewalsOf(context: TenantContext, clients: Map<string, HostingClient>): Renewal[] {
  const active = { status: 'Active' };
  const items = [
    ...hostedServices.list(context, active).map((service) => ({
      ...service,
      kind: 'service' as const,
      id: service.serviceId,
      name: [service.name, ...service.domains.slice(0, 1)].join(' - '),
      dueDate: service.nextDueDate ?? '',
    })),
    ...hostedDomains.list(context, active).map((domain) => ({
      ...domain,
      kind: 'domain' as const,
      id: domain.domainId,
      name: domain.domain,
      dueDate: domain.expiryDate,
    })),
  ];
  // Days are compared as text. An empty due date would sort before the limit and pass, so the
  // filter excludes it by name. There is no lower limit, which is how overdue items stay in.
  const last = addDays(today(), RENEWAL_DAYS);
  // What is overdue and still runs stands first.
  return items
    .filter(({ dueDate }) => dueDate !== '' && dueDate <= last)
    .map(({ kind, id, name, dueDate, clientId, recurringAmount: amount = 0 }) => {
      const client = clients.get(clientId);
      return {
        kind,
        id,
        name,
        dueDate,
        amount,
        whmcsClientId: clientId,
        clientName: client?.companyName || (client?.name ?? ''),
        currencyCode: client?.currency ?? 'TZS',
      };
    })
    .toSorted((one, other) => one.dueDate.localeCompare(other.dueDate));
}

export function statsOf(context: TenantContext): HostingStats {
  const clients = clientsById(context);
  const invoices = hostInvoices.list(context);
  const unpaid = invoices.filter(({ status }) => status === 'Unpaid');
  const receipts = invoices.flatMap(({ payments, currency }) =>
    payments.map(({ date, amount }) => ({ date, amount: amount * shillingsPer(currency) })),
  );
  // The period is a date prefix: year and month give one month's receipts, the year alone gives
  // the whole year's.
  const revenueIn = (period: string) =>
    roundMoney(sumBy(receipts, ({ date, amount }) => (date.startsWith(period) ? amount : 0)));
  // Oldest month first: in March, index 0 is April of the year before and index 11 is March
  // itself.
  const months = Array.from({ length: 12 }, (_, index) => addMonths(startOfMonth(today()), index - 11).slice(0, 7));
  // The clients series is a running total, and a client without a start date counts from the first
  // month on. The invoices series places what is unpaid today in its month of issue.
  return {
    computedAt: now().toISOString(),
    refreshing: false,
    revenueMtd: revenueIn(today().slice(0, 7)),
    revenueYtd: revenueIn(today().slice(0, 4)),
    pendingInvoices: unpaid.length,
    unpaidBalance: owedInShillings(unpaid),
    activeClients: clients.size,
    renewals: renewalsOf(context, clients),
    months,
    series: {
      main: months.map(revenueIn),
      clients: months.map(
        (month) => [...clients.values()].filter(({ since = '' }) => since.slice(0, 7) <= month).length,
      ),
      invoices: months.map((month) => unpaid.filter(({ date }) => date.startsWith(month)).length),
    },
  };
}
