/*
 * Turns vehicle and care records into the four headline figures of the fleet, and into a hint for
 * a fleet that has no vehicles yet. One derived value at module level, counts, feeds both
 * fleetKpis and nextStep, and figures repacks their results for the home page. Until counts has
 * data, the figures keep their labels with an undefined value and no hint is given.
 */
import { TrendingUp } from 'lucide-preact';
import { blocksVehicle, isOpenMaintenance, isUnfinished } from '#contract/fleet/fleet-rules.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import type { NextStep } from '#ui/feedback/next-step.tsx';
import { openForm } from '../../register/openers.ts';
import { currentLocationId, fromRecords, mayKeep, rowsOf } from '../../register/records.ts';

const counts = fromRecords(['vehicle', 'maintenance', 'work_order', 'vehicle_defect'], () => {
  // Vehicles without an ownershipType count as own. Of 10 vehicles with 3 marked third_party, own
  // is 7 and external 3; the status counts below look at the 7 alone.
  const own = rowsOf('vehicle').filter(({ ownershipType }) => ownershipType !== 'third_party');
  const having = (wanted: string) => own.filter(({ status }) => status === wanted).length;
  // Counts records, not vehicles. With 2 own vehicles in maintenance and 3 open care records, the
  // maintenance figure is 5.
  const openCare =
    rowsOf('maintenance').filter(isOpenMaintenance).length +
    rowsOf('work_order').filter(isUnfinished).length +
    rowsOf('vehicle_defect').filter(blocksVehicle).length;
  return {
    own: own.length,
    external: rowsOf('vehicle').length - own.length,
    available: having('available'),
    inUse: having('in_use'),
    maintenance: having('maintenance') + openCare,
  };
});

export function fleetKpis() {
  const { data } = counts;
  const outside = data?.external ? lang(` · ${data.external} external`, ` · ${data.external} ya nje`) : '';
  // The tuple type from as const lets figures take the first two entries without a check for
  // undefined.
  return [
    {
      label: lang('Total vehicles', 'Jumla ya magari'),
      value: data && formatNumber(data.own),
      caption: lang('Registry', 'Daftari') + outside,
    },
    {
      label: lang('Available', 'Yanayopatikana'),
      value: data && formatNumber(data.available),
      caption: lang('Ready now', 'Tayari sasa'),
    },
    {
      label: lang('In use', 'Yanayotumika'),
      value: data && formatNumber(data.inUse),
      caption: lang('On operation', 'Kazini'),
    },
    {
      label: lang('Maintenance', 'Matengenezo'),
      value: data && formatNumber(data.maintenance),
      caption: lang('Vehicle care', 'Utunzaji wa magari'),
    },
  ] as const;
}

/** Trips, fuel and care are recorded on vehicles. */
export function nextStep(): NextStep | undefined {
  const { data } = counts;
  // Third-party vehicles are enough to silence the hint, as is a chosen location or a user who may
  // not keep vehicles.
  if (!data || data.own + data.external > 0 || currentLocationId.value || !mayKeep('vehicle')) return undefined;
  return {
    text: lang(
      'Add your first vehicle to record its trips, fuel and maintenance.',
      'Ongeza gari lako la kwanza ili urekodi safari, mafuta na matengenezo yake.',
    ),
    label: lang('New vehicle', 'Gari jipya'),
    run: () => openForm('vehicle'),
  };
}

export function figures(): HomeFigures {
  // Goes by position: total vehicles becomes the headline, available the pill, and in use and
  // maintenance the ticker. Reordering fleetKpis changes the home page too.
  const [headline, pill, ...ticker] = fleetKpis();
  return { headline, pill: { ...pill, tone: 'pos', icon: TrendingUp }, ticker, nextStep: nextStep() };
}
