/*
 * Works out today's price multiplier from the season and the share of vehicles on hire, and shows
 * what it makes of each rate plan's daily rate. `DynamicPricing` checks the setting and sees to
 * the records, `Prices` draws the table, and `todaysMultiplier` gathers the inputs. The multiplier
 * is one figure for the whole fleet, so plans differ here by their base rate alone. Nothing is
 * saved: the prices are worked out at each draw.
 */
import { today } from '#contract/calendar-day.ts';
import { dynamicMultiplier, rentalSeason } from '#contract/fleet/rental/rental-pricing.ts';
import type { RentalRatePlan } from '#contract/fleet/rental/rental-records.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { amountColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { label } from '../register/display.ts';
import { openRecord } from '../register/openers.ts';
import { rowsOf, settingValue, vehiclePlate } from '../register/records.ts';
import { WithRecords } from '../register/register-list.tsx';
import { TRADE } from '../register/trade-words.ts';
import { isOnHire } from './rental-figures.ts';

/**
 * The keys must match the season names that `rentalSeason` gives, since the label is looked up by
 * them.
 */
const seasons = vocabulary({ peak: ['Peak', 'Kilele'], high: ['High', 'Juu'], low: ['Low', 'Chini'] });

/**
 * The narrowest scope wins: a plan tied to a vehicle shows its plate even if it also names a type,
 * and a plan with neither reads "Any".
 */
export const planScope = (plan: RentalRatePlan) =>
  vehiclePlate(plan.vehicleId) || label(plan.vehicleType) || lang('Any', 'Yoyote');

/**
 * Each setting is passed with the figure to fall back on, such as 1.3 for the peak season and a
 * surge threshold of 80 percent.
 */
function todaysMultiplier() {
  // With 9 bookings on hire and 12 vehicles this is 75. The top part counts bookings, not
  // vehicles, so it can exceed the fleet; the cap of 100 below keeps the percentage in range.
  const utilization = wholePercentOf(rowsOf('rental_booking').filter(isOnHire).length, rowsOf('vehicle').length);
  return dynamicMultiplier(rentalSeason(today()), Math.min(utilization, 100), {
    peakSeasonMultiplier: settingValue('rental', 'peakSeasonMultiplier', 1.3),
    highSeasonMultiplier: settingValue('rental', 'highSeasonMultiplier', 1.1),
    lowSeasonMultiplier: settingValue('rental', 'lowSeasonMultiplier', 0.9),
    utilizationSurgeThreshold: settingValue('rental', 'utilizationSurgeThreshold', 80),
    utilizationSurgeMultiplier: settingValue('rental', 'utilizationSurgeMultiplier', 1.2),
  });
}

function Prices() {
  const { season, seasonMult, util, surge, total } = todaysMultiplier();
  // Left undefined when there is no surge. The fact then reads "none", the column gets no text and
  // the closing sentence drops its surge part.
  const surging = surge > 1 ? `×${surge}` : undefined;
  const base = `${seasons.label(season)} ×${seasonMult}`;
  return (
    <>
      <Facts
        facts={[
          { label: lang('Season', 'Msimu'), value: seasons.label(season) },
          { label: lang('Utilization', 'Matumizi'), value: `${util}%` },
          { label: lang('Demand surge', 'Ongezeko la mahitaji'), value: surging ?? lang('none', 'hakuna') },
          { label: lang('Net multiplier', 'Kizidishi halisi'), value: `×${total.toFixed(2)}` },
        ]}
      />
      <Table<RentalRatePlan>
        cards
        label={lang('Dynamic prices', 'Bei zinazobadilika')}
        rows={rowsOf('rental_rate_plan')}
        onRowClick={(plan) => openRecord('rental_rate_plan', plan.ratePlanId)}
        empty={lang(
          'No rate plans yet — add one to see dynamic pricing.',
          'Bado hakuna mipango ya bei — ongeza mmoja kuona bei.',
        )}
        columns={[
          textColumn(TRADE.plan(), (plan) => plan.name),
          textColumn(lang('Vehicle / type', 'Gari / aina'), planScope),
          amountColumn(lang('Base daily', 'Bei ya msingi'), (plan) => plan.dailyRate),
          textColumn(lang('Season', 'Msimu'), () => `×${seasonMult}`, { phone: 'hidden' }),
          textColumn(lang('Surge', 'Ongezeko'), () => surging, { phone: 'hidden' }),
          amountColumn(lang('Dynamic daily', 'Bei ya leo'), ({ dailyRate = 0 }) => Math.round(dailyRate * total), {
            strong: true,
            // A total of exactly 1 takes the success tone. The price itself is rounded to a whole
            // amount: a rate of 99 at 1.17 gives 115.83 and shows as 116.
            tone: () => (total > 1 ? 'warning' : 'success'),
          }),
        ]}
      />
      <p class="muted">
        {lang(`Dynamic daily = base × season (${base})`, `Bei ya leo = msingi × msimu (${base})`)}
        {surging &&
          lang(` × demand surge ${surging} at ${util}% utilization`, ` × ongezeko ${surging} kwa matumizi ya ${util}%`)}
        {lang('. Tune in Settings → Dynamic pricing.', '. Badili kwenye Mipangilio → Bei inayobadilika.')}
      </p>
    </>
  );
}

/**
 * With the setting off, `WithRecords` is not drawn, so the three record types are not asked for
 * here. `Prices` is made inside its function child because it reads rows directly and has no
 * waiting state of its own.
 */
export function DynamicPricing() {
  return (
    <Card title={lang('Dynamic / demand pricing', 'Bei kulingana na mahitaji')}>
      {settingValue('rental', 'dynamicPricingEnabled', true) ? (
        <WithRecords types={['rental_rate_plan', 'rental_booking', 'vehicle']}>{() => <Prices />}</WithRecords>
      ) : (
        <p class="muted">
          {lang(
            'Dynamic pricing is off. Enable it in Settings → Dynamic pricing.',
            'Bei inayobadilika imezimwa. Iwashe kwenye Mipangilio → Bei inayobadilika.',
          )}
        </p>
      )}
    </Card>
  );
}
