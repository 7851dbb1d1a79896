/*
 * Draws the lines of an order request as a table, either to read or to choose what goes into the
 * next purchase order. The choices are not kept here: they live in the form field passed as takes,
 * and each cell looks up its line's take there and writes changes back. A line without a take is
 * drawn as plain text, which covers both the read-only review and lines with nothing left to
 * order.
 */
import type { OrderRequest, RequestLine } from '#contract/procurement/order-request.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import type { Field } from '#ui/form/field.ts';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { viewPurchaseOrder } from '../frame/openers.ts';

/** What the buyer takes of one line into the next order. */
export interface Take {
  /**
   * Ties the take to its line. Takes are found by this id and not by position, because lines that
   * are no longer open have none.
   */
  orderRequestLineId: string;
  isPicked: boolean;
  quantity: number;
  /**
   * Starts at 0, which the form refuses for a line that is taken.
   */
  unitCost: number;
}

function LineNotes({ line, request }: { line: RequestLine; request: OrderRequest }) {
  // An allocation can name an order that the request no longer lists. Such an order gets no link,
  // since only the ids collected here are let through.
  const existing = new Set(request.purchaseOrders.map(({ purchaseOrderId }) => purchaseOrderId));
  const detail = dotted(line.sku, line.note);
  return (
    <>
      {detail && (
        <Text size="small" tone="neutral">
          {detail}
        </Text>
      )}
      {line.allocations
        .filter(({ purchaseOrderId }) => existing.has(purchaseOrderId))
        .map(({ purchaseOrderId, purchaseOrderNumber, supplierName }) => (
          <Button key={purchaseOrderId} variant="link" size="small" onClick={() => viewPurchaseOrder(purchaseOrderId)}>
            {`${purchaseOrderNumber || 'PO'} · ${supplierName}`}
          </Button>
        ))}
    </>
  );
}

/** With `takes`, each line that is still open can be ticked and given a quantity and a cost. */
export function ReviewLines({ request, takes }: { request: OrderRequest; takes?: Field<Take[]> }) {
  // Undefined without takes and for a line that isn't open. The cells below rely on this to fall
  // back to plain content.
  const takeOf = (line: RequestLine) =>
    takes?.value.find((take) => take.orderRequestLineId === line.orderRequestLineId);
  const [toOrder, cost] = [lang('To order', 'Ya kuagiza'), lang('Cost', 'Bei')];

  // Builds a new array with a new object for the changed take and assigns it, so the field sees
  // the change. The other takes keep their objects.
  function change({ orderRequestLineId }: Take, changes: Partial<Take>) {
    if (!takes) return;
    takes.value = takes.value.map((take) =>
      take.orderRequestLineId === orderRequestLineId ? { ...take, ...changes } : take,
    );
  }

  function itemCell(line: RequestLine) {
    const take = takeOf(line);
    return (
      <Stack gap="none" align="start">
        {take ? (
          <CheckboxField
            label={line.itemName}
            value={take.isPicked}
            onChange={(isPicked) => change(take, { isPicked })}
          />
        ) : (
          <span>{line.itemName}</span>
        )}
        <LineNotes line={line} request={request} />
      </Stack>
    );
  }

  function quantityCell(line: RequestLine) {
    const take = takeOf(line);
    // An unticked or read-only line shows the open quantity as text. The typed quantity stays in
    // its take, so ticking the line again brings it back.
    if (!take?.isPicked) return formatQuantity(line.quantityOpen);
    return (
      <NumberField
        aria-label={`${toOrder}: ${line.itemName}`}
        min={0}
        max={line.quantityOpen}
        value={take.quantity}
        onChange={(quantity) => change(take, { quantity })}
      />
    );
  }

  // Filled only for ticked lines. Without takes the whole column is dropped, so a read-only review
  // has no empty cost column.
  function costCell(line: RequestLine) {
    const take = takeOf(line);
    if (!take?.isPicked) return null;
    return (
      <MoneyField
        aria-label={`${cost}: ${line.itemName}`}
        placeholder={cost}
        value={take.unitCost}
        onChange={(unitCost) => change(take, { unitCost })}
      />
    );
  }

  return (
    <Table<RequestLine>
      cards
      label={lang('Requested Items', 'Bidhaa Zinazoombwa')}
      rows={request.lines}
      rowKey={(line) => line.orderRequestLineId}
      columns={[
        { header: WORDS.item(), cell: itemCell },
        textColumn(
          lang('Requested', 'Imeombwa'),
          (line) => `${formatQuantity(line.quantityRequested)} ${line.unitOfMeasure ?? ''}`,
          {
            align: 'end',
            nowrap: true,
          },
        ),
        numberColumn(lang('Ordered', 'Imeagizwa'), (line) => line.quantityOrdered),
        { header: toOrder, align: 'end', width: '8rem', cell: quantityCell },
        takes && { header: cost, align: 'end', width: '10rem', cell: costCell },
      ]}
    />
  );
}
