/*
 * Renders the money summary of one place as four cards. `ledgerOf` works the figures out from the
 * current farm index at each render, so a caller passes just an id, and the same cards serve a
 * plot or a sub-plot. Net is the one card whose tone follows its value.
 */
import { ledgerOf } from '#contract/farming/manage/roll-ups.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { gainTone } from '#ui/theme/tone.ts';
import { farmIndex } from '../../store/farm-view.ts';
import { FARM_WORDS } from '../terms.ts';

export function LedgerCards({ placeId, compact }: { placeId: string; compact?: boolean }) {
  const { invested, revenue, net, expected } = ledgerOf(farmIndex(), placeId);
  return (
    <KpiStrip compact={compact}>
      <KpiCard label={FARM_WORDS.invested()} value={formatMoney(invested)} tone="danger" />
      <KpiCard label={FARM_WORDS.revenue()} value={formatMoney(revenue)} tone="success" />
      <KpiCard label={lang('Net', 'Faida halisi')} value={formatMoney(net)} tone={gainTone(net)} />
      <KpiCard label={FARM_WORDS.expected()} value={formatMoney(expected)} tone="info" />
    </KpiStrip>
  );
}
