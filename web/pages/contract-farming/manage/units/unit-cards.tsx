/*
 * Draws a card with one row per measured unit and words the short line of recent quantities that
 * the unit dialog also shows. The statistics are worked out on render from the farm index and the
 * current day, narrowed by the scope if one is given. A click on a row hands the unit's key and
 * that same scope to openUnit, so the choice of scope travels with it.
 */
import { today } from '#contract/calendar-day.ts';
import type { Entity } from '#contract/farming/manage/activity-flow.ts';
import { type UnitStatistic, unitStatistics } from '#contract/farming/manage/unit-quantities.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { goToSection } from '#shell/sections/section-navigation.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { closeTopOverlay } from '#ui/overlay/overlay-stack.ts';
import { farmIndex } from '../../store/farm-view.ts';
import { openUnit } from '../open.ts';
import { FARM_WORDS } from '../terms.ts';

/**
 * The field today is renamed to day because today is also the imported calendar function.
 */
export function recentQuantities({ week, month, today: day }: UnitStatistic): string {
  return dotted(
    `${lang('Week', 'Wiki')} ${formatQuantity(week)}`,
    `${lang('Month', 'Mwezi')} ${formatQuantity(month)}`,
    `${lang('Today', 'Leo')} ${formatQuantity(day)}`,
  );
}

/**
 * The button for this exists just where a scope is given. The overlay is closed before the section
 * changes, so that it does not stay on top of the units section.
 */
function showAllUnits(): void {
  closeTopOverlay();
  goToSection('units');
}

/** Left out where nothing was measured. */
export function UnitCards({ scope }: { scope?: Entity }) {
  // Without a scope this is the same call that the units screen makes for its figures, so the rows
  // and those figures cover the same units.
  const statistics = unitStatistics(farmIndex(), today(), scope);
  if (statistics.length === 0) return null;
  return (
    <Card
      title={FARM_WORDS.unitQuantities()}
      description={lang(
        'All-time, today, weekly and monthly rollups from activities and work logs',
        'Jumla ya muda wote, leo, wiki na mwezi kutoka kwenye shughuli na kumbukumbu za kazi',
      )}
      actions={
        scope && (
          <Button size="small" onClick={showAllUnits}>
            {lang('All units', 'Vipimo vyote')}
          </Button>
        )
      }
      flush
    >
      <ItemList>
        {statistics.map((statistic) => (
          <Item
            key={statistic.unit}
            title={statistic.label}
            detail={recentQuantities(statistic)}
            trailing={
              <Text strong figure>
                {formatQuantity(statistic.total)}
              </Text>
            }
            onClick={() => openUnit(statistic.unit, scope)}
          />
        ))}
      </ItemList>
    </Card>
  );
}
