/*
 * Opens a drawer for one order, with its facts, the actions now possible and a history of what was
 * recorded against it. The order itself is taken from the shared orders list by its number, while
 * the history is read separately, with one request for each type of step. Both meet in
 * describeOrder, which can run before the history has arrived, so whatever depends on the steps
 * has to allow for their absence.
 */
import { inOrder } from '#contract/in-order.ts';
import { detailText, itemRows, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { ORDER_KEY, type ProductionOrder } from '#contract/manufacturing/order.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { type Resource, useFollow, useResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { formatCalendarDate, formatDateTime } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { Timeline, type TimelineEntry } from '#ui/display/timeline.tsx';
import { dataOf, Loaded, partOf } from '#ui/feedback/loaded.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { correctionActions } from '../../corrections/correctable-list.tsx';
import { valueText } from '../../corrections/correction-patch.ts';
import { detailLine } from '../../history/action-words.ts';
import { actorName, typeLabel } from '../../history/feed.ts';
import { orders } from '../factory-data.ts';
import { orderStep, stepsOf } from './order-steps.ts';
import { isOpen, orderStatuses, qualityOf, qualityResults, quantityText, statusOf } from './order-terms.ts';

/**
 * The types of record that make up an order's history. A type left out here is never asked for and
 * so does not show in the timeline.
 */
const STEPS = ['material-issue', 'order-update', 'qc-check', 'scrap-rework', 'batch-close', 'dispatch-confirm'];

/** Latest first. A server may send the steps of other orders too. */
async function readSteps(order: string): Promise<Result<ManufacturingAction[]>> {
  // The requests start together, so the wait is that of the slowest and not the sum of them all.
  const reads = STEPS.map((type) =>
    companyData.rows('GET /manufacturing/actions', 'actions?', { query: { type, order } }),
  );
  const steps: ManufacturingAction[] = [];
  for (const result of await Promise.all(reads)) {
    // One failed read fails the whole history, since a timeline with a type of step silently
    // absent would mislead. If several fail, the first in the order of STEPS is reported.
    if (!result.ok) return result;
    steps.push(...result.data.filter(({ details }) => detailText(details ?? {}, ORDER_KEY) === order));
  }
  // The arguments are swapped to put the latest first. The rows arrive grouped by type, so without
  // this sort the history would run type by type.
  return succeed(steps.toSorted((one, other) => inOrder(other.createdAt, one.createdAt)));
}

type Steps = Resource<ManufacturingAction[]>;

function entryOf({ actionType, details, createdAt, actorUserId }: ManufacturingAction): TimelineEntry {
  // The order number is taken out because the drawer already names the order; repeating it on each
  // entry would add nothing.
  const { [ORDER_KEY]: _order, ...others } = details;
  // A record with item rows is described by those rows alone; any other by a line of its remaining
  // details.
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

/**
 * The raising of the order is not among the steps read, so it is made up from the order's own
 * date. It goes last because the steps run from latest to earliest, and it leaves an order without
 * steps with one entry.
 */
function OrderHistory({ order, steps }: { order: ProductionOrder; steps: Steps }) {
  const raised = { title: lang('Order raised', 'Oda imeundwa'), time: formatDateTime(order.createdAt) };
  return <Loaded resource={steps}>{(all) => <Timeline entries={[...all.map(entryOf), raised]} />}</Loaded>;
}

/**
 * What can be done depends on whether the order is open. An open order can be updated, scrapped or
 * reworked, and corrected itself. Once it is closed, corrections go to the record that closed it.
 */
function actionsOn(order: ProductionOrder, steps: Steps): RecordLook['actions'] {
  if (!isOpen(order)) {
    // As the steps run latest first, this finds the most recent closing if there are several.
    // While the history is loading or has failed there is none, and the correction actions are
    // simply left out.
    const closing = dataOf(steps)?.find(({ actionType }) => actionType === 'batch-close');
    const issue = orderStep(
      order,
      'material-issue',
      lang('Issue forgotten materials', 'Toa malighafi zilizosahaulika'),
    );
    return [...stepsOf(order), issue, ...(closing ? correctionActions(closing) : [])];
  }
  return [
    ...stepsOf(order),
    orderStep(order, 'order-update', lang('Update order', 'Sasisha oda')),
    orderStep(order, 'scrap-rework', lang('Scrap / rework', 'Uharibifu / kurudia')),
    ...correctionActions(order),
  ];
}

/**
 * Works from the order and steps it is given and keeps nothing itself, so a change in either is
 * shown the next time it is called.
 */
function describeOrder(order: ProductionOrder, steps: Steps): RecordLook {
  const quality = qualityResults.look(qualityOf(order));
  return {
    name: order.productName,
    description: order.orderNumber,
    badge: orderStatuses.look(statusOf(order)),
    actions: actionsOn(order, steps),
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
    tabs: [
      { id: 'history', label: lang('History', 'Historia'), content: <OrderHistory order={order} steps={steps} /> },
    ],
  };
}

/**
 * Takes a number and not an order, so the drawer shows the order as it stands in the list and not
 * a copy from the time of the click.
 */
export function openOrderDetail(orderNumber: string): void {
  const source = partOf(orders, (all) => all.find((order) => order.orderNumber === orderNumber));
  void openDialog(() => {
    // The order number is the dependency, so the steps are read again only for another order or
    // when the resource itself is refreshed.
    const read = useResource(() => readSteps(orderNumber), [orderNumber]);
    const steps = useFollow(read, '/manufacturing');
    return (
      <RecordDrawer
        source={source}
        kind={typeLabel('production-order')}
        describe={(order) => describeOrder(order, steps)}
      />
    );
  });
}
