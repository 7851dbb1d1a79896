import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { Customer, LeftDocuments, Vendor } from '#contract/accounting/party.ts';
import { isSameName, nameKey } from '#contract/name-key.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { nameKeyIn } from '#server/platform/store/name-key-in.ts';
import type { Condition } from '#server/platform/store/query.ts';
import { leaveToTypedName, passNameOn } from '#server/platform/store/typed-suppliers.ts';
import '../documents/document-figures.ts';
import { documents } from '../documents/document-store.ts';
import { outsideWalls } from '../documents/find-documents.ts';
import { customerWhomStaffNamed, isPurchase, isWhomStaffMeant, type TypedPerson } from './party-books.ts';

/** Whoever is deleted and entered again has a new id. */
const IS_NOBODYS = `(customer_id = '' OR customer_id GLOB 'cust-*' AND NOT EXISTS (SELECT 1 FROM records AS known
  WHERE known.collection = 'customers' AND known.tenant_id = document_figures.tenant_id
    AND known.id = customer_id AND NOT known.trashed))`;

const NAMED_ONLY = `position IN (SELECT document FROM document_figures
  WHERE tenant_id = ? AND ${nameKeyIn('customer_name')} IN (SELECT value FROM json_each(?)) AND ${IS_NOBODYS})`;

function* writtenTo(context: TenantContext, entered: readonly Customer[]) {
  const byName = new Map(entered.map((customer) => [nameKey(customer.displayName), customer]));
  const named: Condition = [NAMED_ONLY, context.tenantId, JSON.stringify([...byName.keys()])];
  for (const document of documents.list(context, {}, { conditions: [named, ...outsideWalls(context)] })) {
    const { customerName, customerPhone: phone, customerEmail: email } = document;
    const customer = byName.get(nameKey(customerName));
    if (customer && !isPurchase(document) && isWhomStaffMeant(customer, { phone, email })) yield { document, customer };
  }
}

/**
 * What staff wrote out to somebody who was not in the book yet is theirs, as if they had been entered first: their TIN
 * is printed on it, and their portal shows it. Also in months that are locked: no figure changes, only whose it is.
 */
export function adoptTypedCustomers(context: TenantContext, entered: readonly Customer[]): void {
  for (const { document, customer } of writtenTo(context, entered))
    documents.update(context, document.invoiceId, {
      customerId: customer.customerId,
      adoptedAs: document.customerName,
      adoptedLater: true,
    });
}

/** Whom staff of another module have named. Who is new to the book takes over what was typed to them, too. */
export function customerEnteredByStaff(context: TenantContext, person: TypedPerson): Customer {
  const customer = customerWhomStaffNamed(context, person);
  adoptTypedCustomers(context, [customer]);
  return customer;
}

const wordsOf = (name: string) => new Set(nameKey(name).split(/[\s.,]+/));

/** Juma Traders became Juma Traders Ltd. */
export function isCompleted(one: string, other: string): boolean {
  const [short, long] = [wordsOf(one), wordsOf(other)].toSorted((first, second) => first.size - second.size);
  return Boolean(short && long && short.isSubsetOf(long));
}

export const spansMonths = (some: readonly AccountingDocument[]) =>
  new Set(some.map(({ issueDate }) => issueDate.slice(0, 7))).size > 1;

const isWrittenTo = (
  { writtenTo, customerName }: Pick<AccountingDocument, 'writtenTo' | 'customerName'>,
  name: string,
) => isSameName(writtenTo ?? customerName, name);

/** Whoever was dealt with under a name in two months or more, since he stood in the book, did bear it. */
function hasTradedAs(name: string, since: string, own: readonly AccountingDocument[]): boolean {
  return spansMonths(
    own.filter(
      ({ adoptedAs, adoptedLater, createdAt, ...document }) =>
        isWrittenTo(document, name) && (!adoptedAs || (!adoptedLater && createdAt > since)),
    ),
  );
}

interface NewName {
  former: string;
  name: string;
  /** When the party came into the book. */
  since?: string | undefined;
  /** Somebody was dealt with under the new name, too, who was not in the book. */
  isKnown: boolean;
}

/**
 * Whether a party has changed its name, and keeps what came to it by the old one. Else that name was a slip, and what
 * came by it is somebody else's.
 */
function hasChangedName(context: TenantContext, customerId: string, change: NewName): boolean {
  const { former, name, since = '', isKnown } = change;
  return (isCompleted(former, name) && !isKnown) || hasTradedAs(former, since, documents.list(context, { customerId }));
}

const NOT_ADOPTED = { adoptedAs: undefined, adoptedLater: undefined };

/** What the page tells of the documents that came by the former name: how many have gone back to it, else how many stay. */
function toldOf(
  context: TenantContext,
  customerId: string,
  [former, name]: readonly [string, string],
  left: number,
): LeftDocuments | undefined {
  if (left > 0) return { name: former, count: left };
  if (isCompleted(former, name)) return undefined;
  const kept = documents.list(context, { customerId }).filter((document) => isWrittenTo(document, former));
  return spansMonths(kept) ? { name: former, count: kept.length, isKept: true } : undefined;
}

export function followNewName(context: TenantContext, customer: Customer, former: string): LeftDocuments | undefined {
  const { customerId, displayName: name, createdAt: since } = customer;
  const isKnown = !writtenTo(context, [customer]).next().done;
  const cameByIt = ({ adoptedAs }: AccountingDocument) => Boolean(adoptedAs) && isSameName(adoptedAs, former);
  const isSlip = !hasChangedName(context, customerId, { former, name, since, isKnown });
  const left = isSlip ? documents.list(context, { customerId }).filter(cameByIt) : [];
  const deleted = isSlip ? documents.listTrash(context, { customerId }).filter(cameByIt) : [];
  for (const { invoiceId } of left) documents.update(context, invoiceId, { customerId: '', ...NOT_ADOPTED });
  for (const { invoiceId } of deleted) documents.updateInTrash(context, invoiceId, { customerId: '', ...NOT_ADOPTED });
  passNameOn(context, customerId, name);
  adoptTypedCustomers(context, [customer]);
  return toldOf(context, customerId, [former, name], left.length);
}

/** The same for a supplier, whose orders go back as well. */
export function leaveToFormerSupplier(
  context: TenantContext,
  { vendorId, displayName, createdAt: since }: Vendor,
  former: string,
): LeftDocuments | undefined {
  if (isSameName(displayName, former)) return undefined;
  const typed: Condition = [`${nameKeyIn("data ->> '$.customerId'")} = ?`, nameKey(displayName)];
  const isKnown = documents.list(context, {}, { conditions: [typed], limit: 1 }).length > 0;
  const hasChanged = hasChangedName(context, vendorId, { former, name: displayName, since, isKnown });
  const left = hasChanged ? 0 : leaveToTypedName(context, vendorId, former);
  passNameOn(context, vendorId, displayName);
  return toldOf(context, vendorId, [former, displayName], left);
}
