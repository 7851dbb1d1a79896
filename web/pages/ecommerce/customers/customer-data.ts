/*
 * Reads the customer list and sends changes to it, turning three differently shaped sources into
 * one row type. The store's own customers come first, and CRM leads or Accounting's customers
 * stand in when the store has none to show. Both senders set a shared flag that alters this choice
 * for later reads.
 */
import type { Loose, StoreCustomer } from '#contract/ecommerce/records.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { storeData } from '../store-data.ts';

export type CustomerRow = {
  id: string;
  /** A row from another module stands in for the store's own, and cannot be changed here. */
  source: 'store' | 'crm' | 'accounting';
} & Loose<{
  name: string;
  email: string;
  phone: string;
  orderCount: number;
  totalSpent: number;
  since: string;
  isActive: boolean;
}>;

/**
 * Older and newer field names are tried in turn, and an empty string falls through to the next.
 * Counts are copied as they are, so 0 stays 0.
 */
function toRow(customer: StoreCustomer): CustomerRow {
  return {
    id: customer.customer_id || customer.customerId || customer.id || '',
    source: 'store',
    name: customer.full_name || customer.name || customer.firstName,
    email: customer.email,
    phone: customer.phone_number || customer.phone,
    orderCount: customer.order_count,
    totalSpent: customer.total_spent,
    since: customer.created_at || customer.createdAt,
    isActive: customer.is_active,
  };
}

async function readLeads(): Promise<Result<CustomerRow[]>> {
  return mapResult(await storeData.rows('GET /crm/leads', 'leads?', { query: { limit: 500 } }), (leads) =>
    leads.map((lead) => ({
      id: lead.leadId,
      source: 'crm',
      name: lead.fullName,
      email: lead.emailAddress,
      phone: lead.phoneNumber,
    })),
  );
}

async function readAccountingCustomers(): Promise<Result<CustomerRow[]>> {
  return mapResult(await storeData.rows('GET /accounting/customers', 'customers?'), (parties) =>
    parties.map(({ customerId, displayName, email, phone }) => ({
      id: customerId,
      source: 'accounting',
      name: displayName,
      email,
      phone,
    })),
  );
}

/**
 * Set by the first edit or delete and not cleared again here, so it holds until the app is
 * reloaded.
 */
let isChanged = false;

/** At first an empty list gives way to the leads. After a change only a missing one gives way, to Accounting's. */
async function readCustomers(): Promise<Result<CustomerRow[]>> {
  const reply = await storeData.call('GET /ecommerce/customers');
  const listed = reply.ok ? reply.data.customers : undefined;
  const own = mapResult(reply, () => listed?.map(toRow) ?? []);
  // After the last customer is deleted the store answers with an empty list. The flag makes that
  // empty list stand, where leads would otherwise appear in place of the deleted customer.
  if (listed && (isChanged || listed.length > 0)) return own;
  const borrowed = await (isChanged ? readAccountingCustomers() : readLeads());
  // Borrowed rows are used only if there are some. If that read fails or is empty, the store's own
  // result is returned.
  return borrowed.ok && borrowed.data.length > 0 ? borrowed : own;
}

export const customers = follow(createResource(readCustomers), '/ecommerce/customers');

export function sendCustomer({ id }: CustomerRow, body: { fullName: string; phoneNumber: string; isActive: boolean }) {
  // Set before the request leaves, so a list read caused by the change already follows the new
  // rule. It stays set even if the request is refused.
  isChanged = true;
  return storeData.call('PUT /ecommerce/customers/:customerId', { params: { customerId: id }, body });
}

export function sendCustomerDelete({ id }: CustomerRow) {
  isChanged = true;
  return storeData.call('DELETE /ecommerce/customers/:customerId', { params: { customerId: id }, bare: true });
}
