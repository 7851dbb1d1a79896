/*
 * Builds the client brands, packages and bills of one module as a set of functions around three
 * collections. Each client is linked to a customer in the accounting books, and each bill is no
 * more than a link between a client and an invoice, so its status is worked out from the invoice
 * on every read. A charge from `standingCharge` has the shape that `raiseBill` takes.
 */
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { AgencyClient, AgencyPackage, ClientInput } from '#contract/agency/agency.ts';
import { inBoth } from '#contract/both-languages.ts';
import { today } from '#contract/calendar-day.ts';
import type { ModuleKey } from '#contract/company/module-keys.ts';
import { GATEWAY_KEYS } from '#contract/payments/gateways.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { createDocument } from '#server/accounting/documents/save-document.ts';
import { lineWithVatIncluded, vatRateOf } from '#server/accounting/documents/vat-included.ts';
import { passCorrectionsOn } from '#server/accounting/parties/corrected-client.ts';
import { customers } from '#server/accounting/parties/party-books.ts';
import { customerEnteredByStaff } from '#server/accounting/parties/typed-customers.ts';
import { openCheckout } from '#server/payments/checkout-sessions.ts';
import { isGatewayReady } from '#server/payments/gateway-credentials-area.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

type LinkedClient = AgencyClient & { crmCustomerId: string };

const CYCLES: Partial<Record<string, string>> = {
  monthly: inBoth(['monthly', 'kila mwezi']),
  quarterly: inBoth(['quarterly', 'kila robo mwaka']),
  yearly: inBoth(['yearly', 'kila mwaka']),
};

/**
 * The amount has VAT included: `raiseBill` puts it through `lineWithVatIncluded` and asks for the
 * same sum at the checkout.
 */
interface Charge {
  description: string;
  amount: number;
}

const nameOf = ({ companyName, name }: ClientInput) => companyName || name;
const detailsOf = (client: ClientInput) => ({ ...client, displayName: nameOf(client) });

/**
 * Keeps to the linked customer while that one can be found, and otherwise goes by the typed
 * details. Leaving out `crmCustomerId` forces the second way, which `saveClient` uses.
 */
function customerIdFor(context: TenantContext, client: ClientInput & { crmCustomerId?: string | undefined }): string {
  const { email, phone, address } = client;
  const customer =
    customers.find(context, client.crmCustomerId) ??
    customerEnteredByStaff(context, { name: nameOf(client), phone, email, address });
  return customer.customerId;
}

/** A bill stands as its invoice does, wherever that was paid or voided. One that was only credited counts as voided. */
function statusOfInvoice(context: TenantContext, invoiceId: string): string {
  const invoice = documents.find(context, invoiceId);
  if (!invoice || !isInForce(invoice)) return 'void';
  // The order of the tests matters. An invoice of 100,000 with 40,000 paid still has 60,000
  // outstanding and is pending, though money has come in. With nothing outstanding, any payment
  // makes it 'active', and none at all means it was credited away.
  if (invoice.outstandingAmount > 0) return 'pending_payment';
  return invoice.paidAmount > 0 ? 'active' : 'void';
}

