/*
 * Turns stored statuses into coloured badges in both languages. One table gives the tone and the
 * Swahili, while the English is made from the status itself. An order shows its own status and,
 * once goods have come, its payment status beside it.
 */
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { inWords } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { Badge, type BadgeLook } from '#ui/display/badge.tsx';
import { Row } from '#ui/screen/layout.tsx';
import type { Tone } from '#ui/theme/tone.ts';

/**
 * Keys must be in lower case, because a status is lowered before it is looked up.
 */
const STATUSES: Record<string, [tone: Tone, swahili: string]> = {
  approved: ['success', 'Imeidhinishwa'],
  complete: ['success', 'Imekamilika'],
  received: ['success', 'Imepokelewa'],
  active: ['success', 'Hai'],
  posted: ['success', 'Imeandikwa'],
  fully_received: ['success', 'Imepokelewa yote'],
  ordered: ['success', 'Imeagizwa'],
  paid: ['success', 'Imelipwa'],
  rejected: ['danger', 'Imekataliwa'],
  overdue: ['danger', 'Imechelewa'],
  cancelled: ['danger', 'Imeghairiwa'],
  unpaid: ['danger', 'Haijalipwa'],
  partial: ['warning', 'Sehemu'],
  pending: ['warning', 'Inasubiri'],
  on_hold: ['warning', 'Imesimamishwa'],
  partially_received: ['warning', 'Imepokelewa sehemu'],
  partially_ordered: ['warning', 'Imeagizwa sehemu'],
  partially_paid: ['warning', 'Imelipwa sehemu'],
  draft: ['neutral', 'Rasimu'],
  credited: ['neutral', 'Imepunguzwa'],
  sent: ['info', 'Imetumwa'],
  submitted: ['info', 'Imewasilishwa'],
  good: ['info', 'Nzuri'],
  inactive: ['info', 'Si hai'],
  unknown: ['info', 'Haijulikani'],
};

export function statusBadge(stored: string | undefined): BadgeLook {
  // An empty status is treated like a missing one, and both read as unknown.
  const status = stored?.toLowerCase() || 'unknown';
  // A status outside the table still gets a badge, in the info tone and with its English words in
  // both languages.
  const [tone, swahili] = STATUSES[status] ?? ['info', inWords(status)];
  return { tone, label: lang(inWords(status), swahili) };
}

/** Only goods that have come make something payable. */
function paymentBadge({ status, paymentStatus = 'unpaid' }: PurchaseOrder): BadgeLook | undefined {
  // An order with nothing received gets no second pill. A fully received one without a payment
  // status counts as unpaid and shows in the danger tone.
  if (status !== 'partially_received' && status !== 'fully_received') return undefined;
  // Part payment has a shorter English label here than the table's words would give.
  if (paymentStatus === 'partially_paid') return { tone: 'warning', label: lang('Part-paid', 'Imelipwa sehemu') };
  return statusBadge(paymentStatus);
}

/** A status, and perhaps a second pill beside it. */
export function Status({ of, beside }: { of: string | undefined; beside?: BadgeLook | false | undefined }) {
  const { tone, label } = statusBadge(of);
  return (
    <Row gap="tight">
      <Badge tone={tone}>{label}</Badge>
      {beside && <Badge tone={beside.tone}>{beside.label}</Badge>}
    </Row>
  );
}

export function OrderStatus({ order }: { order: PurchaseOrder }) {
  return <Status of={order.status} beside={paymentBadge(order)} />;
}
