/*
 * Shows one order request and, while it is open to order, lets the buyer turn its lines into
 * purchase orders, one supplier at a time. RequestReview holds the current request and chooses
 * between an ordering form and a plain dialog by its status. Each order made returns an updated
 * request, which starts a new form for what is left or ends in the plain dialog. Changes to the
 * shared purchase orders cause the request to be read again, and the form then fits the typed
 * quantities to what is still open.
 */
import { Printer } from 'lucide-preact';
import { useEffect, useRef, useState } from 'preact/hooks';
import type { OrderRequest } from '#contract/procurement/order-request.ts';
import { requestFrom } from '#contract/procurement/served-records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { procErrText } from '#features/purchase-orders/failure-text.ts';
import { purchaseOrders, writerBranch } from '#features/purchase-orders/order-requests.ts';
import { SupplierPicker } from '#features/suppliers/supplier-picker.tsx';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Dialog, type DialogProps } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { viewPurchaseOrder } from '../frame/openers.ts';
import { readOrderRequest } from '../frame/procurement-data.ts';
import { Status } from '../frame/statuses.tsx';
import { printOrderRequest } from '../printing/print-documents.ts';
import { isOpenToOrder, orMoney, urgency } from './request-rules.ts';
import { ReviewLines, type Take } from './review-lines.tsx';

/**
 * Shared by the form and the plain dialog, so id, size, title and actions stay the same when the
 * review changes from one to the other.
 */
function frameOf(request: OrderRequest): DialogProps {
  return {
    id: 'orOverlay',
    size: 'wide',
    title: request.orderRequestNumber,
    actions: (
      <>
        <Status of={request.status} beside={urgency(request)} />
        <IconButton icon={Printer} size="small" label={WORDS.print()} onClick={() => printOrderRequest(request)} />
      </>
    ),
  };
}

/**
 * Notes are listed only if there are some, while an empty department or date keeps its label.
 */
function RequestFacts({ request }: { request: OrderRequest }) {
  return (
    <Facts
      facts={[
        {
          label: lang('Requested by', 'Mwombaji'),
          value: request.requestedByName || lang('Team member', 'Mfanyakazi'),
        },
        { label: WORDS.department(), value: request.department },
        { label: lang('Needed by', 'Inahitajika kabla ya'), value: formatCalendarDate(request.neededBy) },
        !!request.notes && { label: WORDS.notes(), value: request.notes, wide: true },
      ]}
    />
  );
}

function OrderGroups({ request }: { request: OrderRequest }) {
  // Without orders the whole card is left out, heading included.
  if (request.purchaseOrders.length === 0) return null;
  return (
    <Card title={lang('Purchase Orders', 'Oda za Manunuzi')}>
      <ItemList>
        {request.purchaseOrders.map((group) => (
          <Item
            key={group.purchaseOrderId}
            title={dotted(group.purchaseOrderNumber, group.supplierName)}
            detail={orMoney(group)}
            trailing={group.status && <Status of={group.status} />}
            onClick={() => viewPurchaseOrder(group.purchaseOrderId)}
          />
        ))}
      </ItemList>
    </Card>
  );
}

/** The lines that are still open, each with what was typed for it so far. */
function openTakes({ lines }: OrderRequest, typed: readonly Take[] = []): Take[] {
  // Starts from the request's lines, so a line that has been fully ordered loses its take even if
  // something was typed for it.
  return lines
    .filter(({ quantityOpen }) => quantityOpen > 0)
    .map(({ orderRequestLineId, quantityOpen }) => {
      const earlier = typed.find((take) => take.orderRequestLineId === orderRequestLineId);
      const start = { orderRequestLineId, isPicked: true, quantity: quantityOpen, unitCost: 0 };
      // What was typed is kept, but never above what is open: a typed 8 becomes 5 when 5 are open,
      // and a typed 3 stays 3. A line without an earlier take starts ticked with all that is open.
      return earlier ? { ...earlier, quantity: Math.min(earlier.quantity, quantityOpen) } : start;
    });
}

/**
 * A ticked line with quantity 0 counts as not taken. Validation and submit both use this, so what
 * is checked is what is sent.
 */
const taken = (takes: readonly Take[]) => takes.filter(({ isPicked, quantity }) => isPicked && quantity > 0);

/**
 * Takes start with cost 0, so the buyer has to enter a cost for each line taken. Lines left out
 * may stay at 0.
 */
function takesProblem(takes: readonly Take[]): string | false {
  if (taken(takes).length === 0) return lang('Select at least one line', 'Chagua angalau mstari mmoja');
  return (
    taken(takes).some(({ unitCost }) => unitCost <= 0) &&
    lang('Enter the purchase cost for each selected line', 'Weka bei ya kununulia kwa kila mstari uliochaguliwa')
  );
}

/**
 * The result is truthy once the request is cancelled, and the caller closes the review only then.
 * Declining the question or a failed call leaves it open.
 */
function cancelRequest(request: OrderRequest) {
  return runRequest({
    confirm: lang('Cancel this order request?', 'Ghairi ombi hili la oda?'),
    request: () => companyData.call('POST /procurement/order-requests/:orderRequestId/cancel', { params: request }),
    success: lang('Order request cancelled', 'Ombi la oda limeghairiwa'),
    failure: procErrText,
  });
}

