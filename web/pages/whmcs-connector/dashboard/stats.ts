import { Receipt } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { mapResult } from '#core/requests/request.ts';
import { poll } from '#core/time/polling.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { connector, createSnapshot, isUnconnected } from '../frame/connector.ts';

const POLL_MS = 5000;
const MOST_CHECKS = 30;

let loads = 0;
let isCheck = false;

/** `load` numbers the loads. A check for a newer snapshot belongs to the load that it follows. */
export const stats = createSnapshot(async (query) => {
  const load = isCheck ? loads : ++loads;
  return mapResult(await connector.call('GET /whmcs-connector/stats', { query }), (snapshot) => ({
    ...snapshot,
    load,
  }));
});

function check() {
  isCheck = true;
  const reply = stats.reload({ quietly: true });
  isCheck = false;
  return reply;
}

/** While the server computes a newer snapshot, looks for it until it lands. */
export function useNewerSnapshot(): void {
  const { load, refreshing, computedAt } = stats.data ?? {};
  useEffect(() => {
    const stop = new AbortController();
    let checks = 0;
    async function look() {
      const reply = await check();
      const isOver = !reply.ok || !reply.data.refreshing || reply.data.computedAt !== computedAt;
      return isOver || ++checks >= MOST_CHECKS;
    }
    if (refreshing) void poll(look, { everyMs: POLL_MS, signal: stop.signal });
    return () => stop.abort();
  }, [load]);
}

export function figures(): HomeFigures {
  const { data } = stats;
  return {
    headline: {
      label: isUnconnected()
        ? lang('Connect WHMCS under Settings first', 'Unganisha WHMCS kwenye Mipangilio kwanza')
        : lang('Revenue this month', 'Mapato mwezi huu'),
      value: data && formatMoney(data.revenueMtd),
    },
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
