/*
 * Sends a new order or the adoption of a domain to the connector, and turns the reply into one
 * text with a warning flag. placeOrder is the way in: it checks the cooldown, send picks the
 * endpoint and the matching outcome builder, and success starts the cooldown. An ordinary order
 * that succeeds is also kept in justPlaced with the input it came from. Steps that failed after
 * the order itself went through show up as warnings in a successful outcome, not as a failed
 * request.
 */
import { signal } from '@preact/signals';
import type { AdoptedDomain, OrderInput, PlacedOrder } from '#contract/hosting/records.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { worded } from '#features/hosting-billing/api-error.ts';
import { connector } from '../frame/connector.ts';
import { orderPlaceFingerprint } from './order-draft.ts';

const ORDER_PLACE_COOLDOWN_MS = 60_000;

/**
 * Maps a fingerprint to the time, in milliseconds, until which it is held back. It lives in module
 * memory, so reloading the page empties it; an expired entry may stay but no longer blocks.
 */
const cooldowns = new Map<string, number>();

/**
 * Undefined until an ordinary order succeeds, and again as soon as an adoption is sent. An
 * ordinary order that fails leaves the earlier value in place.
 */
export const justPlaced = signal<{ order: OrderInput; reply: PlacedOrder } | undefined>(undefined);

/**
 * Uses || so that an empty error text also becomes 'unknown'.
 */
export const reasonOf = (error?: string) => error || lang('unknown', 'haijulikani');

function acceptanceNote({ accepted, alreadyAccepted, acceptError }: PlacedOrder): string {
  if (accepted)
    return lang('accepted — provisioned and sent to the registrar', 'imekubaliwa, imeandaliwa na kutumwa kwa msajili');
  return alreadyAccepted
    ? lang('WHMCS had already accepted it', 'WHMCS ilishaikubali')
    : `${lang('accept failed', 'haikukubaliwa')}: ${reasonOf(acceptError)}`;
}

function priceNote(price: number, { recurringPriceApplied, recurringPriceError: error }: PlacedOrder): string {
  if (recurringPriceApplied)
    return lang(`custom price ${price} on invoice + recurring`, `bei maalum ${price} kwa ankara na kila mzunguko`);
  return (
    lang('custom first price set', 'bei maalum ya kwanza imewekwa') +
    (error ? `; ${lang('recurring stamp failed', 'ya kila mzunguko imeshindwa')}: ${error}` : '')
  );
}

/**
 * Only steps that were asked for get a note: an entry is false otherwise and adds nothing to the
 * text. The != null test lets a price override of 0 through. Order 12 with invoice 40, marked paid
 * as asked, reads 'Order #12 placed. Invoice #40 (marked paid)'.
 */
function placedOutcome({ markAsPaid, acceptOrder, priceOverride }: OrderInput, reply: PlacedOrder) {
  const { whmcsOrderId: id, whmcsInvoiceId: invoiceId, markedPaid } = reply;
  const notes = [
    markAsPaid &&
      (markedPaid
        ? lang('marked paid', 'imelipwa')
        : `${lang('mark-paid failed', 'malipo hayakurekodiwa')}: ${reasonOf(reply.markedPaidError)}`),
    acceptOrder && acceptanceNote(reply),
    priceOverride != null && priceNote(priceOverride, reply),
  ];
  const invoice = invoiceId ? ` ${lang('Invoice', 'Ankara')} #${invoiceId}` : '';
  return {
    text:
      lang(`Order #${id} placed.`, `Oda #${id} imewekwa.`) +
      invoice +
      notes.map((note) => (note ? ` (${note})` : '')).join(''),
    isWarning:
      (markAsPaid && !markedPaid) ||
      (acceptOrder && !reply.accepted && !reply.alreadyAccepted) ||
      Boolean(reply.recurringPriceError),
  };
}

function adoptedOutcome({
  whmcsDomainId = '?',
  whmcsOrderId = '?',
  registrarAssigned,
  activated,
  renewed,
  markedPaid,
  ...reply
}: AdoptedDomain) {
  // With ??, a price of 0 is still shown as a price; only a missing one falls back to the words.
  const price = reply.priceUsed ?? lang('the TLD renewal price', 'bei ya kuhuisha');
  const sentences = [
    lang(
      `Domain #${whmcsDomainId} created on order #${whmcsOrderId}`,
      `Kikoa #${whmcsDomainId} kimeundwa kwa oda #${whmcsOrderId}`,
    ),
    registrarAssigned && lang(`Registrar set to ${registrarAssigned}`, `Msajili ni ${registrarAssigned}`),
    reply.bundledWithHosting
      ? lang('Recorded free with hosting (0.00 recurring)', 'Ni bure pamoja na hosting')
      : lang(`Billed separately at ${price}`, `Kinatozwa peke yake kwa ${price}`),
    activated
      ? lang('Marked Active', 'Kimewekwa hai')
      : `${lang('Could not activate', 'Hakikuwekwa hai')}: ${reasonOf(reply.activateError)}`,
    renewed
      ? lang('Renewed at the registrar', 'Kimehuishwa kwa msajili')
      : `${lang('Registrar renew failed', 'Hakikuhuishwa')}: ${reasonOf(reply.renewError)}`,
    markedPaid === false && `${lang('Mark-paid failed', 'Malipo hayakurekodiwa')}: ${reasonOf(reply.markedPaidError)}`,
  ];
  // filter drops the sentences that came out false before joining. markedPaid is compared with
  // false because undefined produces no sentence and should raise no warning either.
  return {
    text: `${sentences.filter(Boolean).join('. ')}.`,
    isWarning: !activated || renewed === false || markedPaid === false,
  };
}

async function send(order: OrderInput, bundledWithHosting: boolean) {
  if (order.domainType === 'adopt') {
    // Cleared before the request, so the previous order's result doesn't linger while a domain is
    // being adopted, whether or not that succeeds.
    justPlaced.value = undefined;
    return mapResult(
      await connector.call('POST /whmcs-connector/orders/adopt-domain', { body: { ...order, bundledWithHosting } }),
      adoptedOutcome,
    );
  }
  // bundledWithHosting is not added to this body; only an adoption carries it.
  const placed = await connector.call('POST /whmcs-connector/orders', { body: order });
  if (placed.ok) justPlaced.value = { order, reply: placed.data };
  return mapResult(placed, (reply) => placedOutcome(order, reply));
}

/**
 * Returns the bare wait message, without sending anything, while the same fingerprint is cooling
 * down; otherwise the result object with ok. Callers have to tell the two apart.
 */
export async function placeOrder(order: OrderInput, bundledWithHosting: boolean) {
  const key = orderPlaceFingerprint(order);
  // An unknown fingerprint counts as 0, which is long past, so a first attempt goes through.
  if ((cooldowns.get(key) ?? 0) > Date.now())
    return lang(
      'That exact order was just submitted — wait a moment so you do not create a second invoice.',
      'Oda hiyohiyo imetumwa sasa hivi — subiri kidogo usitoe ankara ya pili.',
    );
  const outcome = await worded(
    send(order, bundledWithHosting),
    lang('Could not place the order', 'Imeshindwa kuweka oda'),
  );
  // A failed attempt sets no cooldown and can be retried at once. The minute is counted from the
  // reply, not from the click, so a slow request doesn't use it up.
  if (outcome.ok) cooldowns.set(key, Date.now() + ORDER_PLACE_COOLDOWN_MS);
  return outcome;
}
