/*
 * Shows the order requests as a table screen, with a main action that starts a new request by
 * calling the opener without an id. Rows come from the shared orderRequests list, which useFresh
 * is given together with a span of one minute. Opening a row passes on just its id, so the record
 * is not handed over from the list. Progress and urgency are worked out by the request rules.
 */
import { MINUTE_MS } from '#contract/durations.ts';
import type { OrderRequest } from '#contract/procurement/order-request.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { openOrderRequest } from '../frame/openers.ts';
import { orderRequests } from '../frame/procurement-data.ts';
import { Status, statusBadge } from '../frame/statuses.tsx';
import { printOrderRequest } from '../printing/print-documents.ts';
import { coverage, urgency } from './request-rules.ts';

/**
 * The row click and the Open action share this, so both lead to the same place.
 */
const open = (request: OrderRequest) => openOrderRequest(request.orderRequestId);

export function View() {
  useFresh(orderRequests, MINUTE_MS);
  return (
    <Screen
      id="tab-requests"
      title={lang('Order Requests', 'Maombi ya Oda')}
      mainAction={{ label: lang('New Order Request', 'Ombi Jipya la Oda'), run: () => openOrderRequest() }}
    >
      <RecordList<OrderRequest>
        source={orderRequests}
        rowKey={(request) => request.orderRequestId}
        failed={lang('Failed to load order requests', 'Imeshindwa kupakia maombi ya oda')}
        empty={lang('No order requests yet.', 'Bado hakuna maombi ya oda.')}
        columns={[
          textColumn(lang('Request', 'Ombi'), (request) => request.orderRequestNumber, { strong: true, nowrap: true }),
          textColumn(
            lang('Requested by', 'Mwombaji'),
            (request) => request.requestedByName || lang('Team member', 'Mfanyakazi'),
            {
              // The department is a detail of the requester's column and has no column of its own.
              detail: (request) => request.department,
            },
          ),
          dateColumn(lang('Needed', 'Inahitajika'), (request) => request.neededBy),
          numberColumn(lang('Items', 'Bidhaa'), (request) => request.lines.length),
          textColumn(lang('Ordered', 'Zimeagizwa'), (request) => coverage(request.lines), { align: 'end' }),
          {
            header: WORDS.status(),
            // The cell draws badges, so the column also gives its value as plain text: the status
            // label, without the urgency.
            value: (request) => statusBadge(request.status).label,
            phone: 'status',
            // Urgency is false for a request that isn't urgent, and then the status stands alone.
            cell: (request) => <Status of={request.status} beside={urgency(request)} />,
          },
        ]}
        onRowClick={open}
        rowActions={(request) => [
          { label: WORDS.open(), run: () => open(request) },
          { label: WORDS.print(), run: () => printOrderRequest(request) },
        ]}
      />
    </Screen>
  );
}
