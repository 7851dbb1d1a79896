import { firstTextIn, type RecordOf } from '#contract/fleet/record-types.ts';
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

/** Whom a record's own fields name, be it called a customer or a client. */
export const namedIn = (record: object): Payer => ({
  customerId: firstTextIn(record, 'customerId', 'clientId') || undefined,
  customerName: firstTextIn(record, 'customerName', 'clientName') || undefined,
});

export function billedTo(
  context: TenantContext,
  { recordType, recordId }: RecordRef,
  { customerId, customerName }: Payer,
): Payer {
  const isListed = customers.find(context, customerId) !== undefined;
  if (recordType === 'rental_booking' && !isListed && customerName) {
    const { phone, email } = recordsOf('rental_booking').get(context, recordId);
    return hirerOf(context, { customerName, phone, email });
  }
  // The picker also offers contacts, whom the customer list knows by name at most.
  return { ...((isListed || !customerName) && { customerId }), ...(customerName && { customerName }) };
}
