/*
 * Types the HTTP routes under `/whmcs-connector`, and one customer search in Accounting, by adding
 * a key for each to the shared `Requests` interface. An entry is built from `Read` or `Write`,
 * which put the tenant's fields into the query or the body, and some entries are intersected with
 * a marker such as `own`, `sends` or `updates`. Most record shapes come from `records.ts`, while
 * those for the connection form and the customer search are declared here. All of it is types, so
 * nothing here runs or checks a reply.
 */
import type { OfTenant } from '#contract/requests.ts';
import type { Id } from './billing.ts';
import type {
  AdoptedDomain,
  Capability,
  CatalogItem,
  ClientDetail,
  ClientInvoice,
  ClientLogin,
  ClientProfile,
  Connection,
  DomainFields,
  HostingClient,
  HostingDomain,
  HostingMailbox,
  HostingProduct,
  HostingService,
  HostingStats,
  InboundEvent,
  InvoiceTotals,
  ModuleOutcome,
  OrderInput,
  PackageChange,
  PackageQuote,
  PlacedOrder,
  RecentOrder,
  Roster,
  ServiceFields,
  Settings,
  UnpaidInvoice,
} from './records.ts';

/**
 * `unknown` as the default adds nothing, since `T & unknown` is `T`. The DELETE routes use this
 * shape too, so their options travel in the query and not in a body.
 */
type Read<Reply, Query = unknown> = { query: OfTenant & Query; reply: Reply };
/**
 * `Write` without arguments leaves just the tenant's fields in the body. Its reply is then
 * `unknown`, which a caller has to narrow before reading anything from it.
 */
type Write<Body = unknown, Reply = unknown> = { body: OfTenant & Body; reply: Reply };
/**
 * The literal `true` survives the intersection with `Read` or `Write`, so a type that is generic
 * over `Requests` can pick out these entries by it.
 */
type Ours = { own: true };
/**
 * The key is either `true` or left out: `refresh: false` does not compile.
 */
type Refresh = { refresh?: true };
/**
 * The id may be 7 in one reply and '7' in another, and `===` between the two is false, so turn
 * both into text before comparing.
 */
type OfInvoice = { whmcsInvoiceId: Id };
/**
 * `settings` here is a report and not the map that was sent. A reply can name the client and still
 * carry rejected settings or an error, so look at both before telling the user that the settings
 * were saved.
 */
type SettingsReport = { whmcsClientId: Id; settings?: { rejected?: string[] }; settingsError?: string };
type Updated = { updatedFields?: string[] };
/**
 * The quote and the change share this type, so the product and cycle that were quoted can be sent
 * on unchanged.
 */
type NewPackage = { newProductId: Id; newBillingCycle?: string };

/**
 * No field is optional, so a save sends the whole form. The reply is a `Connection`, which has
 * `has…` flags where this has the API identifier, the API secret and the inbound secret, so a form
 * cannot be refilled with those from it.
 */
interface ConnectionInput {
  baseUrl: string;
  defaultCurrencyCode: string;
  apiIdentifier: string;
  apiSecret: string;
  accessKey: string;
  inboundSharedSecret: string;
  inventoryPublishDefaultCategory: string;
  /**
   * `Connection` calls its list `allowedSourceUrls`, so the two do not map onto each other by
   * name.
   */
  additionalAllowedSourceUrls: string[];
  inboundAllowedIpCidrs: string[];
  /**
   * Text here, but an `Id` in `Connection`, as are the two id lists below. Numbers that were read
   * have to become strings before they are sent back.
   */
  tinCustomFieldId: string;
  orderProductGroupIds: string[];
  hiddenProductIds: string[];
  updatedByUserId: string;
}

/**
 * Only `customerId` is certain, so a label for a match needs a fallback through the other names.
 * `tin` and `companyTin` are separate, and either may be missing.
 */
export interface AccountingCustomerMatch {
  customerId: string;
  displayName?: string;
  email?: string;
  phone?: string;
  companyName?: string;
  businessName?: string;
  tin?: string;
  companyTin?: string;
}

