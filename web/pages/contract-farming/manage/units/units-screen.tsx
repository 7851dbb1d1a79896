/*
 * Shows the unit quantities of the whole farm: a strip of three figures above the unit cards. The
 * farm view has to be loaded before the figures are drawn, and the work log notice stands outside
 * that wait, so it can show on its own. The strip and the cards each ask for the statistics
 * without a scope, and so describe the same units.
 */
import { CalendarDays, Ruler, Trophy } from 'lucide-preact';
import { today } from '#contract/calendar-day.ts';
import { unitStatistics } from '#contract/farming/manage/unit-quantities.ts';
import { sumBy } from '#contract/money.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { farmIndex, farmView } from '../../store/farm-view.ts';
import { FARM_WORDS } from '../terms.ts';
import { WorkLogNotice } from '../work-log-notice.tsx';
import { UnitCards } from './unit-cards.tsx';

function Units() {
  const units = unitStatistics(farmIndex(), today());
  // The first statistic is presented as the top unit, so this relies on the order in which
  // unitStatistics returns them. An empty list leaves top undefined, which is what selects the
  // empty state.
  const [top] = units;
  if (!top) {
    return (
      <EmptyState icon={Ruler} title={lang('No quantities yet', 'Bado hakuna idadi')}>
        {lang(
          'Log work or activity input quantities to see totals by unit.',
          'Rekodi kazi au kiasi cha pembejeo ili kuona jumla kwa kila kipimo.',
        )}
      </EmptyState>
    );
  }

  // Counts the rows of the units together, not the units: two units with 3 and 4 rows give a
  // caption of 7 beside a value of 2.
  const rows = sumBy(units, (unit) => unit.rows.length);
  return (
    <>
      <KpiStrip>
        <KpiCard
          label={lang('Units tracked', 'Vipimo vinavyofuatiliwa')}
          value={units.length}
          caption={lang(counted(rows, 'activity/work-log row'), `rekodi ${rows} za shughuli na kazi`)}
          icon={Ruler}
          tone="info"
        />
        <KpiCard
          label={lang('Top unit', 'Kipimo kikuu')}
          value={top.label}
          caption={`${formatQuantity(top.total)} ${lang('all-time', 'muda wote')}`}
          icon={Trophy}
          tone="highlight"
        />
        <KpiCard
          label={lang('This week sources', 'Vya wiki hii')}
          value={units.filter(({ week }) => week > 0).length}
          caption={lang('units active this week', 'vipimo vilivyotumika wiki hii')}
          icon={CalendarDays}
          tone="success"
        />
      </KpiStrip>
      <UnitCards />
    </>
  );
}

export function View() {
  return (
    <Screen title={FARM_WORDS.unitQuantities()}>
      <WorkLogNotice />
      <Loaded resource={farmView}>{() => <Units />}</Loaded>
    </Screen>
  );
}
