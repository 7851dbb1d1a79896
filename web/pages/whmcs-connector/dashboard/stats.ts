import { Receipt } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { poll } from '#core/polling.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { connector, createSnapshot } from '../frame/connector.ts';

const POLL_MS = 5000;
const MOST_CHECKS = 30;

export const stats = createSnapshot((query) => connector.call('GET /whmcs-connector/stats', { query }));

/** While the server computes a newer snapshot, looks for it until it lands. */
export function useNewerSnapshot(): void {
  const { refreshing, computedAt } = stats.data ?? {};
  useEffect(() => {
    const stop = new AbortController();
    let checks = 0;
    if (refreshing)
      void poll(async () => !(await stats.reload({ quietly: true })).ok || ++checks >= MOST_CHECKS, {
        everyMs: POLL_MS,
        signal: stop.signal,
      });
    return () => stop.abort();
  }, [refreshing, computedAt]);
}

export function figures(): HomeFigures {
  const { data } = stats;
  return {
    headline: { label: lang('Revenue this month', 'Mapato mwezi huu'), value: data && formatMoney(data.revenueMtd) },
    pill: {
      label: lang('pending invoices', 'ankara zinazosubiri'),
      value: data && formatNumber(data.pendingInvoices),
      icon: Receipt,
      tone: data?.pendingInvoices ? 'warn' : 'pos',
    },
    ticker: [
      { label: lang('Active clients', 'Wateja hai'), value: data && formatNumber(data.activeClients) },
      { label: lang('Renewals (30d)', 'Upyaji (siku 30)'), value: data && formatNumber(data.renewals?.length) },
      { label: lang('YTD', 'Mwaka huu'), value: data && formatMoney(data.revenueYtd) },
      { label: lang('Unpaid balance', 'Salio lisilolipwa'), value: data && formatMoney(data.unpaidBalance) },
    ],
  };
}