/**
 * This merges into the existing interface because the file has imports and is therefore a module.
 * A key that another file also declares with a different type is a compile error.
 */
declare module '#contract/requests.ts' {
  // A key is the method, a space and the path. Parts such as `:clientId` appear in the key alone
  // and are not repeated in the query or body types.
  interface Requests {
    'GET /whmcs-connector/status': Read<{ connection?: Connection }>;
    'PUT /whmcs-connector/connection': Write<ConnectionInput, Connection>;
    'POST /whmcs-connector/connection/test': Write<unknown, { productCount?: number }>;
    'GET /whmcs-connector/connection/inbound-secret': Read<{ secret: string }> & Ours;
    'GET /whmcs-connector/capabilities': Read<{
      /**
       * `ok` is the one certain field. The lists of what is missing are optional, so an absent
       * list has to be handled as well as an empty one.
       */
      ok: boolean;
      capabilities?: Capability[];
      missingRequired?: string[];
      missingOptional?: string[];
    }>;
    'GET /whmcs-connector/product-groups': Read<{
      groups?: { groupId: Id; productCount: number; sampleNames?: string[] }[];
    }>;
    'GET /whmcs-connector/events': Read<{ events: InboundEvent[] }> & Ours;
    /** Sent by the hook file, with the shared secret in `x-vexla-secret`. */
    'POST /whmcs-connector/inbound': Write<{ sourceUrl: string; eventType: string; payload: Record<string, Id> }> &
      Ours;
    'GET /whmcs-connector/countries': Read<{ countries?: { code: string; name: string }[]; defaultCountry?: string }>;
    /** Production: `renewals` begins with the services and domains that are overdue and still active. */
    'GET /whmcs-connector/stats': Read<HostingStats, Refresh>;

    'GET /whmcs-connector/catalog': Read<{ items: CatalogItem[] }> & Ours;
    'POST /whmcs-connector/sync': Write<unknown, { productsFetched?: number; servicesFetched?: number }>;
    'POST /whmcs-connector/publish': Write<
      { itemIds: string[]; createdByUserId: string },
      { published?: { inventoryItemId: string }[]; failed?: { error?: string }[] }
    >;

    /** Production: `balance` is our own. Without it an invoice is shown at its total. */
    'GET /whmcs-connector/invoices/unpaid': Read<{ invoices?: UnpaidInvoice[]; total?: number }, Refresh>;
    /** Production: members of Accounting may cancel too, after they have voided or deleted the copy there. */
    'POST /whmcs-connector/invoices/cancel': Write<OfInvoice, { changed?: boolean }>;
    /**
     * Production: a date in a period that Accounting has locked is refused. Each payment is booked once, with its own sum:
     * what the copy in Accounting does not owe is held for the customer. A copy that was voided or deleted is made anew
     * when a payment comes, and it names the customer's own record.
     */
    'POST /whmcs-connector/invoices/mark-paid': Write<
      OfInvoice & { gateway?: string; amount?: number; transactionId?: string; date?: string; proofNote?: string }
    >;
    'POST /whmcs-connector/invoices/remind': Write<OfInvoice & { includeSms: boolean }> & Ours & { sends: true };

