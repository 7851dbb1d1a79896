/*
 * Gathers the upkeep of vehicles in three registers: maintenance done, work orders, and recurring
 * service schedules. The first two show costs and a status. The third shows what is still to come,
 * with the due text and the badge worked out from the schedule and the mileage noted in other
 * records.
 */
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { label } from '../../register/display.ts';
import { newAction } from '../../register/openers.ts';
import { RegisterList, statusColumn, vehicleColumn } from '../../register/register-list.tsx';
import { MILEAGE_TYPES, nextServiceText, serviceBadge } from './service-due.ts';

export function View() {
  // Worded once for the cost columns of both the maintenance and the work order lists.
  const cost = lang('Cost', 'Gharama');
  // The schedule list needs more than vehicles: its badge measures against the highest mileage
  // noted for the vehicle, so the record types that note one are requested as well. Without them
  // the latest mileage would count as zero, and a service due at 100,000 km would read as 100,000
  // km away. The vehicle expense action opens another form that fills the same fields as
  // maintenance.
  return (
    <Screen
      title={label('maintenance')}
      mainAction={newAction('maintenance', label('maintenance'))}
      moreActions={[newAction('vehicleExpense', lang('Vehicle expense', 'Gharama ya gari'))]}
    >
      <RegisterList<'maintenance'>
        type="maintenance"
        needs={['vehicle']}
        columns={[
          textColumn(lang('Issue', 'Tatizo'), (record) => record.issue, {
            strong: true,
            // The kind of work stands under the issue, which keeps entries with similar wording
            // apart without a column of its own.
            detail: (record) => label(record.maintenanceType),
          }),
          vehicleColumn(),
          dateColumn(WORDS.date(), (record) => record.maintenanceDate),
          textColumn(lang('Vendor', 'Gereji'), (record) => record.vendorName, { phone: 'hidden' }),
          amountColumn(cost, (record) => record.costAmount),
          statusColumn(),
        ]}
      />
      <RegisterList<'work_order'>
        type="work_order"
        needs={['vehicle']}
        heading={lang('Work orders', 'Maagizo ya kazi')}
        buttons={[newAction('workOrder', label('work_order'))]}
        columns={[
          textColumn(label('work_order'), (order) => order.title, {
            strong: true,
            // The order's number is only the second line here, while the parts list shows the
            // number alone. Both have to be there for somebody to match a part to its order.
            detail: (order) => order.workOrderNumber,
          }),
          vehicleColumn(),
          dateColumn(lang('Opened', 'Lilifunguliwa'), (order) => order.openedAt),
          amountColumn(cost, (order) => order.totalCostAmount),
          statusColumn(),
        ]}
      />
      <RegisterList<'maintenance_schedule'>
        type="maintenance_schedule"
        needs={['vehicle', ...MILEAGE_TYPES]}
        heading={lang('Service schedules', 'Ratiba za huduma')}
        buttons={[newAction('maintenanceSchedule', lang('Schedule', 'Ratiba'))]}
        columns={[
          textColumn(lang('Schedule', 'Ratiba'), (schedule) => schedule.scheduleName, { strong: true }),
          vehicleColumn(),
          dateColumn(lang('Last service', 'Huduma ya mwisho'), (schedule) => schedule.lastServiceDate),
          textColumn(lang('Next due', 'Inayofuata'), nextServiceText, { phone: 'double' }),
          badgeColumn(lang('Left', 'Iliyobaki'), serviceBadge),
        ]}
      />
    </Screen>
  );
}
