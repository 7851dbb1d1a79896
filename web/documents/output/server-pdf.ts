import type { Counterparty, DocumentData } from '#contract/documents/document-data.ts';
import { apiDocumentType, documentLabel } from '#contract/documents/document-type.ts';
import { api } from '#core/request.ts';
import { tenantId as sessionTenantId } from '#core/session/session-store.ts';
import { arrangePartyLines, type PartyAddress, partyPlaceLine, splitPartyTextLines } from '../text/party-lines.ts';
import { apiPathOf } from './addresses.ts';
import { normalizeModelCurrencyCode } from './model-currency.ts';

async function readParty({ customerId, supplierId }: DocumentData): Promise<PartyAddress | undefined> {
  const id = customerId || supplierId;
  if (!id) return undefined;
  const path = `/accounting/${customerId ? 'customers' : 'vendors'}/${encodeURIComponent(id)}`;
  const reply = await api.get<PartyAddress & { customer?: PartyAddress; vendor?: PartyAddress }>(path);
  return reply.ok ? (reply.data.customer ?? reply.data.vendor ?? reply.data) : undefined;
}

/** Adds the address on the party's own record. When that cannot be read, the card goes as it came. */
async function enrichCounterparty(model: DocumentData): Promise<Counterparty | undefined> {
  const card = model.counterparty;
  const party = card && (await readParty(model));
  if (!party) return card;
  const street = splitPartyTextLines(party.address);
  const lines = arrangePartyLines([...(card.lines ?? []), ...street], partyPlaceLine(party), street, card.name ?? '');
  return { ...card, lines };
}

/** Has the server render the document. Rejects with the reason when it cannot. */
export async function generateServerPdfDocument(model: DocumentData): Promise<{ path: string; fileName: string }> {
  if (!documentLabel(model.documentType)) throw new Error('unsupported_server_pdf');
  const tenantId = model.tenantId || sessionTenantId();
  if (!tenantId) throw new Error('tenant_required');

  const documentType = apiDocumentType(model.documentType);
  const currency = normalizeModelCurrencyCode(model);
  const documentData: DocumentData = {
    ...model,
    documentType,
    tenantId,
    currency,
    currencyCode: currency,
    counterparty: await enrichCounterparty(model),
    paymentDetails: model.paymentDetails ?? '',
    termsAndConditions: model.termsAndConditions || model.terms || '',
  };
  const reply = await api.post<{ downloadUrl?: string; fileName?: string }>('/messaging/document-media/generate', {
    tenantId,
    documentType,
    documentData,
  });
  if (!reply.ok) throw new Error(reply.data.message || reply.data.error || 'pdf_generation_failed');

  const path = apiPathOf(reply.data.downloadUrl);
  if (!path) throw new Error('pdf_generation_failed');
  return { path, fileName: reply.data.fileName || 'document.pdf' };
}