    'GET /whmcs-connector/client-states': Read<Partial<Roster>, Refresh>;
    'GET /whmcs-connector/clients': Read<
      { clients?: HostingClient[]; total?: number },
      { limit: number; search?: string }
    >;
    'POST /whmcs-connector/clients': Write<
      Omit<ClientProfile, 'tin' | 'notes'> & {
        /**
         * `Omit` above takes `tin` and `notes` out first, because intersecting a required field
         * with an optional one leaves it required.
         */
        tin?: string;
        notes?: string;
        password: string;
        settings: Settings;
        /**
         * The key must be sent, and `false` is its one permitted value, so a request that asks for
         * no email does not compile.
         */
        noEmail: false;
      },
      SettingsReport
    >;
    'GET /whmcs-connector/clients/:clientId': Read<ClientDetail>;
    'DELETE /whmcs-connector/clients/:clientId': Read<unknown, { deleteTransactions?: true; deleteUsers?: true }>;
    'POST /whmcs-connector/clients/:clientId/profile': Write<
      Partial<ClientProfile> & { settings?: Settings },
      SettingsReport & Updated
    > & { updates: boolean };
    'GET /whmcs-connector/clients/:clientId/password': Read<{ password?: string }>;
    'POST /whmcs-connector/clients/:clientId/password': Write<{ newPassword: string }, { loginEmail?: string }>;
    'GET /whmcs-connector/clients/:clientId/users': Read<{ supported?: boolean; users?: ClientLogin[] }>;
    'DELETE /whmcs-connector/clients/:clientId/users/:userId': Read<unknown>;
    'GET /whmcs-connector/clients/:clientId/invoices': Read<
      { invoices?: ClientInvoice[]; totals?: InvoiceTotals },
      { limit: number }
    >;
    'GET /accounting/customers/search': Read<{ customers?: AccountingCustomerMatch[] }, { q: string }>;

    'GET /whmcs-connector/services/:serviceId': Read<HostingService & { service?: HostingService }>;
    'POST /whmcs-connector/services/:serviceId/details': Write<
      Partial<ServiceFields>,
      Updated & { whmcsServiceId: Id; service?: HostingService }
    > & { updates: boolean };
    'POST /whmcs-connector/services/:serviceId/action': Write<
      { action: string; suspendReason?: string; newPassword?: string; currentPassword?: string },
      ModuleOutcome
    >;
    'POST /whmcs-connector/services/:serviceId/billing': Write<
      { recurringAmount?: number; billingCycle?: string; nextDueDate?: string },
      Updated & { staleUnpaidInvoiceIds?: Id[] }
    > & { updates: boolean };
    'POST /whmcs-connector/services/:serviceId/package/quote': Write<NewPackage, PackageQuote>;
    'POST /whmcs-connector/services/:serviceId/package': Write<
      NewPackage & { mode: 'prorata_now' | 'at_renewal'; pushToModule?: boolean; newRecurringAmount?: number },
      PackageChange
    >;
    'GET /whmcs-connector/services/:serviceId/mailboxes': Read<
      { mailboxes?: HostingMailbox[]; cpanelUser?: string },
      { whmcsClientId?: Id }
    >;
    'POST /whmcs-connector/services/:serviceId/mailboxes/password': Write<{ email: string; newPassword: string }> &
      Ours;
    'POST /whmcs-connector/clients/:clientId/email': Write<{ subject: string; text: string }> & Ours;

    'GET /whmcs-connector/registrars': Read<{ registrars?: { slug: string; displayName?: string }[]; source?: string }>;
    'GET /whmcs-connector/domains/:domainId': Read<{ domain?: HostingDomain }>;
    'POST /whmcs-connector/domains/:domainId/details': Write<
      Partial<DomainFields>,
      Updated & { whmcsDomainId: Id; domain?: HostingDomain }
    > & { updates: boolean };
    'POST /whmcs-connector/domains/:domainId/command': Write<
      { command: string },
      { registrarAssigned?: string; message?: string }
    >;
    'GET /whmcs-connector/domain-availability': Read<{ available: boolean; status?: string }, { domain: string }>;

    'GET /whmcs-connector/products': Read<{ products?: HostingProduct[] }>;
    'GET /whmcs-connector/gateways': Read<{ gateways?: { slug: string; displayName: string }[] }>;
    'GET /whmcs-connector/orders/recent': Read<{ orders?: RecentOrder[] }, { limit: number }>;
    'POST /whmcs-connector/orders': Write<OrderInput, PlacedOrder> & Ours;
    'POST /whmcs-connector/orders/adopt-domain': Write<OrderInput & { bundledWithHosting: boolean }, AdoptedDomain> &
      Ours;
    'POST /whmcs-connector/orders/:orderId/accept': Write<unknown, { alreadyAccepted?: boolean }>;
    'DELETE /whmcs-connector/orders/:orderId': Read<{ revertedToPending?: boolean }>;
  }
}
