/*
 * Shows the latest order and lets a pending one be accepted. An order placed from this page is
 * shown from `justPlaced`, with the reply it got; without one, the most recent order is read from
 * the server. Both cards share the same pending notice and its accept button. A successful
 * acceptance empties `justPlaced`, which moves the screen from the first card to the second.
 */
import { hasStatus, type Id } from '#contract/hosting/billing.ts';
import type { OrderInput, PlacedOrder, RecentOrder } from '#contract/hosting/records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { statusLook } from '#features/hosting-billing/terms.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { act } from '../frame/act.ts';
import { ConnectedScreen } from '../frame/connected-screen.tsx';
import { connector } from '../frame/connector.ts';
import { openNewOrderModal } from '../frame/openers.ts';
import { justPlaced, reasonOf } from './place-order.ts';

const orderLabel = () => lang('Order ID', 'Namba ya oda');
const invoiceLabel = () => lang('Invoice ID', 'Namba ya ankara');

/**
 * Goes through act, which asks for confirmation before the request because the effects reach the
 * server and the registrar. The key holds the order id, so two orders never share one.
 */
async function acceptOrderFromCard(id: Id) {
  const accepted = await act({
    key: `order:${id}:accept`,
    ask: {
      title: lang(`Accept order #${id} in WHMCS?`, `Kubali oda #${id} WHMCS?`),
      message: lang(
        'WHMCS sets the product up on the server and sends the domain to the registrar configured for its TLD.',
        'WHMCS itaandaa huduma kwenye seva na kutuma kikoa kwa msajili wake.',
      ),
      detail: lang(
        'Both steps reach outside WHMCS and cannot be undone. A domain registration is billable at the registrar.',
        'Hatua hizi haziwezi kutenduliwa. Msajili anatoza usajili wa kikoa.',
      ),
      okText: lang('Accept order', 'Kubali oda'),
      danger: true,
    },
    running: lang(`Accepting order #${id} — waiting for WHMCS…`, `Inakubali oda #${id} — inasubiri WHMCS…`),
    request: () => connector.call('POST /whmcs-connector/orders/:orderId/accept', { params: { orderId: String(id) } }),
    // An order that somebody accepted earlier comes back as a success with its own wording, not as
    // a failure.
    done: ({ alreadyAccepted }) =>
      alreadyAccepted
        ? lang(`Order #${id} was already accepted in WHMCS.`, `Oda #${id} ilishakubaliwa WHMCS.`)
        : lang(
            `Order #${id} accepted — provisioned and sent to the registrar.`,
            `Oda #${id} imekubaliwa na kutumwa kwa msajili.`,
          ),
    failed: lang(`Could not accept order #${id}`, `Imeshindwa kukubali oda #${id}`),
  });
  // The stored reply still describes the order as it was when placed. Dropping it makes View draw
  // Latest instead. Without a reply from act the card and its button stay, so the operator can try
  // again.
  if (accepted) justPlaced.value = undefined;
}

const Pending = ({ id }: { id: Id }) => (
  <Notice
    tone="warning"
    actions={
      <Button size="small" onClick={() => acceptOrderFromCard(id)}>
        {lang('Accept order in WHMCS', 'Kubali oda WHMCS')}
      </Button>
    }
  >
    {lang(
      'Pending — not yet set up on the server or sent to the registrar.',
      'Inasubiri — haijaandaliwa kwenye seva wala kutumwa kwa msajili.',
    )}
  </Notice>
);

/**
 * Placed uses this only when the order asked to be accepted. A fresh acceptance comes first, then
 * an earlier one; what remains is a refusal, shown as "No" with its reason.
 */
function acceptance({ accepted, alreadyAccepted, acceptError }: PlacedOrder): string {
  if (accepted)
    return lang('Yes — provisioned and sent to the registrar', 'Ndiyo — imeandaliwa na kutumwa kwa msajili');
  return alreadyAccepted
    ? lang('Already accepted in WHMCS', 'Ilishakubaliwa WHMCS')
    : `${WORDS.no()} — ${reasonOf(acceptError)}`;
}