interface OrderingProps {
  request: OrderRequest;
  /**
   * Receives the request as it stands after the order, so that the parent can start the next one
   * from it.
   */
  onOrdered: (request: OrderRequest) => void;
  close: () => void;
}

/**
 * Lives for one order only. The parent gives it a new key after each order, so these initial
 * values apply afresh.
 */
function OrderingReview({ request, onOrdered, close }: OrderingProps) {
  const form = useForm({
    initial: { supplierId: '', supplierName: '', expectedDeliveryDate: '', notes: '', takes: openTakes(request) },
    validate: (values) => ({ takes: takesProblem(values.takes) }),
    // The tick is form state and is removed from each line before sending. An empty date and a
    // blank note are sent as undefined, not as empty strings.
    async submit({ supplierId, supplierName, expectedDeliveryDate, notes, takes: chosen }) {
      const result = await companyData.call('POST /procurement/order-requests/:orderRequestId/purchase-orders', {
        params: request,
        body: {
          branchId: request.branchId || writerBranch(),
          supplierId,
          supplierName,
          lines: taken(chosen).map(({ isPicked: _picked, ...line }) => line),
          expectedDeliveryDate: expectedDeliveryDate || undefined,
          notes: notes.trim() || undefined,
        },
      });
      // Success returns the whole result because onSaved reads the updated request from it. A
      // failure returns the text to show.
      return result.ok ? result : procErrText(result);
    },
    // If the reply has no request, the one already shown is passed on, so the form still starts
    // again.
    onSaved({ orderRequest }) {
      toast(lang('Purchase order created', 'Oda ya manunuzi imeundwa'));
      onOrdered(orderRequest ? requestFrom(orderRequest) : request);
    },
  });
  const { fields } = form;

  // A colleague's order takes from what is open, and nothing from what was typed here.
  const openQuantities = request.lines.map((line) => line.quantityOpen).join();
  // The effect depends on the joined quantities, such as "3,0,5", and not on the request, which is
  // a new object after each reading. It therefore runs when an amount has changed, and a reading
  // that changes only payments leaves the takes alone.
  useEffect(() => {
    fields.takes.value = openTakes(request, fields.takes.value);
  }, [openQuantities]);

  return (
    <FormDialog
      {...frameOf(request)}
      form={form}
      columns={3}
      submitLabel={lang('Create purchase order', 'Unda oda ya manunuzi')}
      footer={
        <Button onClick={async () => (await cancelRequest(request)) && close()}>
          {lang('Cancel request', 'Ghairi ombi')}
        </Button>
      }
    >
      <RequestFacts request={request} />
      <ReviewLines request={request} takes={fields.takes} />
      <SupplierPicker
        id="orSupplier"
        field={fields.supplierId}
        nameField={fields.supplierName}
        required={lang('Select a supplier', 'Chagua msambazaji')}
      />
      <DateField
        id="orExpect"
        field={fields.expectedDeliveryDate}
        label={lang('Expected Delivery', 'Tarehe ya Kuletwa')}
      />
      <TextField id="orPoNote" field={fields.notes} label={lang('Note on the order', 'Maelezo ya oda')} />
      <OrderGroups request={request} />
    </FormDialog>
  );
}

function RequestReview({ opened, close }: { opened: OrderRequest; close: () => void }) {
  const [request, setRequest] = useState(opened);
  const [ordersMade, setOrdersMade] = useState(0);
  const orders = purchaseOrders.data;
  // Holds the list as it was at the first render, so that the effect can tell a later change from
  // its own first run.
  const ordersAtOpening = useRef(orders);

  // An order opened from here may be paid, cancelled or deleted while the review stays open beneath it.
  useEffect(() => {
    // The request was just handed over, so nothing is read until the shared orders have been
    // replaced.
    if (orders === ordersAtOpening.current) return undefined;
    const reading = new AbortController();
    // A failed reading leaves the shown request in place. The cleanup aborts a reading when the
    // orders change again or the review closes, so an older reply can't overwrite a newer one.
    void readOrderRequest(opened.orderRequestId, reading.signal).then((result) => result.ok && setRequest(result.data));
    return () => reading.abort();
  }, [orders]);

  // The counter is the form's key. Raising it discards the old form with its supplier, date, note
  // and takes, which setting the request alone would not do.
  function startNextOrder(next: OrderRequest) {
    setRequest(next);
    setOrdersMade(ordersMade + 1);
  }

  // Decided anew on each render, so the form gives way to the plain dialog once an order or a new
  // reading leaves the request in another status.
  if (isOpenToOrder(request)) {
    return <OrderingReview key={ordersMade} request={request} onOrdered={startNextOrder} close={close} />;
  }
  return (
    <Dialog {...frameOf(request)}>
      <Stack>
        <RequestFacts request={request} />
        <ReviewLines request={request} />
        <OrderGroups request={request} />
      </Stack>
    </Dialog>
  );
}

export function openRequestReview(request: OrderRequest): void {
  void openDialog((close) => <RequestReview opened={request} close={close} />);
}
