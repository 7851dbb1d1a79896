import { firstTextIn, type RecordOf, textIn } from '#contract/fleet/record-types.ts';
import type { RecordRef } from '#contract/fleet/register-requests.ts';
import { customers, customerWhoTyped } from '#server/accounting/parties/party-books.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { recordsOf } from './fleet-store.ts';

export interface Payer {
  customerId?: string | undefined;
  customerName?: string | undefined;
  customerPhone?: string | undefined;
}

/** A booking's own customer may also be a contact, whom the customer list doesn't know. */
export function hirerOf(
  context: TenantContext,
  {
    customerId,
    customerName: name,
    phone,
    email,
  }: Partial<Pick<RecordOf<'rental_booking'>, 'customerId' | 'customerName' | 'phone' | 'email'>>,
): Payer {
  const known = customers.find(context, customerId);
  const hirer = known ?? (name && (phone || email) ? customerWhoTyped(context, { name, phone, email }) : undefined);
  return { customerId: hirer?.customerId, customerName: hirer?.displayName ?? name, customerPhone: phone };
}

const namedOn = (record: object | undefined): Payer => ({
  customerId: firstTextIn(record, 'customerId', 'clientId') || undefined,
  customerName: firstTextIn(record, 'customerName', 'clientName') || undefined,
});

/** Whom a record names, be it called a customer or a client. An extra, a damage or a charge is owed by its booking's or job's. */
export function namedIn(context: TenantContext, record: object): Payer {
  const own = namedOn(record);
  if (own.customerId || own.customerName) return own;
  return namedOn(
    recordsOf('rental_booking').find(context, textIn(record, 'bookingId')) ??
      recordsOf('clearing_job').find(context, textIn(record, 'clearingJobId')),
  );
}

export function billedTo(
  context: TenantContext,
  { recordType, recordId }: RecordRef,
  { customerId, customerName }: Payer,
): Payer {
  const isListed = customers.find(context, customerId) !== undefined;
  const booking = recordsOf('rental_booking').find(
    context,
    textIn(recordsOf(recordType).find(context, recordId), 'bookingId'),
  );
  if (booking && !isListed && customerName) {
    const { phone, email } = booking;
    return hirerOf(context, { customerName, phone, email });
  }
  // The picker also offers contacts, whom the customer list knows by name at most.
  return { ...((isListed || !customerName) && { customerId }), ...(customerName && { customerName }) };
}