/**
 * `order` is what was sent and `reply` is what came back. Ids that are missing leave out their
 * line. The pending notice depends on the reply alone, so it appears both when acceptance was not
 * requested and when it was tried and failed; in the second case the reason stands above the
 * button.
 */
function Placed({ order, reply }: { order: OrderInput; reply: PlacedOrder }) {
  return (
    <Stack>
      <Facts
        facts={[
          { label: orderLabel(), value: `#${reply.whmcsOrderId}` },
          Boolean(reply.whmcsInvoiceId) && {
            label: invoiceLabel(),
            value: dotted(`#${reply.whmcsInvoiceId}`, reply.markedPaid && lang('marked paid', 'imelipwa')),
          },
          Boolean(reply.productIds) && {
            label: lang('Product service IDs', 'Namba za huduma'),
            value: reply.productIds,
          },
          Boolean(reply.domainIds) && { label: lang('Domain IDs', 'Namba za vikoa'), value: reply.domainIds },
          order.acceptOrder && { label: lang('Accepted', 'Imekubaliwa'), value: acceptance(reply) },
        ]}
      />
      {!reply.accepted && !reply.alreadyAccepted && <Pending id={reply.whmcsOrderId} />}
    </Stack>
  );
}

/** The billing system writes its own clock's day and time, with no zone. */
const placedAt = ({ date = '' }: RecentOrder) =>
  [formatCalendarDate(date.slice(0, 10)), date.slice(11, 16)].filter(Boolean).join(', ');

/**
 * Latest spreads the order into the props, so the props object is the order itself. There is no
 * acceptance reply here, and the status alone decides whether the pending notice is drawn.
 */
function Recent(order: RecentOrder) {
  const { tone, label } = statusLook(order.status);
  return (
    <Stack>
      <Facts
        facts={[
          {
            label: orderLabel(),
            value: (
              <>
                #{order.whmcsOrderId} <Badge tone={tone}>{label}</Badge>
              </>
            ),
          },
          Boolean(order.clientName) && {
            label: lang('Client', 'Mteja'),
            value: order.whmcsClientId ? `${order.clientName} (#${order.whmcsClientId})` : order.clientName,
          },
          Boolean(order.whmcsInvoiceId) && { label: invoiceLabel(), value: `#${order.whmcsInvoiceId}` },
          { label: WORDS.total(), value: dotted(formatMoney(order.total, order.currency), order.paymentMethod) },
          { label: lang('Placed', 'Iliwekwa'), value: placedAt(order) },
        ]}
      />
      {hasStatus(order, 'pending') && <Pending id={order.whmcsOrderId} />}
    </Stack>
  );
}

function Latest() {
  // One row is enough, as the card shows a single order. An empty list leaves `order` undefined
  // below and gives the "no orders" text.
  const orders = connector.useList('GET /whmcs-connector/orders/recent', 'orders?', { query: { limit: 1 } });
  return (
    <Loaded resource={orders} failed={lang('Could not load recent orders', 'Imeshindwa kupakia oda za karibuni')}>
      {([order]) => (order ? <Recent {...order} /> : lang('No orders found in WHMCS yet.', 'Bado hakuna oda WHMCS.'))}
    </Loaded>
  );
}

/**
 * Reading the signal while drawing makes the card follow it: placing an order brings up Placed,
 * and accepting that order brings Latest back. The same words serve as the screen's title and its
 * main button.
 */
export function View() {
  const title = lang('New Order', 'Oda Mpya');
  return (
    <ConnectedScreen id="tab-orders" title={title} mainAction={{ label: title, run: openNewOrderModal }}>
      <Card id="orderResult" title={lang('Latest order', 'Oda ya mwisho')}>
        {justPlaced.value ? <Placed {...justPlaced.value} /> : <Latest />}
      </Card>
    </ConnectedScreen>
  );
}
