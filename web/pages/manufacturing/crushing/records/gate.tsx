/*
 * Shows gate passes and the deliveries that confirm them, as two tabs. The link between them is
 * the pass's actionId: deliveriesByPass indexes deliveries by it, deliveryState looks a pass up
 * there, and the confirm action fills it in under PASS_KEY for the new delivery. Clearance and
 * delivery state apply to customer sales alone, so other passes leave both columns blank.
 */
import { detailText, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { isCustomerSale, PASS_KEY, TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { readFrom } from '#features/manufacturing-records/action-data.ts';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { badgeColumn } from '#ui/table/columns.tsx';
import { flowAction } from '../../forms/open-flow.ts';
import { recordDateColumn } from '../../history/detail-columns.ts';
import { RecordTabs } from '../../shared-mode/record-tabs.tsx';
import { isPhoto, PHOTO_KEY } from '../forms/delivery-photo.tsx';
import { deliveredAt, deliveriesByPass } from '../frame/figures.ts';
import { tabs } from '../frame/names.ts';
import { isOn } from '../frame/quarry.ts';
import { deliveryStates, headOf, passTypes } from '../frame/terms.ts';
import { counted, moneyColumn, said, termColumn, typePanel } from './type-list.tsx';

/**
 * Shared by the status column and the row action, so the two agree on whether a pass has been
 * delivered.
 */
const delivered = readFrom([TYPE.delivery], deliveriesByPass);

/**
 * Makes the second line of a cell from another field of the same record, ready to be spread into a
 * column's look.
 */
const under = (key: string) => ({ detail: ({ details }: ManufacturingAction) => detailText(details, key) });

/**
 * Compares in lower case, so 'Paid' and 'paid' are equal, and takes whatever starts with 'credit'
 * as credit: 'Credit 30 days' gives the "On credit" badge. Other wording is shown as typed but in
 * lower case, without a tone, and an empty field on a sale is flagged as not cleared.
 */
function clearanceOf({ details }: ManufacturingAction): BadgeLook | undefined {
  if (!isCustomerSale(details)) return undefined;
  const cleared = detailText(details, 'Dispatch cleared by').toLowerCase();
  if (cleared === 'paid') return { label: lang('Paid', 'Imelipwa'), tone: 'success' };
  if (cleared.startsWith('credit')) return { label: lang('On credit', 'Kwa mkopo'), tone: 'warning' };
  return cleared ? { label: cleared } : { label: lang('Not cleared', 'Haijaruhusiwa'), tone: 'danger' };
}

/** Nothing for a pass that no delivery follows, nor until the deliveries are known. */
function deliveryState({ actionId, details }: ManufacturingAction) {
  // Without the check on the data, each sale would read as underway while the deliveries load, and
  // would offer a confirmation it may not need.
  if (!isCustomerSale(details) || !delivered.data) return undefined;
  return delivered.data.has(actionId) ? 'delivered' : 'underway';
}

/**
 * The photo address is read from the record itself, and isPhoto decides whether there is something
 * to open; if not, the result is false and the row has no such action. The dialog is built when it
 * is opened, not for each row.
 */
function photoAction({ details }: ManufacturingAction) {
  const [address, label] = [detailText(details, PHOTO_KEY), lang('Delivery photo', 'Picha ya mzigo')];
  const photo = () => (
    <Dialog title={label}>
      <img src={address} alt={label} style={{ maxWidth: '100%' }} />
    </Dialog>
  );
  return isPhoto(address) && { label, run: () => openDialog(photo) };
}

export function View() {
  const vehicle = said('Vehicle', { strong: true, nowrap: true, ...under('Weighbridge ticket') });
  const passes = typePanel(TYPE.pass, lang('Gate passes', 'Hati za getini'), {
    columns: [
      vehicle,
      recordDateColumn(),
      termColumn('Pass type', passTypes.label, { phone: 'hidden', ...under('Invoice ref') }),
      said('Customer', { phone: 'double', ...under('Destination') }),
      said('Product'),
      counted('Quantity (t)'),
      badgeColumn(lang('Clearance', 'Ruhusa'), clearanceOf),
      isOn(TYPE.delivery) &&
        badgeColumn(WORDS.status(), (pass) => deliveryState(pass) && deliveryStates.look(deliveryState(pass))),
    ],
    // Offered just while the sale is underway; once a delivery with this pass's id is known, the
    // action goes away.
    rowActions: (pass) => [
      deliveryState(pass) === 'underway' &&
        flowAction(TYPE.delivery, lang('Confirm delivery', 'Thibitisha kufika'), { [PASS_KEY]: pass.actionId }),
    ],
  });
  const deliveries = typePanel(TYPE.delivery, lang('Deliveries', 'Zilizofika'), {
    columns: [
      vehicle,
      {
        header: headOf('Delivered at'),
        // A delivery without a usable 'Delivered at' falls back on its 'Date', which the cell
        // formats as a plain calendar day.
        value: ({ details }) => detailText(details, 'Delivered at', 'Date'),
        cell: ({ details }) => deliveredAt(details) || formatCalendarDate(detailText(details, 'Date')),
        nowrap: true,
      },
      said('Product', under('Invoice ref')),
      counted('Delivered qty (t)'),
      said('Receiver', under('Destination')),
      said('Transporter'),
      moneyColumn('Transport amount (TZS)'),
    ],
    rowActions: (delivery) => [photoAction(delivery)],
  });
  return <RecordTabs title={tabs.label('crushing-gate')} panels={[passes, deliveries]} />;
}
