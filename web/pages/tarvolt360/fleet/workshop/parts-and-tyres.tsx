/*
 * Shows the parts that were used and the tyres that were fitted, each in its own register with an
 * action for adding one. Parts are tied to a vehicle and possibly to a work order, whose number is
 * looked up for display. Only the parts list adds up its costs.
 */
import { isCounted } from '#contract/fleet/fleet-rules.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { label } from '../../register/display.ts';
import { newAction } from '../../register/openers.ts';
import { findRecord } from '../../register/records.ts';
import { cancelledColumn, RegisterList, statusColumn, vehicleColumn } from '../../register/register-list.tsx';
import { unitColumn } from '../fleet-columns.ts';

export function View() {
  const cost = lang('Cost', 'Gharama');
  // Work orders are needed for the lookup of the order number, which stays blank when no order is
  // found. The date falls back to `issuedAt` when a part has no `usageDate`. A part that no longer
  // counts stays in the list but puts 0 into the cost column, so the total leaves it out: 40,000
  // that counts and 10,000 that does not add up to 40,000. The extra column after it shows why
  // such a row has no cost.
  return (
    <Screen
      title={lang('Parts & tyres', 'Vipuri na matairi')}
      mainAction={newAction('partsUsage', lang('Parts used', 'Vipuri'))}
    >
      <RegisterList<'parts_usage'>
        type="parts_usage"
        needs={['vehicle', 'work_order']}
        columns={[
          textColumn(lang('Part', 'Kipuri'), (part) => part.itemName, {
            strong: true,
            // Marks only parts that were issued from stock. The same flag makes the entry final in
            // the parts form.
            detail: (part) => (part.inventoryIssued ? lang('From Inventory', 'Kutoka Stoki') : ''),
          }),
          vehicleColumn(),
          textColumn(label('work_order'), (part) => findRecord('work_order', part.workOrderId)?.workOrderNumber),
          dateColumn(WORDS.date(), (part) => part.usageDate ?? part.issuedAt),
          numberColumn(WORDS.quantity(), (part) => part.quantity),
          amountColumn(cost, (part) => (isCounted(part) ? part.totalCostAmount : 0), { total: true }),
          cancelledColumn(),
        ]}
      />
      <RegisterList<'tyre_record'>
        type="tyre_record"
        needs={['vehicle']}
        heading={lang('Tyres', 'Matairi')}
        buttons={[newAction('tyreRecord', lang('Tyre', 'Tairi'))]}
        columns={[
          textColumn(lang('Tyre', 'Tairi'), (tyre) => tyre.serialNumber, {
            strong: true,
            // The form asks for brand and size in this one field, so both can appear here.
            detail: (tyre) => tyre.brand,
          }),
          vehicleColumn(),
          textColumn(lang('Position', 'Nafasi'), (tyre) => tyre.position),
          dateColumn(lang('Fitted', 'Lilifungwa'), (tyre) => tyre.installedAt),
          unitColumn(lang('Tread', 'Kashata'), (tyre) => tyre.treadDepthMm, 'mm'),
          amountColumn(cost, (tyre) => tyre.costAmount),
          statusColumn(),
        ]}
      />
    </Screen>
  );
}
