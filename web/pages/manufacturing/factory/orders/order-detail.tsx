import { detailText, itemRows, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { ORDER_KEY, type ProductionOrder } from '#contract/manufacturing/order.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate, formatDateTime } from '#core/time/dates.ts';
import { readFrom } from '#features/manufacturing-records/action-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { Timeline, type TimelineEntry } from '#ui/display/timeline.tsx';
import { Loaded, partOf } from '#ui/feedback/loaded.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { correctionActions } from '../../corrections/correctable-list.tsx';
import { valueText } from '../../corrections/correction-patch.ts';
import { flowAction } from '../../forms/open-flow.ts';
import { detailLine } from '../../history/action-words.ts';
import { actorName, typeLabel } from '../../history/feed.ts';
import { orders } from '../factory-data.ts';
import { closingOf } from './closing.ts';
import { productOf } from './order-forms.ts';
import { isOpen, orderStatuses, qualityOf, qualityResults, quantityText, statusOf } from './order-terms.ts';

const steps = readFrom(
  ['material-issue', 'order-update', 'qc-check', 'scrap-rework', 'batch-close', 'dispatch-confirm'],
  (actions) => actions.toSorted((one, other) => other.createdAt.localeCompare(one.createdAt)),
);

function entryOf({ actionType, details, createdAt, actorUserId }: ManufacturingAction): TimelineEntry {
  const { [ORDER_KEY]: _order, ...others } = details;
  const rows = itemRows(details.items);
  return {
    title: typeLabel(actionType),
    time: formatDateTime(createdAt),
    detail: dotted(
      rows.length > 0 ? valueText(rows) : detailLine({ actionType, details: others }),
      actorName(actorUserId),
    ),
  };
}

function OrderHistory({ order }: { order: ProductionOrder }) {
  const raised = { title: lang('Order raised', 'Oda imeundwa'), time: formatDateTime(order.createdAt) };
  return (
    <Loaded resource={steps}>
      {(all) => (
        <Timeline
          entries={[
            ...all.filter(({ details }) => detailText(details, ORDER_KEY) === order.orderNumber).map(entryOf),
            raised,
          ]}
        />
      )}
    </Loaded>
  );
}

/** The likeliest next step comes first. */
function actionsOn(order: ProductionOrder): RecordLook['actions'] {
  const step = (flow: string, label: string) =>
    flowAction(flow, label, { [ORDER_KEY]: order.orderNumber, ...productOf({}, order.productName) });
  const closing = closingOf(order);
  if (!isOpen(order))
    return [step('dispatch-confirm', lang('Dispatch', 'Safirisha')), ...(closing ? correctionActions(closing) : [])];
  const issue = step('material-issue', lang('Issue materials', 'Toa malighafi'));
  const check = step('qc-check', lang('QC check', 'Ukaguzi wa ubora'));
  const close = step('batch-close', lang('Close batch', 'Funga kundi'));
  const beforePass = statusOf(order) === 'planned' ? issue : check;
  const next = order.qcStatus === 'pass' ? close : beforePass;
  return [
    ...new Set([next, issue, check, close]),
    step('order-update', lang('Update order', 'Sasisha oda')),
    step('scrap-rework', lang('Scrap / rework', 'Uharibifu / kurudia')),
    ...correctionActions(order),
  ];
}

function describeOrder(order: ProductionOrder): RecordLook {
  const quality = qualityResults.look(qualityOf(order));
  return {
    name: order.productName,
    description: order.orderNumber,
    badge: orderStatuses.look(statusOf(order)),
    actions: actionsOn(order),
    summary: (
      <Facts
        facts={[
          { label: WORDS.quantity(), value: quantityText(order) },
          { label: lang('Quality', 'Ubora'), value: quality.label, tone: quality.tone },
          { label: lang('Due', 'Mwisho'), value: formatCalendarDate(order.dueAt) },
          { label: lang('Line / Shift', 'Laini / Zamu'), value: dotted(order.lineLabel, order.shiftLabel) },
          order.notes && { label: WORDS.notes(), value: order.notes, wide: true },
        ]}
      />
    ),
    tabs: [{ id: 'history', label: lang('History', 'Historia'), content: <OrderHistory order={order} /> }],
  };
}

export function openOrderDetail(orderNumber: string): void {
  const source = partOf(orders, (all) => all.find((order) => order.orderNumber === orderNumber));
  void openDialog(() => <RecordDrawer source={source} kind={typeLabel('production-order')} describe={describeOrder} />);
}