/** One module's client brands, packages and bills. Each module that works for clients keeps lists of its own. */
export function defineAgency(name: 'ads' | 'social', module: ModuleKey) {
  const clients = defineCollection<LinkedClient, 'clientId'>({
    name: `${name}-clients`,
    module,
    noun: 'client',
    idField: 'clientId',
  });
  const packages = defineCollection<AgencyPackage, 'packageId'>({
    name: `${name}-packages`,
    module,
    noun: 'package',
    idField: 'packageId',
  });
  // Holds no amount or status of its own, so it cannot disagree with the invoice.
  const bills = defineCollection<{ billId: string; clientId: string; invoiceId: string }, 'billId'>({
    name: `${name}-client-bills`,
    module,
    noun: 'bill',
    idField: 'billId',
  });

  /** Adds a client, or changes the one named. */
  function saveClient(context: MemberContext, input: ClientInput, clientId?: string) {
    const before = clientId ? clients.get(context, clientId) : undefined;
    // Only a newly chosen package is looked up; saving a client with the package it already had
    // skips this.
    if (input.packageId && input.packageId !== before?.packageId) packages.get(context, input.packageId);
    // `before` supplies the customer link that the input may lack, so changing a client's name
    // does not by itself lead to another customer.
    const linked = { ...input, crmCustomerId: customerIdFor(context, { ...before, ...input }) };
    if (!before) return clients.insert(context, linked);
    const after = clients.update(context, before.clientId, linked);
    const { clientId: id, crmCustomerId: customerId } = after;
    // A customer can have invoices from elsewhere. This set lets `owns` pick out those billed to
    // this client here.
    const invoices = new Set(bills.list(context, { clientId: id }).map(({ invoiceId }) => invoiceId));
    const account = {
      customerId,
      sourceModule: module,
      owns: ({ invoiceId }: AccountingDocument) => invoices.has(invoiceId),
      isShared: clients.list(context, { crmCustomerId: customerId }).some((other) => other.clientId !== id),
    };
    // With the link left out, this finds the customer that the new details point to. It is a
    // function, so the lookup happens only if `passCorrectionsOn` calls it.
    const meant = () => customerIdFor(context, { ...after, crmCustomerId: undefined });
    const crmCustomerId = passCorrectionsOn(context, { ...account, meant }, detailsOf(before), detailsOf(after));
    // The correction may answer a different customer, so the link is stored a second time.
    return clients.update(context, after.clientId, { crmCustomerId });
  }

  function removePackage(context: TenantContext, packageId: string): void {
    packages.remove(context, packageId);
    // Without this, the clients would go on naming a package that is gone.
    for (const { clientId } of clients.list(context, { packageId }))
      clients.update(context, clientId, { packageId: '' });
  }

  /** The price of the package, else the monthly fee; nothing when the client has neither. */
  function standingCharge(
    context: TenantContext,
    client: AgencyClient,
    packageId = client.packageId,
  ): Charge | undefined {
    // A package without a price, or priced at 0, falls through to the monthly fee. With a
    // quarterly package of 300,000 and a fee of 100,000, the charge is 300,000: the two are not
    // added up.
    const plan = packages.find(context, packageId);
    if (plan?.priceTzs) {
      // A package without a cycle is described as monthly, and a cycle missing from `CYCLES`
      // appears under its own key.
      const cycle = plan.billingCycle || 'monthly';
      return { description: `${plan.name} (${CYCLES[cycle] ?? cycle})`, amount: plan.priceTzs };
    }
    const description = inBoth(['Monthly agency fee', 'Ada ya wakala ya mwezi']);
    return client.monthlyFeeTzs ? { description, amount: client.monthlyFeeTzs } : undefined;
  }

  /** Raises one invoice, with a checkout where the company has a gateway. */
  function raiseBill(context: TenantContext, client: LinkedClient, { description, amount }: Charge) {
    const { invoiceId, branchId, referenceNumber, customerName } = createDocument(context, {
      status: 'issued',
      customerId: customerIdFor(context, client),
      customerEmail: client.email,
      customerPhone: client.phone,
      customerTin: client.tin,
      dueDate: today(),
      sourceModule: module,
      lines: [lineWithVatIncluded({ description, quantity: 1, unitPrice: amount }, vatRateOf(context))],
    });
    // This link is what `billsOf` lists and what `saveClient` later recognises the client's
    // invoices by.
    const { billId } = bills.insert(context, { clientId: client.clientId, invoiceId });
    // The first ready gateway in the order of `GATEWAY_KEYS` is taken. With none, the invoice and
    // the bill still stand, and `checkoutUrl` is undefined.
    const provider = GATEWAY_KEYS.find((key) => isGatewayReady(context, key));
    const checkout =
      provider &&
      openCheckout(context, {
        provider,
        amount,
        invoiceId,
        branchId,
        description: referenceNumber,
        payerName: customerName,
      });
    return { billId, invoiceId, checkoutUrl: checkout?.redirectUrl };
  }

  /** Newest first. */
  function billsOf(context: TenantContext, clientId: string) {
    // The result is not used. The list below would be just as empty for an unknown client as for
    // one without bills.
    clients.get(context, clientId);
    return bills
      .list(context, { clientId })
      .toReversed()
      .map((bill) => ({ ...bill, status: statusOfInvoice(context, bill.invoiceId) }));
  }

  // Looks up the invoice of every bill in the module. It only names the void ones and removes
  // nothing.
  const voidedBillIds = (context: TenantContext) =>
    bills
      .list(context)
      .filter(({ invoiceId }) => statusOfInvoice(context, invoiceId) === 'void')
      .map(({ billId }) => billId);

  // `bills` itself is not handed out, so callers add bills only through `raiseBill`, together with
  // an invoice.
  return { clients, packages, saveClient, removePackage, standingCharge, raiseBill, billsOf, voidedBillIds };
}
