import type { Counterparty, DocumentData } from '#contract/documents/document-data.ts';
import { apiDocumentType, normalizeDocType } from '#contract/documents/document-type.ts';
import { serverData } from '#core/requests/server-data.ts';
import { companyData } from '#core/session/company-data.ts';
import { tenantId as sessionTenantId } from '#core/session/session-store.ts';
import { arrangePartyLines, type PartyAddress, partyPlaceLine, splitPartyTextLines } from '../text/party-lines.ts';
import { apiPathOf } from './addresses.ts';
import { normalizeModelCurrencyCode } from './model-currency.ts';

const customers = companyData.list('GET /accounting/customers', 'customers?');
const vendors = companyData.list('GET /accounting/vendors', 'vendors?');

/** The print forms of which a server is known to make a PDF. */
const MADE_BY_SERVER = new Set([
  'invoice',
  'quotation',
  'receipt',
  'credit-note',
  'delivery-note',
  'packing-slip',
  'purchase-order',
  'order-request',
  'goods-received-note',
  'lead-profile',
  'stock-report',
]);

/** An e-mail address, a phone number or a tax number. */
const CONTACT_LINE = /@|^[+\d][\d\s()./-]{5,}$|^(?:TIN|VRN|ZRA)\b/i;

/** Most modules print the address themselves, and the books of a large company are long to read. */
function lacksAddress({ name, contactName, lines = [] }: Counterparty): boolean {
  return lines.every((line) => line === name || line === contactName || CONTACT_LINE.test(line));
}

async function readParty({ customerId, supplierId }: DocumentData): Promise<PartyAddress | undefined> {
  if (customerId) {
    const book = await customers.load();
    return book.ok ? book.data.find((customer) => customer.customerId === customerId) : undefined;
  }
  const book = supplierId ? await vendors.load() : undefined;
  return book?.ok ? book.data.find(({ vendorId, id }) => (vendorId || id) === supplierId) : undefined;
}

/** Adds the address on the party's own record. When that cannot be read, the card goes as it came. */
async function enrichCounterparty(model: DocumentData): Promise<Counterparty | undefined> {
  const card = model.counterparty;
  if (!card || !lacksAddress(card)) return card;
  const party = await readParty(model);
  if (!party) return card;
  const street = splitPartyTextLines(party.address);
  const lines = arrangePartyLines([...(card.lines ?? []), ...street], partyPlaceLine(party), street, card.name ?? '');
  return { ...card, lines };
}

/** Has the server render the document. Rejects with the reason when it cannot. */
export async function generateServerPdfDocument(model: DocumentData): Promise<{ path: string; fileName: string }> {
  if (!MADE_BY_SERVER.has(normalizeDocType(model.documentType))) throw new Error('unsupported_server_pdf');
  const tenantId = model.tenantId || sessionTenantId();
  if (!tenantId) throw new Error('tenant_required');

  const documentType = apiDocumentType(model.documentType);
  const currency = normalizeModelCurrencyCode(model);
  const documentData = {
    ...model,
    documentType,
    tenantId,
    currency,
    currencyCode: currency,
    counterparty: await enrichCounterparty(model),
    paymentDetails: model.paymentDetails ?? '',
    termsAndConditions: model.termsAndConditions || model.terms || '',
  };
  const reply = await serverData.call('POST /messaging/document-media/generate', {
    body: { tenantId, documentType, documentData },
  });
  if (!reply.ok) throw new Error(reply.data.message || reply.data.error || 'pdf_generation_failed');

  const path = apiPathOf(reply.data.downloadUrl);
  if (!path) throw new Error('pdf_generation_failed');
  return { path, fileName: reply.data.fileName || 'document.pdf' };
}
