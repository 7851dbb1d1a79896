import { TrendingUp } from 'lucide-preact';
import { blocksVehicle, isOpenMaintenance, isUnfinished } from '#contract/fleet/fleet-rules.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { fromRecords, rowsOf } from '../../register/records.ts';

const counts = fromRecords(['vehicle', 'maintenance', 'work_order', 'vehicle_defect'], () => {
  const own = rowsOf('vehicle').filter(({ ownershipType }) => ownershipType !== 'third_party');
  const having = (wanted: string) => own.filter(({ status }) => status === wanted).length;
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

export function figures(): HomeFigures {
  const [headline, pill, ...ticker] = fleetKpis();
  return { headline, pill: { ...pill, tone: 'pos', icon: TrendingUp }, ticker };
}
