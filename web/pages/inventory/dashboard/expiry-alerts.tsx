/*
 * Warns about stock that has expired or soon will, as a tile among the dashboard figures and as a
 * notice below them. Both read the shared expiryAlerts resource and let expired stock outrank
 * stock that is about to expire when they pick a tone. Each returns null when it has nothing to
 * tell, so the dashboard can place them without a check.
 */
import { CalendarClock } from 'lucide-preact';
import type { ExpiryAlerts } from '#contract/inventory/expiry.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { showSection } from '#core/page-navigation.ts';
import { Button } from '#ui/actions/button.tsx';
import { KpiCard } from '#ui/display/kpi-card.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { catalog, expiryAlerts } from '../catalog/inventory-data.ts';

/**
 * Expired stock decides the look even when more is only close to its date: 2 expired and 5
 * expiring gives danger with both counts, while 0 and 5 gives warning.
 */
function riskLook({ expiredCount, expiringSoonCount }: ExpiryAlerts): { tone: Tone; caption: string } {
  if (expiredCount > 0) {
    const caption = lang(
      `${expiredCount} expired · ${expiringSoonCount} expiring soon`,
      `${expiredCount} zimepita muda · ${expiringSoonCount} zinakaribia`,
    );
    return { tone: 'danger', caption };
  }
  if (expiringSoonCount > 0) {
    return {
      tone: 'warning',
      caption: lang(`${expiringSoonCount} expiring within 30 days`, `${expiringSoonCount} zinaisha ndani ya siku 30`),
    };
  }
  return { tone: 'success', caption: lang('nothing at risk', 'hakuna iliyo hatarini') };
}

/** A business that tracks no expiry never sees it. */
export function ExpiryTile() {
  const alerts = expiryAlerts.data;
  const hasFailed = expiryAlerts.state.value.status === 'failed';
  // Also hidden after a failed load and until the catalogue is there, since only the catalogue
  // tells whether an item tracks expiry.
  if (hasFailed || !catalog.data?.all.some((item) => item.tracksExpiry)) return null;
  // Spreading undefined adds no props, so before the alerts arrive the tile has neither tone nor
  // caption and doesn't claim that nothing is at risk.
  return (
    <KpiCard
      id="kpi-expiry-card"
      label={lang('Expiry', 'Mwisho wa matumizi')}
      icon={CalendarClock}
      value={alerts && alerts.expiredCount + alerts.expiringSoonCount}
      {...(alerts && riskLook(alerts))}
    />
  );
}

function Products({ count }: { count: number }) {
  return <strong>{lang(counted(count, 'product'), `Bidhaa ${count}`)}</strong>;
}

/**
 * Continues the bold count set before it, hence the leading space. The trailing space parts it
 * from the expiring sentence that may follow. The cost is left out when it isn't above zero.
 */
function expiredSentence({ expiredCount, expiredValue }: ExpiryAlerts): string {
  const isOne = expiredCount === 1;
  const value = formatMoney(expiredValue);
  const atCost = expiredValue > 0 ? lang(` (${value} at cost)`, ` (${value} kwa gharama)`) : '';
  return lang(
    ` on your shelves ${isOne ? 'has' : 'have'} expired${atCost}. ${isOne ? 'It' : 'They'} cannot be quoted, sold at the till or bought online until disposed of or returned. `,
    ` dukani ${isOne ? 'imepita' : 'zimepita'} muda wa matumizi${atCost}. Hakuna kuuza wala kutoa nukuu hadi stoki hiyo itupwe au irudishwe. `,
  );
}

export function ExpiryNotice() {
  const alerts = expiryAlerts.data;
  if (!alerts?.alerts.length) return null;
  const { expiredCount, expiringSoonCount } = alerts;
  // Sets the tone, the button's wording and the filter it opens, so the three agree. With both
  // kinds present, the button leads to the expired stock.
  const hasExpired = expiredCount > 0;
  const review = (
    <Button size="small" onClick={() => showSection('products', { status: hasExpired ? 'Expired' : 'Expiring Soon' })}>
      {hasExpired
        ? lang('Review expired stock', 'Kagua zilizopita muda')
        : lang('Review expiring stock', 'Kagua zinazokaribia')}
    </Button>
  );

  return (
    <Notice id="expiryAlert" tone={hasExpired ? 'danger' : 'warning'} icon={CalendarClock} actions={review}>
      {hasExpired && (
        <>
          <Products count={expiredCount} />
          {expiredSentence(alerts)}
        </>
      )}
      {expiringSoonCount > 0 && (
        <>
          <Products count={expiringSoonCount} />
          {expiringSoonCount === 1
            ? lang(' expires within 30 days. ', ' inaisha muda ndani ya siku 30. ')
            : lang(' expire within 30 days. ', ' zinaisha muda ndani ya siku 30. ')}
        </>
      )}
    </Notice>
  );
}
