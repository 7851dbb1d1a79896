/*
 * Shows equipment cards and fuel records as two tabs, with the fuel reservoir balance above them
 * while the fuel stage is on. The panels come from typePanel, which drops a tab whose stage is
 * off. Cards go through certification and so carry decisions and an approval column; fuel entries
 * have neither. The balance is worked out from the fuel records by fuelHeld, apart from the list
 * that the fuel tab shows.
 */
import { detailText } from '#contract/manufacturing/action.ts';
import { TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { actionsOf } from '#features/manufacturing-records/action-data.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { recordDateColumn } from '../../history/detail-columns.ts';
import { RecordTabs } from '../../shared-mode/record-tabs.tsx';
import { fleetTanks, fuelHeld } from '../fleet/fleet-register.ts';
import { crushingFmt, litresText } from '../frame/figures.ts';
import { tabs } from '../frame/names.ts';
import { isOn, settings } from '../frame/quarry.ts';
import { fuelEntries } from '../frame/terms.ts';
import { decisionsOn } from './certify.ts';
import {
  approvalColumn,
  counted,
  moneyColumn,
  NOT_ON_PHONE,
  processColumn,
  said,
  termColumn,
  TITLE,
  typePanel,
} from './type-list.tsx';

const fuelRecords = actionsOf(TYPE.fuel);

/**
 * Renders nothing until the fuel records are there and fuelHeld gives a figure. The test is
 * against undefined, so a balance of zero litres is still shown.
 */
function ReservoirBalance() {
  useFresh(fleetTanks, 30_000);
  const records = fuelRecords.data;
  const litres = records && fuelHeld(records);
  if (litres === undefined) return null;
  // A missing floor becomes 0, which turns the warning off. With a floor of 500, a balance of 480
  // is low and one of exactly 500 is not; with a floor of 0 even a negative balance stays neutral.
  const floor = settings().fuelReservoirMinLitres ?? 0;
  const isLow = floor > 0 && litres < floor;
  const shown = crushingFmt(floor);
  return (
    <Notice id="crushingFuelBalance" tone={isLow ? 'danger' : 'neutral'}>
      {lang('Reservoir balance:', 'Salio la hifadhi:')} <strong>{litresText(litres)}</strong>
      {isLow && ` · ${lang(`below the ${shown} L floor — re-order`, `chini ya kiwango cha ${shown} L — agiza`)}`}
    </Notice>
  );
}

export function View() {
  const cards = typePanel(TYPE.card, lang('Equipment cards', 'Kadi za mitambo'), {
    rowActions: decisionsOn,
    columns: [
      said('Equipment', { strong: true, nowrap: true, detail: ({ details }) => detailText(details, 'Equipment type') }),
      recordDateColumn(),
      processColumn({ phone: 'double', detail: ({ details }) => detailText(details, 'Operator') }),
      counted('Hours used'),
      counted('Fuel issued (L)'),
      counted('Downtime (hrs)'),
      said('Maintenance needed', NOT_ON_PHONE),
      approvalColumn(),
    ],
  });
  // An entry type other than 'purchase', including an empty one, is labelled as an issue. The
  // amount goes through moneyColumn, so a role that may not see prices gets a mask in its place.
  const fuel = typePanel(TYPE.fuel, lang('Fuel', 'Mafuta'), {
    columns: [
      recordDateColumn(),
      termColumn('Entry type', (entry) => fuelEntries.label(entry === 'purchase' ? entry : 'issue'), TITLE),
      counted('Litres'),
      said('Equipment'),
      said('Operator'),
      processColumn(),
      moneyColumn('Amount (TZS)'),
    ],
  });
  return (
    <RecordTabs title={tabs.label('crushing-equipment')} panels={[cards, fuel]}>
      {isOn(TYPE.fuel) && <ReservoirBalance />}
    </RecordTabs>
  );
}
