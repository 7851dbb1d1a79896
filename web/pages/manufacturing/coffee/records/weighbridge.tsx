/*
 * Tracks loads over the weighbridge and the shortages drivers answer for. Tickets, permits and
 * settlements are plain record lists, while the drivers tab shows one account per driver, rolled
 * up from the records of the weighbridge flows. That roll-up is joined with the fleet's driver
 * list, so its rows come from two sources matched by normalised name. The Settle action on an
 * account opens the settlement form, whose records have a tab of their own.
 */
import { detailText } from '#contract/manufacturing/action.ts';
import { TAB_FLOWS } from '#contract/manufacturing/coffee/chain.ts';
import { shortageKg } from '#contract/manufacturing/coffee/weight-chain.ts';
import { nameKey } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { readFrom } from '#features/manufacturing-records/action-data.ts';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { CorrectableList } from '../../corrections/correctable-list.tsx';
import { fillIn } from '../../forms/form-details.ts';
import { flowAction } from '../../forms/open-flow.ts';
import { detailColumn, figureColumn } from '../../history/detail-columns.ts';
import { RecordTabs } from '../../shared-mode/record-tabs.tsx';
import { drivers, driverLists } from '../forms/driver-fields.ts';
import { driverAccount, driverAccounts } from '../frame/roll-ups.ts';
import { tabName } from '../frame/tab-names.ts';
import { HEADS } from '../frame/terms.ts';
import { typePanel } from './record-panel.tsx';

const booked = readFrom(TAB_FLOWS['coffee-weighbridge'], driverAccounts);

/** The fleet's drivers stand here before their first ticket, too. */
const accounts = joined([booked, driverLists], () => {
  // While the records have not arrived this is an empty list, so the join can still be worked out
  // from the drivers alone.
  const known = booked.data ?? [];
  // Names are compared in normalised form, so a driver spelled slightly differently in the two
  // sources does not get a second row.
  const names = new Set(known.map(({ driver }) => nameKey(driver)));
  // Keeps only drivers without an account yet; they follow the known ones with an account built
  // from no records. Accounts for A and B and a driver list of A and C give A, B, C.
  const others = drivers.value.filter(({ value }) => !names.has(nameKey(value)));
  return [...known, ...others.map(({ value }) => driverAccount(value, []))];
});

/**
 * Gives an empty string when the driver is not in the fleet's list or has no second line there.
 */
const contactOf = (driver: string) => drivers.value.find(({ value }) => nameKey(value) === nameKey(driver))?.sub ?? '';

const shortageHead = () => lang('Shortage kg', 'Upungufu kg');

/**
 * Corrections apply to the driver's registration, since the account itself is not a record; a
 * driver may have none. Settle appears only while kg are outstanding and fills in the driver and
 * the full amount: 35 kg outstanding opens the form with "35", which suits a settlement in one go.
 */
function DriverList() {
  return (
    <CorrectableList<ReturnType<typeof driverAccounts>[number]>
      source={accounts}
      rowKey={({ driver }) => driver}
      target={({ registration }) => registration}
      empty={lang('No drivers yet.', 'Bado hakuna madereva.')}
      rowActions={({ driver, outstanding }) => [
        outstanding > 0 &&
          flowAction('coffee-driver-liability', lang('Settle', 'Lipa'), {
            Driver: driver,
            ...fillIn({}, 'Driver', { 'Settled kg': String(outstanding) }),
          }),
      ]}
      columns={[
        textColumn(HEADS.driver(), ({ driver }) => driver, {
          strong: true,
          // The registration's own vehicle and phone details are tried first. The fleet list fills
          // in when they are empty, which covers drivers who have no registration record.
          detail: ({ driver, registration }) =>
            detailText(registration?.details ?? {}, 'Vehicle reg', 'Phone') || contactOf(driver),
        }),
        numberColumn(lang('Trips', 'Safari'), ({ trips }) => trips),
        numberColumn(shortageHead(), ({ shortage }) => shortage),
        numberColumn(lang('Settled kg', 'Kilo zilizolipwa'), ({ settled }) => settled),
        numberColumn(HEADS.outstanding(), ({ outstanding }) => outstanding, {
          strong: true,
          // Only a balance above 0 is coloured; a settled account stays neutral.
          tone: ({ outstanding }) => outstanding > 0 && 'danger',
        }),
      ]}
    />
  );
}

/**
 * Driver, vehicle, permit and declared weight are built once and shared, so tickets and permits
 * show the same fields under the same headings. The drivers panel is written out by hand because
 * its rows are accounts, not records of one type.
 */
export function View() {
  const driver = detailColumn('Driver', 'Dereva', { strong: true });
  const vehicle = detailColumn('Vehicle reg', 'Namba ya gari');
  const permit = detailColumn('Permit ref', 'Kibali');
  const declared = figureColumn('Declared kg', 'Kilo zilizotajwa');
  return (
    <RecordTabs
      title={tabName('coffee-weighbridge')}
      panels={[
        typePanel('coffee-weighbridge', [
          driver,
          vehicle,
          permit,
          declared,
          figureColumn('Actual kg', 'Kilo zilizopimwa'),
          numberColumn(shortageHead(), ({ details }) => shortageKg(details) || null, {
            // Tests the shortage itself and not the cell's value, which has already been turned
            // into null when the shortage is 0.
            tone: ({ details }) => shortageKg(details) > 0 && 'danger',
          }),
        ]),
        typePanel('coffee-permit', [permit, driver, vehicle, detailColumn('Origin', 'Inakotoka'), declared]),
        {
          id: 'drivers',
          label: lang('Drivers', 'Madereva'),
          form: { flow: 'coffee-driver', label: lang('Register driver', 'Sajili dereva') },
          content: <DriverList />,
        },
        typePanel('coffee-driver-liability', [
          driver,
          figureColumn('Settled kg', 'Kilo zilizolipwa'),
          detailColumn('Notes', 'Maelezo'),
        ]),
      ]}
    />
  );
}
