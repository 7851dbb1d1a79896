/*
 * Builds the text that a document's QR code carries, and the address of the image that encodes it.
 */
import type { DocumentData } from '#contract/documents/document-data.ts';
import { documentLabel, normalizeDocType } from '#contract/documents/document-type.ts';
import { addressOf } from '#core/requests/call.ts';

export function buildDocumentQrPayload(model: DocumentData, companyName: string, origin: string): string {
  const label = documentLabel(model.documentType);
  const type = encodeURIComponent(normalizeDocType(model.documentType));
  // Without a document id this stays empty, and the list below drops its line.
  const portalLink =
    model.documentId &&
    `${origin}/portal/customer/?documentType=${type}&documentId=${encodeURIComponent(model.documentId)}`;

  // Lines keep the order written here, and empty values are left out. A document without a number
  // is referred to by its id, then by its label.
  const facts = Object.entries({
    Type: label,
    Reference: model.referenceNumber || model.documentId || label,
    Company: companyName,
    Counterparty: model.counterparty?.name,
    'Issue Date': model.issueDate,
    'Due Date': model.dueDate,
    Amount: model.totalText,
    Status: model.statusLabel,
    Portal: portalLink,
  }).flatMap(([name, value]) => (value ? [`${name}: ${value}`] : []));
  return [`${companyName} DOCUMENT`.toUpperCase(), ...facts].join('\n');
}

export function buildDocumentQrUrl(payload: string, size = 172): string {
  // A blank payload gives no address.
  if (!payload.trim()) return '';
  return addressOf('GET /messaging/document-qr', { query: { payload, format: 'svg', size } });
}
